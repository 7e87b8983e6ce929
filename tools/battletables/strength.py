"""How strong units are without a hero's record: monsters, summons and computer-controlled heroes.

The measure is a team of five heroes that keeps up with the campaign. Monsters are made so that a wave of four
lasts that team for a while and costs it a share of its health; heroes without a record are made as strong as its
members. Every value is set at the levels 1, 11, 21 and so on, and runs straight between them.
"""

from buffs import ATTRIBUTES
from gear import KEPT, RANKS
from skills import FIRST_LEVEL
from tablefile import ROOT, read_plain

# Seconds that a wave of four lasts, and the share of the team's health that it costs in that time.
WAVE_SECONDS = 20
WAVE_COST = 0.25

# Health and attack of monsters by the row they fight in.
BODY = {"front": (1.4, 1.0), "middle": (0.8, 1.0), "rear": (0.7, 1.0)}

# Monsters that are made of other stuff than their row suggests say so in their own: health, attack.
BUILD = {
    row["Name"]: (float(row["Health"] or 1), float(row["Attack"] or 1))
    for row in read_plain(ROOT / "tools/units/monsters.csv")
}


# The average member of the reference team at the levels 1, 11, 21 and so on: health, attack, magic, armour and
# resistance. It stays as it is when heroes and gear join the game, and so do all monsters.
MEMBERS = [
    (512.07778, 53.67815, 45.88, 4.07526, 1.91167),
    (1051.48519, 109.56519, 119.17444, 12.69156, 4.84407),
    (2039.73148, 202.76898, 247.78926, 25.6875, 10.21074),
    (2757.51852, 274.53657, 332.57444, 35.2813, 14.14778),
    (3888.96296, 397.96528, 464.80963, 51.04898, 21.55611),
    (6285.28333, 645.95611, 757.09667, 81.5102, 39.13944),
    (7876.43148, 809.56537, 960.45778, 102.23344, 56.64407),
    (9642.45926, 1020.11722, 1206.57259, 136.95169, 75.92741),
    (14103.88519, 1548.81907, 1744.45222, 203.44622, 114.76537),
    (19161.84815, 2062.86722, 2296.87444, 265.31326, 159.96352),
    (19879.18148, 2133.08759, 2391.94111, 274.36659, 163.92463),
    (20596.51481, 2203.30796, 2487.00778, 283.41993, 167.88574),
]


class Team:
    def __init__(self, rank):
        self.level = level = 10 * rank - 9
        self.health, self.attack, self.magic, self.armour, self.resistance = MEMBERS[rank - 1]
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
    more_health, more_attack = BUILD[unit["Name"]]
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


COLUMNS = {"Unit ID": "KN", "Rank": "KN"} | {sign + name: "N" for sign in ("", "E.") for name in ATTRIBUTES}


def table(units, skills, rows, gear):
    """The rank table: a row for each unit and rank."""
    teams = {rank: Team(rank) for rank in range(1, RANKS + 1)}
    basics = {skill.group: (skill, row) for skill, row in zip(skills, rows)}
    result = []
    for number, unit in sorted(units.items()):
        for rank, team in teams.items():
            if unit["Unit Type"] == "Hero":
                estimated = gear.at(number, team.level)
                values = gear.of_rank(number, rank) | {"E." + name: estimated[name] for name in KEPT}
            else:
                values = monster(unit, *basics[int(unit["Basic Skill"])], team)
            values = {name: round(value, 1) for name, value in values.items()}
            result.append({"Unit ID": number, "Rank": rank} | values)
    return result
