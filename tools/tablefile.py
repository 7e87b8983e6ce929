"""Reads and writes the typed CSV tables of the game, and the texts behind their text keys."""

import csv
import io
import pathlib
import re

from cells import ROOT, Sheet, content_of, known_words, number_of, written
from slips import expect

# The lines of sources behind the rows of the tables that are written, such as "data/tables/Skill.csv:12".
sources = {}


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
    """Writes rows (dicts) as a table. `columns` maps each column to its type code. A row may name its "source"."""
    path = f"data/tables/{name}.csv"
    known = [*columns, "source"]
    file = io.StringIO()
    writer = csv.writer(file, lineterminator="\n")
    writer.writerow(columns.values())
    writer.writerow(columns.keys())
    unknown = {column: row for row in reversed(rows) for column, value in row.items()
               if column not in known and shown(value) not in ("", "0")}
    for column, row in unknown.items():
        expect(row.get("source", path), column, f"a column of {name}", known)
    for number, row in enumerate(rows, 3):
        if "source" in row:
            sources[f"{path}:{number}"] = row["source"]
        cells = []
        for column, code in columns.items():
            text = shown(row.get(column))
            cells.append("" if text == "0" and code in ("N", "AN") else text)
        writer.writerow(cells)
    written[path] = file.getvalue()


def findings_of(sheet):
    """What breaks the rules of columns.txt, at the line of a source where the row comes from one."""
    told = set()
    for finding in sheet.check().findings:
        line, _, slip = re.fullmatch(r"([^,: ]+:\d+)(, [^,:]*)?[,:]? (.*)", finding).groups()
        if line in sources:
            yield f"{sources[line]}: {slip}"
            continue
        # What a tool has written wrongly mostly comes back in other rows, with other numbers.
        kind = re.sub('"[^"]*"', "", slip)
        if sheet.path not in written or kind not in told:
            yield finding
        told.add(kind)


def sheet_of(path):
    """The cells of a file that keeps its rules. For any other the run ends with what is wrong."""
    sheet = Sheet(str(path.relative_to(ROOT)))
    if findings := list(findings_of(sheet)):
        raise SystemExit("\n".join(findings))
    return sheet


def read_table(name):
    """The rows of a table as dicts of texts and numbers, or an empty list when there is none yet."""
    sheet = sheet_of(ROOT / "data/tables" / f"{name}.csv")
    readers = [number_of if code in ("N", "KN") else "yes".__eq__ if code == "B" else str for code in sheet.codes]
    return [{column: read(cell) for column, read, cell in zip(sheet.columns, readers, cells)}
            for _, cells in sheet.rows]


def write_texts(name, texts):
    """Writes the English texts of a module: one line a key, in the order given."""
    written[f"data/language/en-US/{name}.txt"] = "".join(f"{key} = {text}\n" for key, text in texts.items())
    known_words("text key").update(texts)


def spread_translations(name, texts):
    """Adds texts to the other languages where they know the same English words already. People write the rest."""
    for file in (ROOT / "data/language").glob(f"*/{name}.txt"):
        path = str(file.relative_to(ROOT))
        present = content_of(path).decode()
        known = dict(line.split(" = ", 1) for line in present.splitlines() if " = " in line)
        same = {texts[key]: words for key, words in known.items() if key in texts}
        added = "".join(f"{key} = {same[text]}\n" for key, text in texts.items()
                        if key not in known and text in same)
        written[path] = present.rstrip("\n") + "\n" + added if added else present


def read_plain(path):
    """The rows of a file with one header line, as dicts of texts."""
    return sheet_of(pathlib.Path(path)).dicts()
