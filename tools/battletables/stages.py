"""The stages of every mode, and the groups that they belong to."""

import math

import progress
from progress import CHAPTERS, UNLOCK, area_level
from stagetexts import NAMES, TRIALS

# The two lists below stay as they are: players have come so far in them, and elite stages are numbered by their place
# among the key stages.

# The last stage of each chapter.
LAST = [18, 39, 55, 74, 94, 114, 134, 154, 174, 194, 214, 234, 250, 268]

KEY_STAGES = [
    1, 4, 7, 11, 15, 18, 20, 23, 27, 30, 33, 36, 39, 42, 45, 48, 51, 53, 55, 58, 60, 63, 66, 69, 71, 74, 76, 79, 82,
    85, 88, 91, 94, 95, 98, 101, 104, 107, 109, 112, 114, 117, 120, 123, 126, 129, 132, 134, 137, 140, 143, 146, 149,
    152, 154, 157, 160, 162, 165, 167, 170, 174, 176, 179, 181, 184, 187, 190, 194, 197, 200, 203, 206, 209, 212, 214,
    216, 218, 221, 224, 226, 229, 231, 234, 237, 240, 243, 246, 248, 250, 251, 254, 257, 261, 265, 268,
]
ELITE_STAGES = range(10001, 10001 + len(KEY_STAGES))
# What a stage shows of its loot.
ROOM = 7
FIRST_RAID_CHAPTER = 7

# Raids: first stage and number of stages, from chapter 7 on.
RAIDS = [(40001, 7), (40008, 7), (40015, 7), (40022, 7), (40029, 7), (40036, 8), (40044, 6), (40050, 6)]

HIGHEST_ELITE = 85

# How fast ultimates are charged in the first stages, where a newcomer waits for something to do.
FIRST_ENERGY = {1: 5, 2: 3, 3: 2}

TREASURE_VITALITY = 6

COLUMNS = {
    "Stage ID": "KN", "Stage Name": "T", "description": "T", "Chapter ID": "N", "Stage Group": "N", "Waves": "N",
    "Key Stage": "B", "Unlock Level": "N", "Monster Level": "N", "Vitality Cost": "N", "Vit Return": "N",
    "Daily Limit": "N", "MP Bonus": "N", "Mps Restraint": "N", "Exp Reward": "N", "Money Reward": "N",
    "Heroexp Reward": "N",
} | {f"UI reward{n}": "N" for n in range(1, 8)}

RAID_COLUMNS = {
    "Raid ID": "KN", "Chapter ID": "N", "Begin Stage ID": "N", "Stages Count": "N", "Display Name": "T",
    "Icon": "S", "Guild Active Cost": "N", "Fast Complete Extra Reward": "N",
} | {f"Special Loot {n} ID": "N" for n in range(1, 11)}

DAYS = ["Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"]
GROUP_COLUMNS = {
    "Stage Group": "KN", "Group Name": "T", "Display Time Schedule": "T",
    **{day: "B" for day in DAYS},
    "DailyLimit": "N", "CD": "N", "Stages": "AN",
    "UI reward1": "N", "UI reward2": "N", "UI reward3": "N",
    "Display Special Limit": "T", "Limit Type": "S", "Limit Detail": "T",
}


def chapter_of(stage):
    return next(c + 1 for c, last in enumerate(LAST) if stage <= last)


def monster_level(stage):
    """Levels climb evenly through a chapter, to just below the next one's. Elite stages are a little ahead."""
    if stage in ELITE_STAGES:
        return min(HIGHEST_ELITE, monster_level(KEY_STAGES[stage - ELITE_STAGES[0]]) + 4)
    chapter = chapter_of(stage)
    first, last = (LAST[chapter - 2] if chapter > 1 else 0) + 1, LAST[chapter - 1]
    low = UNLOCK[chapter - 1]
    high = UNLOCK[chapter] - 1 if chapter < CHAPTERS else 90
    return int(low + (high - low) * (stage - first) / (last - first) + 0.5)


def loot(items):
    """What the stages give that a player can win again: a hero, what drops there, dearest first, and experience."""
    given = {stage: [] for stage in [*KEY_STAGES, *ELITE_STAGES]}
    for stage, hero in HERO_REWARDS.items():
        given[stage].append(hero)
    for item in sorted(items, key=lambda item: (-item["Quality"], item["Item_ID"])):
        for column in ("Drop 1", "Drop 2", "Drop 3"):
            if item.get(column) in given:
                given[item[column]].append(int(item["Item_ID"]))
    for stage, potion in POTIONS.items():
        given[stage].append(potion)
    return given


