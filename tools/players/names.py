#!/usr/bin/env python3
"""Writes data/tables/affixcount.csv: names that the dice suggests for a team."""
import pathlib
import sys

sys.path.append(str(pathlib.Path(__file__).resolve().parents[1]))
from tablefile import read_table, write_table  # noqa: E402

FIRST = """Amber Brave Bright Bronze Calm Clever Copper Dawn Dusk Ember Fierce Frost Gentle Golden Gray Happy
           Hidden Iron Ivory Jade Keen Lucky Merry Misty Noble Quick Quiet Red River Silver Sky Sly Snow Stone
           Storm Sunny Swift Velvet Wild Winter""".split()
SECOND = """Badger Bear Crane Crow Drake Eagle Falcon Finch Fox Hare Hawk Heron Lance Lark Lion Lynx Mole Moth
            Otter Owl Pike Raven Robin Rook Sage Stag Thorn Tiger Wolf Wren""".split()
LONGEST = 13


def main():
    words = [row["Word"].lower() for row in read_table("dirtywords")]
    # Neighbours in the list share no word.
    pairs = (first + SECOND[(place * 7 + turn * 11) % len(SECOND)]
             for turn in range(8) for place, first in enumerate(FIRST))
    names = [name for name in pairs
             if len(name) <= LONGEST and not any(word in name.lower() for word in words)]
    write_table("affixcount", {"Number": "KN", "Name": "S"},
                [{"Number": number, "Name": name} for number, name in enumerate(dict.fromkeys(names), 1)])


if __name__ == "__main__":
    main()
