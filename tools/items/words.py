"""The text keys of the items, and their English texts."""

from catalogue import FRAGMENT, SCROLL, UNIVERSAL_FRAGMENT
from tablefile import ROOT, read_table

# Items from here on have numbered keys: first that of what is said of them, then that of their name.
NUMBERED = 391
# Two fragments and all but three stones keep a doubled underscore in the key of their name.
DOUBLED = {267, 268}
PLAIN_STONES = {387, 388, 389}

FAMILIES = {
    "EQUIP.PARTS": "Parts",
    "EQUIP.SYNTHETICS": "Crafted Items",
    "EQUIP.REEL": "Scrolls",
    "EQUIP.FRAGMENT": "Fragments",
    "EQUIP.SOUL_STONE": "Soul Stones",
    "EQUIP.CONSUMABLES": "Consumables",
    "equip.2.0.0.108": "Keepsakes",
    "equip.2.0.0.155": "Honors",
    "EQUIP.EXPERIENCE_PILL": "Experience Potions",
    "EQUIP.TONIC_PILLS": "Tonics",
    "EQUIP.ENCHANTING": "Enchanting Materials",
    "EQUIP.GARBAGE": "Trade Goods",
}
GROUPS = {
    "EQUIPCRAFT.SYNTHETIC_FRAGMENTS": "Made of Fragments",
    "EQUIPCRAFT.SPELL": "Spellcraft",
    "DPS": "DPS",
    "EQUIPCRAFT.MEAT": "Protection",
    "EQUIPCRAFT.OTHER": "Other",
    "EQUIPCRAFT.NEED_NOT": "No Group",
    "EQUIPCRAFT.MILK": "Healing Gear",
    "EQUIPCRAFT.SINGLE_PRODUCT": "Single Piece",
    "EQUIPCRAFT.SMALL_PIECES": "Small Pieces",
}
WAYS = {
    "equip.2.0.0.001": "Found in chests.",
    "equip.2.0.0.006": "Traded for other soul stones in the star shop.",
    "equip.2.0.0.008": "Given as an event reward.",
    "STONEDETAIL.THE_HERO_DEBRIS_WILL_NOT_BE_GAINED_FROM_THIS_CROSS_TEMPORARILY":
        "No stage drops this soul stone right now.",
}
# What the small goods say of themselves: key and text.
GOODS = {
    169: ("EQUIP.EAT_IT_TO_GET_60_HERO_EXPERIENCE", "Gives a hero 60 experience."),
    218: ("EQUIP.EAT_IT_TO_GET_300_HERO_EXPERIENCE", "Gives a hero 300 experience."),
    290: ("EQUIP.EAT_IT_TO_GET_1500_HERO_EXPERIENCE", "Gives a hero 1,500 experience."),
    440: ("equip.2.0.0.106", "Gives a hero 7,500 experience."),
    217: ("EQUIP.EAT_IT_TO_RECOVER_12_ENERGY", "A snack worth 12 vitality."),
    289: ("EQUIP.EAT_IT_TO_RESTORE_30_ENERGY", "A meal worth 30 vitality."),
    336: ("EQUIP.EAT_IT_TO_RESTORE_60_ENERGY", "A feast worth 60 vitality."),
    335: ("EQUIP.CAN_REPLACE_ANY_EQUIPMENT_DEBRIS_AND_HEROES_DEBRIS",
          "Stands in for a missing fragment when you craft gear or a scroll from your bag."),
    368: ("EQUIP.ADDS_10_ENCHANT_EXPERIENCE", "Adds 10 enchant experience to a worn item."),
    369: ("EQUIP.ADDS_60_ENCHANT_EXPERIENCE", "Adds 60 enchant experience to a worn item."),
    370: ("EQUIP.ADDS_200_ENCHANT_EXPERIENCE", "Adds 200 enchant experience to a worn item."),
    384: ("EQUIP.SELLS_FOR_2000_GOLD", "Merchants pay 2,000 gold for it."),
    371: ("EQUIP.SELLS_FOR_5000_GOLD", "Merchants pay 5,000 gold for it."),
    372: ("EQUIP.SELLS_FOR_20000_GOLD", "Merchants pay 20,000 gold for it."),
    373: ("EQUIP.SELLS_FOR_50000_GOLD", "Merchants pay 50,000 gold for it."),
    374: ("EQUIP.SELLS_FOR_500000_GOLD", "Merchants pay 500,000 gold for it."),
    390: ("EQUIP.SWEEPS_A_STAGE_ONCE", "Sweeps a stage that you have won with three stars, without a fight."),
    441: ("equip.2.0.0.110", "A keepsake. Only its owner knows what it is worth."),
    468: ("equip.2.0.0.156", "An honor for those who fought well."),
    469: ("equip.2.0.0.156", "An honor for those who fought well."),
    471: ("ACTIVITY.EVERYDAYHAPPY_ITEM_GOLD_USE", "Exchange it for a gold reward during the card event."),
    472: ("ACTIVITY.EVERYDAYHAPPY_ITEM_SILVER_USE", "Exchange it for a silver reward during the card event."),
    473: ("ACTIVITY.EVERYDAYHAPPY_ITEM_COPPER_USE", "Exchange it for a copper reward during the card event."),
    599: ("READEQUIP.GOLD_IS_GENERALLY_CURRENCIES", None),
}
# A second line of the goods that have one.
REMARKS = {
    169: ("EQUIP.TASTES_OF_BERRIES", "Tastes of berries."),
    218: ("EQUIP.SPREAD_IT_THICKLY", "Best spread thickly."),
    290: ("EQUIP.RIPENED_FOR_YEARS", "Ripened for years in a dragon's cave."),
    384: ("EQUIP.NOBODY_KNOWS_WHAT_IT_BELONGED_TO", "Nobody knows what they belonged to."),
    390: ("EQUIP.ONE_TICKET_FOR_EACH_RUN", "One ticket for each run."),
    440: ("equip.2.0.0.105", "Seven courses, seven lessons."),
    441: ("equip.2.0.0.109", "For those who were there from the start."),
}


