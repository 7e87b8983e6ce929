"""The catalogue of fighters: heroes, monsters, bosses and summoned units."""

import random

ATTRIBUTES = "STR INT AGI HP MP AD AP ARM MR CRIT MCRIT HPS MPS DODG ARMP MRI LFS CDR HEAL".split()
GROWING = ("STR", "INT", "AGI")
ACTIONS = ("atk", "atk2", "atk3", "ult")

COLUMNS = {
    "ID": "KN",
    "Name": "S",
    "Unit Type": "S",
    "Enable": "B",
    "Initial Rank": "N",
    "Initial Stars": "N",
    "Max Stars": "N",
    "Can Awake": "B",
    "Display Name": "T",
    "Art Name": "T",
    "Description": "T",
    "Narrative": "T",
    "Gender": "T",
    "Hero Type": "T",
    "Position Type": "T",
    "Voice Artist": "T",
    "Hero Tags": "AS",
    "Main Attrib": "S",
    "Basic Skill": "N",
    **dict.fromkeys(ATTRIBUTES, "N"),
    **{f"+{name}{stars}": "N" for name in GROWING for stars in range(1, 6)},
    "MP Type": "S",
    "MP Gain Rate": "N",
    "Walk Speed": "N",
    "Collide Radius": "N",
    "Interrupt HP Ratio": "N",
    "DPS Statistics Ratio": "N",
    "HP Layers": "N",
    "Period Group": "N",
    "Can Fly": "B",
    "Puppet": "S",
    "Puppet Switch": "S",
    "Script": "S",
    "Portrait": "S",
    "Portrait Switch": "S",
    "Boss Portrait": "S",
    "Icon Name": "S",
    "Art": "S",
    "Art Switch": "S",
    "Bg Color": "S",
    "Body": "S",
    **{f"Voice {action}": "S" for action in ACTIONS},
    "Voice Move": "S",
    "Voice Ready": "S",
    "Voice Upgrade": "S",
}

GENDERS = {"male": "UNIT.MALE", "female": "ACTSTAGEGROUP.FEMALE"}
HERO_TYPES = {"STR": "HERO_EQUIP.STRENGTH", "AGI": "HERO_EQUIP.AGILITY", "INT": "HERO_EQUIP.INTELLIGENCE"}

# Copies of another unit show its head, and share one description.
COPIES = {129: "TB", 130: "TB", 145: "Naga", 147: "Lancer"}
SHARED_NAMES = {130: 129}
SHARED_DESCRIPTIONS = {130: 129, 145: 129}

# Between what values heroes draw the numbers that given/numbers.csv does not tell.
DRAWN = {
    "STR": (12.2, 22.5), "INT": (11.2, 25.2), "AGI": (8.1, 24.2), "HP": (164, 200), "AD": (6, 38.4),
    "ARM": (-2.82, 2.48), "+STR1": (1.2, 3.2), "+INT1": (1, 3.3), "+AGI1": (0.9, 3.2),
}


def is_hero(unit):
    return int(unit["ID"]) < 100


def is_boss(unit):
    """Whether its health is shown in layers."""
    return bool(unit.get("HP Layers"))


def draw(hero):
    """Attributes by dice of his own. The main one leads, and who stands in front lasts longer."""
    dice = random.Random(hero["Name"])
    numbers = {}
    for column, (low, high) in DRAWN.items():
        leads = hero["Main Attrib"] in column or (column == "HP" and hero["Row"] == "front")
        share = dice.uniform(0.7, 1) if leads else dice.uniform(0, 0.6)
        numbers[column] = round(low + share * (high - low), 1)
    return numbers


def numbers_of(hero, given):
    """The attributes of a hero, and what each level adds to them. Each star adds the same to that: half of what it is
    at one star, unless the number for two stars is given."""
    numbers = draw(hero) | {column: float(number) for column, number in given.items() if number}
    for name in GROWING:
        first = numbers[f"+{name}1"]
        step = numbers.get(f"+{name}2", 1.5 * first) - first
        numbers |= {f"+{name}{stars}": first + (stars - 1) * step for stars in range(1, 6)}
    return numbers


