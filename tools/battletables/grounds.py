"""Where fights take place. A ground is a place and a light, as in "wood_dusk"; src/engine/art/land.cpp lists both."""

from stages import LAST, chapter_of

# Each chapter has its own place, and its light changes on the way through it.
CHAPTERS = {
    1: ["wood_morning", "wood_shade", "wood_dusk"],
    2: ["quarry_day", "quarry_dusk", "quarry_night"],
    3: ["graves_dusk", "graves_mist", "graves_night"],
    4: ["coast_day", "coast_mist", "coast_dusk"],
    5: ["hills_morning", "hills_day", "hills_dusk"],
    6: ["bastion_day", "bastion_dusk", "bastion_night"],
    7: ["valley_day", "valley_storm", "valley_dusk"],
    8: ["catacombs_warm", "catacombs_green", "catacombs_cold"],
    9: ["grove_morning", "grove_night", "grove_shade"],
    10: ["steppe_day", "steppe_dusk", "steppe_storm"],
    11: ["temple_green", "temple_cold", "temple_night"],
    12: ["road_day", "road_dusk", "road_night"],
    13: ["gate_day", "gate_dusk", "gate_storm"],
    14: ["roost_dusk", "roost_storm", "roost_night"],
}
TRIALS = {20001: "desert_dusk", 20002: "mine_warm", 20003: "quarry_storm", 20004: "bastion_mist",
          20005: "arena_dusk"}
OPENING = "coast_storm"
ARENA = "arena_day"
# The crusade's map leads through a wood, a desert and burning land; fights 1 to 15 are the stages -3 to -17.
CRUSADE = ["wood_day", "desert_day", "roost_day"]
# Diamonds, gold and potions, for the fights for treasures and for their guards.
MINES = ["mine_cold", "mine_warm", "mine_green"]


def ground(stage, group):
    """The ground of a stage; elite stages and raids are fought where the campaign's stage of their group is."""
    if 30000 < stage < 40000:
        return MINES[(stage - 30001) // 18]
    if 20000 < stage < 30000:
        return TRIALS[group]
    if stage > 0:
        place = stage if stage < 10000 else group
        chapter = chapter_of(place)
        first = LAST[chapter - 2] + 1 if chapter > 1 else 1
        lights = CHAPTERS[chapter]
        return lights[(place - first) * len(lights) // (LAST[chapter - 1] + 1 - first)]
    if stage >= -2:
        return ARENA if stage == -1 else OPENING
    return CRUSADE[(-stage - 3) // 5] if stage >= -17 else MINES[(-stage - 18) // 3]
