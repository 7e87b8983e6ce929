#!/usr/bin/env python3
"""Turns the strength of every stage until teams that keep up win it as often, and as fast, as they should.

    python3 tools/battletables/fit.py [ROUNDS]
    python3 tools/battletables/fit.py heroes [ROUNDS]

needs build/campaign. The second form makes the heroes a match for one another, and comes first. Each round fights every stage and moves its factors in tuning.csv: health by the length of a
wave (of a raid stage by the attacks it takes), attack by the share of fights won. Then the tables are written anew.
"""

import math
import pathlib
import re
import subprocess
import sys

sys.path.append(str(pathlib.Path(__file__).resolve().parents[1]))

import tuning
from tablefile import ROOT, read_table

# The share of fights won, and the seconds that a wave lasts.
AIMS = {"ordinary": (0.90, 24), "key": (0.70, 27), "elite": (0.50, 30), "trial": (0.80, 27)}

# Whoever plays for the first time wins the first stages, and mostly without a loss. Here the stars count, as a share of
# three; the key stages from the third on are as hard as later ones.
EASY_STAGES = {stage: (0.85 if stage <= 10 else 0.7, 18 if stage <= 10 else 22)
               for stage in range(1, 18) if stage not in (11, 15)}

# The share of fights won against wild guards, and the attacks that a raid stage stands.
GUARDS_AIM, RAID_AIM = 0.85, 20

# How far the power of a hero's skills may be turned.
WEAKEST, STRONGEST = 0.75, 1.5

SEEDS = 24
LINE = re.compile(r"(?:stage|guards) (\d+).*\s+\d+ fights\s+won\s+([\d.]+)%.*stars ([\d.]+)  a wave\s+([\d.]+) s")
HERO = re.compile(r"hero +(\d+) .*won +([\d.]+)%")
RAID = re.compile(r"raid (\d+), attacks on each stage:(.*)")


def aim_of(row):
    stage = row["Stage ID"]
    if stage in EASY_STAGES:
        return EASY_STAGES[stage]
    return AIMS["trial" if stage > 20000 else "elite" if stage > 10000 else "key" if row["Key Stage"] else "ordinary"]


def campaign(*options):
    return subprocess.run([ROOT / "build" / "campaign", "--seeds", str(SEEDS), *options], cwd=ROOT, check=True,
                          capture_output=True, text=True).stdout


def results_of(fought):
    """stage: the share of fights won, or of stars where those count, and the seconds of a wave."""
    return {
        int(stage): (float(won) / 100 * (float(stars) / 3 if int(stage) in EASY_STAGES else 1), float(seconds))
        for stage, won, stars, seconds in LINE.findall(fought)
    }


def fit_modes(factors):
    """Moves the factors of the wild guards and of the guild raids."""
    fought = campaign("--modes")
    for stage, (won, _) in results_of(fought).items():
        health, attack = factors.get(stage, (1, 1))
        factors[stage] = [health, max(0.2, min(1.3, attack * math.exp(0.3 * (won - GUARDS_AIM))))]
    firsts = {row["Raid ID"]: row["Begin Stage ID"] for row in read_table("Raid")}
    for raid, counts in RAID.findall(fought):
        for stage, attacks in enumerate(map(int, counts.split()), int(firsts[int(raid)])):
            health, attack = factors.get(stage, (1, 1))
            factors[stage] = [health * (RAID_AIM / attacks) ** 0.7, attack]


def generate():
    subprocess.run([sys.executable, ROOT / "tools" / "battletables" / "generate.py"], check=True, capture_output=True)


def fit_heroes(rounds):
    """Moves the power of the heroes' skills until each is on the winning side half of the time, as far as it goes."""
    for number in range(1, rounds + 1):
        generate()
        powers = tuning.load_heroes()
        fought = campaign("--heroes")
        won = {int(hero): float(share) / 100 for hero, share in HERO.findall(fought)}
        for hero, share in won.items():
            power = powers.get(hero, 1) * math.exp((0.5 - share) / (1 + 0.1 * number))
            powers[hero] = max(WEAKEST, min(STRONGEST, power))
        tuning.save_heroes(powers)
        print(f"round {number}: heroes win {100 * min(won.values()):.0f} to {100 * max(won.values()):.0f} percent",
              flush=True)
    generate()


def main():
    if sys.argv[1:2] == ["heroes"]:
        fit_heroes(int(sys.argv[2]) if len(sys.argv) > 2 else 10)
        return
    rounds = int(sys.argv[1]) if len(sys.argv) > 1 else 10
    generate()
    aims = {int(row["Stage ID"]): aim_of(row) for row in read_table("Stage")}
    for number in range(1, rounds + 1):
        factors = tuning.load()
        missed = 0
        # Large steps first, small ones at the end.
        step = 1 / (1 + 0.2 * number)
        results = results_of(campaign("--stages", "--only", "1", "24000"))
        for stage, (won, seconds) in results.items():
            aim, length = aims[stage]
            health, attack = factors.get(stage, (1, 1))
            health *= math.exp(max(-0.3, min(0.3, 0.6 * step * math.log(length / seconds))))
            attack *= math.exp(max(-0.3, min(0.3, step * (won - aim))))
            factors[stage] = [health, attack]
            missed += abs(won - aim)
        fit_modes(factors)
        tuning.save(factors)
        generate()
        print(f"round {number}: a stage is {100 * missed / len(results):.1f} points off its aim", flush=True)


if __name__ == "__main__":
    main()
