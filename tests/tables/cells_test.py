"""Makes the slips that people make, one at a time, in a small table with rules of its own."""

import pathlib
import sys
import tempfile
import unittest

sys.path.insert(0, str(pathlib.Path(__file__).resolve().parents[2] / "tools"))

import cells

RULES = """data/tables/Goods.csv
ID = 1 to 99 counting
Kind = Gold, Item
Price = 50 to 500 where Kind is Gold
Price = ID in data/tables/Goods.csv
Hours = list of like 9:00 or 12:00
Color = 3 words of 0 to 255 only or nothing
Gives = pairs of STR 1 to 9, AGI 1 to 9 or nothing
"""
TABLE = """KN,S,N,AS,S,S,B
ID,Kind,Price,Hours,Color,Gives,Hide
1,Gold,120,9:00,,STR 1 AGI 2,yes
{}
"""
FINE = ["2,Gold,300,9:00;12:00,255 0 10,,", "2,Item,1,12:00,,AGI 9,yes", '2,"Item",2,12:00,,,']
SLIPS = {
    "2,Gold,3OO,9:00,,,": '2, Price: "3OO" is not a whole number from 50 to 500',
    "2,Gold,3000,9:00,,,": '2, Price: "3000" is not a whole number from 50 to 500; if it is meant, change the '
                           "limits in tools/columns.txt",
    "2,Gold,,9:00,,,": "2, Price: is empty, and needs a whole number from 50 to 500",
    "2,Item,30,9:00,,,": '2, Price: "30" is not an ID in data/tables/Goods.csv',
    "2,Glod,300,9:00,,,": '2, Kind: "Glod" is not one of Gold, Item; did you mean "Gold"?',
    "2,Gold,300,9:00;12.00,,,": '2, Hours: "12.00" is not something like 9:00 or 12:00',
    "2,Gold,300,9:00,256 0 0,,": '2, Color: "256" is not a whole number from 0 to 255',
    "2,Gold,300,9:00,255 0,,": '2, Color: "255 0" has 2 parts in place of 3',
    "2,Gold,300,9:00,,SRT 3,": '2, Gives: "SRT" is not one of STR, AGI; did you mean "STR"?',
    "2,Gold,300,9:00,,STR,": "2, Gives: STR is empty, and needs a whole number from 1 to 9",
    "2,Gold,300,9:00,,,yse": '2, Hide: "yse" is not "yes"; did you mean "yes"?',
    "3,Gold,300,9:00,,,": "3, ID: 3 does not follow the 1 in the row above",
    "2,Gold,,300,9:00,,,": "2: has 8 cells for 7 columns; the first that is wrong is Price: is empty, and needs a "
                           "whole number from 50 to 500",
    "1,Gold,300,9:00,,,": "1: line 3 has the same ID",
}
# Slips that would make good rows look wrong, too.
LONE_SLIPS = [
    "2,Gold,300,9:00,,,,\n3,Gold,300,9:00,,,",
    "9,Gold,300,9:00,,,\n3,Gold,300,9:00,,,",
    '2,Gold,300,"9:00,,,\n3,Item,2,9:00,,,',
    "2,Item,9,9:00,,,\n3,Item,9,9:00,,,\n4,Item,9,9:00,,,\n5,Item,9,9:00,,,",
]
# Names of the first columns, and what is said of them.
HEADS = {
    "ID,Kind,Pirce": ':2: "Pirce" is not a column in tools/columns.txt; did you mean "Price"?',
    "ID,Price,Kind": ':3, 1, Kind: "120" is not one of Gold, Item; no other row fits either, so look at the name of '
                     "the column and at its line in tools/columns.txt",
    "ID,Kind,": ":2 has a column without a name; delete that column",
}


class CellsTest(unittest.TestCase):
    def setUp(self):
        folder = tempfile.TemporaryDirectory()
        self.addCleanup(folder.cleanup)
        cells.ROOT = pathlib.Path(folder.name)
        self.write("tools/columns.txt", RULES)

    def write(self, path, text):
        (cells.ROOT / path).parent.mkdir(parents=True, exist_ok=True)
        (cells.ROOT / path).write_text(text)

    def findings(self, row, head="ID,Kind,Price"):
        self.write("data/tables/Goods.csv", TABLE.format(row).replace("ID,Kind,Price", head))
        for function in (cells.known_words, cells.rule_of, cells.written_rules):
            function.cache_clear()
        return cells.check()

    def test_names_each_slip(self):
        for row, sentence in SLIPS.items():
            with self.subTest(row):
                self.assertIn(f"data/tables/Goods.csv:4, {sentence}", self.findings(row))

    def test_names_slips_of_the_head_and_not_those_of_each_row(self):
        for head, sentence in HEADS.items():
            with self.subTest(head):
                findings = self.findings("2,Gold,300,9:00,,,\n3,Gold,500,9:00,,,", head)
                self.assertIn("data/tables/Goods.csv" + sentence, findings)
                self.assertLess(len(findings), 3)

    def test_names_what_follows_from_a_slip_no_more(self):
        for rows in LONE_SLIPS:
            with self.subTest(rows):
                self.assertEqual(len(self.findings(rows)), 1)

    def test_lets_good_rows_pass(self):
        for row in FINE:
            with self.subTest(row):
                self.assertEqual(self.findings(row), [])


if __name__ == "__main__":
    unittest.main()
