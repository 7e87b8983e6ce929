"""Skills: one template for all of them, and the rows that come of it.

A skill is written down once, in heroskills.py or monsterskills.py, by what it does and how it is learnt. This module
turns it into its row of the `Skill` table; tools/units/skillgroups.py makes its row of the catalogue.
"""

import inspect
import re

import buffs
from cells import rule_of, written_rules
from slips import expect, here, tell
from tablefile import ROOT, shown

COLUMNS = {
    "Skill Group ID": "KN",
    "Level": "KN",
    "Description": "T",
    "Active Type": "S",
    "Manual": "B",
    "Passive Attr": "S",
    "Action(s)": "AS",
    "Init CD": "N",
    "Global CD": "N",
    "Cost MP": "N",
    "Gain MP": "N",
    "Max Range": "N",
    "Min Range": "N",
    "Outside Screen": "B",
    "No Speeder": "B",
    "Target Type": "S",
    "Target Camp": "N",
    "Affected Camp": "N",
    "Damage Type": "S",
    "Plus Attr": "S",
    "Plus Ratio": "N",
    "Basic Num": "N",
    "Affect MP": "B",
    "No Dodge": "B",
    "CRIT%": "N",
    "LFS%": "N",
    "Knock Up": "N",
    "Knock Back": "N",
    "Track Type": "S",
    "AOE Origin": "S",
    "AOE Shape": "S",
    "Shape Arg1": "N",
    "Shape Arg2": "N",
    "X Shift": "N",
    "Move Forward": "N",
    "Buff ID": "N",
    "Launch Effect": "S",
    "Point Effect": "S",
    "Point Zorder": "N",
    "Impact Effect": "S",
    "Impact Zorder": "N",
    "Tile Art": "S",
    "Tile Distance": "N",
    "Tile XY Speed": "N",
    "Tile Z Speed": "N",
    "Tile Gravity": "N",
    "Tile OTT Height": "N",
    "Tile Piercing": "B",
    "Aim Target": "B",
    "Chain Jumps": "N",
    "Chain Gap": "N",
    "Chain Effect": "S",
} | {f"Script Arg{n}": "N" for n in range(1, 7)}

# Basic attack ranges of the three rows of a formation. Two who meet both walk up to 30 units in a tick, so the
# front row must reach further than a body is wide, or it would stand inside its foes.
REACH = {"front": 110, "middle": 200, "rear": 320}

# The mana that a cast brings its caster, over all its blows.
BASIC_MANA = 90
SKILL_MANA = 60

# How many times its growth a skill is worth at its first level, so that it tells from the start.
FIRST_LEVEL = 10

# How many blows a figure has time for in one action.
MOST_BLOWS = 12

# What these columns may hold, whatever stands in the others.
RULES = {column: rule_of(words) for column, words, condition in written_rules()["data/tables/Skill.csv"][1]
         if not condition and column != "Basic Num"}


