#!/usr/bin/env python3
"""Holds the CSV files that people write to their rules, and names each slip with its file, line, row and column.

    python3 tools/cells.py

columns.txt beside this file tells what each column may hold. The tables of the game, in data/tables, tell a part of it
themselves, by the type codes above the names of their columns, which src/core/datatable.h explains.
"""

import collections
import csv
import difflib
import functools
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parents[1]
COLUMNS = "tools/columns.txt"
MEANT = f"if it is meant, change the limits in {COLUMNS}"

# What the tools write in this run, by its path in the checkout. It reaches the disk when all of them are done.
written = {}

NUMBER = re.compile(r"[+-]?(\d+(\.\d*)?|\.\d+)|0x[0-9a-fA-F]+")


def content_of(path):
    """The bytes of a file, as the tools before have written it."""
    return written[path].encode() if path in written else (ROOT / path).read_bytes()


def number_of(text):
    return float(int(text, 16) if text.startswith("0x") else text or 0)


# --- what a cell may hold ---


class Rule:
    """`wanted` says what a cell may hold. Of the words that the rule knows, it suggests the nearest."""

    def __init__(self, wanted, accepts, known=()):
        self.wanted, self.accepts, self.known = wanted, accepts, known

    def complaint(self, text):
        if self.accepts(text):
            return ""
        if not text:
            return f"is empty, and needs {self.wanted}"
        near = difflib.get_close_matches(text, [word for word in self.known if not NUMBER.fullmatch(word)], 1)
        return f'"{text}" is not {self.wanted}' + (f'; did you mean "{near[0]}"?' if near else "")


class Range(Rule):
    """Numbers within limits: whole ones, unless a limit has a point. Only some limits are free to move."""

    def __init__(self, low, high, fixed):
        self.fixed, self.low, self.high, self.whole = fixed, float(low), float(high), "." not in low + high
        super().__init__(f"a {'whole ' if self.whole else ''}number from {low} to {high}", self.holds)

    def holds(self, text):
        if not NUMBER.fullmatch(text):
            return False
        number = number_of(text)
        return self.low <= number <= self.high and (number.is_integer() or not self.whole)

    def complaint(self, text):
        slip = super().complaint(text)
        movable = slip and not self.fixed and NUMBER.fullmatch(text)
        return f"{slip}; {MEANT}" if movable else slip


class OrElse:
    """A rule from which some texts are free."""

    def __init__(self, rule, free):
        self.rule, self.free = rule, free

    def complaint(self, text):
        return "" if text in self.free else self.rule.complaint(text)


class Pieces:
    """Holds every piece of a cell to the same rule, and counts them where it is said how many there are."""

    def __init__(self, rule, separator, count):
        self.rule, self.separator, self.count = rule, separator, count

    def complaint(self, text):
        pieces = text.split(self.separator)
        if text and "" in pieces:
            return f'"{text}" has a "{self.separator}" too many'
        if text and self.count and len(pieces) != self.count:
            return f'"{text}" has {len(pieces)} parts in place of {self.count}'
        return next(filter(None, map(self.rule.complaint, pieces)), "")


class Pairs:
    """Names with a number each, such as "STR 3 AGI 1"."""

    def __init__(self, numbers):
        self.numbers = numbers
        self.name = Rule(f"one of {', '.join(numbers)}", numbers.__contains__, numbers)

    def complaint(self, text):
        words = text.split(" ")
        for name, number in zip(words[::2], words[1::2] + [""]):
            if slip := self.name.complaint(name):
                return slip
            if slip := self.numbers[name].complaint(number):
                return f"{name} {slip}"
        return ""


def lines_of(path):
    """The lines of a text file without its comments."""
    return [line for line in content_of(path).decode().split("\n") if line and not line.startswith("#")]


def pictures():
    paths = [path.replace("~/", "UI/alpha/HVGA/") for line in lines_of("data/art/pictures.txt")
             for path in line.split()[2:]]
    return {path if "." in path.split("/")[-1] else path + ".png" for path in paths}


