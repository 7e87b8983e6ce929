"""Writes the battle tables and the campaign.

It reads the tables of units, skills in the catalogue and items, and writes everything that follows from them: skills,
buffs, figures, the strength of monsters, stages, waves, chapters and levels, with their English texts, and the
translations for skills that do what others do. The same input gives the same files. `tablecheck` holds them to their
rules, `campaign` fights every stage.
"""

import buffs
import heroskills
import monsterskills
import progress
import skills as skilltable
import stages
import strength
import tuning
import waves
from describe import describe
from figures import Figures, fixed_figures
from gear import Gear
from tablefile import read_table, spread_translations, write_table, write_texts

# The health of heroes in the arena and like fights, where both sides hit as hard as heroes do.
ARENA_HEALTH = 1.8

# Figures that exist beside those of the units.
CHANGED_FIGURES = {"BB2.cha": "BB.cha", "TBult.cha": "TB.cha"}


def load_catalogue():
    """Units by id, and every skill with its place in the catalogue."""
    units = {int(row["ID"]): row for row in read_table("Unit")}
    entries = {row["Skill Name"]: row for row in read_table("SkillGroup")}
    skills = heroskills.SKILLS + monsterskills.SKILLS
    for skill in skills:
        skill.entry = entries[skill.name]
        skill.group = int(skill.entry["Skill Group ID"])
    return units, sorted(skills, key=lambda skill: skill.group)


def write_skills(units, skills, figures):
    rows, texts = [], {}
    reaches = {}
    powers = tuning.load_heroes()
    for skill in skills:
        unit = units[int(skill.entry["Caster ID"])]
        if skill.group == unit["Basic Skill"]:
            reaches[unit["ID"]] = skill.columns.get("Max Range") or skilltable.REACH[skill.row]
    for skill in skills:
        unit = units[int(skill.entry["Caster ID"])]
        row = skilltable.finish(skill, unit, reaches[unit["ID"]])
        if row.get("Plus Ratio"):
            row["Plus Ratio"] = round(row["Plus Ratio"] * powers.get(unit["ID"], 1), 2)
        texts[row["Description"]] = describe(skill, row, unit["Gender"])
        rows.append(row)
        for action in row.get("Action(s)", []):
            figures[unit["Puppet"]].strike(action, skill.blows(action), skill.length, skill.times)
    write_table("Skill", skilltable.COLUMNS, rows)
    write_table("Buff", buffs.COLUMNS, buffs.table(skills))
    return rows, texts


def write_figures(units, figures):
    """Every figure of a unit, an NPC, a phase or a buff, with the actions that it may be asked for."""
    for unit in units.values():
        figure = figures[unit["Puppet"]]
        if unit["Unit Type"] == "Hero":
            figure.play("Cheer", 1.3)
    for name in ("SNK", "TB", "TBult", "Lancer", "Naga2", "Infernal", "FireElement", "SkeletonWarrior"):
        figures[name + ".cha"].play("Birth", 1.0)
    figures["SilverDragon.cha"].strike("Rage", 1)
    for changed, original in CHANGED_FIGURES.items():
        for action, timing in figures[original].actions.items():
            figures[changed].actions[action] = timing
    for part in ("TitanHead_up.cha", "TitanHead_down.cha"):
        figures[part].actions = {
            "Idle": (1.2, []), "atk2": (1.0, []), "Idle1change2": (1.8, []), "Idle2": (1.2, []), "Death": (1.2, []),
        }
    puppets, durations, blows = figures.tables()
    write_table("Puppet", {"Puppet": "KS", "Resource": "S", "Scale": "N", "ScaleX Inverse": "B", "AniType": "N",
                           "Change Components": "AS"},
                puppets)
    write_table("AnimDuration", {"Cha": "KS", "Action": "KS", "Duration": "N"}, durations)
    write_table("AnimAtkFrame", {"Cha": "KS", "Action": "KS", "Time": "KN", "X": "N", "Y": "N"}, blows)


def write_campaign(units, skills):
    texts = {}
    items = read_table("equip")
    levels = {number: level for number, (_, level) in enumerate(waves.GUARDS, 1)}
    rows = stages.all_stages(texts, items, levels)
    places = {int(skill.entry["Caster ID"]): skill.row for skill in skills if skill.row}
    write_table("Stage", stages.COLUMNS, rows)
    write_table("Battle", waves.COLUMNS, waves.all_waves(rows, waves.Formation(places)))
    write_table("Period", waves.PERIOD_COLUMNS, waves.phases())
    write_table("Raid", stages.RAID_COLUMNS, stages.raids(texts))
    write_table("ActStageGroup", stages.GROUP_COLUMNS, stages.trial_groups(texts))
    write_table("DailyActivity", {"Activity": "KS"}, [])
    write_table("Chapter", progress.CHAPTER_COLUMNS, progress.chapters(texts))
    write_table("PlayerLevel", progress.LEVEL_COLUMNS, progress.player_levels(rows))
    write_table("Levels", progress.HERO_LEVEL_COLUMNS, progress.hero_levels(ARENA_HEALTH))
    write_texts("stages", texts)


def main():
    units, skills = load_catalogue()
    figures = Figures()
    fixed_figures(figures)
    rows, texts = write_skills(units, skills, figures)
    write_texts("battle", texts)
    spread_translations("battle", texts)
    write_figures(units, figures)
    write_table("UnitRank", strength.COLUMNS, strength.table(units, skills, rows, Gear()))
    write_campaign(units, skills)
