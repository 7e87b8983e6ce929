"""Who fights in which wave of which stage."""

import itertools
import random
import re

import foes
import stages
import tuning
from grounds import ground
from progress import stars_at
from slips import row_of
from tablefile import read_table

COLUMNS = {"Stage ID": "KN", "Wave": "KN", "Wave ID": "N", "Background Pic": "S", "H Flip": "B"}
for slot in range(1, 6):
    COLUMNS |= {f"{name} {slot}" + end: "N" for name, end in
                [("Monster", " ID"), ("Level", ""), ("Stars", ""), ("MP", ""), ("Money Reward", "")]}
COLUMNS |= {name: "N" for name in ("Boss Position", "Monster HP%", "Monster DPS%", "Boss HP%", "Boss DPS%",
                                    "BOSS SIZE%", "Raid Wave Weight")}

HEALERS = {115, 119}

# No wave comes again within so many.
MEMORY = 12

# The villain of each key stage, in order. Stages 7 and 23 are the same man.
VILLAINS = [
    23, 11, 28, 41, 34, 25,
    24, 28, 9, 29, 36, 10, 30,
    17, 18, 40, 20, 19, 35,
    14, 42, 13, 32, 16, 37, 15,
    41, 34, 22, 30, 50, 23, 28,
    11, 8, 10, 26, 39, 31, 27, 6,
    29, 49, 21, 5, 38, 37, 25,
    17, 43, 18, 40, 20, 19, 35,
    45, 33, 23, 16, 11, 31, 101,
    5, 50, 34, 41, 22, 28, 4,
    14, 42, 13, 32, 16, 7, 15,
    10, 8, 48, 12, 27, 39, 26, 6,
    29, 21, 36, 46, 4, 25,
    38, 37, 21, 47, 7, 25,
]

# Ordinary stages with a villain of their own: one who is about to strike.
EXTRA_VILLAINS = {6: 10}

# The boss that ends each raid.
RAID_BOSSES = [136, 137, 135, 138, 139, 140, 141, 142]

OPENING_ENEMIES = [28, 16, 25, 7, 17]

# Percent of health and attack by chapter, so that the climb is steady.
HEALTH = {1: 60, 2: 75, 3: 90}
ATTACK = {1: 60, 2: 75, 3: 90}
KEY_HEALTH, KEY_ATTACK = 1.1, 1.05
ELITE_HEALTH, ELITE_ATTACK = 1.2, 1.1
BOSS = {"Boss HP%": 250, "Boss DPS%": 130}

# Percent of health and attack of all who stand in waves, monsters and villains alike. What heroes summon keeps its
# strength. Fitting the stages takes back what is changed here, see fit.py.
EVERYBODY = {"health": 100, "attack": 100}

RAID_HEALTH = 2400
RAID_BOSS_HEALTH = 400
RAID_WEIGHTS = [20, 30, 50]

# Wild guards: the unit on their picture and their level.
GUARDS = (
    [(u, 58) for u in (104, 110, 107)]
    + [(u, 67) for u in (105, 112, 115, 110, 125, 108)]
    + [(u, 76) for u in (17, 20, 18, 13, 16, 14, 125, 9, 107)]
    + [(u, 52) for u in (112, 116, 108)]
    + [(u, 61) for u in (122, 18, 117, 117, 125, 125)]
    + [(u, 70) for u in (19, 17, 18, 6, 23, 22, 107, 9, 125)]
    + [(u, 55) for u in (112, 113, 102)]
    + [(u, 64) for u in (105, 40, 115, 16, 123, 123)]
    + [(u, 73) for u in (42, 19, 17, 14, 4, 24, 42, 21, 29)]
)
GUARD_FAMILIES = [
    [104, 111, 112, 105, 122, 17, 18, 20, 19, 40, 42],
    [109, 110, 115, 13, 14, 16],
    [107, 108, 125, 106, 9, 24],
    [116, 117, 118, 133, 22, 23],
    [113, 124, 121, 101, 102, 123, 6, 4, 21, 29],
]
# The energy, in ten-thousandths, with which guards wait, by the number of defence points of their treasure.
GUARD_ENERGY = {1: 6500, 2: 5750, 3: 5000}