def figures():
    """Everybody who is painted, and heroes once more as they look when they have awoken."""
    names = [line.split()[0] for line in lines_of("data/art/figures.txt")]
    return {name + awoken for name in names for awoken in ("", "2")}


def texts():
    paths = (str(path.relative_to(ROOT)) for path in (ROOT / "data/language/en-US").glob("*.txt"))
    return {line.split(" =")[0] for path in paths for line in lines_of(path)}


def sounds():
    music = [line.split()[0] for line in lines_of("data/sound/music.txt")]
    return {*music, *(line.split()[1] for line in lines_of("data/sound/effects.txt") if line.startswith("sound "))}


def scripts():
    return {path.stem for path in (ROOT / "src/battle/heroes").glob("[A-Z]*.cpp")}


KNOWN = {"picture": (pictures, "data/art/pictures.txt"), "figure": (figures, "data/art/figures.txt"),
         "text key": (texts, "data/language/en-US"), "sound": (sounds, "data/sound"),
         "script": (scripts, "src/battle/heroes")}


@functools.cache
def known_words(what):
    """All words of a kind, or all that stand in a column of a file: "Item_ID in tools/items/items.csv"."""
    if what in KNOWN:
        return KNOWN[what][0]()
    column, path = what.split(" in ")
    if path not in written and not (ROOT / path).exists():
        raise SystemExit(f"{COLUMNS}: there is no {path}")
    return {row[column] for row in Sheet(path).dicts() if row.get(column)}


@functools.cache
def rule_of(words):
    """The rule behind the words of columns.txt, which explains them at its top."""
    if found := re.fullmatch(r"(\d+ )?(list|words) of (.*)", words):
        return Pieces(rule_of(found[3]), ";" if found[2] == "list" else " ", int(found[1] or 0))
    if found := re.fullmatch(r"(.*) or (nothing|0)", words):
        return OrElse(rule_of(found[1]), ("", "0") if found[2] == "0" else ("",))
    if found := re.fullmatch(r"(.* to .*) or (\d+)", words):
        return OrElse(rule_of(found[1]), (found[2],))
    if words.startswith("pairs of "):
        pairs = [pair.split(" ", 1) for pair in words.removeprefix("pairs of ").split(", ")]
        return Pairs({name: rule_of(limits) for name, limits in pairs})
    if found := re.fullmatch(r"(-?[\d.]+) to (-?[\d.]+)( only)?", words):
        return Range(*found.groups())
    if words.startswith("like "):
        examples = words.removeprefix("like ")
        shapes = [re.sub(r"\d", r"\\d", re.escape(example)) for example in examples.split(" or ")]
        return Rule(f"something like {examples}", re.compile("|".join(shapes)).fullmatch)
    if found := re.fullmatch(r"(.*)<(.*)>(.*)", words):
        known = {found[1] + word + found[3] for word in known_words(found[2])}
        return Rule(f"a name like {words}", known.__contains__, known)
    if words in KNOWN or " in " in words:
        known, place = known_words(words), f" in {KNOWN[words][1]}" if words in KNOWN else ""
        # A column that has lost its name is a slip of the other file alone.
        accepts = known.__contains__ if known else bool
        return Rule(f"a{'n' if words[0] in 'AEI' else ''} {words}{place}", accepts, known)
    if words == "number":
        return Rule("a number", NUMBER.fullmatch)
    if words == "text":
        return Rule("a text without blanks at its ends", lambda text: text and text == text.strip())
    if words == "nothing":
        return Rule("empty, as it should be here", ("", "0").__contains__)
    choices = words.split(", ")
    return Rule(f"one of {words}" if choices[1:] else f'"{words}"', choices.__contains__, choices)


@functools.cache
def written_rules():
    """By file: its key columns, if columns.txt names them, and by column what it may hold and under which condition."""
    files, lines = {}, []
    for line in (ROOT / COLUMNS).read_text().replace("\n  ", " ").split("\n"):
        if line.startswith("#") or not line:
            continue
        if " = " not in line:
            path, _, keys = line.partition(" by ")
            lines = []
            files[path] = keys.split(", ") if keys else [], lines
        else:
            names, what = line.split(" = ", 1)
            lines += [(name, *what.partition(" where ")[::2]) for name in names.split(", ")]
    return files


