"""Changes tables past their sources, and the sources wrongly, in a copy of the checkout."""

import pathlib
import shutil
import subprocess
import tempfile
import unittest

ROOT = pathlib.Path(__file__).resolve().parents[2]

# What is added to a source, and what is said of it.
SLIPS = {
    "tools/battletables/foes.py": ('KINDS[1] += " Nobody"', '"Nobody" is not a fighter in tools/units'),
    "tools/battletables/gear.py": ('KEPT += ("STRR",)', '"STRR" is not an attribute; did you mean "STR"?'),
    "tools/battletables/waves.py": ("KEY_HEALTH = 1,1", "1,1 has a comma; write 1.1, or 1, 1 for two numbers"),
    "tools/battletables/grounds.py": ('CRUSADE += ["wood_day" "road_day"]', 'between "wood_day" and "road_day"'),
    "tools/battletables/heroskills.py": ('S("Vare_atk9", prioriti=2)', 'did you mean "priority"?'),
}


class WritersTest(unittest.TestCase):
    def setUp(self):
        folder = tempfile.TemporaryDirectory()
        self.addCleanup(folder.cleanup)
        self.copy = pathlib.Path(folder.name)
        for name in ("data", "tools"):
            shutil.copytree(ROOT / name, self.copy / name)
        (self.copy / "src").symlink_to(ROOT / "src")
        self.table = self.copy / "data/tables/Levels.csv"
        self.before = self.table.read_text()

    def tables(self, *options):
        done = subprocess.run([self.copy / "tools/tables", *options], stdout=subprocess.PIPE,
                              stderr=subprocess.STDOUT, text=True)
        return done.returncode, done.stdout

    def test_names_a_table_that_was_changed_itself(self):
        changed = self.before.replace("\n2,", "\n2,1")
        self.table.write_text(changed)
        status, answer = self.tables("--check")
        self.assertEqual(status, 1)
        self.assertIn("data/tables/Levels.csv, row 2, Exp: ", answer)
        self.assertIn("tools/battletables/progress.py. Then run tools/tables.", answer)
        self.assertEqual(self.table.read_text(), changed)
        self.assertEqual(self.tables()[0], 0)
        self.assertEqual(self.table.read_text(), self.before)

    def add(self, source, line):
        with (self.copy / source).open("a") as file:
            file.write(line + "\n")

    def test_names_each_slip(self):
        for source, (line, _) in SLIPS.items():
            self.add(source, line)
        status, answer = self.tables()
        self.assertEqual(status, 1)
        for source, (_, sentence) in SLIPS.items():
            self.assertRegex(answer, f"(?m)^{source}.*{sentence.replace('?', '[?]')}")

    def test_names_the_line_behind_a_wrong_cell(self):
        self.add("tools/players/signin.py", 'VISITS[2] = ("Diamnod", 0, 20, 1)')
        last = len((self.copy / "tools/players/signin.py").read_text().splitlines())
        self.assertIn(f'"Diamnod" stands in tools/players/signin.py:{last}.', self.tables()[1])

    def test_writes_nothing_after_a_slip_that_shows_late(self):
        self.add("tools/battletables/heroskills.py", 'SKILLS[0].caster = "Nobody"')
        table = self.copy / "data/tables/NPC.csv"
        table.write_text("")
        status, answer = self.tables()
        self.assertEqual(status, 1)
        self.assertIn('"Nobody" is not a fighter', answer)
        self.assertEqual(table.read_text(), "")


if __name__ == "__main__":
    unittest.main()
