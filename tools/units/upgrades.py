"""Which texts tell a player what one more level of a skill brings.

Every growing number has a popup, the line that floats up when the level is bought, and a summary, the line in the
description. Most follow from the number that grows; the rest is listed here.
"""

PREFIX = "SKILLGROUP."
HITS = "_HIT_RATE_INCREASES_WITH_LEVEL_WILL_DEFINITELY_HIT_ENEMIES_OF_LEVEL_#_OR_LOWER"

# What passives raise, with the words for it.
PASSIVES = {
    "AGI": "AGILITY", "INT": "INTELLIGENCE", "STR": "STRENGTH", "AP": "MAGIC_POWER", "AD": "ATTACK", "HP": "MAX_HP",
    "DODG": "DODGE", "CRIT": "CRIT", "MCRIT": "MAGIC_CRIT", "HAST": "ATTACK_SPEED", "ARMP": "ARMOR_PENETRATION",
    "MR": "MAGIC_DEFENCE",
}

# Texts of auras, by what they change.
AURAS = {
    "AD": ("ATTACK_+_#", "AURA__ALL_TEAMMATES_GET_#_DAMAGE_BONUS"),
    "PIMU": ("PHYSICAL_DAMAGE_TAKEN_-_#_", "AURA__ALL_TEAMMATES_REDUCES_#_PHYSICAL_DEFENCE"),
    "MPR": ("RAGE_ENERGY_+_#_EACH_MINUTE", "AURA__ALL_TEAMMATES_REGENERATE_#_ENERGY_EACH_MINUTE"),
    "MR": ("SkillGroup.2.0.1.004", "AURA__ALL_TEAMMATES_INCREASES_#_MAGIC_DEFENCE"),
    "LFS": ("HP_ABSORB_LEVEL_+_#", "AURA__ALL_TEAMMATES_INCREASES_#_HP_ABSORB_LEVEL"),
    "ARMP": ("ARMOR_REDUCE_+_#", "AURA__ALL_ENEMIES_REDUCES_#_ARMOR"),
    "MRI": ("MAGIC_DEFENCE_REDUCE_+_#", "AURA__ALL_ENEMIES_REDUCES_#_MAGIC_DEFENCE"),
}

# What a skill does to its target when its level lets it hit, by the first control effect of its buff; others stun.
CONTROL = {
    "": "SLOW", "silence": "SILENCE", "frozen": "FREEZE", "disarm": "DISARM",
    "imprisonment": "IMRPISONMENT", "immoblilize": "ENTRAPMENT", "enchanted": "CHARM",
}
# Skills with a word of their own for it.
NAMED_CONTROL = {
    "Lion_atk3": "HEX", "WR_atk2": "CONSTRAINT", "Med_ult": "PETRIFACTION", "Pugna_atk3": "WEAKENING",
}

HEAL = ("HEAL_EFFECT+_#", "INCREASES_HEAL_BY_#")
IMAGE = ("MIRROR_IMAGE_LEVEL+#", "MIRROR_IMAGE_LEVEL_#")
AWAKENING = ("HP_+_#", "SkillGroup.2.0.1.002")
ENERGY_BURN = ("ENERGY_BURN_+_#", "TARGET_LOSES_#_MORE_ENERGY")

