"""Writes the items, their recipes and fragments, and the rank plans of the heroes.

An item is a row of items.csv, the six that a hero needs at a rank a row of plans.csv. Everything else follows from
these, as catalogue.py says. The same input gives the same tables.
"""

import pathlib
import random

import catalogue
from slips import row_of
from tablefile import read_plain, read_table, write_table

HERE = pathlib.Path(__file__).resolve().parent

RECIPE_COLUMNS = (
    {"Item_ID": "KN", "Itemcraft_Id": "N", "Category": "T", "Rank": "N", "Components": "N"}
    | {f"Component{place}": "N" for place in range(1, 5)}
    | {f"Component{place} Count": "N" for place in range(1, 5)}
    | {"Expense": "N"}
)
# "Equip1" to "Equip6" repeat the keys of the item names, or say "0".
PLAN_COLUMNS = (
    {"Hero_ID": "KN", "Quality": "KN", "Hero_Name": "S", "Desc": "S", "Type": "T"}
    | {f"Equip{slot} ID": "N" for slot in range(1, 7)}
    | {f"Equip{slot}": "S" for slot in range(1, 7)}
    | {f"Init{slot} ID": "N" for slot in range(1, 7)}
    | {"LvReq": "N", "LV": "S", "GS": "S", "EquipLevel": "N"}
)
FRAGMENT_COLUMNS = {"Product ID": "KN", "Fragment ID": "N", "Fragment Count": "N", "Universal Fragment ID": "N",
                    "Universal Fragment Count": "N", "Expense": "N"}
UNIVERSAL_FRAGMENT = 335
RANKS = 12

# What it takes to make an item of each quality, of other items and of fragments.
CRAFTING_GOLD = {1: 300, 2: 1200, 3: 5000, 4: 18000, 5: 36000, 6: 72000}
COMPOSING_GOLD = {3: 1500, 4: 6000, 5: 15000, 6: 10000}
# Enchant experience for each level, by quality, and what a point of it costs in gold. White items stay as they are.
ENCHANTING = {
    1: ([], 0),
    2: ([20, 40], 100),
    3: ([40, 80, 160], 150),
    4: ([80, 150, 250, 420], 200),
    5: ([100, 200, 350, 500, 800], 250),
    6: ([120, 220, 380, 530, 750], 300),
}
# By stars: stones and gold to summon a hero that begins with them, stones and gold to reach them, and the stones
# that a hero becomes whom the player has already. Draws tell such a hero by this number of stones.
HERO_STARS = {
    1: (10, 10000, 0, 0, 8),
    2: (30, 50000, 20, 40000, 18),
    3: (80, 200000, 50, 150000, 36),
    4: (180, 500000, 100, 300000, 72),
    5: (330, 1300000, 150, 800000, 144),
}


def read_plans(items, heroes):
    """By hero and rank: the level from which its six items can be worn, and those items. Whoever has no plan of his own
    dresses like an earlier hero of his main attribute, by dice of his own."""
    found = {(row["Hero_ID"], row["Quality"]): row["Items"].split() for row in read_plain(HERE / "plans.csv")}
    gear = {str(ident): ident for ident, item in items.items() if item.family in (catalogue.PARTS, catalogue.CRAFTED)}
    plans = {}
    for hero, unit in sorted(heroes.items()):
        if (str(hero), "1") not in found:
            alike = [other for other in heroes if other < hero and heroes[other]["Main Attrib"] == unit["Main Attrib"]]
            other = random.Random(unit["Name"]).choice(alike)
            plans |= {(hero, rank): plans[other, rank] for rank in range(1, RANKS + 1)}
            continue
        level = 0
        for rank in range(1, RANKS + 1):
            named = found.get((str(hero), str(rank)), [])
            if len(named) != 6 or not set(named) <= gear.keys() | {"0"}:
                line = row_of("tools/items/plans.csv", hero, rank)
                raise SystemExit(f'{line}: hero {hero} has "{" ".join(named)}" at rank {rank}, but needs six that are '
                                 "gear, or 0")
            worn = [gear.get(item, 0) for item in named]
            level = max([level, *(items[item]["Level Requirement"] for item in worn if item)])
            plans[hero, rank] = level, worn
    return plans


