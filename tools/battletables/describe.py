"""Puts into words what a skill does, from its columns, so that the text stays true when the numbers change."""

DAMAGE = {"AD": "physical damage", "AP": "magic damage", "Holy": "damage that nothing softens"}

FOES = {
    "target": "an enemy",
    "nearest": "the nearest enemy",
    "farthest": "the farthest enemy",
    "weakest": "the most wounded enemy",
    "strongest": "the healthiest enemy",
    "random": "a random enemy",
    "maxint": "the enemy with the most intelligence",
    "minhp": "the enemy with the least health",
    "maxmp": "the enemy with the most energy",
    "minmp": "the enemy with the least energy",
}
ALLIES = {"weakest": "the most wounded ally", "random": "a random ally", "minmp": "the ally with the least energy"}

ATTRIBUTES = {
    "STR": "strength",
    "INT": "intelligence",
    "AGI": "agility",
    "HP": "health",
    "AD": "attack",
    "AP": "magic power",
    "ARM": "armor",
    "MR": "magic resistance",
    "CRIT": "crit",
    "MCRIT": "magic crit",
    "DODG": "dodge",
    "ARMP": "armor penetration",
    "MRI": "magic penetration",
    "LFS": "lifesteal",
    "HAST": "attack speed",
    "PIMU": "protection against physical damage",
    "MIMU": "protection against magic damage",
}

CONTROL = {
    "frozen": "freeze {}",
    "stun": "stun {}",
    "imprisonment": "banish {}",
    "enchanted": "turn {} against its own side",
    "silence": "silence {}",
    "disarm": "disarm {}",
    "immoblilize": "root {} to the spot",
}


# How a text speaks of casters who help themselves, by their gender; monsters have none.
ONESELF = {"UNIT.MALE": "himself", "ACTSTAGEGROUP.FEMALE": "herself", "": "itself"}
WHOSE = {"himself": "his", "herself": "her", "itself": "its"}


def listed(parts):
    return parts[0] if len(parts) == 1 else ", ".join(parts[:-1]) + " and " + parts[-1]


def seconds(time):
    return "a second" if time == 1 else f"{time:g} seconds"


def whom(row, gender):
    """Those whom the skill reaches, and whether they may be several."""
    own = row["Affected Camp"] == 1
    if row.get("AOE Origin"):
        if own:
            return "the whole team", True
        if row["Shape Arg1"] >= 800:
            return "every enemy on the field", True
        if row["AOE Origin"] == "self":
            ahead = row["AOE Shape"] != "circle"
            return ("every enemy in front" if ahead else "every enemy around"), True
        if row["Target Type"] == "random":
            return "the enemies around a random one", True
        return "the enemies around the target", True
    if row.get("Tile Piercing"):
        return "every enemy in its way", True
    if row.get("Track Type") == "chain":
        return f"up to {row['Chain Jumps']} enemies in turn", True
    if row["Target Type"] == "self":
        return ONESELF[gender], False
    return (ALLIES if own else FOES)[row["Target Type"]], False


def curses(buff, several):
    """What a buff does to enemies, as phrases with a verb in front."""
    them = "them" if several else "it"
    controls = [CONTROL[effect] for effect in CONTROL if effect in buff["Control Effects"]]
    phrases = [control.format(them) for control in controls]
    if buff.get("HPR", 0) < 0:
        phrases.append(f"make {them} lose health every second")
    if buff.get("MSPD", 0) < 0 and not controls:
        phrases.append(f"slow {them}")
    lowered = [word for name, word in ATTRIBUTES.items() if name != "HAST" and buff.get(name, 0) < 0]
    if lowered:
        phrases.append(f"lower {'their' if several else 'its'} {listed(lowered)}")
    return phrases


def gifts(buff, who):
    """What a buff does for allies, as whole phrases."""
    phrases = []
    if buff.get("HPR", 0) > 0:
        phrases.append(f"restores health to {who} every second")
    if buff.get("Shield Value"):
        kind = {"AD": "physical ", "AP": "magic ", "all": ""}[buff["Shield Type"]]
        phrases.append(f"shields {who} against {kind}damage")
    raised = [word for name, word in ATTRIBUTES.items() if buff.get(name, 0) > 0]
    if raised:
        what = listed(raised)
        phrases.append(f"raises {WHOSE[who]} own {what}" if who in WHOSE else f"raises the {what} of {who}")
    return phrases


def third_person(verb_phrase):
    """"stun them" becomes "stuns them"."""
    verb, _, rest = verb_phrase.partition(" ")
    return f"{verb}s {rest}"


def passive_text(skill, row):
    word = ATTRIBUTES.get(row["Passive Attr"], "energy")
    if skill.kind == "negative_aura":
        return f"Aura: lowers the {word} of every enemy."
    if skill.kind == "aura":
        known = {
            "ARMP": "Aura: the armor of every enemy counts for less.",
            "MRI": "Aura: the magic resistance of every enemy counts for less.",
            "PIMU": "Aura: the whole team takes less physical damage.",
            "MPR": "Aura: the whole team regains energy all the time.",
        }
        return known.get(row["Passive Attr"], f"Aura: raises the {word} of the whole team.")
    return f"Raises {word}."


def describe(skill, row, gender):
    """The text of a skill's description, for a caster of that gender."""
    if skill.text:
        return skill.text
    if skill.kind == "awakening":
        return "Sleeps until the hero awakens."
    if skill.kind != "active":
        return passive_text(skill, row)
    who, several = whom(row, gender)
    them = "them" if several else "it"
    times = {1: "", 2: ", twice"}.get(skill.blows(), f", {skill.blows()} times over")
    sentences = [skill.say] if skill.say else []
    damage = row.get("Damage Type")
    if damage == "Heal":
        sentences.append(f"Heals {who}{times}.")
    elif damage:
        thrown = f", and throws {them} into the air" if row.get("Knock Up") else ""
        sentences.append(f"Deals {DAMAGE[damage]} to {who}{times}{thrown}.")
    if not skill.buff:
        return " ".join(sentences)
    lasts = f" for {seconds(skill.buff['Time'])}" if skill.buff["Time"] else ""
    good = gifts(skill.buff, who)
    if good:
        phrase = listed(good)
        sentences.append(phrase[0].upper() + phrase[1:] + lasts + ".")
    bad = curses(skill.buff, several)
    if not bad:
        return " ".join(sentences)
    sure = not skill.buff.get("Level Check Dice")
    if damage and damage != "Heal":
        phrase = listed([third_person(curse) for curse in bad] if sure else bad)
        subject = "It " if ", and throws" in sentences[-1] else ""
        if subject:
            sentences.append(subject + ("" if sure else "can ") + phrase + lasts + ".")
        else:
            sentences[-1] = sentences[-1][:-1] + (", and " if sure else ", and can ") + phrase + lasts + "."
        return " ".join(sentences)
    # Without damage the first curse names whom it strikes.
    first = bad[0]
    if first.startswith("lower "):
        first = "lower the " + first.split(" ", 2)[2] + " of " + who
    else:
        first = first.replace(them, who, 1)
    phrase = listed([third_person(curse) for curse in [first] + bad[1:]] if sure else [first] + bad[1:])
    phrase = phrase if sure else "can " + phrase
    sentences.append(phrase[0].upper() + phrase[1:] + lasts + ".")
    return " ".join(sentences)