def hero_experience(level):
    """What a won stage gives the heroes together: five of them keep the team's level with the runs of one level."""
    runs = 3 if level < 11 else 12
    given = int(math.ceil(progress.hero_experience(min(level, progress.LEVELS - 1)) * 5 / runs / 5)) * 5
    # Where levels begin to ask for more runs, the figure goes on growing, by one a hero, until it is due.
    return given if level < 11 else max(given, hero_experience(10) + 5 * (level - 10))


def reward(row, level, times=1):
    return row | {
        "Exp Reward": row["Vitality Cost"],
        "Money Reward": int((80 + 25 * level + level**2 / 4) * times / 10) * 10,
        "Heroexp Reward": int(hero_experience(level) * times),
    }


def campaign(texts):
    rows = []
    for stage in range(1, LAST[-1] + 1):
        chapter = chapter_of(stage)
        first = LAST[chapter - 2] if chapter > 1 else 0
        name = NAMES[chapter][stage - first - 1]
        key = f"STAGE.NAME_{stage}"
        row = {"Stage ID": stage, "Stage Name": key, "Chapter ID": chapter, "Stage Group": 1, "Waves": 3}
        if isinstance(name, tuple):
            name, story = name
            row["description"] = f"STAGE.STORY_{stage}"
            row["Key Stage"] = True
            texts[row["description"]] = story
        texts[key] = name
        level = monster_level(stage)
        row |= {"Unlock Level": UNLOCK[chapter - 1], "Monster Level": level, "Vitality Cost": 6, "Vit Return": 5}
        row["MP Bonus"] = FIRST_ENERGY.get(stage, 1)
        rows.append(reward(row, level))
    # After their first fight, the three heroes of a newcomer can wear what they have found.
    rows[0]["Heroexp Reward"] = 75
    return rows


def twins(campaign_rows):
    """The elite twins of the key stages, and their raid twins in the later chapters."""
    rows = []
    raid = RAIDS[0][0]
    for elite, stage in zip(ELITE_STAGES, KEY_STAGES):
        normal = campaign_rows[stage - 1]
        shared = {c: normal[c] for c in ("Stage Name", "description", "Chapter ID", "Unlock Level")}
        shared |= {"Stage Group": stage, "Waves": 3}
        level = monster_level(elite)
        row = shared | {"Stage ID": elite, "Monster Level": level, "Vitality Cost": 12, "Vit Return": 11,
                        "Daily Limit": 3, "Key Stage": True}
        rows.append(reward(row, level, 2))
        chapter = normal["Chapter ID"]
        if chapter >= FIRST_RAID_CHAPTER:
            end = UNLOCK[chapter] - 1 if chapter < CHAPTERS else 90
            rows.append(shared | {"Stage ID": raid, "Monster Level": min(end + 3, 90), "Vitality Cost": 0})
            raid += 1
    return rows


def trial_level(group, difficulty):
    return area_level("COT" if group < 20003 else "Exercise") + 16 * difficulty


def trials(texts):
    rows = []
    for group, (key, name, story) in TRIALS.items():
        texts[key] = name
        texts[f"ACTSTAGEGROUP.STORY_{group}"] = story
        for difficulty in range(4):
            level = trial_level(group, difficulty)
            row = {
                "Stage ID": group + 1000 * difficulty, "Stage Name": key,
                "description": f"ACTSTAGEGROUP.STORY_{group}", "Chapter ID": 102 if group < 20003 else 103,
                "Stage Group": group, "Waves": 3, "Unlock Level": level, "Monster Level": level, "Vitality Cost": 6,
                "Vit Return": 5,
            }
            row = reward(row, level)
            if group == 20002:
                row["Money Reward"] *= 12
            rows.append(row)
    return rows


def single_fights(texts, guards):
    """Fights without waves: arena, opening battle, crusade, treasures and their wild guards."""
    names = {
        -1: ("STAGE.ARENA", "Arena", 101),
        -2: ("STAGE.OPENING_BATTLE", "The Day Before", 1),
        **{-n: ("STAGE.CRUSADE", "Crusade", 101) for n in range(3, 18)},
        **{-n: ("STAGE.TREASURE", "The Mines", 104) for n in range(18, 27)},
        **{30000 + n: ("STAGE.WILD_GUARDS", "Wild Guards", 104) for n in range(1, 55)},
    }
    rows = []
    for stage, (key, name, chapter) in names.items():
        texts[key] = name
        row = {"Stage ID": stage, "Stage Name": key, "Chapter ID": chapter, "Waves": 1, "Monster Level": 70}
        if stage == -1:
            row["Heroexp Reward"] = progress.ARENA_EXPERIENCE
        if stage == -2:
            # Each of the five shows the ultimate before they fall.
            row["MP Bonus"] = 3
        if stage > 0:
            row["Monster Level"] = guards[stage - 30000]
        if stage > 30000 or -26 <= stage <= -18:
            # Treasures are fought for, won or lost, with vitality, and the team learns from it.
            row |= {"Vitality Cost": TREASURE_VITALITY, "Exp Reward": TREASURE_VITALITY}
        rows.append(row)
    return rows