def recipe_rows(items):
    rows = []
    for product, item in items.items():
        quality = item["Quality"]
        if parts := item.get("Components"):
            row = {"Category": item.get("Recipes", "EQUIPCRAFT.OTHER"), "Components": len(parts),
                   "Expense": CRAFTING_GOLD[quality]}
            row |= {f"Component{place}": part for place, part in enumerate(parts, 1)}
        elif item.get("Frag ID"):
            row = {"Category": "EQUIPCRAFT.SYNTHETIC_FRAGMENTS", "Components": 1, "Component1": item["Frag ID"],
                   "Component1 Count": item["Frag Count"], "Expense": item.get("Expense", COMPOSING_GOLD[quality])}
        else:
            continue
        rows.append({"Item_ID": product, "Itemcraft_Id": len(rows) + 1, "Rank": quality} | row)
    return rows


def plan_rows(items, plans, heroes):
    rows = []
    for (hero, rank), (level, wanted) in plans.items():
        # One name has always stood in capitals here.
        name = "MED" if hero == 16 else heroes[hero]["Name"]
        named = [items[item] for item in wanted if item]
        row = {"Hero_ID": hero, "Quality": rank, "Hero_Name": name, "Desc": f"{name}{rank}",
               "Type": heroes[hero]["Hero Type"], "EquipLevel": rank * 0.2, "LvReq": level,
               "GS": f"{sum(item['GS'] for item in named):.3f}".rstrip("0").rstrip("."),
               "LV": f"{sum(item['Enhance Value'] for item in named) / 2:g}"}
        for slot, item in enumerate(wanted, 1):
            row[f"Equip{slot} ID"] = item
            row[f"Equip{slot}"] = items[item]["Name"] if item else "0"
        rows.append(row)
    return rows


def fragment_rows(items, recipes, heroes):
    """What pieces make: parts and scrolls, and heroes. A quarter of an item's pieces may be universal ones."""
    rows = [
        {"Product ID": row["Item_ID"], "Fragment ID": row["Component1"], "Fragment Count": row["Component1 Count"],
         "Universal Fragment Count": row["Component1 Count"] // 4, "Expense": row["Expense"]}
        for row in recipes if row["Components"] == 1
    ]
    stones = {item["Hero"]: stone for stone, item in items.items() if "Hero" in item}
    for hero, unit in heroes.items():
        if hero not in stones:
            raise SystemExit(f"tools/items/items.csv: no soul stone has {hero}, {unit['Name']}, as its Hero")
        count, gold = HERO_STARS[unit["Initial Stars"]][:2]
        rows.append({"Product ID": hero, "Fragment ID": stones[hero], "Fragment Count": count, "Expense": gold})
    return sorted((row | {"Universal Fragment ID": UNIVERSAL_FRAGMENT} for row in rows),
                  key=lambda row: row["Product ID"])


def write_small_tables():
    levels = [f"Price {level}" for level in range(1, 6)]
    write_table("enhancement", {"Quality": "KN", "Max Level": "N"} | {level: "N" for level in levels}
                | {"Unit Price": "N", "One-Click Unit Price": "N"},
                [{"Quality": quality, "Max Level": len(prices), "Unit Price": gold,
                  "One-Click Unit Price": 1 if prices else 0} | dict(zip(levels, prices))
                 for quality, (prices, gold) in ENCHANTING.items()])
    columns = ["Summon Fragments", "Summon Price", "Upgrade Fragments", "Upgrade Price", "Convert Fragments"]
    write_table("HeroStars", {"Stars": "KN"} | {column: "N" for column in columns},
                [{"Stars": stars} | dict(zip(columns, values)) for stars, values in HERO_STARS.items()])


def main():
    heroes = {int(unit["ID"]): unit for unit in read_table("Unit") if unit["ID"] < 100}
    items = catalogue.read_items()
    catalogue.add_scores(items)
    catalogue.add_pictures(items, heroes)
    catalogue.add_recipes(items)
    catalogue.add_fragments(items)
    plans = read_plans(items, heroes)
    catalogue.add_needs(items, plans)
    catalogue.add_drops(items)
    catalogue.add_rest(items)

    recipes = recipe_rows(items)
    write_table("equip", catalogue.COLUMNS,
                [{column: item.get(column) for column in catalogue.COLUMNS} for item in items.values()])
    write_table("equipcraft", RECIPE_COLUMNS, recipes)
    write_table("hero_equip", PLAN_COLUMNS, plan_rows(items, plans, heroes))
    write_table("fragment", FRAGMENT_COLUMNS, fragment_rows(items, recipes, heroes))
    write_small_tables()
