"""Which texts tell a player what one more level of a skill brings.

Every growing number has a popup, the line that floats up when the level is bought, and a summary, the line in the
description. Most follow from the number that grows; the rest is listed here.
"""

PREFIX = "SKILLGROUP."
HITS = "_HIT_RATE_INCREASES_WITH_LEVEL_WILL_DEFINITELY_HIT_ENEMIES_OF_LEVEL_#_OR_LOWER"

# What passives and auras raise, with the words for it.
PASSIVES = {
    "AGILITY": "Sniper_pasv Razor_pasv Ursa_pasv POM_pasv Viper_pasv AM_pasv Marine_pasv",
    "INTELLIGENCE": "Lina_pasv NEC_pasv2 OD_pasv",
    "STRENGTH": "TH_pasv Axe_pasv Tiny_pasv Huskar_pasv Panda_pasv CW_pasv",
    "MAGIC_POWER": "Zeus_pasv KOTL_pasv DP_pasv",
    "ATTACK": "Ursa_pasv2 Viper_pasv2 BB_pasv",
    "MAX_HP": "Med_pasv NEC_pasv TB_pasv Lancer_pasv",
    "DODGE": "QOP_pasv WR_pasv Naga_pasv",
    "CRIT": "Bone_pasv JUGG_pasv",
    "MAGIC_CRIT": "Lion_pasv",
    "ATTACK_SPEED": "TK_pasv Troll_pasv",
    "ARMOR_PENETRATION": "AV_pasv Marine_pasv2",
    "MAGIC_DEFENCE": "AM_pasv2",
}

# What a skill does to its target when its level lets it hit; the others stun.
CONTROL = {
    "SILENCE": "DR_atk3 Sil_ult Sil_atk2 DP_atk3 BossSil_atk5 BossSil_atk2",
    "HEX": "Lion_atk3",
    "FREEZE": "THD_ult",
    "DISARM": "TK_atk2 KOTL_atk3 Panda_atk2 Kael_lightning2ice BossKOTL_atk3",
    "ENTRAPMENT": "TA_atk3",
    "SLOW": "Kael_ice3 Kael_ice2fire",
}

HEAL = ("HEAL_EFFECT+_#", "INCREASES_HEAL_BY_#")
TEAM_ATTACK = ("ATTACK_+_#", "AURA__ALL_TEAMMATES_GET_#_DAMAGE_BONUS")
LESS_PHYSICAL = ("PHYSICAL_DAMAGE_TAKEN_-_#_", "AURA__ALL_TEAMMATES_REDUCES_#_PHYSICAL_DEFENCE")
IMAGE = ("MIRROR_IMAGE_LEVEL+#", "MIRROR_IMAGE_LEVEL_#")
ENERGY_BURN = ("ENERGY_BURN_+_#", "TARGET_LOSES_#_MORE_ENERGY")