# How many guards stand together, and their stars.
GUARD_TEAMS = list(itertools.product(range(3, 6), range(1, 6)))
USUAL_GUARDS = (4, 4)

TRIAL_KINDS = {
    20001: [101, 131, 102, 133],
    20002: [127, 126],
    20003: [113, 124, 121, 105],
    20004: [114, 132, 104, 134],
    20005: [132, 144, 103, 110],
}


class Formation:
    """Sorts units by the row in which they fight, and draws waves from a set of kinds."""

    def __init__(self, rows):
        self.rows = rows  # unit id: "front", "middle" or "rear"
        self.speakers = speakers()
        self.guests = guests()
        self.recent = []

    def order(self, unit):
        return ["front", "middle", "rear"].index(self.rows[unit])

    def draw(self, kinds, count, dice):
        """Front units first, about half of them all, one healer at most, and no kind more than twice."""
        front = [unit for unit in kinds if self.rows[unit] == "front"]
        others = [unit for unit in kinds if self.rows[unit] != "front"] or front
        units = []
        while len(units) < count:
            fitting = front if len(units) < (count + 1) // 2 else others
            fitting = [unit for unit in fitting if unit not in HEALERS or (count >= 4 and not HEALERS & set(units))]
            units.append(dice.choice([unit for unit in fitting if units.count(unit) < 2] or fitting or front))
        return sorted(units, key=self.order)

    def wave(self, stage, number, kinds, count, villain):
        """A wave unlike those before it, led by the villain if there is one. Whoever speaks in it has his place."""
        dice = random.Random(stage * 16 + number)
        place, speaker = self.speakers.get((stage, number), (0, None))
        fallback = None
        for _ in range(200):
            units = self.draw(kinds, max(1, count - 1) if villain else count, dice)
            if villain:
                # The villain takes the place of the escort that fights where he does.
                units = sorted(units + [villain], key=lambda unit: (self.order(unit), unit != villain))
            if place and units[place - 1:place] != [speaker or villain]:
                continue
            fallback = units
            if sorted(units) not in self.recent:
                break
        if not fallback:
            line = row_of("data/tables/story.csv", f"Stage{stage}Wave{number}")
            names = {unit: name for name, unit in ids_by_name().items()}
            raise SystemExit(f"{line}: {names[speaker or villain]} speaks here in place {place}, where he can't stand "
                             f"among those whom tools/battletables/foes.py names for stage {stage}")
        self.recent = (self.recent + [sorted(fallback)])[-MEMORY:]
        free = [slot for slot, unit in enumerate(fallback) if unit != villain and slot != place - 1]
        if free and (guest := self.guests.pop((stage, number), None)):
            return self.seat(guest, fallback, free)
        return fallback

    def seat(self, guest, units, free):
        """Puts a guest in the place of whoever fights nearest to where he does. No other wave changes by that."""
        def distance(slot):
            row = self.order(units[slot])
            return abs(row - self.order(guest)), row

        slot = min(reversed(free), key=distance)
        return units[:slot] + [guest] + units[slot + 1:]


def ids_by_name():
    return {unit["Name"]: int(unit["ID"]) for unit in read_table("Unit")}


def guests():
    """(stage, wave): the id of the monster that fights there alone, until it has its place."""
    ids = ids_by_name()
    return {place: ids[name] for place, name in foes.GUESTS.items()}


def speakers():
    """(stage, wave): the place of the enemy who speaks there, and his id unless he is the villain."""
    found = {}
    for line in read_table("story"):
        occasion = re.fullmatch(r"Stage(\d+)Wave(\d+)", line["Story"])
        if occasion and line["monsterIndex"]:
            unit = re.search(r"_(\d+)\.png", line["icon"] or "")
            found[int(occasion[1]), int(occasion[2])] = (int(line["monsterIndex"]), unit and int(unit[1]))
    return found