class Skill:
    """What a skill does: its columns, given in parts (harm, area, missile) and by name.

    Its name is that of its `caster`, and the action that it is cast with.
    `say` is the first sentence of its description, what it does follows from the columns; `text` replaces both.
    `hits` is the number of its blows, `row` the place in the formation that a basic attack is made for.
    `cd` is the number of seconds between two casts; of two skills that are ready, that of the higher `priority` is
    cast. `title` is the key of its name, `group` its number. `grows` lists what its level adds to which column, as
    (column, number), with a third figure where players are shown a multiple of it. The words for what one more level
    brings follow from the column; where they don't, the keys of two texts stand at the end: of the line that floats up
    when the level is bought, and of the one in the description. `listed` holds other columns of the catalogue. What is
    not said follows from the name; see tools/units/skillgroups.py.
    """

    def __init__(self, name, say="", *parts, text="", kind="active", buff=None, actions=None, hits=1, length=None,
                 times=None, row=None, caster=None, title=None, cd=None, priority=None, tags=None, group=None,
                 grows=(), listed=None, **columns):
        self.name = name
        self.source = here()
        self.caster = caster or name.split("_")[0]
        said = {"Display Name": title, "CD": cd, "Priority": priority, "Skill Tags": tags, "Skill Group ID": group}
        self.listed = {column: value for column, value in said.items() if value is not None} | (listed or {})
        self.growth = list(map(self.growth_of, grows))
        self.say = say
        self.text = text
        self.kind = kind
        self.buff = buff
        self.actions = actions
        self.hits = hits
        self.length = length
        self.times = times
        self.row = row
        self.columns = {column: value for part in parts for column, value in part.items()} | columns
        self.check()
        # Filled from the catalogue of skills.
        self.group = 0
        self.entry = None

    def growth_of(self, entry):
        """What a level adds: the column, the number, its multiple that players see, and the texts that tell of it."""
        if not re.fullmatch("tnn?(tt)?", "".join("t" if isinstance(part, str) else "n" for part in entry)):
            tell(self.source, f'grows={entry!r} should be a list of entries like ("Basic Num", 12) or ("HPR", 8, 4, '
                              '"POPUP", "SUMMARY")')
            return "Basic Num", 0, 1, []
        column, number, *shown = entry
        multiple, *texts = shown if len(shown) % 2 else (1, *shown)
        return column, number, multiple, texts

    def check(self):
        """Tells which of its words nobody knows, and what no figure can do."""
        if self.blows() > MOST_BLOWS:
            tell(self.source, f"hits={self.hits} is more than the {MOST_BLOWS} blows that a figure has time for")
        words = [*COLUMNS, *inspect.signature(Skill).parameters, *inspect.signature(basic).parameters]
        for column, value in self.columns.items():
            expect(self.source, column, "a word or a column of skills", words)
            if COLUMNS.get(column) == "N" and isinstance(value, str):
                tell(self.source, f"{column}: {value!r} is a text; numbers stand without quotation marks")
            if slip := column in RULES and RULES[column].complaint(shown(value)):
                tell(self.source, f"{column}: {slip}")
        if "Passive Attr" in self.columns:
            expect(self.source, self.columns["Passive Attr"], "an attribute", buffs.ATTRIBUTES)
        for field, *_ in self.growth:
            fields = COLUMNS | (buffs.COLUMNS if self.buff else {})
            expect(self.source, field, "a column of this skill or its buff", fields)
        if self.row:
            expect(self.source, self.row, "a row of the formation", REACH)

    def blows(self, action=None):
        """How often an action strikes; `hits` may tell it for some actions apart."""
        return self.hits.get(action, 1) if isinstance(self.hits, dict) else self.hits

    def grows(self, field):
        """The growth a level of a field, 0 when it does not grow."""
        return next((value for column, value, *_ in reversed(self.growth) if column == field), 0)


# Short names of the columns that most skills set.
def area(shape, first, second=0, around="target", ahead=0):
    """An area of effect: a circle, halfcircle or quartercircle of a radius, or a rectangle of length and width."""
    return {"AOE Origin": around, "AOE Shape": shape, "Shape Arg1": first, "Shape Arg2": second, "X Shift": ahead}


def missile(art, speed=700, rise=0, gravity=0, under=0, piercing=False, aimed=True, distance=0):
    """A projectile; with gravity it is lobbed and strikes only below the height `under`."""
    return {
        "Track Type": "projectile",
        "Tile Art": f"projectile/{art}.png",
        "Tile XY Speed": speed,
        "Tile Z Speed": rise,
        "Tile Gravity": gravity,
        "Tile OTT Height": under,
        "Tile Piercing": piercing,
        "Aim Target": aimed,
        "Tile Distance": distance,
    }


def chain(jumps, gap=0.2):
    return {"Track Type": "chain", "Chain Jumps": jumps, "Chain Gap": gap, "Chain Effect": "eff_chain_lightning.cha"}


def harm(damage, ratio, base=None, attribute=None):
    """Damage ("AD", "AP", "Holy") or healing ("Heal") of a share of an attribute plus a number that grows."""
    attribute = attribute or ("AD" if damage == "AD" else "AP")
    columns = {"Damage Type": damage, "Plus Attr": attribute, "Plus Ratio": ratio}
    if base is not None:
        columns["Basic Num"] = base
    return columns


def ally(selector="weakest"):
    """Cast at a unit of the own side."""
    return {"Target Type": selector, "Target Camp": 1, "Affected Camp": 1}


def own_side(radius=0):
    """Cast on everyone of the own side, or on those around the caster."""
    return {"Target Type": "self", "Target Camp": 1, "Affected Camp": 1} | area("circle", radius or 2000, around="self")


# The texts of a skill whose mirror images grow.
IMAGE = ("SKILLGROUP.MIRROR_IMAGE_LEVEL+#", "SKILLGROUP.MIRROR_IMAGE_LEVEL_#")

ONESELF = {"Target Type": "self", "Affected Camp": 1}
ALL_FOES = area("circle", 2000, around="self")


def args(*values):
    return {f"Script Arg{i + 1}": value for i, value in enumerate(values)}


def basic(name, row, damage="AD", ratio=1.0, say="", **more):
    """A basic attack; front fighters strike with what they hold, the others shoot."""
    flight = {} if row == "front" else missile("bolt" if damage == "AP" else "arrow", speed=800)
    return Skill(name, say, harm(damage, ratio), flight, {"Gain MP": BASIC_MANA}, row=row, **more)


def passive(name, attribute, say="", **more):
    return Skill(name, say, {"Passive Attr": attribute}, kind="passive", **more)


