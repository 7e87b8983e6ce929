"""Writes data/tables/Bots.csv and data/tables/PVPTeams.csv: teams of five that suit one another.

Robots of the arena and the measurements of the battle's balance take their heroes from here. A team stands in three
rows like that of a player who knows what he does, and no two teams are alike.
"""
import itertools
import random

from tablefile import read_table, write_table

BOTS, RIVALS = 120, 24
# How many fight in the front, in the middle and in the rear.
FORMATIONS = [(2, 1, 2), (1, 2, 2), (2, 2, 1)]
ROWS = ["UNIT.FRONT_ROW", "UNIT.MIDDLE_ROW", "UNIT.REAR_ROW"]
# The heroes of whom the teams are made. Whoever comes later joins one team in so many.
FIRST = {*range(1, 46)} - {27, 41, 43}
JOINED = 10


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


def join(hero, places, teams):
    """Takes the place of somebody of the same row here and there. Everybody else keeps his team."""
    for team in random.Random(f"teams of {hero}").sample(teams, len(teams) // JOINED):
        team[next(place for place, other in enumerate(team) if places[other] == places[hero])] = hero


def main():
    units = [unit for unit in read_table("Unit") if unit["Unit Type"] == "Hero" and unit["Enable"]]
    places = {int(unit["ID"]): unit["Position Type"] for unit in units}
    source = teams({row: [hero for hero in places if hero in FIRST and places[hero] == row] for row in ROWS},
                   random.Random("teams"))
    columns = [f"Hero ID {place}" for place in range(1, 6)]
    for name, count in (("Bots", BOTS), ("PVPTeams", RIVALS)):
        drawn = list(itertools.islice(source, count))
        for hero in sorted(places.keys() - FIRST):
            join(hero, places, drawn)
        write_table(name, {"ID": "KN"} | {column: "N" for column in columns},
                    [{"ID": number} | dict(zip(columns, team)) for number, team in enumerate(drawn, 1)])
