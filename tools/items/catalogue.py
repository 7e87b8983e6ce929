"""The items: a row of items.csv each, and what follows from it. A cell that is filled there stays as it is."""

import pathlib

import stages
from slips import row_of
from tablefile import read_plain

HERE = pathlib.Path(__file__).resolve().parent

PARTS, CRAFTED, SCROLL = "EQUIP.PARTS", "EQUIP.SYNTHETICS", "EQUIP.REEL"
FRAGMENT, SOUL_STONE = "EQUIP.FRAGMENT", "EQUIP.SOUL_STONE"

# What a point of each attribute adds to the score of an item.
SCORE = {
    "STR": 0.9, "AGI": 0.9, "INT": 0.9, "AD": 0.6, "AP": 0.3, "HP": 0.04, "ARM": 2, "ARMP": 4, "MR": 2, "MRI": 4,
    "CRIT": 1.25, "MCRIT": 1.25, "DODG": 1, "HIT": 2, "HEAL": 3, "LFS": 0.6, "CDR": 1.25, "HPS": 0.06, "MPS": 0.15,
    "SILR": 1.5, "SKL": 20, "HPR": 0, "MP": 0, "MPR": 0,
}
COLUMNS = (
    {"Item_ID": "KN", "Name": "T", "Category": "T", "Consume Type": "T", "Description": "T", "Comment": "T",
     "How To Get": "T", "Icon": "S", "Quality": "N"}
    | {sign + name: "N" for sign in ("", "+") for name in ["GS", *SCORE]}
    | {column: "N" for column in (
        "Buy Price", "Sell Price", "Enhance Value", "Enhance Exp", "Level Requirement", "Display Level", "Max Amount",
        "Exp", "Vitality", "Frag ID", "Frag Count", "Drop 1", "Drop 2", "Drop 3", "length")}
    | {"Min Rank Requirement": "S", "Hide": "B", "Invisible": "B", "Max Amount Invisible": "B"}
)
# These stand in items.csv alone: what an item gives, and gains with each level of enchanting; the stages that drop it;
# what it is made of, among which recipes and for how much gold; and the hero whose soul stone it is.
WRITTEN = COLUMNS | {"Gives": "attributes", "Gains": "attributes", "Drops": "ids", "Components": "ids", "Recipes": "T",
                     "Expense": "N", "Hero": "N"}
NEEDED = {
    PARTS: ["Name", "Quality", "Level Requirement", "Gives", "Buy Price", "Enhance Value"],
    CRAFTED: ["Name", "Quality", "Level Requirement", "Gives", "Components"],
    SCROLL: ["Name", "Quality", "Buy Price", "Enhance Value"],
    FRAGMENT: ["Name"],
    SOUL_STONE: ["Name", "Quality", "Buy Price", "Hero"],
    "EQUIP.CONSUMABLES": ["Name", "Quality"],
    "equip.2.0.0.108": ["Name", "Quality"],
    "equip.2.0.0.155": ["Name", "Quality"],
}
# Of how many fragments an item is made, by its quality.
PIECES = {3: 5, 4: 20, 5: 50, 6: 60}


class Item(dict):
    def stop(self, what):
        raise SystemExit(f"{row_of('tools/items/items.csv', self['Item_ID'])}, item {self['Item_ID']}: {what}")

    @property
    def family(self):
        return self["Category"]


def value_of(column, text):
    kind = WRITTEN[column]
    if kind == "ids":
        return [int(word) for word in text.split()]
    if kind == "attributes":
        words = text.split()
        return dict(zip(words[::2], map(float, words[1::2])))
    if kind == "B":
        return text == "yes"
    if "N" not in kind:
        return "" if text == "-" else text
    return float(text) if "." in text else int(text)


def listed(item, column):
    return f'has "{" ".join(map(str, item.get(column, [])))}" as its {column}'


def read_items():
    items = {}
    for row in read_plain(HERE / "items.csv"):
        item = Item({column: value_of(column, text) for column, text in row.items() if text})
        items[item["Item_ID"]] = item
        if lacking := [column for column in NEEDED[item.family] if column not in item]:
            item.stop(f"needs {' and '.join(lacking)}")
    return items


def add_scores(items):
    for item in items.values():
        for sign, column in (("", "Gives"), ("+", "Gains")):
            values = item.get(column, {})
            item.update({sign + name: value for name, value in values.items()})
            item[sign + "GS"] = round(sum(SCORE[name] * value for name, value in values.items()), 3)


