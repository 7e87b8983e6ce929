"""Writes data/tables/GuildAvatar.csv: the icons that a guild may choose from.

Guilds are stored with the number of their icon, so an icon keeps its place: new ones go to the end.
"""
import re

from tablefile import read_table, write_table

# What is worn or used up shows a picture of its own. Later items came after the guilds.
SHOWN, LAST_ITEM = ("EQUIP.PARTS", "EQUIP.SYNTHETICS", "EQUIP.CONSUMABLES"), 384
# The skills of the first heroes, and those that followed them.
LAST_SKILL = 372
LATER_SKILLS = [454, 375, 380, 382, 383, 384, 403, 442, 450, 452, 453]
LEFT_OUT = {253, 254}
NAMES = {23: "BATTLE.SILENCE"}


def items():
    return [(item["Name"], item["Icon"]) for item in read_table("equip")
            if item["Category"] in SHOWN and item["Item_ID"] <= LAST_ITEM]


def skills():
    names = {}
    for skill in read_table("SkillGroup"):
        number = int(re.search(r"s(\d+)\.jpg", skill["Icon"])[1])
        if skill["Caster ID"] < 100 and 1 <= skill["Slot"] <= 4:
            names.setdefault(number, skill["Display Name"])
    chosen = [number for number in sorted(names) if number <= LAST_SKILL and number not in LEFT_OUT]
    return [(NAMES.get(number, names[number]), f"UI/ITEM/s{number}.jpg") for number in chosen + LATER_SKILLS]


def main():
    icons = items() + skills() + [("GUILDAVATAR.CHISTMAS", "UI/ITEM/Item_Christmas.jpg")]
    write_table("GuildAvatar", {"Avatar ID": "KN", "Chinese Name": "T", "Picture": "S"},
                [{"Avatar ID": place, "Chinese Name": name, "Picture": picture}
                 for place, (name, picture) in enumerate(icons, 1)])
