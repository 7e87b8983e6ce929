"""The buffs: those that the battle scripts ask for by number or name, and those that skills lay."""

# What each one means stands in src/tables/attributes.h.
ATTRIBUTES = (
    "STR INT AGI HP MP AD AP ARM MR CRIT MCRIT HPS MPS HIT DODG ARMP MRI LFS CDR HEAL HPR MPR HAST MSPD PDM TDM "
    "PIMU MIMU SKL SILR"
).split()

COLUMNS = (
    {"ID": "KN", "Name": "S", "Time": "N"}
    | {name: "N" for name in ATTRIBUTES}
    | {name + ".x": "S" for name in ATTRIBUTES}
    | {name + ".a": "N" for name in ATTRIBUTES}
    | {
        "Control Effects": "AS",
        "Shield Value": "N",
        "Shield Type": "S",
        "Clear On Death ": "B",
        "Resist Attribute": "S",
        "Level Check Dice": "N",
        "Puppet": "S",
        "Impact Effect": "S",
        "Impact Effect Zorder": "N",
        "Effect": "S",
        "Effect Zorder": "N",
        "Shader": "S",
        "Popup Text": "S",
    }
)

# How far above the sure level a skill's control may still take hold.
DICE = 20

# The look and the word that go with a control effect.
SIGNS = {
    "frozen": ("eff_buff_frozen.cha", "freeze"),
    "stun": ("eff_buff_stun.cha", "stun"),
    "imprisonment": ("eff_buff_banish.cha", "banish"),
    "enchanted": ("eff_buff_charm.cha", "charm"),
    "silence": ("eff_buff_silence.cha", "silence"),
    "disarm": ("eff_buff_disarm.cha", "disarm"),
    "immoblilize": ("eff_buff_root.cha", "root"),
}


def buff(time, control="", shield=0, absorbs="all", dice=False, **attributes):
    """A buff row without its number and name.

    `control` names the control effects, `shield` is the size of a shield against `absorbs` ("AD", "AP" or "all"),
    `dice` marks a control that strong enemies may shake off. Attributes are flat changes.
    """
    row = {"Time": time, "Control Effects": control.split(), **attributes}
    if shield:
        row |= {"Shield Value": shield, "Shield Type": absorbs, "Effect": "eff_buff_shield.cha"}
    if dice:
        row["Level Check Dice"] = DICE
    for effect, (look, word) in SIGNS.items():
        if effect in row["Control Effects"] and "uncontrollable" not in row["Control Effects"]:
            # A shader shows what has become of the whole figure.
            row |= {"Popup Text": word} if "Shader" in attributes else {"Effect": look, "Popup Text": word}
            if effect == "silence":
                row["Resist Attribute"] = "SILR"
            break
    else:
        if attributes.get("HPR", 0) < 0:
            row["Effect"] = "eff_buff_poison.cha"
        elif attributes.get("MSPD", 0) < 0 and not shield:
            row["Effect"] = "eff_buff_slow.cha"
    return row


# Buffs that battle scripts know by number. Their names are for the battle log.
FIXED = {
    5: ("DragonFrost", buff(4, "frozen")),
    6: ("Swept", buff(1.5, "stun")),
    7: ("WitchStun", buff(2, "stun")),
    14: ("SniperMark", buff(3, MSPD=-20)),
    17: ("LifeDrain", buff(0, LFS=10000)),
    19: ("ReaperMark", buff(2.5, "unheal")),
    34: ("EnergyDrain", buff(0, LFS=10000)),
    35: ("ElementSurge", buff(3, MSPD=30, HAST=30)),
    48: ("Omnislash", buff(2.4, "invulnerable untargetable")),
    49: ("Bladestorm", buff(2.4, MIMU=100)),
    56: ("PhaseChange", buff(2.5, "uncontrollable", PIMU=50, MIMU=50)),
    65: ("BurningSpirit", buff(6, AD=0)),
    70: ("FrostAftermath", buff(3, MSPD=-60, HAST=-40)),
    89: ("MirrorImage", buff(0, Shader="MirrorShader")),
    90: ("Transforming", buff(1.5, "uncontrollable")),
    92: ("CannonBlast", buff(1.5, MSPD=-50)),
    97: ("AncientRage", buff(0, ARM=20, MSPD=30)),
    98: ("Landing", buff(1, "uncontrollable")),
    106: ("ShadowWait", buff(0, DODG=20)),
    110: ("Grounded", buff(4, "stun")),
    111: ("TitanPuppet", buff(0, "uncontrollable")),
    113: ("DeepFrost", buff(3, "frozen")),
    120: ("ShadowHunt", buff(2, "invulnerable untargetable")),
    123: ("TitanBlessing", buff(10, MSPD=30, HAST=50)),
    125: ("Rekindled", buff(4, MSPD=20)),
    126: ("EggEmbers", buff(6.1)),
    128: ("SunFire", buff(0)),
    129: ("Egg", buff(6, "disableAI building")),
    134: ("UrsaMark", buff(7)),
    135: ("EggShell", buff(6, "unheal")),
    137: ("HolyScar", buff(4, ARM=-10)),
    145: ("Steadfast", buff(4, ARM=15)),
    148: ("Rush", buff(3, "uncontrollable")),
    149: ("WaitingRush", buff(4, "untargetable disableAI")),
    150: ("WitchDance", buff(4, "uncontrollable")),
    151: ("FrozenGround", buff(3, MSPD=-40)),
    152: ("Unshakable", buff(0, "uncontrollable")),
    158: ("EggCount", buff(0, shield=12)),
    159: ("SpiderCalm", buff(4, "uncontrollable")),
    160: ("StormCall", buff(2, "uncontrollable")),
    162: ("EmberSkin", buff(0, "uncontrollable")),
    163: ("SunGuard", buff(0, PIMU=30, MIMU=30)),
    # Known by name.
    171: ("PIMU", buff(0, PIMU=100)),
    172: ("MIMU", buff(0, MIMU=100)),
    173: ("unheal", buff(0, "unheal")),
    174: ("Building_boss", buff(0, "building")),
    175: ("ExBossSpider_Invulnerable", buff(0, "invulnerable")),
    # Named by script arguments of skills.
    181: ("ScreechGuard", buff(2, "uncontrollable")),
    182: ("StolenStrength", buff(8, AD=0)),
    183: ("ShadowBurn", buff(8, HPR=-7)),
    184: ("FlameCloak", buff(0)),
    185: ("StrafeRun", buff(3, "uncontrollable")),
}

def skill_buff_id(group):
    """The number of the buff that the skill of a group lays."""
    return 20000 + group


# Each blow lays one more of these, and so many signs would hide the figure.
LAID_MANY_TIMES = {"Bone_ult"}


def lasting_look(skill):
    """Ultimates that protect or strengthen for long show their own sign for all that time."""
    look = skill.buff.get("Effect", "eff_buff_shield.cha")
    long_enough = skill.buff["Time"] >= 5 and "Puppet" not in skill.buff
    good = look == "eff_buff_shield.cha" and skill.name not in LAID_MANY_TIMES
    if skill.name.endswith("_ult") and long_enough and good:
        return {"Effect": f"eff_buff_{skill.name}.cha"}
    return {}


def table(skills):
    """All rows: the fixed ones, then one for each skill that lays a buff of its own."""
    rows = [{"ID": number, "Name": name, **row} for number, (name, row) in FIXED.items()]
    for skill in skills:
        if skill.buff:
            rows.append({"ID": skill_buff_id(skill.group), "Name": skill.name, "source": skill.source, **skill.buff,
                         **lasting_look(skill)})
    return sorted(rows, key=lambda row: row["ID"])
