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

# How much one star more adds to a growth: half of the growth at one star, save for a few heroes.
UNEVEN_GROWTHS = 28
# How many heroes speak when they perform an action.
SPEAKERS = {"atk": 47, "atk2": 44, "atk3": 23}


def is_hero(unit):
    return int(unit["ID"]) < 100


def is_boss(unit):
    """Whether its health is shown in layers."""
    return bool(unit.get("HP Layers"))


def spread(scores, low, high, digits):
    """Lays scores out over a range: the lowest gets its low end, the highest its high end."""
    bottom, top = min(scores.values()), max(scores.values())
    return {key: round(low + (score - bottom) / (top - bottom) * (high - low), digits) for key, score in scores.items()}


def hero_numbers(heroes):
    """Attributes and growth of the heroes, by id. Their main attribute leads; who stands in front lasts longer."""
    dice = random.Random(2102)
    front = {hero["ID"]: {"front": 1.0, "middle": 0.4, "rear": 0.0}[hero["Row"]] for hero in heroes}
    main = {hero["ID"]: hero["Main Attrib"] for hero in heroes}
    numbers = {hero["ID"]: {} for hero in heroes}

    def lay_out(column, score, low, high, digits=1):
        for key, value in spread({key: score(key) for key in numbers}, low, high, digits).items():
            numbers[key][column] = value

    def primary(name, leaning):
        return lambda key: (1.0 if main[key] == name else 0.0) + leaning * front[key] + dice.uniform(0, 0.7)

    lay_out("STR", primary("STR", 0.5), 12.2, 22.5)
    lay_out("INT", primary("INT", -0.2), 11.2, 25.2)
    lay_out("AGI", primary("AGI", 0.1), 8.1, 24.2)
    lay_out("+STR1", lambda key: numbers[key]["STR"] + dice.uniform(0, 3), 1.2, 3.2)
    lay_out("+INT1", lambda key: numbers[key]["INT"] + dice.uniform(0, 4), 1, 3.3)
    lay_out("+AGI1", lambda key: numbers[key]["AGI"] + dice.uniform(0, 4), 0.9, 3.2)
    lay_out("HP", lambda key: front[key] + dice.uniform(0, 1), 164, 200, 0)
    # What a hero lacks in the attribute that adds to its attack, its weapon makes up for.
    lay_out("AD", lambda key: dice.uniform(0, 10) - numbers[key][main[key]] - 0.4 * numbers[key]["AGI"], 6, 38.4)
    lay_out(
        "ARM",
        lambda key: front[key] + dice.uniform(0, 1.5) - 0.15 * numbers[key]["STR"] - 0.08 * numbers[key]["AGI"],
        -2.82, 2.48, 2,
    )
    return numbers, dice


def growth_by_stars(heroes, dice):
    """The growth at two to five stars, from that at one."""
    steps = {(hero["ID"], name): float(hero[f"+{name}1"]) / 2 for hero in heroes for name in GROWING}
    agile = max(heroes, key=lambda hero: float(hero["+AGI1"]))
    wise = max(heroes, key=lambda hero: float(hero["+INT1"]))
    simple = min(heroes, key=lambda hero: float(hero["+INT1"]))
    wise["+INT1"] = 4
    uneven = {
        (agile["ID"], "AGI"): (9.8 - 3.2) / 4, (wise["ID"], "INT"): (9.9 - 4) / 4, (simple["ID"], "INT"): (2.9 - 1) / 4,
    }
    halved = [
        key for key, step in steps.items()
        if key not in uneven and key[0] != "1" and 0.8 < step < 1.5 and round(step * 20) % 2 == 1
    ]
    for key in dice.sample(halved, UNEVEN_GROWTHS - len(uneven)):
        uneven[key] = round(steps[key] - 0.05, 1)
    steps |= uneven
    for hero in heroes:
        for name in GROWING:
            for stars in range(2, 6):
                column = f"+{name}{stars}"
                if not hero.get(column):
                    hero[column] = float(hero[f"+{name}1"]) + (stars - 1) * steps[hero["ID"], name]


def voices(heroes, skills, dice):
    """Every hero speaks when it moves, joins a team and is promoted; most speak when they strike."""
    for hero in heroes:
        path = f"sound_menu/heroes_voice/voice_{hero['Name']}_"
        hero |= {"Voice Move": path + "Walk.mp3", "Voice Ready": path + "Ready.mp3"}
        if hero["Voice Upgrade"]:
            hero["Voice Upgrade"] = path + "Cheer.mp3"
        if hero["Voice ult"]:
            hero["Voice ult"] = path + "ult.mp3"
    for action, count in SPEAKERS.items():
        able = [hero for hero in heroes if f"{hero['Name']}_{action}" in skills]
        for hero in dice.sample(able, min(count, len(able))):
            hero[f"Voice {action}"] = f"sound_menu/heroes_voice/voice_{hero['Name']}_{action}.mp3"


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


def complete(unit):
    """Puts what follows from the family and the name into the empty cells of a row."""
    name = unit["Name"]
    common = {"Initial Rank": 1, "Puppet": f"{name}.cha", "Walk Speed": 120}
    if is_hero(unit):
        settled = dict(number.split("=") for number in unit.pop("Settled").split(";") if number)
        defaults = common | {"Unit Type": "Hero", "Max Stars": 5, "MP Type": "Rage", "MP": 1000} | settled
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


def make(units, skills):
    """Completes the rows of heroes.csv and monsters.csv. `skills` are the names of all skills."""
    for unit in units:
        complete(unit)
    heroes = [unit for unit in units if is_hero(unit)]
    numbers, dice = hero_numbers(heroes)
    for hero in heroes:
        hero |= {column: value for column, value in numbers[hero["ID"]].items() if not hero.get(column)}
    growth_by_stars(heroes, dice)
    voices(heroes, skills, dice)
    for unit in units:
        del unit["Row"]
    return units