def sizes(stage):
    """How many monsters come in the three waves of a campaign stage; the first stages know small teams."""
    if stage <= 3:
        return [1, 2, 2]
    if stage <= 6:
        return [2, 2, 3]
    if stage <= 12:
        return [2, 3, 3]
    if stage <= 18:
        return [3, 3, 4]
    return [3, 4, 5]


def wave_row(stage, wave, units, level, boss=0, mana=0, gold=0, health=100, attack=100):
    row = {
        "Stage ID": stage, "Wave": wave, "Wave ID": wave, "H Flip": wave == 2,
        "Monster HP%": round(health * EVERYBODY["health"] / 100),
        "Monster DPS%": round(attack * EVERYBODY["attack"] / 100),
    }
    for slot, unit in enumerate(units, 1):
        row[f"Monster {slot} ID"] = unit
        row[f"Level {slot}"] = level
        row[f"Stars {slot}"] = stars_at(level) if unit < 100 else 1
        row[f"MP {slot}"] = mana
        row[f"Money Reward {slot}"] = gold
    if boss:
        row |= {"Boss Position": units.index(boss) + 1} | BOSS
    return row


def fight(formation, row, kinds, counts, villain, health, attack):
    """The waves of a stage; a villain leads the last one."""
    stage, level = row["Stage ID"], row["Monster Level"]
    gold = int(row["Money Reward"] / 4 / sum(counts)) if row.get("Money Reward") else 0
    result = []
    for wave, count in enumerate(counts, 1):
        boss = villain if wave == len(counts) else 0
        units = formation.wave(stage, wave, kinds, count, boss)
        result.append(wave_row(stage, wave, units, level, boss, gold=gold, health=health, attack=attack))
    return result


def all_waves(rows, formation):
    """The waves of all stages."""
    villains = dict(zip(stages.KEY_STAGES, VILLAINS)) | EXTRA_VILLAINS
    factors = tuning.load()
    ids = ids_by_name()

    def living_at(stage):
        return [ids[name] for name in foes.living_at(stage)]

    result = []
    for row in rows:
        stage = row["Stage ID"]
        chapter = row["Chapter ID"]
        more_health, more_attack = factors.get(stage, (1, 1))
        if 0 < stage < 10000:
            health, attack = HEALTH.get(chapter, 100), ATTACK.get(chapter, 100)
            if row.get("Key Stage"):
                health, attack = health * KEY_HEALTH, attack * KEY_ATTACK
            result += fight(formation, row, living_at(stage), sizes(stage), villains.get(stage, 0),
                            health * more_health, attack * more_attack)
        elif 10000 < stage < 20000:
            health, attack = HEALTH.get(chapter, 100) * ELITE_HEALTH, ATTACK.get(chapter, 100) * ELITE_ATTACK
            counts = [min(5, count + 1) for count in sizes(row["Stage Group"])]
            result += fight(formation, row, living_at(row["Stage Group"]), counts, villains[row["Stage Group"]],
                            health * more_health, attack * more_attack)
        elif 20000 < stage < 30000:
            result += fight(formation, row, TRIAL_KINDS[row["Stage Group"]], [3, 4, 5], 0, 100 * more_health,
                            100 * more_attack)
        elif 40000 < stage:
            result += raid(formation, row, living_at(row["Stage Group"]), villains, more_health)
        elif 30000 < stage:
            result.append(guards(formation, stage - 30000, more_attack))
        elif stage == -2:
            result.append(wave_row(stage, 1, OPENING_ENEMIES, 68, attack=60))
        else:
            result.append(wave_row(stage, 1, [], 0))
    if formation.guests:
        stage, wave = min(formation.guests)
        raise SystemExit(f"tools/battletables/foes.py: a guest finds no place in wave {wave} of stage {stage}")
    places = {row["Stage ID"]: ground(row["Stage ID"], row.get("Stage Group")) for row in rows}
    for wave in result:
        wave["Background Pic"] = f"battle_bg_{places[wave['Stage ID']]}.jpg"
    return result


