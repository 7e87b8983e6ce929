"""Which texts tell a player what one more level of a skill brings.

Every growing number has a popup, the line that floats up when the level is bought, and a summary, the line in the
description. These follow from the number that grows, where the skill itself names no others.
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

HEAL = ("HEAL_EFFECT+_#", "INCREASES_HEAL_BY_#")
AWAKENING = ("HP_+_#", "SkillGroup.2.0.1.002")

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
    word = CONTROL.get(effects[0] if effects else "")
    stun = "STUN_RATE_INCREASES_WITH_LEVEL_WILL_DEFINITELY_HIT_ENEMIES_OF_LEVEL_#_OR_LOWER"
    return "HIT_RATE_INCREASED", word + HITS if word else stun


def upgrade_texts(skill, field, value, multiplier):
    """Popup and summary of a growth entry, as text keys; empty when it is not shown."""
    if (value == 0 and not skill.name.endswith("_awake")) or multiplier == 0:
        return "", ""
    attribute = skill.columns.get("Passive Attr")
    if skill.name.endswith("_awake"):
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
