"""Writes the tables of fighters, their skills, the parts of a boss, and the head pictures of players.

A fighter is a row of heroes.csv or monsters.csv; what an empty cell means says units.py. Its skills stand in
tools/battletables/heroskills.py and monsterskills.py. What people have chosen stands in given/. A hero draws the
numbers that he lacks there by dice of his own, the same at every run, so that nobody changes when another one joins.
"""

import pathlib

import avatars
import heroskills
import monsterskills
import skillgroups
import units
from tablefile import read_plain, write_table

HERE = pathlib.Path(__file__).resolve().parent

NPC_COLUMNS = {
    "ID": "KN",
    "Name": "S",
    "Display Name": "T",
    "Puppet": "S",
    "Position X": "N",
    "Position Y": "N",
    "Collide Radius": "N",
}


def main():
    skills = heroskills.SKILLS + monsterskills.SKILLS
    fighters = units.make(*(read_plain(HERE / f"{name}.csv") for name in ("heroes", "monsters", "given/numbers")))
    write_table("SkillGroup", skillgroups.COLUMNS, skillgroups.make(skills, fighters))
    write_table("Unit", units.COLUMNS, fighters)
    write_table("NPC", NPC_COLUMNS, read_plain(HERE / "given/NPC.csv"))
    write_table("Avatar", avatars.COLUMNS, avatars.make(read_plain(HERE / "given/Avatar.csv"), fighters))
