"""Reads and writes the typed CSV tables of the game, and the texts behind their text keys."""

import csv
import pathlib

from cells import ROOT, Sheet, number_of


def shown(value):
    """A cell as text: numbers in their shortest form, lists joined, nothing for an absent value."""
    if value is None or value is False or value == "":
        return ""
    if value is True:
        return "yes"
    if isinstance(value, (list, tuple)):
        return ";".join(shown(part) for part in value)
    if isinstance(value, float):
        return f"{value:.6f}".rstrip("0").rstrip(".")
    return str(value)


def write_table(name, columns, rows):
    """Writes rows (dicts) as a table. `columns` maps each column to its type code."""
    filled = {column for row in rows for column, value in row.items() if shown(value) not in ("", "0")}
    unknown = filled - columns.keys()
    if unknown:
        raise SystemExit(f"{name}: no column {sorted(unknown)}")
    path = ROOT / "data" / "tables" / f"{name}.csv"
    with path.open("w", newline="") as file:
        writer = csv.writer(file, lineterminator="\n")
        writer.writerow(columns.values())
        writer.writerow(columns.keys())
        for row in rows:
            cells = []
            for column, code in columns.items():
                text = shown(row.get(column))
                cells.append("" if text == "0" and code in ("N", "AN") else text)
            writer.writerow(cells)
    print(f"tables/{name}.csv: {len(rows)} rows")


def sheet_of(path):
    """The cells of a file that keeps its rules. For any other the run ends with what is wrong."""
    sheet = Sheet(str(path.relative_to(ROOT))).check()
    if sheet.findings:
        raise SystemExit("\n".join(sheet.findings))
    return sheet


def read_table(name):
    """The rows of a table as dicts of texts and numbers, or an empty list when there is none yet."""
    path = ROOT / "data" / "tables" / f"{name}.csv"
    if not path.exists():
        return []
    sheet = sheet_of(path)
    readers = [number_of if code in ("N", "KN") else "yes".__eq__ if code == "B" else str for code in sheet.codes]
    return [{column: read(cell) for column, read, cell in zip(sheet.columns, readers, cells)} for _, cells in sheet.rows]


def write_texts(name, texts):
    """Writes the English texts of a module: one line a key, in the order given."""
    path = ROOT / "data" / "language" / "en-US" / f"{name}.txt"
    path.parent.mkdir(parents=True, exist_ok=True)
    with path.open("w") as file:
        for key, text in texts.items():
            file.write(f"{key} = {text}\n")
    print(f"language/en-US/{name}.txt: {len(texts)} texts")


def spread_translations(name, texts):
    """Adds texts to the other languages where they know the same English words already. People write the rest."""
    for path in (ROOT / "data" / "language").glob(f"*/{name}.txt"):
        written = dict(line.split(" = ", 1) for line in path.read_text().splitlines() if " = " in line)
        known = {texts[key]: words for key, words in written.items() if key in texts}
        with path.open("a") as file:
            for key, text in texts.items():
                if key not in written and text in known:
                    file.write(f"{key} = {known[text]}\n")


def read_plain(path):
    """The rows of a file with one header line, as dicts of texts."""
    return sheet_of(pathlib.Path(path)).dicts()
