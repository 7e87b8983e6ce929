"""Writes data/tables/DailyLoginReward.csv: the rewards of daily sign-in, month after month.

Every month offers one hero, whose soul stones return on fixed visits, and between them diamonds and useful
things. On some visits players from a VIP level on get the reward twice.
"""
import calendar

from tablefile import read_table, write_table

FIRST_YEAR, LAST_YEAR = 2025, 2035

# A month offers the next one of these heroes.
HEROES = [3, 5, 12, 9, 14, 10, 24, 17, 7, 33, 4, 31]

# Visit: kind, item, amount, VIP level that gets it twice.
VISITS = {
    1: ("Item", 169, 5, 0), 2: ("Diamond", 0, 20, 1), 3: ("Item", 218, 2, 0), 4: ("Item", 368, 5, 0),
    5: ("stone", 0, 3, 2), 6: ("Item", 390, 10, 0), 7: ("Diamond", 0, 50, 3), 8: ("Item", 218, 3, 0),
    9: ("Item", 384, 5, 0), 10: ("stone", 0, 3, 4), 11: ("Item", 371, 5, 0), 12: ("Diamond", 0, 30, 1),
    13: ("Item", 290, 1, 0), 14: ("Item", 369, 3, 5), 15: ("stone", 0, 5, 6), 16: ("Item", 169, 10, 0),
    17: ("Diamond", 0, 30, 0), 18: ("Item", 390, 10, 2), 19: ("Item", 290, 1, 0), 20: ("stone", 0, 5, 7),
    21: ("Diamond", 0, 60, 3), 22: ("Item", 218, 5, 0), 23: ("Item", 372, 3, 0), 24: ("Item", 335, 1, 8),
    25: ("stone", 0, 6, 4), 26: ("Diamond", 0, 40, 0), 27: ("Item", 290, 2, 0), 28: ("hero", 0, 1, 0),
    29: ("Item", 370, 1, 0), 30: ("Diamond", 0, 80, 5), 31: ("stone", 0, 6, 0),
}


COLUMNS = {"Year": "KN", "Month": "KN", "Visit": "KN", "Reward Type": "S", "Reward ID": "N",
           "Reward Amount": "N", "Double Reward VIP Level": "N"}


def row(year, month, visit, hero, stones):
    kind, item, amount, vip = VISITS[visit]
    if kind == "stone":
        kind, item = "Item", stones[hero]
    elif kind == "hero":
        kind, item = "Hero", hero
    return dict(zip(COLUMNS, (year, month, visit, kind, item, amount, vip)))


def main():
    products = read_table("fragment")
    stones = {int(entry["Product ID"]): int(entry["Fragment ID"]) for entry in products}
    months = [(year, month) for year in range(FIRST_YEAR, LAST_YEAR + 1) for month in range(1, 13)]
    write_table("DailyLoginReward", COLUMNS, [
        row(year, month, visit, HEROES[place % len(HEROES)], stones)
        for place, (year, month) in enumerate(months)
        for visit in range(1, calendar.monthrange(year, month)[1] + 1)])