def add_pictures(items, heroes):
    for ident, item in items.items():
        if item.family == SOUL_STONE:
            item.setdefault("Icon", heroes[item["Hero"]]["Portrait"])
        elif item.family not in (SCROLL, FRAGMENT):
            item.setdefault("Icon", f"UI/ITEM/{ident}.jpg")


def add_recipes(items):
    """A product is worth its components, so the lowest come first. A scroll goes with what it makes."""
    waiting = {ident: item for ident, item in items.items() if "Components" in item}
    while waiting:
        ready = [item for item in waiting.values() if not waiting.keys() & set(item["Components"])]
        if not ready:
            next(iter(waiting.values())).stop("is needed to make itself")
        for product in ready:
            del waiting[product["Item_ID"]]
            parts = [items.get(part, {}) for part in product["Components"]]
            if len(parts) > 4 or any(part.get("Category") not in (PARTS, CRAFTED, SCROLL) for part in parts):
                product.stop(f"{listed(product, 'Components')}; needs one to four that are gear, or a scroll")
            for column in ("Buy Price", "Enhance Value"):
                product.setdefault(column, sum(part[column] for part in parts))
            if parts[0].family == SCROLL:
                parts[0].setdefault("Level Requirement", product["Level Requirement"])
                parts[0].setdefault("Icon", product["Icon"].replace(".jpg", "+.jpg"))


def add_fragments(items):
    """A fragment is its owner, cut into pieces."""
    for owner in [item for item in items.values() if "Frag ID" in item]:
        piece, count = items.get(owner["Frag ID"], {}), owner.setdefault("Frag Count", PIECES.get(owner["Quality"], 0))
        if piece.get("Category") != FRAGMENT or not count or owner["Buy Price"] % count:
            owner.stop("needs a Frag ID of a fragment, a Quality from 3 and a price that its fragments can share")
        piece.setdefault("Buy Price", owner["Buy Price"] // count)
        piece.setdefault("Enhance Value", round(owner["Enhance Value"] / count))
        for column in ("Quality", "Level Requirement", "Icon", "Drops"):
            if column in owner:
                piece.setdefault(column, owner[column])
    for item in items.values():
        if item.family in (SCROLL, FRAGMENT) and "Icon" not in item:
            item.stop("makes nothing")


def add_needs(items, plans):
    """From which rank and team level on the heroes ask for an item."""
    ranks, levels = {}, {}
    for (hero, rank), (_, wanted) in plans.items():
        before = plans[hero, rank - 1][0] if rank > 1 else 100
        for ident in set(wanted) - {0}:
            ranks[ident] = min(rank, ranks.get(ident, rank))
            levels[ident] = min(before, levels.get(ident, before))
    for ident, item in items.items():
        level = item.setdefault("Level Requirement", 0)
        item.setdefault("Display Level", min(level, levels.get(ident, level)))
        item.setdefault("Min Rank Requirement", str(ranks.get(ident, 0)))


def add_drops(items):
    """Parts and scrolls drop where players can go again, fragments together with what they make."""
    for item in items.values():
        item.update({f"Drop {place}": stage for place, stage in enumerate(sorted(item.get("Drops", [])), 1)})
    loot = stages.loot(items.values())

    def with_room(level):
        free = [stage for stage in loot if len(loot[stage]) < stages.ROOM]
        nearest = sorted(free, key=lambda stage: abs(stages.monster_level(stage) - level))
        return "{}, {} or {}".format(*nearest)

    for item in items.values():
        drops = item.get("Drops", [])
        if len(drops) > 3 or not loot.keys() >= set(drops) or (item.family in (PARTS, SCROLL) and not drops):
            item.stop(f"{listed(item, 'Drops')}; needs one to three stages that give their loot again and again, such "
                      f"as {with_room(item['Level Requirement'])}")
    for stage, given in loot.items():
        if len(given) > stages.ROOM:
            raise SystemExit(f"tools/items/items.csv: stage {stage} has no room for item {max(given)}, but there is "
                             f"some in {with_room(stages.monster_level(stage))}")


def add_rest(items):
    for item in items.values():
        price, use = item.get("Buy Price", 0), item.get("Consume Type")
        if item.family in (PARTS, CRAFTED, SCROLL, FRAGMENT):
            price //= 2
        elif item.family == SOUL_STONE or use in ("EQUIP.EXPERIENCE_PILL", "EQUIP.TONIC_PILLS", "EQUIP.ENCHANTING"):
            price //= 5
        item.setdefault("Sell Price", price)
        item.setdefault("Max Amount", 999)
