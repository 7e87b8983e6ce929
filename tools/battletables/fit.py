#!/usr/bin/env python3
"""Turns the strength of stages until a team that keeps up wins as often, and as fast, as it should.

    python3 tools/battletables/fit.py [ROUNDS]

needs build/campaign. Each round fights every stage and moves the factors of each chapter and kind of stage in
tuning.csv: health by the length of a wave, attack by the share of fights won. Then it writes the tables anew.
"""

import math
import pathlib
import re
import subprocess
import sys

import tuning

ROOT = pathlib.Path(__file__).resolve().parents[2]

# The share of fights won, and the seconds that a wave lasts.
AIMS = {"ordinary": (0.90, 24), "key": (0.70, 27), "elite": (0.50, 30), "trial": (0.80, 27)}

SEEDS = 12
LINE = re.compile(r"(\w+), chapter (\d+)\s+(\d+) fights\s+won\s+([\d.]+)%.*a wave\s+([\d.]+) s")


def measure():
    """(kind, chapter): share won and seconds a wave, of all stages that the campaign tool fights."""
    fought = subprocess.run([ROOT / "build" / "campaign", "--seeds", str(SEEDS), "--only", "1", "24000"], cwd=ROOT,
                            check=True, capture_output=True, text=True).stdout
    return {(kind, int(chapter)): (float(won) / 100, float(seconds))
            for kind, chapter, _, won, seconds in LINE.findall(fought)}


def generate():
    subprocess.run([sys.executable, ROOT / "tools" / "battletables" / "generate.py"], check=True, capture_output=True)


def main():
    rounds = int(sys.argv[1]) if len(sys.argv) > 1 else 10
    generate()
    for number in range(1, rounds + 1):
        factors = tuning.load()
        missed = 0
        # Large steps first, small ones at the end.
        step = 1.2 / (1 + 0.3 * number)
        for place, (won, seconds) in measure().items():
            aim, length = AIMS[place[0]]
            health, attack = factors.get(place, [1, 1])
            health *= math.exp(max(-0.4, min(0.4, 0.6 * step * math.log(length / seconds))))
            attack *= math.exp(max(-0.4, min(0.4, step * (won - aim))))
            factors[place] = [health, attack]
            missed += abs(won - aim)
        tuning.save(factors)
        generate()
        print(f"round {number}: {100 * missed / len(factors):.1f} points off the aim on average", flush=True)


if __name__ == "__main__":
    main()
