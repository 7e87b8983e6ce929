"""How a player advances: chapters, team levels and what they open, experience, and the levels of heroes."""

CHAPTERS = 14
LEVELS = 80

# The team level at which each campaign chapter opens.
UNLOCK = [1, 11, 18, 24, 31, 39, 46, 52, 58, 64, 70, 75, 80, 86]

# The areas that open with a team level.
AREAS = {
    5: ["CDKey"],
    6: ["SkillUpgrade"],
    9: ["Elite"],
    11: ["PVP"],
    13: ["Midas"],
    16: ["COT"],
    18: ["Enhance"],
    20: ["Exercise"],
    23: ["sshop"],
    24: ["WorldChannel"],
    26: ["ssshop"],
    30: ["Crusade"],
    32: ["Guild", "GuildShop"],
    42: ["Excavate"],
    60: ["Awake"],
}

# The hero experience of an arena fight, for the whole team.
ARENA_EXPERIENCE = 50


def area_level(area):
    for level, areas in AREAS.items():
        if area in areas:
            return level
    raise SystemExit(f"tools/battletables/progress.py: no level in AREAS opens {area}")


def chapter_at(level):
    return max(c + 1 for c, unlock in enumerate(UNLOCK) if level >= unlock)


def stars_at(level):
    """The stars of a hero that keeps up with the campaign."""
    return 1 if level < 20 else 2 if level < 50 else 3


def experience_of_stages(stages):
    """Team experience that the campaign and elite stages of each level give once."""
    given = dict.fromkeys(range(1, LEVELS + 1), 0)
    for stage in stages:
        if 0 < stage["Stage ID"] < 20000:
            level = min(LEVELS, stage["Monster Level"])
            given[level] += stage["Exp Reward"]
    return given


def player_levels(stages):
    """The rows of team levels. A level asks for what its stages give once, two more runs of each from level 10 on,
    and a day of jobs from level 30 on."""
    given = experience_of_stages(stages)
    rows = []
    previous = 0
    for level in range(1, LEVELS + 1):
        near = [given[k] for k in range(max(1, level - 2), min(LEVELS, level + 2) + 1)]
        once = sum(near) / len(near)
        asked = once * (1 if level < 10 else 3) + (0 if level < 30 else 10 * level)
        previous = max(previous + 2, int(round(asked / 5)) * 5)
        rows.append({
            "Level": level,
            "Exp": previous,
            "Vitality Reward": min(60, 18 + level // 2),
            "Max Hero Level": max(10, level),
            "Max Vitality": 60 + level,
            "Chapter": chapter_at(level),
            "Unlock": AREAS.get(level, []),
            "Arena Hero Exp": ARENA_EXPERIENCE,
            "Midas Money": 1000 + 250 * level,
        })
    return rows


def hero_experience(level):
    """What one hero needs to complete a level."""
    return int(round((20 + 6 * level + 0.9 * level**2) / 5)) * 5


def hero_levels(arena_health):
    return [
        {
            "Level": level,
            "Exp": hero_experience(level) if level < LEVELS else 0,
            "Arena HP Mult": arena_health,
        }
        for level in range(1, LEVELS + 1)
    ]


CHAPTER_NAMES = {
    1: ("CHAPTER.WHISPERING_WOOD", "Whispering Wood"),
    2: ("CHAPTER.GOBLIN_QUARRY", "Goblin Quarry"),
    3: ("CHAPTER.RESTLESS_GRAVES", "Restless Graves"),
    4: ("CHAPTER.DROWNED_COAST", "Drowned Coast"),
    5: ("CHAPTER.DRUM_HILLS", "Drum Hills"),
    6: ("CHAPTER.BROKEN_BASTION", "Broken Bastion"),
    7: ("CHAPTER.VALLEY_OF_STONE", "Valley of Stone"),
    8: ("CHAPTER.CANDLELIT_CATACOMBS", "Candlelit Catacombs"),
    9: ("CHAPTER.ELDER_GROVE", "Elder Grove"),
    10: ("CHAPTER.STORM_STEPPE", "Storm Steppe"),
    11: ("CHAPTER.SUNKEN_TEMPLE", "Sunken Temple"),
    12: ("CHAPTER.THE_KINGS_ROAD", "The King's Road"),
    13: ("CHAPTER.TITANS_GATE", "Titan's Gate"),
    14: ("CHAPTER.DRAGON_ROOST", "Dragon Roost"),
    101: ("CHAPTER.ARENA", "Arena"),
    102: ("CHAPTER.CAVERNS_OF_TIME", "Time Rift"),
    103: ("CHAPTER.HERO_TRIAL", "Hero Trials"),
    104: ("CHAPTER.TREASURE_CRYPT", "The Mines"),
}


def chapters(texts):
    rows = []
    for chapter, (key, name) in CHAPTER_NAMES.items():
        texts[key] = name
        row = {"Chapter ID": chapter, "Chapter Name": key}
        if chapter <= CHAPTERS:
            label = f"CHAPTER.CHAPTER_{chapter}"
            texts[label] = f"Chapter {chapter}"
            row |= {"Pre Chapter": chapter - 1, "Pre Chapter Name": label, "Unlock Level": UNLOCK[chapter - 1]}
        rows.append(row)
    return rows


LEVEL_COLUMNS = {
    "Level": "KN", "Exp": "N", "Vitality Reward": "N", "Max Hero Level": "N", "Max Vitality": "N",
    "Chapter": "N", "Unlock": "AS", "Arena Hero Exp": "N", "Midas Money": "N",
}
HERO_LEVEL_COLUMNS = {"Level": "KN", "Exp": "N", "Arena HP Mult": "N"}
CHAPTER_COLUMNS = {
    "Chapter ID": "KN", "Chapter Name": "T", "Pre Chapter": "N", "Pre Chapter Name": "T", "Unlock Level": "N",
}