def raid(formation, row, kinds, villains, more_health):
    """A raid stage: far more health than one team can take, led by the villain of the key stage or the raid's boss."""
    stage = row["Stage ID"]
    lasts = {first + count - 1: boss for (first, count), boss in zip(stages.RAIDS, RAID_BOSSES)}
    boss = lasts.get(stage, villains[row["Stage Group"]])
    health = RAID_HEALTH * more_health
    waves = fight(formation, row, kinds, [5, 5, 1 if stage in lasts else 4], boss, health, 100)
    if stage in lasts:
        # The great bosses fight alone.
        waves[-1] = wave_row(stage, 3, [boss], row["Monster Level"], boss, health=health)
        waves[-1]["Boss HP%"] = RAID_BOSS_HEALTH
    for wave, weight in zip(waves, RAID_WEIGHTS):
        wave["Raid Wave Weight"] = weight
    return waves


def defence_points(guard):
    """Three teams guard a treasure of one point, six one of two, nine one of three, and so on round."""
    place = (guard - 1) % 18
    return 1 if place < 3 else 2 if place < 9 else 3


def guard_strength(team):
    count, stars = team
    return count * (7 + stars)


def guards(formation, number, strength):
    """A leader and his companions, in number and stars as near to that strength as they can be."""
    wanted = strength * guard_strength(USUAL_GUARDS)
    count, stars = min(GUARD_TEAMS, key=lambda team: abs(guard_strength(team) - wanted))
    leader, level = GUARDS[number - 1]
    family = next(family for family in GUARD_FAMILIES if leader in family)
    dice = random.Random(number)
    others = [unit for unit in family if unit != leader and unit not in HEALERS]
    units = sorted([leader] + dice.sample(others, len(others))[:count - 1], key=formation.order)
    row = wave_row(30000 + number, 1, units, level, mana=GUARD_ENERGY[defence_points(number)])
    return row | {f"Stars {slot}": stars for slot in range(1, len(units) + 1)}


PERIOD_COLUMNS = {
    "Group": "KN", "Stage": "KN", "Trigger Type": "S", "HP Ratio": "N", "Puppet ID": "S", "Basic Skill": "N",
    "Skill List": "AS", "Enter Action": "S",
}


def phases():
    """The phases of bosses: which skills act in each, and what ends it."""
    rows = []

    def phase(group, puppet, basic, skills, trigger="Script", ratio=0, action=""):
        number = sum(row["Group"] == group for row in rows) + 1
        rows.append({
            "Group": group, "Stage": number, "Trigger Type": trigger, "HP Ratio": ratio, "Puppet ID": puppet,
            "Basic Skill": basic, "Skill List": [str(skill) for skill in skills], "Enter Action": action,
        })

    # The change comes by a skill of its own, which the second phase does not need any more.
    for group, puppet, first, last in [
        (1, "Sil.cha", 10057, 10062), (2, "AncientTreant.cha", 10047, 10050), (3, "Vare.cha", 10051, 10056),
        (4, "Huskar.cha", 10063, 10068), (6, "KOTL.cha", 10073, 10077),
    ]:
        phase(group, puppet, first, range(first, last + 1))
        phase(group, puppet, first, range(first, last))
    phase(5, "TB.cha", 10069, range(10069, 10073))
    phase(7, "BB.cha", 491, [490, 491, 492, 493])
    phase(7, "BB2.cha", 491, [490, 491, 492, 493])
    phase(8, "TitanHead.cha", 10078, range(10078, 10084))
    for _ in range(3):
        phase(8, "TitanHead.cha", 10078, [10078, 10079, 10080, 10081, 10083])
    phase(8, "TitanHead.cha", 10078, [10078, 10079, 10080, 10081, 10084])
    phase(9, "SilverDragon.cha", 10085, range(10085, 10089), "HP", 66)
    phase(9, "SilverDragon.cha", 10089, range(10089, 10093), "HP", 33, "Rage")
    phase(9, "SilverDragon.cha", 10093, range(10093, 10097), "None", 0, "Rage")
    return sorted(rows, key=lambda row: (row["Group"], row["Stage"]))