# --- files ---


def against(way, text, above):
    """The complaint when the numbers of a column don't go the way that they should."""
    if not NUMBER.fullmatch(text) or not NUMBER.fullmatch(above or ""):
        return ""
    step = number_of(text) - number_of(above)
    if way == "counting":
        follows = step == 1 or number_of(text) == 1
        return "" if follows else f"{text} does not follow the {above} in the row above"
    if way == "rising" and step < 0 or way == "falling" and step > 0:
        return f"{text} is {'more' if step > 0 else 'less'} than the {above} in the row above; {MEANT}"
    return ""


class Sheet:
    """The cells of a file, each row with the number of its line, and the findings about them."""

    def __init__(self, path):
        self.path, self.findings, self.unread = path, [], set()
        self.rows = [(number, cells) for number, line in self.lines() if (cells := self.split(number, line))]
        self.codes = self.rows.pop(0)[1] if path.startswith("data/tables") and self.rows else []
        self.head, self.columns = self.rows.pop(0) if self.rows else (1, [])

    def find(self, number, what):
        self.findings.append(f"{self.path}:{number}{what}")

    def lines(self):
        content = content_of(self.path)
        try:
            text = content.decode()
        except UnicodeDecodeError as error:
            self.find(1 + content[:error.start].count(b"\n"), " has a letter that is not UTF-8; save it as UTF-8")
            return []
        if text.startswith("\ufeff"):
            self.find(1, " begins with an invisible mark; save the file as UTF-8 without a byte order mark")
        if ";" in text.split("\n")[0] and "," not in text.split("\n")[0]:
            self.find(1, " parts its cells by semicolons; save the file with commas")
            return []
        return enumerate(text.removeprefix("\ufeff").replace("\r\n", "\n").split("\n"), 1)

    def split(self, number, line):
        if '"' not in line:
            return line.split(",") if line else []
        try:
            return next(csv.reader([line], strict=True))
        except csv.Error:
            self.find(number, " has a quotation mark too many or too few; they stand in pairs around a whole cell")
            self.unread.add(number)
            return line.replace('"', "").split(",")

    def dicts(self):
        return [dict(zip(self.columns, cells)) for _, cells in self.rows]

    def check(self):
        """Holds every cell to its rules, once the columns are right."""
        if not self.columns:
            if not self.findings:
                self.find(1, " has no columns")
            return self
        if "" in self.columns:
            self.find(self.head, " has a column without a name; delete that column")
            return self
        keys, lines = written_rules().get(self.path, ([], []))
        if self.codes:
            keys = [column for column, code in zip(self.columns, self.codes) if code.startswith("K")]
        keys = keys or self.columns[:1]
        before = len(self.findings)
        rules = self.rules(lines)
        if len(self.findings) > before:
            return self
        seen, above, wrong = {}, {}, collections.defaultdict(list)
        for (number, cells), row in zip(self.rows, self.dicts()):
            if not any(cells):
                self.find(number, " is a row of empty cells; delete it")
                continue
            # What follows a wrong row may well have the right number.
            before, above = above, {}
            if number in self.unread:
                continue
            key = tuple(row.get(column, "") for column in keys)
            name = " ".join([*key, row.get("Name", "")]).strip()
            slips = list(self.slips(rules, row, {} if key in seen else before))
            if len(cells) != len(self.columns):
                first = f"; the first that is wrong is {slips[0].removesuffix(f'; {MEANT}')}" if slips else ""
                self.find(number, f", {name}: has {len(cells)} cells for {len(self.columns)} columns{first}")
                continue
            for slip in slips:
                self.find(number, f", {name}, {slip}")
                wrong[slip.split(":")[0]].append(self.findings[-1])
            if seen.setdefault(key, number) != number:
                self.find(number, f", {name}: line {seen[key]} has the same {', '.join(keys)}")
            elif not slips:
                above = row
        for first, *others in wrong.values():
            if len(others) + 1 == len(self.rows) > 2:
                self.findings = [finding for finding in self.findings if finding not in others]
                if not first.endswith(MEANT):
                    self.findings[self.findings.index(first)] += (
                        "; no other row fits either, so look at the name of the column and at its line in "
                        f"{COLUMNS}")
        return self

    def rules(self, lines):
        """By column: its rules, each with its conditions and whether its numbers rise or fall."""
        rules, missing = {column: [] for column in self.columns}, []
        if len(self.codes) not in (0, len(self.columns)):
            self.find(1, f" has {len(self.codes)} type codes for {len(self.columns)} columns")
        for code in set(self.codes) - {"", *(key + kind for key in ("", "K", "A") for kind in "NSTB")}:
            self.find(1, f': "{code}" is not a type code')
        for name, words, condition in lines:
            words, way = re.fullmatch(r"(.*?)(?: (rising|falling|counting))?", words).groups()
            pattern = re.compile(re.escape(name).replace(r"\*", "(.*)"))
            for column in filter(pattern.fullmatch, self.columns):
                same = condition.replace("*", "".join(pattern.fullmatch(column).groups()))
                conditions = [part.split(" is ") for part in same.split(" and ") if part]
                rules[column].append((conditions, rule_of(words), way))
            if not any(map(pattern.fullmatch, self.columns)) and name not in missing:
                missing.append(name)
        for column, code in zip(self.columns, self.codes or [""] * len(self.columns)):
            if rules[column]:
                continue
            if not code or (lines and code[-1] in "NS"):
                known = Rule(f"a column in {COLUMNS}", missing.__contains__, missing)
                self.find(self.head, f": {known.complaint(column)}")
            kind = {"N": "number", "T": "text key", "B": "yes"}.get(code[-1:], "text")
            words = f"{'list of ' * ('A' in code)}{kind}{' or 0' * (not code.startswith('K'))}"
            rules[column].append(([], rule_of(words), None))
        if not self.findings:
            for name in missing:
                self.find(self.head, f" has no column {name}, of which {COLUMNS} tells")
        return rules

    def slips(self, rules, row, above):
        """What is wrong with a row, cell by cell. Of a cell that depends on a wrong one nothing can be said."""
        wrong = set()
        for column, text in row.items():
            for conditions, rule, way in rules[column]:
                if all((row.get(other) or "nothing") in values.split(", ") for other, values in conditions):
                    break
            else:
                rule, way = rule_of("nothing"), None
            slip = rule.complaint(text) or (way and against(way, text, above.get(column)))
            if slip and not any(other in wrong for conditions, *_ in rules[column] for other, _ in conditions):
                wrong.add(column)
                yield f"{column}: {slip}"