def aura(name, attribute, say="", foes=False, **more):
    """An attribute that everyone of the own side gains, or that every foe loses."""
    return Skill(name, say, {"Passive Attr": attribute}, kind="negative_aura" if foes else "aura", **more)


def asleep(name, *parts, **more):
    """An awakening skill. Nothing awakens heroes yet, so it builds nothing."""
    return Skill(name, "", *parts, kind="awakening", **more)


def is_ultimate(skill):
    return skill.entry["Slot"] == 1 and skill.entry["Caster ID"] < 100


# Skills whose battle scripts play the effect where it belongs.
PLACED_BY_SCRIPT = {"Axe_ult", "NEC_ult", "Panda_ult"}


def signed_skills():
    """Skills with a line in data/art/effects.txt, which says what they look like."""
    lines = (ROOT / "data" / "art" / "effects.txt").read_text().splitlines()
    return {line.split()[0] for line in lines if line and not line.startswith("#")}


SIGNED = signed_skills()


def effects(skill, row):
    """What the skill shows: where it strikes and on whoever it harms, and around the casters of great ones."""
    if skill.name not in SIGNED:
        return {}
    great = is_ultimate(skill) or skill.entry["Caster ID"] > 100
    shown = {"Launch Effect": f"eff_launch_{skill.name}.cha"} if great else {}
    # A missile that lays no area strikes no place, only whoever it hits.
    without_place = row.get("Track Type") and not row.get("AOE Origin") or skill.name in PLACED_BY_SCRIPT
    if not without_place:
        shown["Point Effect"] = f"eff_point_{skill.name}.cha"
    if without_place or row.get("Damage Type") in ("AD", "AP"):
        shown["Impact Effect"] = f"eff_impact_{skill.name}.cha"
    return shown


def finish(skill, unit, reach):
    """The row of a skill in the `Skill` table, with the values that follow from its place in the catalogue."""
    entry = skill.entry
    row = {"Skill Group ID": skill.group, "Level": 0, "source": skill.source}
    row["Description"] = "SKILLTEXT." + skill.name.upper()
    row["Active Type"] = skill.kind
    if skill.buff:
        row["Buff ID"] = buffs.skill_buff_id(skill.group)
    if skill.kind in ("passive", "aura", "negative_aura"):
        row["Basic Num"] = skill.grows("Basic Num")
        return row | skill.columns
    if skill.kind != "active":
        return row | skill.columns
    is_basic = skill.group == unit["Basic Skill"]
    quick = not is_basic and not is_ultimate(skill) and entry["CD"] <= 1
    row |= {
        "Action(s)": skill.actions or [skill.name.rsplit("_", 1)[1]],
        "Target Type": "target",
        "Target Camp": -1,
        "Affected Camp": -1,
        "CRIT%": 100,
        "Basic Num": FIRST_LEVEL * skill.grows("Basic Num"),
        "Global CD": 3.5 if quick else 1.5,
        "Max Range": reach if is_basic or quick else max(reach + 60, 160),
        "Gain MP": BASIC_MANA if quick else SKILL_MANA,
    }
    if is_ultimate(skill):
        row |= {"Manual": True, "Cost MP": 1000, "Gain MP": 0, "Max Range": max(reach + 100, 300), "Global CD": 2}
    elif not is_basic and not quick:
        # Skills come in turn, the first while the sides meet.
        row["Init CD"] = {1: 7, 2: 3}.get(entry["Priority"], 4)
    if entry["Caster ID"] > 100:
        row["Gain MP"] = 0
    if skill.columns.get("AOE Origin") == "self" and skill.columns.get("Affected Camp", -1) == -1:
        # Nobody strikes at foes whom the area around him does not reach.
        row["Max Range"] = min(row["Max Range"], skill.columns["Shape Arg1"] + skill.columns["X Shift"])
    row |= skill.columns
    row |= effects(skill, row) | skill.columns
    if row.get("Damage Type") == "AD":
        row.setdefault("LFS%", 100)
    if row.get("Damage Type") == "Heal":
        row.setdefault("Impact Effect", "eff_impact_heal.cha")
    elif row.get("Damage Type") == "AD":
        row.setdefault("Impact Effect", "eff_impact_slash.cha")
    elif row.get("Damage Type"):
        caster = entry["Caster Name"]
        signed = any(name.startswith(caster + "_") for name in SIGNED)
        row.setdefault("Impact Effect", f"eff_impact_{caster if signed else 'magic'}.cha")
    if row.get("AOE Origin") and row.get("Damage Type") not in (None, "Heal") and row.get("Shape Arg1", 0) < 1000:
        row.setdefault("Point Effect", "eff_point_burst.cha")
    if "Gain MP" not in skill.columns:
        row["Gain MP"] = round(row["Gain MP"] / skill.blows(), 1)
    return row