def serial(number):
    return f"equip.2.0.0.{number:03}"


def numbered_text(ident):
    """The key of what a late item says of itself; that of its name follows it."""
    if 423 <= ident <= 436:
        return serial(2 * (ident - 423) + 71)
    if 437 <= ident <= 439:
        return serial(2 * (ident - 437) + 99)
    if 442 <= ident <= 465:
        return serial(5 * ((ident - 442) // 3) + 115 if ident < 465 else 149)
    return {466: serial(151), 467: serial(153), 470: serial(159)}[ident]


def words_of(key):
    return key.partition(".")[2]


class Words:
    """Gives each item its keys and collects the texts behind them."""

    def __init__(self, items, names, heroes, stones_needed):
        self.items = items
        self.names = {int(row["Item_ID"]): row for row in names}
        self.others = other_texts()
        self.texts = dict(FAMILIES) | GROUPS | WAYS
        self.heroes = heroes
        self.stones_needed = stones_needed

    def say(self, item, column, key, text):
        item.settle(column, key)
        if text:
            self.texts[key] = text

    def name(self, ident, key=None, text=None):
        item = self.items[ident]
        if key:
            item.choose("Name", key)
        self.texts[item["Name"]] = self.others.get(item["Name"], text)

    def text(self, ident):
        return self.texts[self.items[ident]["Name"]]

    def own(self):
        """The texts that no other module has."""
        return {key: text for key, text in self.texts.items() if key not in self.others}

    def give_all(self, recipes):
        for ident, row in self.names.items():
            self.name(ident, row["Name"], row["Text"])
        for product, parts in recipes.items():
            if self.items[parts[0]].family == SCROLL:
                self.scroll(self.items[parts[0]], product)
        for item in self.items.values():
            if item.family == FRAGMENT and item["Item_ID"] != UNIVERSAL_FRAGMENT:
                self.fragment(item)
        for hero in self.heroes.values():
            self.stone(self.items[int(hero["Soul Stone"])], hero)
        for lines, column in ((GOODS, "Description"), (REMARKS, "Comment")):
            for ident, (key, text) in lines.items():
                self.say(self.items[ident], column, key, text)

    def scroll(self, scroll, product):
        ident, made = scroll["Item_ID"], self.text(product)
        key = self.items[product]["Name"]
        self.name(ident, key + "_REEL", f"{made} Scroll")
        if ident < NUMBERED:
            self.say(scroll, "Description", "EQUIP.CAN_BE_SYNTHESIZED_INTO_" + words_of(key), f"The recipe for {made}.")

    def fragment(self, piece):
        ident, owner = piece["Item_ID"], self.items[piece["Owner"]]
        made, count = self.text(piece["Owner"]), owner["Frag Count"]
        key = owner["Name"] + ("__FRAGMENTS_" if ident in DOUBLED else "_FRAGMENTS")
        self.name(ident, key, f"{made} Fragment")
        told = (numbered_text(ident) if ident >= NUMBERED
                else f"EQUIP.COLLECT_{count}_PIECES_" + words_of(owner["Name"]))
        self.say(piece, "Description", told, f"Collect {count} of them to craft {made}.")

    def stone(self, stone, hero):
        ident, name, count = stone["Item_ID"], hero["Text"], self.stones_needed[hero["Stars"]]
        short = hero["Hero_Name"].upper()
        late = ident >= NUMBERED
        key = f"EQUIP.SOUL_STONE_{short}" if ident in PLAIN_STONES else f"EQUIP.SOUL_STONE__{short}_"
        self.name(ident, None if late else key, f"{name}'s Soul Stone")
        told = numbered_text(ident) if late else f"EQUIP.COLLECTION_OF_{count}_SOUL_STONE_{short}"
        self.say(stone, "Description", told, f"Collect {count} of them to summon {name}. More of them add stars.")


def known_heroes():
    """What the catalogue of fighters says of every hero: its shown name, first stars and portrait."""
    texts = other_texts()
    return {
        int(row["ID"]): {"Text": texts[row["Display Name"]], "Stars": int(row["Initial Stars"]),
                         "Portrait": row["Portrait"]}
        for row in read_table("Unit") if row["ID"] < 100
    }


def other_texts():
    """The English texts of all other modules. A key is written in one file only."""
    texts = {}
    for file in sorted((ROOT / "data/language/en-US").glob("*.txt")):
        if file.name != "items.txt":
            for line in file.read_text().splitlines():
                key, sign, text = line.partition(" = ")
                if sign:
                    texts[key] = text
    return texts
