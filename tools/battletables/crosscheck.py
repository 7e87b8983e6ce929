"""Holds what people write about the campaign and daily sign-in to one another, before any table is made of it."""

import re

import buffs
import foes
import gear
import grounds
import heroskills
import monsterskills
import progress
import signin
import stages
import stagetexts
import waves
from slips import expect, lines_with, row_of, tell
from tablefile import ROOT, read_plain


def line_of(module, name, word):
    return next(iter(lines_with(module.__file__, word, name)), f"tools/battletables/{module.__name__}.py")


def read_fighters():
    """The IDs of all fighters by their names."""
    ids = {}
    for path in ("tools/units/heroes.csv", "tools/units/monsters.csv"):
        for unit in read_plain(ROOT / path):
            if unit["Name"] in ids:
                tell(row_of(path, unit["ID"]), f"{ids[unit['Name']]} is called {unit['Name']}, too")
            ids[unit["Name"]] = int(unit["ID"])
    return ids


def references():
    """What the sources speak of: a module, the name of a list there, its words, what they are, and all of these."""
    names = read_fighters()
    ids = list(names.values())
    items = [int(item["Item_ID"]) for item in read_plain(ROOT / "tools/items/items.csv")]
    campaign = range(1, stages.LAST[-1] + 1)
    with_loot = [*stages.KEY_STAGES, *stages.ELITE_STAGES]
    lights = re.findall(r'^      {"(\w+)"', (ROOT / "src/engine/art/land.cpp").read_text(), re.MULTILINE)
    return [
        (gear, "KEPT", gear.KEPT, "an attribute", buffs.ATTRIBUTES),
        (foes, "KINDS", foes.KINDS, "a stage of the campaign", campaign),
        (foes, "KINDS", " ".join(foes.KINDS.values()).split(), "a fighter in tools/units", names),
        (foes, "GUESTS", foes.GUESTS.values(), "a fighter in tools/units", names),
        (waves, "VILLAINS", waves.VILLAINS, "the ID of a fighter", ids),
        (waves, "EXTRA_VILLAINS", waves.EXTRA_VILLAINS, "a stage of the campaign", campaign),
        (waves, "EXTRA_VILLAINS", waves.EXTRA_VILLAINS.values(), "the ID of a fighter", ids),
        (waves, "RAID_BOSSES", waves.RAID_BOSSES, "the ID of a fighter", ids),
        (waves, "OPENING_ENEMIES", waves.OPENING_ENEMIES, "the ID of a fighter", ids),
        (waves, "GUARDS", [unit for unit, _ in waves.GUARDS], "the ID of a guard in GUARD_FAMILIES",
         sum(waves.GUARD_FAMILIES, [])),
        (waves, "GUARD_FAMILIES", sum(waves.GUARD_FAMILIES, []), "the ID of a fighter", ids),
        (waves, "TRIAL_KINDS", sum(waves.TRIAL_KINDS.values(), []), "the ID of a fighter", ids),
        (stages, "KEY_STAGES", stages.KEY_STAGES, "a stage of the campaign", campaign),
        (stages, "HERO_REWARDS", stages.HERO_REWARDS, "a key stage or an elite stage", with_loot),
        (stages, "HERO_REWARDS", stages.HERO_REWARDS.values(), "the ID of a hero", [id for id in ids if id < 100]),
        (stages, "POTIONS", stages.POTIONS, "a key stage or an elite stage", with_loot),
        (stages, "POTIONS", stages.POTIONS.values(), "the ID of an item", items),
        (stages, "EXPERIENCE_ITEMS", stages.EXPERIENCE_ITEMS, "the ID of an item", items),
        (stages, "GROUP_REWARDS", sum(stages.GROUP_REWARDS.values(), []), "the ID of an item", items),
        (stages, "GROUP_DAYS", sum(stages.GROUP_DAYS.values(), []), "a day", stages.DAYS),
        *((module, name, getattr(module, name), "a trial of stagetexts.py", stagetexts.TRIALS) for module, name in (
            (grounds, "TRIALS"), (waves, "TRIAL_KINDS"), (stages, "GROUP_REWARDS"), (stages, "GROUP_DAYS"))),
        (signin, "HEROES", signin.HEROES, "the ID of a hero", [id for id in ids if id < 100]),
        (stages, "RAID_LOOT", stages.RAID_LOOT, "the ID of an item", items),
        *((grounds, name, "_".join(places).split("_"), "a place or a light in src/engine/art/land.cpp", lights)
          for name, places in {
              "CHAPTERS": sum(grounds.CHAPTERS.values(), []), "TRIALS": grounds.TRIALS.values(),
              "OPENING": [grounds.OPENING], "ARENA": [grounds.ARENA], "CRUSADE": grounds.CRUSADE,
              "MINES": grounds.MINES}.items()),
    ]


def check_order():
    """Chapters and their stages follow one another, and each key stage has a villain."""
    for module, name in ((progress, "UNLOCK"), (progress, "AREAS"), (stages, "LAST"), (stages, "KEY_STAGES"),
                         (foes, "KINDS")):
        numbers = list(getattr(module, name))
        for before, number in zip(numbers, numbers[1:]):
            if number <= before:
                tell(line_of(module, name, before), f"{number} follows {before} in {name}, but these numbers rise")
    if len(waves.VILLAINS) != len(stages.KEY_STAGES):
        tell(line_of(waves, "VILLAINS", waves.VILLAINS[0]),
             f"there are {len(waves.VILLAINS)} VILLAINS for {len(stages.KEY_STAGES)} key stages")


def check_names():
    """Each stage has a name of its own, and each key stage a story."""
    first, known = 1, {}
    for chapter, last in enumerate(stages.LAST, 1):
        names = stagetexts.NAMES.get(chapter, [])
        if len(names) != last + 1 - first:
            tell(line_of(stagetexts, "NAMES", chapter),
                 f"chapter {chapter} has {len(names)} names for {last + 1 - first} stages"
                 + "; is a comma missing between two of them?" * (len(names) < last + 1 - first))
            return
        for stage, name in enumerate(names, first):
            told = isinstance(name, tuple)
            title = name[0] if told else name
            if known.setdefault(title, stage) != stage:
                tell(line_of(stagetexts, "NAMES", title), f'stages {known[title]} and {stage} are both "{title}"')
            if told != (stage in stages.KEY_STAGES):
                tell(line_of(stagetexts, "NAMES", title),
                     f"stage {stage} has {'a' if told else 'no'} story, but KEY_STAGES in stages.py "
                     f"{'lacks' if told else 'has'} it")
        first = last + 1


def check_companies():
    """Somebody of each company meets the heroes in front, and each kind stands there once."""
    fronts = {skill.caster for skill in heroskills.SKILLS + monsterskills.SKILLS if skill.row == "front"}
    for stage, kinds in foes.KINDS.items():
        names = kinds.split()
        if not fronts & set(names):
            tell(line_of(foes, "KINDS", stage), f"nobody of {kinds} fights in the front row")
        for name in set(names):
            if names.count(name) > 1:
                tell(line_of(foes, "KINDS", stage), f"{name} stands there twice")


def main():
    for module, name, words, what, known in references():
        for word in words:
            if word not in known:
                expect(line_of(module, name, word), word, what, known)
    check_order()
    check_names()
    check_companies()
