#!/usr/bin/env python3
"""Writes the catalogue of items, their recipes and fragments, the rank plans of the heroes, and their texts.

    python3 tools/items/make.py

The files in given/ hold values that are settled: a rule that comes to another value stops the program. Those in
choices/ hold what was decided and may be changed: attributes, prices, recipes, names, and which hero needs what. They
depend on one another, so run `tablecheck items rankplans` after a change. Everything else follows from these, the same
at every run.
"""

import pathlib
import sys

HERE = pathlib.Path(__file__).resolve().parent
sys.path.append(str(HERE.parent))

import catalogue
import sources
import words
from catalogue import COMPOSING_GOLD, COMPOSING_GOLD_LATE, CRAFTING_GOLD, SCORE, UNIVERSAL_FRAGMENT
from tablefile import read_plain, write_table, write_texts

ATTRIBUTES = [*SCORE, "HPR", "MP", "MPR"]
ITEM_COLUMNS = (
    {"Item_ID": "KN", "Name": "T", "Category": "T", "Consume Type": "T", "Description": "T", "Comment": "T",
     "How To Get": "T", "Icon": "S", "Quality": "N"}
    | {sign + name: "N" for sign in ("", "+") for name in ["GS", *ATTRIBUTES]}
    | {column: "N" for column in (
        "Buy Price", "Sell Price", "Enhance Value", "Enhance Exp", "Level Requirement", "Display Level", "Max Amount",
        "Exp", "Vitality", "Frag ID", "Frag Count", "Drop 1", "Drop 2", "Drop 3", "length")}
    | {"Min Rank Requirement": "S", "Hide": "B", "Invisible": "B", "Max Amount Invisible": "B"}
)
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


def recipe_rows(items, recipes, groups):
    rows = []
    for product, item in items.items():
        if product in recipes:
            parts = recipes[product]
            row = {"Category": groups[product], "Components": len(parts), "Expense": CRAFTING_GOLD[item["Quality"]]}
            row |= {f"Component{place}": part for place, part in enumerate(parts, 1)}
        elif item.get("Frag ID"):
            late = item.family == catalogue.PARTS and product > 390
            gold = (COMPOSING_GOLD_LATE if late else COMPOSING_GOLD)[item["Quality"]]
            row = {"Category": "EQUIPCRAFT.SYNTHETIC_FRAGMENTS", "Components": 1, "Component1": item["Frag ID"],
                   "Component1 Count": item["Frag Count"], "Expense": gold}
        else:
            continue
        rows.append({"Item_ID": product, "Itemcraft_Id": len(rows) + 1, "Rank": item["Quality"]} | row)
    return rows


def plan_rows(items, plans, heroes):
    rows = []
    for (hero, rank), wanted in sorted(plans.items()):
        person = heroes[hero]
        named = [items[item] for item in wanted if item]
        row = {"Hero_ID": hero, "Quality": rank, "Hero_Name": person["Hero_Name"], "Type": person["Type"],
               "Desc": person["Hero_Name"] + str(rank), "EquipLevel": rank * 0.2,
               "LvReq": person["Levels"][rank - 1],
               "GS": f"{sum(item['GS'] for item in named):.3f}".rstrip("0").rstrip("."),
               "LV": f"{sum(item['Enhance Value'] for item in named) / 2:g}"}
        for slot, item in enumerate(wanted, 1):
            row[f"Equip{slot} ID"] = item
            row[f"Equip{slot}"] = items[item]["Name"] if item else "0"
        rows.append(row)
    for settled in read_plain(HERE / "given/plans.csv"):
        row = next(row for row in rows if str(row["Hero_ID"]) == settled["Hero_ID"]
                   and str(row["Quality"]) == settled["Quality"])
        if (row["GS"], row["LV"]) != (settled["GS"], settled["LV"]):
            raise SystemExit(f"{row['Desc']}: {row['GS']}, {row['LV']}, not {settled['GS']}, {settled['LV']}")
    return rows


def fragment_rows(recipes, heroes):
    """What pieces make: parts and scrolls, and heroes. A quarter of an item's pieces may be universal ones."""
    rows = [
        {"Product ID": row["Item_ID"], "Fragment ID": row["Component1"], "Fragment Count": row["Component1 Count"],
         "Universal Fragment Count": row["Component1 Count"] // 4, "Expense": row["Expense"]}
        for row in recipes if row["Components"] == 1
    ]
    for hero, person in heroes.items():
        stones, gold = HERO_STARS[person["Stars"]][:2]
        rows.append({"Product ID": hero, "Fragment ID": int(person["Soul Stone"]), "Fragment Count": stones,
                     "Expense": gold})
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
    items = dict(sorted(catalogue.read_items().items()))
    recipes = catalogue.read_lists("recipes", "Components")
    heroes, plans = catalogue.read_heroes(), catalogue.read_plans()
    names = read_plain(HERE / "choices/names.csv")
    for hero, known in words.known_heroes().items():
        heroes[hero] |= known

    catalogue.add_owners(items)
    catalogue.add_scores(items)
    catalogue.add_products(items, recipes)
    catalogue.add_ranks(items, plans, heroes)
    catalogue.add_pictures(items, recipes, heroes)
    sources.add_sources(items, recipes)
    catalogue.add_lengths(items, recipes, {int(row["Item_ID"]): row["Text"] for row in names})
    catalogue.add_fragments(items)
    catalogue.add_rest(items)
    texts = words.Words(items, names, heroes, {stars: values[0] for stars, values in HERO_STARS.items()})
    texts.give_all(recipes)

    crafts = recipe_rows(items, recipes, catalogue.read_groups())
    for item in items.values():
        item.pop("Owner", None)
    write_table("equip", ITEM_COLUMNS, items.values())
    write_table("equipcraft", RECIPE_COLUMNS, crafts)
    write_table("hero_equip", PLAN_COLUMNS, plan_rows(items, plans, heroes))
    write_table("fragment", FRAGMENT_COLUMNS, fragment_rows(crafts, heroes))
    write_small_tables()
    write_texts("items", texts.own())


if __name__ == "__main__":
    main()