# Texts of single entries: skill and number of the entry.
SINGLE = {
    ("DR_pasv", 1): TEAM_ATTACK,
    ("Luna_pasv", 1): TEAM_ATTACK,
    ("VS_pasv", 1): TEAM_ATTACK,
    ("OK_pasv", 1): LESS_PHYSICAL,
    ("LOA_pasv", 1): LESS_PHYSICAL,
    ("Ench_pasv", 1): ("PHYSICAL_DAMAGE_TAKEN_-_#_", "PASSIVE__TAKES_#_LESS_PHYSICAL_DAMAGE"),
    ("SNK_pasv", 1): ("HP_ABSORB_LEVEL_+_#", ""),
    ("SP_pasv", 1): ("ARMOR_REDUCE_+_#", ""),
    ("Lich_pasv", 1): ("MAGIC_DEFENCE_REDUCE_+_#", ""),
    ("SNK_pasv2", 1): ("HP_RESTORE_+_#", ""),
    ("OK_atk2", 1): HEAL,
    ("Ench_ult", 1): HEAL,
    ("LOA_atk2", 1): HEAL,
    ("LOA_atk2", 2): ("DAMAGE_+_#", ""),
    ("Sil_atk3", 2): ENERGY_BURN,
    ("BossSil_atk3", 2): ENERGY_BURN,
    ("AM_atk2", 2): ENERGY_BURN,
    ("Kael_lightning3", 2): ENERGY_BURN,
    ("POM_atk2", 1): ("ATTACK_+_#", ""),
    ("POM_atk2", 2): ("MAGIC_POWER_+_#", ""),
    ("Troll_ult", 1): ("ATTACK_+_#", ""),
    ("Troll_ult", 2): ("MAGIC_POWER_+_#", ""),
    ("Axe_ult", 1): ("DAMAGE_TO_THE_WEAK_+_#", "INCREASE_#_DAMAGE_TO_THE_WEAK"),
    ("Huskar_atk3", 1): ("HP_RESTORE_+_#", "#_HP_RESTORED_IN_TOTAL"),
    ("Lich_atk3", 1): ("ARMOR_+_#", "ARMOR_OF_TARGET_TEAMMATE_INCREASES_BY_#"),
    ("WL_ult", 1): ("INFERNAL_LEVEL_+_#", ""),
    ("WL_atk2", 1): ("HP_RESTORE_+_#", "#_HP_RESTORED_IN_TOTAL"),
    ("WL_atk2", 2): ("TOTAL_DAMAGE_+_#", "DEALS_#_DAMAGE_IN_TOTAL"),
    ("WL_atk4", 1): ("BURN_DAMAGE_+_#", "BURNS_NEARBY_ENEMIES_FOR_#_EACH_SECOND"),
    ("Ench_atk3", 1): ("CHARM_LEVEL_INCREASES", "CHARM" + HITS),
    ("TB_atk2", 1): IMAGE,
    ("BossTB_atk2", 1): IMAGE,
    ("BB_ult", 1): ("DAMAGE_TAKEN_-_#_", "TAKES_#_LESS_DAMAGE_WHILE_ROLLED_UP"),
    ("TA_atk4", 1): ("DAMAGE_RATIO_+_#_", "ENEMIES_BEHIND_TAKE_##__OF_THE_DAMAGE"),
    ("Phoenix_pasv", 1): ("HP_RESTORE_+_#", "HATCHES_WITH_##_HP"),
    ("Phoenix_pasv", 2): ("", ""),  # nothing comes of this number
    ("Phoenix_atk2", 1): ("MAGIC_POWER_+_#", "MAGIC_POWER_INCREASES_BY_#"),
    ("Kael_book", 1): ("LASTING_TIME_INCREASES", "ENERGY_BALLS_LAST_##_SECONDS"),
    ("Kael_ice2lightning", 1): ("MAGIC_DEFENCE_+_#", "MAGIC_DEFENCE_OF_ALL_TEAMMATES_INCREASES_BY_#"),
    ("Kael_ice2lightning", 2): ("DODGE_+_#", "DODGE_OF_ALL_TEAMMATES_INCREASES_BY_#"),
    ("Kael_fire2ice", 1): ("FIRE_ELEMENT_LEVEL_+_#", "SUMMON_A_LEVEL_#_FIRE_ELEMENT"),
    ("Kael_lightning2fire", 2): ("LASTING_TIME_INCREASES", "LASTS_##_SECONDS"),
    ("BossKOTL_atk2", 1): ("ENERGY_RESTORE_+_#", "RESTORES_TARGET_ENERGY_BY_50_+_#"),
}

# Texts by the number that grows, and whether it rises or falls.
BY_FIELD = {
    ("Basic Num", True): ("DAMAGE_+_#", "INCREASE_#_DAMAGE"),
    ("HPR", False): ("CONTINUOUS_DAMAGE_+_#", "DEALS_#_CONTINUOUS_ATTACK"),
    ("ARM", False): ("ARMOR_REDUCE_+_#", "REDUCES_TARGET_ARMOR_BY_#"),
    ("AD", True): ("ATTACK_INCREASE_+_#", "ATTACK_INCREASES_BY_#"),
    ("Shield Value", True): ("SHIELD_+_#", "ABSORB_DAMAGE_BY_##"),
}


def named(groups, skill):
    """The word of the group that lists the skill."""
    return next((word for word, skills in groups.items() if skill in skills.split()), None)


def upgrade_texts(skill, number, row):
    """Popup and summary of a growth entry, as text keys; empty when it is not shown."""
    field, value = row[f"Growth {number} Field"], float(row[f"Growth {number} Value"])
    if value == 0 or row[f"Growth {number} Multiplier"] == "0":
        return "", ""
    passive = named(PASSIVES, skill)
    if (skill, number) in SINGLE:
        texts = SINGLE[skill, number]
    elif passive:
        texts = f"{passive}_+_#", f"PASSIVE__INCREASE_#_{passive}"
    elif field == "Script Arg6":
        control = named(CONTROL, skill)
        stun = "STUN_RATE_INCREASES_WITH_LEVEL_WILL_DEFINITELY_HIT_ENEMIES_OF_LEVEL_#_OR_LOWER"
        texts = "HIT_RATE_INCREASED", control + HITS if control else stun
    else:
        texts = BY_FIELD[field, value > 0]
    return tuple(PREFIX + text if text else "" for text in texts)
