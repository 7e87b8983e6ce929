"""The head pictures that a player may wear."""

from units import is_boss

COLUMNS = {
    "Avatar ID": "KN",
    "Picture": "S",
    "Requirement Type": "S",
    "Requirement ID": "N",
    "Requirement Target": "N",
    "Display Rank": "N",
    "Act Type": "S",
}

# The rank at which a hero lends its owner its head.
HERO_RANK = 7
# Monsters lend theirs to players of a level that rises with their id, bosses to the best only.
FIRST_LEVEL, BOSS_LEVEL = 10, 80


def hero(unit):
    return {
        "Avatar ID": unit["ID"],
        "Picture": unit["Portrait"],
        "Requirement Type": "HeroRank",
        "Requirement ID": unit["ID"],
        "Requirement Target": HERO_RANK,
        "Display Rank": 4,
    }


def monster(unit):
    boss = is_boss(unit)
    return {
        "Avatar ID": unit["ID"],
        "Picture": unit["Portrait"],
        "Requirement Type": "PlayerLevel",
        "Requirement Target": BOSS_LEVEL if boss else FIRST_LEVEL + int(unit["ID"]) - 101,
        "Display Rank": 12 if boss else 4,
    }


def make(given, units):
    """The given rows, and one for every other unit that has a head of its own."""
    worn = {row["Picture"] for row in given}
    rows = list(given)
    for unit in units:
        if unit["Portrait"] not in worn:
            worn.add(unit["Portrait"])
            rows.append(hero(unit) if int(unit["ID"]) < 100 else monster(unit))
    return sorted(rows, key=lambda row: int(row["Avatar ID"]))