def all_stages(texts, items, guards):
    rows = campaign(texts)
    rows += twins(rows)
    rows += trials(texts) + single_fights(texts, guards)
    given = loot(items)
    for row in rows:
        row.setdefault("MP Bonus", 1)
        row["Mps Restraint"] = 100
        shown = given.get(row["Stage ID"], [])
        if 0 < row["Stage ID"] < 20000 and not row.get("Key Stage"):
            shown = [EXPERIENCE_ITEMS[min(2, row["Chapter ID"] // 5)]]
        if 20000 < row["Stage ID"] < 30000:
            shown = GROUP_REWARDS[row["Stage Group"]]
        for n, item in enumerate(shown, 1):
            row[f"UI reward{n}"] = item
    return sorted(rows, key=lambda row: (row["Stage ID"] < 0, abs(row["Stage ID"])))


# The old comrades of the opening battle come back one by one.
HERO_REWARDS = {4: 12, 11: 4, 18: 30, 30: 10}

# A stage that is won only once gives experience: little, more and much of it. So do these, beside what drops there.
EXPERIENCE_ITEMS = [169, 218, 290]
POTIONS = {216: 290, 218: 290, 221: 290, 224: 290, 226: 290, 229: 290, 10032: 218, 10091: 290}

GROUP_REWARDS = {
    20001: [290, 218, 169],
    20002: [373, 372, 371],
    20003: [338, 292, 219],
    20004: [295, 291, 220],
    20005: [337, 292, 221],
}

# The weekdays of each trial group; all of them open on Sunday.
GROUP_DAYS = {
    20001: ["Monday", "Wednesday", "Friday"],
    20002: ["Tuesday", "Thursday", "Saturday"],
    20003: ["Monday", "Thursday"],
    20004: ["Tuesday", "Friday"],
    20005: ["Wednesday", "Saturday"],
}

ADVICE = {
    20003: ("ACTSTAGEGROUP.RECOMMENDED_TO_CHOOSE_A_MAGIC_DAMAGE_HERO", "Recommended: heroes who deal magic damage"),
    20004: ("ACTSTAGEGROUP.RECOMMENDED_TO_CHOOSE_A_PHYSICAL_DAMAGE_HERO",
            "Recommended: heroes who deal physical damage"),
    20005: ("ACTSTAGEGROUP.MUST_CHOOSE_A_FEMALE_HERO", "Only female heroes may enter"),
}


def trial_groups(texts):
    rows = []
    for group, days in GROUP_DAYS.items():
        days = days + ["Sunday"]
        schedule = f"ACTSTAGEGROUP.SCHEDULE_{group}"
        texts[schedule] = f"Open on {', '.join(days[:-1])} and {days[-1]}, from 05:00"
        row = {
            "Stage Group": group, "Group Name": TRIALS[group][0], "Display Time Schedule": schedule,
            "DailyLimit": 2 if group < 20003 else 5, "Stages": [group + 1000 * d for d in range(4)],
            **{day: True for day in days},
            **{f"UI reward{n}": item for n, item in enumerate(GROUP_REWARDS[group], 1)},
        }
        if group in ADVICE:
            row["Display Special Limit"], texts[ADVICE[group][0]] = ADVICE[group]
        if group == 20005:
            texts["ACTSTAGEGROUP.FEMALE"] = "Female"
            row |= {"Limit Type": "Gender", "Limit Detail": "ACTSTAGEGROUP.FEMALE"}
        rows.append(row)
    return rows


RAID_NAMES = ["The Stone Tide", "Below the Candles", "Roots of the World", "The Burning Herd", "The Other Self",
              "Light at Sword Point", "The Head of the Gate", "Silver Wings"]
# The dearer ones lie deeper. Each raid gives the next five.
RAID_LOOT = [292, 293, 295, 294, 291, 301, 302, 303, 337, 338, 339, 344]


def raids(texts):
    rows = []
    for number, (first, count) in enumerate(RAIDS, 1):
        key = f"RAID.NAME_{number}"
        texts[key] = RAID_NAMES[number - 1]
        row = {
            "Raid ID": number, "Chapter ID": FIRST_RAID_CHAPTER + number - 1, "Begin Stage ID": first,
            "Stages Count": count, "Display Name": key, "Icon": f"UI/alpha/HVGA/guild/raid_icon_{number}.png",
            "Guild Active Cost": 2000 + 1000 * number, "Fast Complete Extra Reward": 100 + 50 * number,
        }
        for n in range(1, 6):
            row[f"Special Loot {n} ID"] = RAID_LOOT[number + n - 2]
        rows.append(row)
    return rows