# Texts of single entries: skill and number of the entry.
SINGLE = {
    ("Ench_pasv", 1): ("PHYSICAL_DAMAGE_TAKEN_-_#_", "PASSIVE__TAKES_#_LESS_PHYSICAL_DAMAGE"),
    ("SNK_pasv2", 1): ("HP_RESTORE_+_#", "HP_REGENERATE_#"),
    ("Ench_ult", 1): ("HEAL_EFFECT+_#", "INCREASES_HEAL_BY_#_WITH_EACH_WAVE"),
    ("LOA_atk2", 1): ("HEAL_EFFECT+_#", "BASIC_HEAL_FOR_TEAMMATE_INCREASES_BY_#"),
    ("LOA_atk2", 2): ("DAMAGE_+_#", "DAMAGE_TO_ENEMY_INCREASES_BY_#"),
    ("Sil_atk3", 2): ENERGY_BURN,
    ("BossSil_atk3", 2): ENERGY_BURN,
    ("AM_atk2", 2): ("ENERGY_BURN_+_#", "CAUSE_THE_TARGET_LOSE_##_ENERGY"),
    ("Kael_lightning3", 2): ENERGY_BURN,
    ("POM_atk2", 1): ("ATTACK_+_#", "ALL_TEAMMATES_INCREASES_PHYSICAL_DAMAGE_BY_#"),
    ("POM_atk2", 2): ("MAGIC_POWER_+_#", "ALL_TEAMMATES_INCREASES_MAGIC_POWER_BY_#"),
    ("Troll_ult", 1): ("ATTACK_+_#", "ALL_TEAMMATES_INCREASES_PHYSICAL_DAMAGE_BY_#"),
    ("Troll_ult", 2): ("MAGIC_POWER_+_#", "ALL_TEAMMATES_INCREASES_MAGIC_POWER_BY_#"),
    ("Axe_ult", 1): ("DAMAGE_TO_THE_WEAK_+_#", "INCREASE_#_DAMAGE_TO_THE_WEAK"),
    ("Huskar_atk3", 1): ("HP_RESTORE_+_#", "#_HP_RESTORED_IN_TOTAL"),
    ("Lich_atk3", 1): ("ARMOR_+_#", "ARMOR_OF_TARGET_TEAMMATE_INCREASES_BY_#"),
    ("WL_ult", 1): ("INFERNAL_LEVEL_+_#", "SUMMON_A_LEVEL_#_FIRE"),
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
    ("Razor_atk3", 1): ("STEAL_ATTACK_+_#", "STEAL_ATTACK_BY_#"),
    ("Razor_awake", 1): ("ENERGY_LOSS_+_#", "SkillGroup.2.0.1.006"),
    ("OK_ult", 1): ("SHIELD_+_#", "ABSORB_##_PHYSICAL_DAMAGE"),
    ("OK_atk3", 1): ("SHIELD_+_#", "ABSORB_##_MAGIC_DAMAGE"),
    ("OK_awake", 1): ("SkillGroup.2.0.1.008", "SkillGroup.2.0.1.009"),
    ("WR_ult", 2): ("HIT_RATE_INCREASED", "SkillGroup.2.0.1.010"),
    ("CM_ult", 1): ("DAMAGE_+_#", "ICE_INCREASES_DAMAGE_BY_#_AT_EACH_WAVE"),
    ("Naga_ult", 1): ("HYPNOSIS_LEVEL_INCREASES", "HYPNOSIS_HIT_RATE_INCREASES_WITH_LEVEL"),
    ("Naga_awake", 1): IMAGE,
    ("SG_awake", 1): ("AGILITY_+_#", "SkillGroup.2.0.1.013"),
    ("Med_atk2", 1): ("DAMAGE_RATIO_+_#_", "SPLIT_ARROW_BEARS_##__ATTACK"),
    ("Med_atk3", 1): ("ENERGY_ABSORB_+_#", "ABSORB_TARGET_ENERGY_BY_#"),
    ("Bone_ult", 1): ("HP_RESTORE_+_#", "#_HP_RESTORED_IN_TOTAL"),
    ("Bone_atk3", 1): ("ATTACK_SPEED_+_#_", "INCREASES_ATTACK_SPEED_BY_#_"),
    ("Pugna_atk3", 1): ("MAGIC_DAMAGE_INCREASE_+_#_", "MAGIC_DAMAGE_TO_TARGET_INCREASES_BY_#_"),
    ("NEC_ult", 1): ("DAMAGE_RATIO_+_#_", "MAGIC_DAMAGE_EQUALS_##__OF_REDUCED_HP"),
    ("NEC_ult", 2): ("1.10.002", "1.10.003"),
    ("NEC_ult", 3): ("1.10.004", "1.10.005"),
    ("NEC_atk2", 1): ("DAMAGE_AND_HEAL_+_#", "DAMAGE_AND_HEAL_INCREASES_#"),
    ("OD_atk3", 1): ("LASTING_TIME_INCREASES", "IMRPISONMENT_LASTS_##_SECONDS"),
    ("SP_atk3", 1): ("SHIELD_+_#", "SHALLOW_GRAVE_ABSORBS_DAMAGE_BY_##"),
    ("Ursa_awake", 1): ("SkillGroup.2.0.1.015", "SkillGroup.2.0.1.016"),
    ("OM_atk3", 1): ("SkillGroup.2.0.1.017", "TARGET_TEAMMATE_ATTACK_SPEED_INCREASES_BY_#_"),
    ("OM_awake", 1): ("DAMAGE_+_#", "INCREASE_#_DAMAGE"),
    ("SF_atk3", 1): ("1.10.008", "1.10.009"),
    ("SF_atk4", 1): ("1.10.011", "1.10.012"),
    ("Sil_atk4", 1): ("HOLY_DAMAGE_+_#", "INCREASE_DAMAGE_BY_#"),
    ("JUGG_atk3", 1): ("HP_REGENERATE_BY_#", "EACH_TEAMMATE_RESTORE_#_HP_IN_TOTAL"),
    ("Axe_atk2", 1): ("TOTAL_DAMAGE_+_#", "TARGET_LOSES_HP_BY_#_IN_10_SECONDS"),
    ("Axe_awake", 1): ("STRENGTH_+_#", "SkillGroup.2.0.1.021"),
    ("Luna_ult", 1): ("DAMAGE_+_#", "EACH_MOONLIGHT_INCREASES_DAMAGE_BY_#"),
    ("VS_ult", 1): (
        "INCREASES_LEVEL",
        "TRANSPOSITION_RATE_INCREASES_WITH_LEVEL_WILL_DEFINITELY_HIT_ENEMIES_OF_LEVEL_#_OR_LOWER",
    ),
    ("VS_atk3", 2): ("ARMOR_REDUCE_+_#", "REDUCES_ENEMY_ARMOR_BY_#"),
    ("Huskar_ult", 1): ("CONSUMPTION_REDUCES_#_", "CONSUMED_HP_REDUCES_#_"),
    ("Huskar_ult", 2): ("ATTACK_BONUS_+_#", "ATTACK_INCREASES_BY_#_WITH_CHARGING"),
    ("AV_ult", 1): ("DAMAGE_+_#", "INCREASES_DAMAGE_BY_#_WITH_EACH_EXPLOSION"),
    ("AV_atk3", 1): ("DAMAGE_+_#", "INCREASES_DAMAGE_BY_#_WITH_EACH_SHOT"),
    ("THD_atk2", 1): ("DAMAGE_+_#", "INCREASES_ICE_AND_FIRE_DAMAGE_BY_#"),
    ("KOTL_ult", 1): ("MAX_DAMAGE_+_#", "MAX_DAMAGE_INCREASES_BY_#"),
    ("KOTL_atk2", 1): ("ENERGY_RESTORE_+_#", "RESTORES_TARGET_ENERGY_BY_50_+_#"),
    ("Lancer_ult", 1): ("DAMAGE_+_#", "INCREASE_##_STRENGTH"),
    ("Lancer_ult", 2): IMAGE,
    ("Lancer_atk2", 1): IMAGE,
    ("Lancer_atk3", 2): IMAGE,
}

