"""How strong units are without a hero's record: monsters, summons and computer-controlled heroes.

The measure is a team of five heroes that keeps up with the campaign. Monsters are made so that a wave of four
lasts that team for a while and costs it a share of its health; heroes without a record are made as strong as its
members. Every value is set at the levels 1, 11, 21 and so on, and runs straight between them.
"""

from progress import stars_at
from skills import FIRST_LEVEL

RANKS = 12

# Seconds that a wave of four lasts, and the share of the team's health that it costs in that time.
WAVE_SECONDS = 20
WAVE_COST = 0.25

# What a team member draws from items and ranks, as a share of its own attributes.
EQUIPMENT = 0.3

# Health and attack of monsters by the row they fight in; a second skill of its own is paid for with some of both.
BODY = {"front": (1.4, 1.0), "middle": (0.8, 1.0), "rear": (0.7, 1.0)}

# Monsters that are made of other stuff than their row suggests: health, attack.
BUILD = {
    "Ghoul": (0.8, 1.1),
    "Goblinjr": (0.7, 0.9),
    "Golem": (1.3, 0.9),
    "GraniteGolem": (1.5, 1.0),
    "SuicideGoblinjr": (0.4, 1.0),
    "Tank": (1.4, 0.9),
    "GoldenTurtle": (1.6, 0.6),
    "GoldenDragon": (1.6, 0.8),
    "DragonTurtle": (1.3, 0.8),
    "Infernal": (1.0, 1.2),
    "TBMirror": (0.4, 0.5),
    "TBultMirror": (0.4, 0.6),
    "NagaMirror": (0.3, 0.4),
    "Pler": (0.3, 0.4),
    "FireElement": (0.5, 0.8),
}


class Team:
    """The average member of the reference team at a level."""

    def __init__(self, heroes, level):
        stars = stars_at(level)
        self.level = level

        def mean(column, grows=False):
            growth = f"+{column}{stars}"
            return sum(hero[column] + (level * hero[growth] if grows else 0) for hero in heroes) / len(heroes)

        strength, agility, mind = (mean(name, True) for name in ("STR", "AGI", "INT"))
        main = max(strength, agility, mind) * 1.15
        more = 1 + EQUIPMENT
        self.health = (mean("HP") + 18 * strength) * more
        self.attack = (mean("AD") + 0.4 * agility + main) * more
        self.magic = 2.4 * mind * more
        self.armour = (mean("ARM") + 0.15 * strength + 0.08 * agility) * more
        self.resistance = 0.1 * mind * more
        # A basic attack every four seconds, two skills in fourteen and an ultimate in twenty-five, each on its
        # usual number of enemies, against defences that take a quarter.
        skills = (FIRST_LEVEL + level) * 11 + 0.8 * self.magic if level >= 10 else 0
        ultimate = (FIRST_LEVEL + level) * 18 + 1.1 * self.magic
        self.damage = 0.75 * (self.attack / 4 + 2 * 1.5 * skills / 14 + 1.8 * ultimate / 25)


def power_for(loss, defence, factor):
    """The power of a blow that takes `loss` from a target with that defence."""
    return (loss + (loss * loss + 4 * loss * factor * defence) ** 0.5) / 2


def monster(unit, skill, row, team):
    """The estimated attributes of a monster at the team's level."""
    place = skill.row
    health, attack = BODY[place]
    more_health, more_attack = BUILD.get(unit["Name"], (1, 1))
    body = WAVE_SECONDS * 5 * team.damage / 4 * health * more_health
    seconds = skill.entry["CD"] + 1.2
    loss = WAVE_COST * 5 * team.health / WAVE_SECONDS / 4 * seconds * attack * more_attack
    magic = row.get("Damage Type") in ("AP", "Holy", "Heal")
    ratio = max(row.get("Plus Ratio", 1), 0.5)
    if row.get("AOE Origin"):
        ratio *= 1.5
    if row.get("Damage Type") == "Heal":
        # A healer gives back a part of what the team deals.
        power = 0.15 * 5 * team.damage * seconds / ratio
    elif magic:
        power = power_for(loss, team.resistance, 12) / ratio
    else:
        power = power_for(loss, team.armour, 8) / ratio
    return {
        "E.HP": body,
        "E.MP": 1000,
        "E.AP" if magic else "E.AD": power,
        # Second skills draw on the other kind of power.
        "E.AD" if magic else "E.AP": power * 0.8,
        "E.ARM": team.attack / 25,
        "E.MR": team.magic / 40,
        "E.CRIT": 5 + team.level / 5,
    }


def hero(unit, team):
    """What items and ranks give a hero without a record."""
    share = EQUIPMENT / (1 + EQUIPMENT)
    return {
        "E.HP": team.health * share,
        "E.AD": team.attack * share,
        "E.AP": team.magic * share,
        "E.ARM": team.armour * share,
        "E.MR": team.resistance * share,
        "E.CRIT": team.level / 3,
    }


def advance(rank):
    """What a rank itself gives a hero with a record."""
    step = rank - 1
    return {"HP": 40 * step * rank, "AD": 2 * step * rank, "AP": 3 * step * rank, "ARM": step, "MR": 0.5 * step}


COLUMNS = {"Unit ID": "KN", "Rank": "KN"} | {
    prefix + name: "N" for prefix in ("", "E.") for name in ("HP", "MP", "AD", "AP", "ARM", "MR", "CRIT")
}


def table(units, skills, rows):
    """The rank table: a row for each unit and rank."""
    heroes = [unit for unit in units.values() if unit["Unit Type"] == "Hero"]
    teams = {rank: Team(heroes, 10 * rank - 9) for rank in range(1, RANKS + 1)}
    basics = {skill.group: (skill, row) for skill, row in zip(skills, rows)}
    result = []
    for number, unit in sorted(units.items()):
        for rank, team in teams.items():
            if unit["Unit Type"] == "Hero":
                values = advance(rank) | hero(unit, team)
            else:
                skill, row = basics[int(unit["Basic Skill"])]
                values = monster(unit, skill, row, team)
            values = {name: round(value, 1) for name, value in values.items()}
            result.append({"Unit ID": number, "Rank": rank} | values)
    return result