def gathered(findings):
    """What many rows miss in another file is told once, since it has been lost there."""
    rows = collections.defaultdict(list)
    for finding in findings:
        missed = re.search(r'"[^"]*" is not an? [^/;]* in [^ ;]+', finding)
        rows[missed[0] if missed else finding].append(finding)
    for missed, (first, *others) in rows.items():
        if len(others) < 3:
            yield from (first, *others)
            continue
        place, _, near = first.partition(missed)
        there = missed.split()[-1] + " first" + near.replace("; did you mean", ", perhaps at").removesuffix("?")
        yield f"{place}{missed}; {len(others)} other rows have it, too, so look in {there}"


def check(paths=None):
    """What is wrong with these files, or with all, a sentence each. Those on which others depend come first."""
    if paths is None:
        present = [str(path.relative_to(ROOT)) for folder in ("data/tables", "tools")
                   for path in sorted((ROOT / folder).rglob("*.csv"))]
        paths = dict.fromkeys([*written_rules(), *present])
        if gone := paths.keys() - set(present):
            return [f"{COLUMNS}: there is no {path}" for path in sorted(gone)]
    return list(gathered(finding for path in paths for finding in Sheet(path).check().findings))


if __name__ == "__main__":
    findings = check()
    print("\n".join([*findings, f"{len(findings)} mistake{'s' * (len(findings) != 1)}"]))
    sys.exit(bool(findings))
