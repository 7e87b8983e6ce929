"""The catalogue of skills: one row for every caster and slot."""

from upgrades import upgrade_texts

COLUMNS = {
    "Caster ID": "KN",
    "Slot": "KN",
    "Caster Name": "S",
    "Hero Type": "S",
    "Skill Group ID": "N",
    "Skill Name": "S",
    "Display Name": "T",
    "Icon": "S",
    "Unlock": "N",
    "Unlock For Monster": "N",
    "Init Level": "N",
    "Priority": "N",
    "CD": "N",
    "Interruptable": "B",
    "Awake": "B",
    "Hide On Card": "B",
    "Skill Tags": "AS",
    "Levelup GS": "N",
    "Basic Growth": "N",
    "Ratio": "N",
    "MAX VALUE": "N",
}
for n in range(1, 5):
    COLUMNS |= {
        f"Growth {n} Field": "S",
        f"Growth {n} Value": "N",
        f"Growth {n} Multiplier": "N",
        f"Growth {n} Popup": "T",
        f"Growth {n} Summary": "T",
    }

# Monsters that know their basic attack and nothing else.
PLAIN_MONSTERS = range(103, 115)

# The level at which the score of a skill is taken.
TOP_LEVEL = 100


def plain_monster(unit):
    """The only row of a monster without skills of its own."""
    return dict.fromkeys(COLUMNS, "") | {
        "Caster ID": unit["ID"],
        "Slot": 5,
        "Caster Name": unit["Name"],
        "Hero Type": unit["Main Attrib"],
        "Skill Group ID": unit["Basic Skill"],
        "Skill Name": unit["Name"] + "_atk",
        "Icon": "UI/ITEM/s10.jpg",
        "Unlock": 1,
        "Unlock For Monster": 1,
        "Init Level": 1,
        "Priority": 1,
        "CD": 3,
        "Interruptable": "yes",
        "Levelup GS": 4,
        "Basic Growth": 0,
        "Ratio": 1,
        "MAX VALUE": 0,
    }


def fill_scores(row):
    """The three numbers that only describe the growth: a base, its share, and what it comes to at the top."""
    growth = abs(float(row["Growth 1 Value"] or 0))
    if row["Ratio"] == "":
        row["Ratio"] = 1 if growth else 0
    ratio = float(row["Ratio"])
    if row["Basic Growth"] == "":
        row["Basic Growth"] = growth / ratio if ratio else 0
    if row["MAX VALUE"] == "":
        row["MAX VALUE"] = growth * TOP_LEVEL


def fill_texts(row):
    for n in range(1, 5):
        columns = f"Growth {n} Popup", f"Growth {n} Summary"
        if row[f"Growth {n} Field"] and not all(row[column] for column in columns):
            texts = upgrade_texts(row["Skill Name"], n, row)
            row |= {column: row[column] or text for column, text in zip(columns, texts)}
        row |= {column: "" for column in columns if row[column] == "-"}


def make(given, units):
    rows = given + [plain_monster(unit) for unit in units if int(unit["ID"]) in PLAIN_MONSTERS]
    rows.sort(key=lambda row: (int(row["Caster ID"]), int(row["Slot"])))
    for row in rows:
        fill_scores(row)
        fill_texts(row)
    return rows
