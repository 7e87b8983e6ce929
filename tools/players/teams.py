#!/usr/bin/env python3
"""Writes data/tables/Bots.csv and data/tables/PVPTeams.csv: teams of five that suit one another.

Robots of the arena and the measurements of the battle's balance take their heroes from here. A team stands in three
rows like that of a player who knows what he does, and no two teams are alike.
"""
import itertools
import pathlib
import random
import sys

sys.path.append(str(pathlib.Path(__file__).resolve().parents[1]))
from tablefile import read_table, write_table  # noqa: E402

BOTS, RIVALS = 120, 24
# How many fight in the front, in the middle and in the rear.
FORMATIONS = [(2, 1, 2), (1, 2, 2), (2, 2, 1)]
ROWS = ["UNIT.FRONT_ROW", "UNIT.MIDDLE_ROW", "UNIT.REAR_ROW"]


def teams(heroes, dice):
    """Endless teams in which every hero has his turn before anybody comes again."""
    waiting = {row: [] for row in ROWS}
    seen = set()
    for formation in itertools.cycle(FORMATIONS):
        team = []
        for row, count in zip(ROWS, formation):
            while len(set(waiting[row])) < count:
                more = heroes[row][:]
                dice.shuffle(more)
                waiting[row] += more
            for _ in range(count):
                team.append(next(hero for hero in waiting[row] if hero not in team))
                waiting[row].remove(team[-1])
        if frozenset(team) not in seen:
            seen.add(frozenset(team))
            yield team


def main():
    heroes = {row: [int(unit["ID"]) for unit in read_table("Unit")
                    if unit["Unit Type"] == "Hero" and unit["Enable"] and unit["Position Type"] == row]
              for row in ROWS}
    source = teams(heroes, random.Random("teams"))
    columns = [f"Hero ID {place}" for place in range(1, 6)]
    for name, count in (("Bots", BOTS), ("PVPTeams", RIVALS)):
        write_table(name, {"ID": "KN"} | {column: "N" for column in columns},
                    [{"ID": number} | dict(zip(columns, next(source))) for number in range(1, count + 1)])


if __name__ == "__main__":
    main()
