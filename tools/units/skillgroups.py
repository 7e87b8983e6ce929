"""The catalogue of skills: one row for every caster and slot, made of what heroskills.py and monsterskills.py say."""

from slips import expect, tell
from upgrades import upgrade_texts

COLUMNS = {
    "Caster ID": "KN",
    "Slot": "KN",
    "Caster Name": "S",
    "Hero Type": "S",
    "Skill Group ID": "N",
    "Skill Name": "S",
    "Display Name": "T",
    "Icon": "S",
    "Unlock": "N",
    "Unlock For Monster": "N",
    "Init Level": "N",
    "Priority": "N",
    "CD": "N",
    "Interruptable": "B",
    "Awake": "B",
    "Hide On Card": "B",
    "Skill Tags": "AS",
    "Levelup GS": "N",
    "Basic Growth": "N",
    "Ratio": "N",
    "MAX VALUE": "N",
}
for n in range(1, 5):
    COLUMNS |= {
        f"Growth {n} Field": "S",
        f"Growth {n} Value": "N",
        f"Growth {n} Multiplier": "N",
        f"Growth {n} Popup": "T",
        f"Growth {n} Summary": "T",
    }

# What follows from the end of a hero's skill's name: the last digit of its number, and its columns.
HERO_SKILLS = {
    "ult": (0, {"Priority": 3, "Interruptable": False}),
    "atk": (1, {"CD": 3, "Icon": "UI/ITEM/s10.jpg", "Display Name": "SKILL.MELEE_ATTACK", "Ratio": 1}),
    "atk2": (2, {"Priority": 2}),
    "atk3": (3, {"Priority": 1}),
    "pasv": (4, {}),
    "pasv2": (4, {}),
    "atk4": (4, {}),
    "awake": (5, {
        "Priority": 4, "Icon": "UI/ITEM/s15.jpg", "Display Name": "SkillGroup.2.0.1.001", "Awake": True,
        "Hide On Card": True, "Levelup GS": 3,
    }),
}
# What an awakening skill grows by that does nothing yet.
DORMANT = [("Basic Num", 0, 1, [])]

# The rank and the level at which a hero learns the skill of a slot.
LEARNT = {2: (2, 1), 3: (4, 21), 4: (7, 41), 6: (1, 61)}

# The level at which the score of a skill is taken.
TOP_LEVEL = 100

# The first monsters tell a ratio although nothing grows.
WITH_RATIO = range(101, 129)


# Where the basic attack of a hero stands.
BASIC_SLOT = 5

# Of how many skills of a hero players read what one more level brings.
SHOWN = 4


def hero_defaults(hero, ending, slot):
    digit, columns = HERO_SKILLS.get(ending, (0, {}))
    group = 10 * int(hero["ID"]) + digit
    rank, level = LEARNT.get(slot, (1, 1))
    return {
        "Slot": slot,
        "Skill Group ID": group,
        "Unlock": rank,
        "Unlock For Monster": rank,
        "Init Level": level,
        "Priority": 0,
    } | columns


def monster_defaults(monster, ending):
    """A monster's basic attack stands in slot 5, its second skill in slot 4, and so on; the later come first."""
    number = int(ending.removeprefix("atk") or 1) if ending.startswith("atk") else 1
    return {
        "Slot": 6 - number,
        "Skill Group ID": 100 * int(monster["ID"]) + number,
        "Icon": "UI/ITEM/s10.jpg",
        "Unlock": 1,
        "Unlock For Monster": 1,
        "Init Level": 1,
        "Priority": number,
        "CD": 3 if number == 1 else 6,
        "MAX VALUE": 0,
    } | ({"Ratio": 1} if int(monster["ID"]) in WITH_RATIO else {})


def entry(skill, unit, place):
    """The row of a skill, the one at that place among its caster's: what the skill says, and defaults for the rest."""
    ending = skill.name.rsplit("_", 1)[1]
    row = {"Interruptable": True, "Levelup GS": 4, "source": skill.source}
    row |= hero_defaults(unit, ending, place) if int(unit["ID"]) < 100 else monster_defaults(unit, ending)
    row |= {
        "Caster ID": unit["ID"],
        "Caster Name": unit["Name"],
        "Hero Type": unit["Main Attrib"],
        "Skill Name": skill.name,
    } | skill.listed
    growth = skill.growth
    if ending == "awake" and not growth:
        growth = DORMANT
        row["Hero Type"] = "STR"
    row.setdefault("Icon", f"UI/ITEM/s{row['Skill Group ID']}.jpg")
    for n, (field, value, multiplier, texts) in enumerate(growth, 1):
        popup, summary = texts or upgrade_texts(skill, field, value, multiplier)
        if int(unit["ID"]) < 100 and place <= SHOWN and n == 1 and not popup:
            tell(skill.source, f"no usual words tell what one more level of {skill.name} brings; name the keys of two "
                               "texts behind the number, as other skills do")
        cells = {"Field": field, "Value": value, "Multiplier": multiplier, "Popup": popup, "Summary": summary}
        row |= {f"Growth {n} {name}": cell for name, cell in cells.items()}
    fill_scores(row)
    return row


def fill_scores(row):
    """The three numbers that only describe the growth: a base, its share, and what it comes to at the top."""
    growth = abs(row.get("Growth 1 Value", 0))
    ratio = row.setdefault("Ratio", 1 if growth else 0)
    row.setdefault("Basic Growth", growth / ratio if ratio else 0)
    row.setdefault("MAX VALUE", growth * TOP_LEVEL)


def make(skills, units):
    """The rows of all skills, those of a hero in the order of their slots. Tells units their basic attacks."""
    casters = {unit["Name"]: unit for unit in units}
    places = dict.fromkeys(casters, 0)
    rows, known = [], {}
    for skill in skills:
        if not expect(skill.source, skill.caster, "a fighter in tools/units", casters):
            continue
        places[skill.caster] += 1
        row = entry(skill, casters[skill.caster], places[skill.caster])
        for what in ("Skill Name", "Skill Group ID", "Slot"):
            first = known.setdefault((what, row[what], skill.caster if what == "Slot" else ""), skill.source)
            if first != skill.source:
                tell(skill.source, f'{skill.name} has the same {what}, "{row[what]}", as the skill in {first}')
                break
        if skill.row:
            casters[skill.caster]["Basic Skill"] = row["Skill Group ID"]
            if row["Slot"] != BASIC_SLOT and int(row["Caster ID"]) < 100:
                tell(skill.source, f"{skill.name} is skill {row['Slot']} of {skill.caster}, but a basic attack is the "
                                   "fifth, behind the ultimate and three more")
        rows.append(row)
    for name, unit in casters.items():
        if "Basic Skill" not in unit:
            source = "heroskills" if int(unit["ID"]) < 100 else "monsterskills"
            tell(f"tools/battletables/{source}.py",
                 f'{name} lacks a basic attack, such as basic("{name}_atk", "front")')
    return sorted(rows, key=lambda row: (int(row["Caster ID"]), row["Slot"]))
