"""The items, their recipes, the plans of the heroes, and all that follows from these."""

import pathlib
import random

from tablefile import read_plain

HERE = pathlib.Path(__file__).resolve().parent

PARTS, CRAFTED, SCROLL = "EQUIP.PARTS", "EQUIP.SYNTHETICS", "EQUIP.REEL"
FRAGMENT, SOUL_STONE = "EQUIP.FRAGMENT", "EQUIP.SOUL_STONE"
WORN = (PARTS, CRAFTED)

# What a point of each attribute adds to the score of an item.
SCORE = {
    "STR": 0.9, "AGI": 0.9, "INT": 0.9, "AD": 0.6, "AP": 0.3, "HP": 0.04, "ARM": 2, "ARMP": 4, "MR": 2, "MRI": 4,
    "CRIT": 1.25, "MCRIT": 1.25, "DODG": 1, "HIT": 2, "HEAL": 3, "LFS": 0.6, "CDR": 1.25, "HPS": 0.06, "MPS": 0.15,
    "SILR": 1.5, "SKL": 20,
}
# Two upgraded items cost five times their parts, and one of them sells for its parts alone.
PRICED_APART = {257, 264}
SOLD_FOR_PARTS = {264}

CRAFTING_GOLD = {1: 300, 2: 1200, 3: 5000, 4: 18000, 5: 36000, 6: 72000}
COMPOSING_GOLD = {3: 1500, 4: 6000, 5: 15000, 6: 10000}
COMPOSING_GOLD_LATE = {3: 6000, 4: 10000, 5: 25000, 6: 30000}  # parts 391 to 404

UNIVERSAL_FRAGMENT = 335


def number(text):
    return float(text) if "." in text else int(text)


def cell(column, text):
    """A cell of the files beside this one: "-" stands for a text that is empty on purpose."""
    if column in ("Hide", "Invisible", "Max Amount Invisible"):
        return text == "yes"
    if column in ("Category", "Consume Type", "Name", "How To Get", "Icon", "Min Rank Requirement"):
        return "" if text == "-" else text
    return number(text)


class Item(dict):
    """A row of the catalogue. Settled values stay: another value for the same column is an error."""

    def settle(self, column, value):
        if column in self and self[column] != value:
            raise SystemExit(f"item {self['Item_ID']}: {column} is {self[column]}, not {value}")
        self[column] = value

    def choose(self, column, value):
        """A value that holds only where none is settled."""
        self.setdefault(column, value)

    @property
    def family(self):
        return self["Category"]


def read_items():
    items = {}
    for file in ("given/items.csv", "choices/items.csv"):
        for row in read_plain(HERE / file):
            item = items.setdefault(int(row["Item_ID"]), Item())
            for column, text in row.items():
                if text:
                    item.settle(column, cell(column, text))
    return items


def read_lists(name, column):
    """Lists of ids by item, settled ones and chosen ones."""
    return {
        int(row["Item_ID"]): [int(part) for part in row[column].split()]
        for folder in ("given", "choices")
        for row in read_plain(HERE / folder / f"{name}.csv")
    }


def read_groups():
    return {
        int(row["Item_ID"]): row["Category"]
        for folder in ("given", "choices")
        for row in read_plain(HERE / folder / "recipegroups.csv")
    }


def read_heroes():
    heroes = {}
    for row in read_plain(HERE / "given/heroes.csv"):
        row["Levels"] = [int(level) for level in row["LvReq"].split()]
        heroes[int(row["Hero_ID"])] = row
    return heroes


def read_plans():
    """The six items of each hero and rank. Of some plans only the sums are settled, and the items chosen."""
    return {
        (int(row["Hero_ID"]), int(row["Quality"])): [int(item) for item in row["Items"].split()]
        for folder in ("given", "choices")
        for row in read_plain(HERE / folder / "plans.csv")
    }


def score(item, sign=""):
    return round(sum(weight * item.get(sign + name, 0) for name, weight in SCORE.items()), 3)


def add_owners(items):
    """A fragment belongs to the part or scroll that it composes."""
    for ident, item in items.items():
        if item.get("Frag ID"):
            items[item["Frag ID"]]["Owner"] = ident


def add_scores(items):
    for item in items.values():
        item.settle("GS", score(item))
        item.settle("+GS", score(item, "+"))