def voices(hero):
    """A hero speaks whenever he acts, moves, joins a team and is promoted, where he is not said to be silent."""
    sounds = {"Move": "Walk", "Ready": "Ready", "Upgrade": "Cheer"} | {action: action for action in ACTIONS}
    silent = hero.pop("Silent").split(";")
    return {
        f"Voice {action}": f"sound_menu/heroes_voice/voice_{hero['Name']}_{sound}.mp3"
        for action, sound in sounds.items() if action not in silent
    }


def presentation(unit):
    """Texts and pictures, which follow from the id and the name."""
    id, name = int(unit["ID"]), unit["Name"]
    unit |= {
        "Hero Type": HERO_TYPES[unit["Main Attrib"]],
        "Position Type": f"UNIT.{unit['Row'].upper()}_ROW",
        "Portrait": f"UI/HERO/{COPIES.get(id, name)}.jpg",
        "Body": f"UI/body/{'hero' if is_hero(unit) else 'monster'}/{unit['Main Attrib'].lower()}.png",
    }
    if not is_hero(unit):
        unit["Display Name"] = f"Unit.monster.name.{SHARED_NAMES.get(id, id)}"
        unit["Description"] = f"Unit.monster.description.{SHARED_DESCRIPTIONS.get(id, id)}"
        if is_boss(unit):
            unit["Boss Portrait"] = f"UI/alpha/HVGA/guild/boss/boss_avatar_{name}.png"
        return
    unit |= {
        "Display Name": f"Unit.hero.alias.{id:03}",
        "Art Name": f"Unit.hero.name.{id:03}",
        "Description": f"Unit.hero.description.{id:03}",
        "Narrative": f"Unit.hero.narrative.{id:03}" if unit["Narrative"] else "",
        "Voice Artist": f"Unit.hero.voice.{id:03}",
        "Art": f"UI/art/card_bg_big_{id}.jpg",
        "Icon Name": f"UI/portrait/dialogue_portrait_{id}.png",
    }
    if unit["Can Awake"]:
        unit |= {
            "Art Switch": f"UI/art/card_bg_big_{id}_s.jpg",
            "Portrait Switch": f"UI/HERO/Switch{name}.jpg",
            "Puppet Switch": f"{name}2.cha",
        }


def complete(unit, given):
    """Puts what follows from the family and the name into the empty cells of a row."""
    name = unit["Name"]
    common = {"Initial Rank": 1, "Puppet": f"{name}.cha", "Walk Speed": 120}
    if is_hero(unit):
        defaults = common | {"Unit Type": "Hero", "Max Stars": 5, "MP Type": "Rage", "MP": 1000}
        defaults |= numbers_of(unit, given) | voices(unit)
        unit["Gender"] = GENDERS[unit["Gender"]]
    else:
        defaults = common | {"Unit Type": "Monster", "Enable": True, "MP Type": "Mana", "MP Gain Rate": 1000}
        # How tough it is and how hard it strikes is for tools/battletables/strength.py.
        del unit["Health"], unit["Attack"]
    unit |= {column: value for column, value in defaults.items() if not unit.get(column)}
    unit["DPS Statistics Ratio"] = 2 if is_boss(unit) else 1
    if unit["Script"]:
        unit["Script"] = f"battle/heroes/{unit['Script']}"
    presentation(unit)
    del unit["Row"]


def make(heroes, monsters, given):
    """Completes the rows of heroes.csv and monsters.csv. `given` are the numbers of heroes that are settled."""
    numbers = {row["ID"]: row for row in given}
    units = heroes + monsters
    for unit in units:
        complete(unit, numbers.get(unit["ID"], {}))
    return units
