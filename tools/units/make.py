#!/usr/bin/env python3
"""Writes the tables of fighters, their skills, the parts of a boss, and the head pictures of players.

    python3 tools/units/make.py

The files in given/ hold values that are settled; they are copied as they stand. choices.csv and upgrades.py hold
what was decided by hand and may be changed. Everything else is drawn within its rules, the same at every run.
"""

import pathlib
import sys

HERE = pathlib.Path(__file__).resolve().parent
sys.path.append(str(HERE.parent))

import avatars
import skillgroups
import units
from tablefile import read_plain, write_table

NPC_COLUMNS = {
    "ID": "KN",
    "Name": "S",
    "Display Name": "T",
    "Puppet": "S",
    "Position X": "N",
    "Position Y": "N",
    "Collide Radius": "N",
}

if __name__ == "__main__":
    given_skills = read_plain(HERE / "given/SkillGroup.csv")
    fighters = units.make(
        read_plain(HERE / "given/Unit.csv"),
        read_plain(HERE / "choices.csv"),
        {row["Skill Name"] for row in given_skills},
    )
    write_table("Unit", units.COLUMNS, fighters)
    write_table("SkillGroup", skillgroups.COLUMNS, skillgroups.make(given_skills, fighters))
    write_table("NPC", NPC_COLUMNS, read_plain(HERE / "given/NPC.csv"))
    write_table("Avatar", avatars.COLUMNS, avatars.make(read_plain(HERE / "given/Avatar.csv"), fighters))