# Texts by the number that grows, and whether it rises or falls.
BY_FIELD = {
    ("Basic Num", True): ("DAMAGE_+_#", "INCREASE_#_DAMAGE"),
    ("HPR", False): ("CONTINUOUS_DAMAGE_+_#", "DEALS_#_CONTINUOUS_ATTACK"),
    ("ARM", False): ("ARMOR_REDUCE_+_#", "REDUCES_TARGET_ARMOR_BY_#"),
    ("AD", True): ("ATTACK_INCREASE_+_#", "ATTACK_INCREASES_BY_#"),
    ("Shield Value", True): ("SHIELD_+_#", "ABSORB_DAMAGE_BY_##"),
}


def key(text):
    """The key of a text that is named without its beginning."""
    return text if not text or text.startswith("SkillGroup.") else PREFIX + text


def passive_texts(skill, attribute):
    if skill.kind != "passive":
        return AURAS.get(attribute, ("", ""))
    word = PASSIVES.get(attribute)
    return (f"{word}_+_#", f"PASSIVE__INCREASE_#_{word}") if word else ("", "")


def control_texts(skill):
    effects = skill.buff["Control Effects"] if skill.buff else []
    word = NAMED_CONTROL.get(skill.name) or CONTROL.get(effects[0] if effects else "")
    stun = "STUN_RATE_INCREASES_WITH_LEVEL_WILL_DEFINITELY_HIT_ENEMIES_OF_LEVEL_#_OR_LOWER"
    return "HIT_RATE_INCREASED", word + HITS if word else stun


def upgrade_texts(skill, number, field, value, multiplier):
    """Popup and summary of a growth entry, as text keys; empty when it is not shown."""
    if (value == 0 and not skill.name.endswith("_awake")) or multiplier == 0:
        return "", ""
    attribute = skill.columns.get("Passive Attr")
    if (skill.name, number) in SINGLE:
        texts = SINGLE[skill.name, number]
    elif skill.name.endswith("_awake"):
        texts = AWAKENING
    elif attribute:
        texts = passive_texts(skill, attribute)
    elif field == "Basic Num" and skill.columns.get("Damage Type") == "Heal":
        texts = HEAL
    elif field == "Script Arg6":
        texts = control_texts(skill)
    else:
        texts = BY_FIELD.get((field, value > 0), ("", ""))
    return tuple(key(text) for text in texts)
