"""Names what is wrong in what people write for the tools: the file and line first, then what stands there."""

import ast
import inspect
import pathlib
import re
import sys
import tokenize
import traceback

from cells import ROOT, Rule

# All that was found, a sentence each, and the lines of sources that have slips.
found, faulty_lines = [], set()


def tell(place, what):
    add([f"{place}: {what}"])
    if re.search(r":\d+$", place):
        faulty_lines.add(place)


def add(sentences):
    """What else is wrong with a line mostly follows from its first slip."""
    found.extend(sentence for sentence in sentences if re.split("[:,] ", sentence)[0] not in faulty_lines)


def expect(place, word, what, known):
    """Tells when a word is none of those that are known. Answers whether it is one."""
    if word not in known:
        tell(place, Rule(what, known.__contains__, list(map(str, known))).complaint(str(word)))
    return word in known


def place(file, line):
    return f"{pathlib.Path(file).relative_to(ROOT)}:{line}"


def here():
    """The line that is being read, outside of all functions."""
    frame = sys._getframe()
    while frame.f_code.co_name != "<module>":
        frame = frame.f_back
    return place(frame.f_code.co_filename, frame.f_lineno)


def lines_with(file, word, name=""):
    """The lines of a source in which a word or number stands, in the list of that name or anywhere."""
    statements = [node for node in ast.parse(pathlib.Path(file).read_text()).body
                  if not name or isinstance(node, ast.Assign) and ast.unparse(node.targets[0]) == name]
    return [place(file, node.lineno) for statement in statements for node in ast.walk(statement)
            if isinstance(node, ast.Constant) and (node.value == word or word in re.split("[ _]", str(node.value)))]


def row_of(file, *keys):
    """The line of a CSV file that begins with these cells."""
    for number, line in enumerate((ROOT / file).read_text().splitlines(), 1):
        if line.startswith(",".join(map(str, keys)) + ","):
            return f"{file}:{number}"
    return file


def check_commas(file):
    """A number has a point. With a comma it is two numbers, and the second may mean something else."""
    with file.open("rb") as source:
        tokens = list(tokenize.tokenize(source.readline))
    for first, comma, second in zip(tokens, tokens[1:], tokens[2:]):
        written = f"{first.string},{second.string}"
        if first.type == second.type == tokenize.NUMBER and written in comma.line[first.start[1]:second.end[1]]:
            tell(place(file, comma.start[0]), f"{written} has a comma; write {written.replace(',', '.')}, or "
                                              f"{written.replace(',', ', ')} for two numbers")
    # Python takes two texts in a row for one.
    for first, second in zip(tokens, tokens[1:]):
        if first.type == second.type == tokenize.STRING and first.end[0] == second.start[0]:
            tell(place(file, first.start[0]), f"a comma is missing between {first.string} and {second.string}")


def check_keys(file):
    """Of a key that stands twice between the same braces, the first line has no effect."""
    for node in ast.walk(ast.parse(file.read_bytes(), file)):
        if isinstance(node, ast.Dict):
            known = {}
            for key in node.keys:
                if isinstance(key, ast.Constant):
                    if key.value in known:
                        tell(place(file, key.lineno), f"{key.value!r} stands in line {known[key.value]} already")
                    known[key.value] = key.lineno


def line_behind(error):
    """The line of a source that led to an error: the last one outside of functions, or that of a skill at hand."""
    frames = [(frame, line) for frame, line in traceback.walk_tb(error.__traceback__)
              if frame.f_code.co_filename.startswith(str(ROOT))]
    for frame, line in reversed(frames):
        if frame.f_code.co_name == "<module>":
            return place(frame.f_code.co_filename, line)
    for frame, line in reversed(frames):
        for value in frame.f_locals.values():
            if hasattr(value, "source"):
                return value.source
    frame, line = frames[-1]
    lines = lines_with(frame.f_code.co_filename, error.args[0]) if isinstance(error, KeyError) else []
    return lines[0] if len(lines) == 1 else place(frame.f_code.co_filename, line)


BRACKETS = re.compile(r"closing parenthesis '(.)' does not match opening parenthesis '(.)'(?: on line (\d+))?")
OPTION = re.compile(r"(\w+)\(\) got an unexpected keyword argument '(\w+)'")
# What Python says, in words for people who write no code.
PLAIN = {
    r"invalid syntax. Perhaps you forgot a comma\?": "a comma is missing, or a text has a quotation mark in it",
    r"invalid syntax": "a sign is missing, wrong or too many, such as a comma",
    r"':' expected after dictionary key": "a colon is missing",
    r"'\w+' object is not callable; perhaps you missed a comma\?": "a comma is missing",
    r"invalid character '([“”„«»‘’])' .*": r'\1 should be a straight quotation mark, "',
    r"unterminated .*string.*": "a quotation mark is missing",
    r"invalid decimal literal": "a number has a letter in it",
    r"leading zeros .*": "a number begins with 0",
    r"unexpected indent": "the line begins further to the right than the one above",
    r"(\w+)\(\) missing .* arguments?: (.*)": r"\1 needs one more number or word, its \2",
    r"(\w+)\(\) takes .* but (\d+) .* given": r"\1 has too many numbers or words, \2 of them",
}


def plainly(said):
    for pattern, words in PLAIN.items():
        if found := re.fullmatch(pattern, said):
            return found.expand(words)
    return said


def explain(error):
    """Names the line behind an error that no rule has foreseen, as plainly as the error itself allows."""
    *_, (frame, _) = traceback.walk_tb(error.__traceback__)
    if isinstance(error, SyntaxError) and (found := BRACKETS.fullmatch(error.msg)):
        tell(place(error.filename, found[3] or error.lineno),
             f'cannot be read: "{found[2]}" opens here, but "{found[1]}" closes it in line {error.lineno}; '
             "a bracket is missing between")
    elif isinstance(error, SyntaxError):
        tell(place(error.filename, error.lineno), f"cannot be read: {plainly(error.msg)}")
    elif isinstance(error, NameError):
        expect(line_behind(error), error.name, "a number, a text in quotation marks or a name that is known here",
               {**frame.f_globals, "True": True, "False": False, "None": None})
    elif isinstance(error, KeyError):
        lists = re.findall(r"([A-Z_]+)\[", traceback.extract_tb(error.__traceback__)[-1].line)
        tell(line_behind(error), f"{error} is not known" + f" in {' or '.join(lists)}" * bool(lists))
    elif (found := OPTION.fullmatch(str(error))) and found[1] in frame.f_globals:
        expect(line_behind(error), found[2], f"a word that {found[1]} knows",
               inspect.signature(frame.f_globals[found[1]]).parameters)
    else:
        tell(line_behind(error), plainly(str(error)))