def add_products(items, recipes):
    """Prices, enchant values and levels along the recipes, lowest products first."""
    done = set(items) - set(recipes)
    waiting = dict(recipes)
    while waiting:
        ready = [product for product, parts in waiting.items() if done.issuperset(parts)]
        if not ready:
            raise SystemExit(f"recipes in a circle: {sorted(waiting)}")
        for product in ready:
            parts = [items[part] for part in waiting.pop(product)]
            if product not in PRICED_APART:
                items[product].settle("Buy Price", sum(part["Buy Price"] for part in parts))
            items[product].settle("Enhance Value", sum(part["Enhance Value"] for part in parts))
            done.add(product)
            scroll = parts[0]
            if scroll.family == SCROLL:
                scroll.settle("Level Requirement", items[product]["Level Requirement"])


def add_pictures(items, recipes, heroes):
    """A picture for each part and crafted item; a scroll shows that of its product with a mark, a soul stone the
    portrait of its hero."""
    taken = {item.get("Icon") for item in items.values()}
    early = iter([*range(102, 501), *range(507, 520)])
    late = iter(range(520, 542))
    for ident, item in items.items():
        if item.family not in WORN or "Icon" in item:
            continue
        numbers = late if ident > 400 else early
        paths = (f"UI/ITEM/{number}.jpg" for number in numbers if number != ident)
        item["Icon"] = next(path for path in paths if path not in taken)
    for product, parts in recipes.items():
        if items[parts[0]].family == SCROLL:
            items[parts[0]].choose("Icon", items[product]["Icon"].replace(".jpg", "+.jpg"))
    for hero in heroes.values():
        items[int(hero["Soul Stone"])].settle("Icon", hero["Portrait"])
    for ident, item in items.items():
        if item.family not in (FRAGMENT, SCROLL):
            item.choose("Icon", f"UI/ITEM/{ident}.jpg")


def add_lengths(items, recipes, names):
    """How long a name is, in steps that the item browser of the developers filters by."""
    for ident, item in items.items():
        if "length" in items.get(item.get("Frag ID"), ()):
            item.settle("length", items[item["Frag ID"]]["length"] - 4)
        if item.family in WORN:
            item.choose("length", min(5, max(2, round(len(names[ident]) / 4))))
    for product, parts in recipes.items():
        if items[parts[0]].family == SCROLL:
            items[parts[0]].choose("length", min(5, items[product]["length"] + 2))
    for item in items.values():
        if item.family != FRAGMENT:
            item.choose("length", 7 if item.family == SOUL_STONE else 4)


def add_ranks(items, plans, heroes):
    """From which rank and team level on the heroes ask for an item."""
    ranks, levels = {}, {}
    for (hero, rank), wanted in plans.items():
        for ident in set(wanted) - {0}:
            ranks[ident] = min(rank, ranks.get(ident, 12))
            before = heroes[hero]["Levels"][rank - 2] if rank > 1 else 100
            levels[ident] = min(before, levels.get(ident, 100))
    for ident, item in items.items():
        item.choose("Min Rank Requirement", str(ranks.get(ident, 0)))
        if item.get("Owner"):
            continue
        level = item["Level Requirement"]
        item.settle("Display Level", min(level, levels.get(ident, level)) if item.family in WORN else level)


def add_fragments(items):
    """A fragment is its owner, cut into pieces."""
    for owner in [item for item in items.values() if item.get("Frag ID")]:
        piece, count = items[owner["Frag ID"]], owner["Frag Count"]
        if owner["Buy Price"] % count:
            raise SystemExit(f"item {owner['Item_ID']}: its price does not divide by {count}")
        piece.settle("Buy Price", owner["Buy Price"] // count)
        piece.settle("Enhance Value", round(owner["Enhance Value"] / count))
        for column in ("Quality", "Level Requirement", "Icon", "Drop 1", "Drop 2", "Drop 3"):
            piece.settle(column, owner.get(column, 0))
        piece.settle("Display Level", owner["Level Requirement"])
        piece.settle("length", owner["length"] + 4)


def selling_price(item):
    price = item["Buy Price"]
    if item["Item_ID"] in SOLD_FOR_PARTS:
        return price // 5
    if item.family in WORN + (SCROLL, FRAGMENT):
        return price // 2
    if item.family == SOUL_STONE or item.get("Consume Type") in (
        "EQUIP.EXPERIENCE_PILL", "EQUIP.TONIC_PILLS", "EQUIP.ENCHANTING",
    ):
        return price // 5
    return price


def add_rest(items):
    for item in items.values():
        item.settle("Sell Price", selling_price(item))
        item.choose("Max Amount", 999)


def drawn(seed):
    """Dice of its own for each purpose, so that one more draw here moves nothing there."""
    return random.Random(f"items {seed}")
