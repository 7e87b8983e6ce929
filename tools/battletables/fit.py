#!/usr/bin/env python3
"""Turns the strength of every stage until those who come to it win it as well, and as fast, as they should.

    python3 tools/battletables/fit.py                   fits every stage, the wild guards and the guild raids
    python3 tools/battletables/fit.py --stages 262 263  fits these stages alone
    python3 tools/battletables/fit.py --judge           tells which are off their aims, and changes nothing
    python3 tools/battletables/fit.py --heroes          makes the heroes a match for one another; comes first
    python3 tools/battletables/fit.py --heroes 55       makes this one a match for the others, who stay as they are

It builds `campaign`, which lets players live from their first day on and fights with the teams that they own when a
stage is due. Each round (--rounds, 10) does so, turns the factors of the stages that are out of place and writes the
tables anew: what the stages have become changes what players own in the next round. What the best round found stays.
At the end it watches newcomers for two weeks, and eases the stages at which they are stuck. All together takes some
minutes, a single stage half a minute; then tests/campaign tells whether the first evenings hold what they promise, and
`build/campaign --tries 14` shows how often people try each stage.

Which number means what:

    AIMS and EASY_STAGES, below     how well a stage is won and how long its waves last. To make a stage easier for
                                    good, change these and fit it.
    NEAR, below                     how far a stage may be off its aim and is in place all the same.
    BEARABLE, below                 how often people try a stage before it is eased.
    duePowers                       in src/player/dueteam.cpp: how the campaign grows harder from stage to stage.
    tuning.csv                      two factors for each stage, found here: of its monsters' health, by the length of a
                                    wave (of a raid stage by the attacks it takes), and of their attack, by the share
                                    of fights won. For wild guards the second factor turns their number and stars.
    eased.csv                       the stages that were eased for newcomers, and how they are won since. That is their
                                    aim from then on; without its line a stage has the usual one again.
    heroes.csv                      a factor for the power of each hero's skills, found by --heroes.
    waves.py, foes.py               who stands where, what the factors start from, and EVERYBODY: health and attack of
                                    all who stand in waves.

A fit pulls the stages back to their aims, whatever made them harder or easier: numbers changed by hand in tuning.csv
or waves.py hold until the next one.
"""

import argparse
import math
import pathlib
import re
import subprocess
import sys

sys.path.append(str(pathlib.Path(__file__).resolve().parents[1]))

import tuning
from tablefile import ROOT, read_table

# The share of all stars that the fights bring, and the seconds that a wave lasts. Stars tell more than victories: with
# 0.6 of them nineteen fights of twenty are won, with 0.4 two of three, with 0.3 one of two.
AIMS = {"ordinary": (0.84, 24), "key": (0.76, 27), "elite": (0.30, 30), "trial": (0.50, 27)}

# Whoever plays for the first time, however he does it, wins the first stages, and mostly without a loss. From the eighth
# on a careless one meets a boss twice. The first three are measured with taps that come ten seconds late.
EASY_STAGES = {stage: (0.9, 16) for stage in range(4, 8)}
EASY_STAGES |= {1: (0.9, 9), 2: (0.8, 16), 3: (0.8, 16)}

# The share of fights that a newcomer to the mines wins against wild guards, as far as their number and stars reach, and
# the attacks that a raid stage stands.
GUARDS_AIM, RAID_AIM = 0.85, 20

# What is no further off its aim than that is in place: shares of stars or fights, seconds of a wave, attacks.
NEAR = (0.05, 2, 2)

# How often newcomers of each habit try a stage on average before they find it too much, how much is taken from it each
# time that they do, and the days for which they are watched.
BEARABLE = {"hasty": 5, "steady": 2.5, "careless": 5}
EASE = 0.96
FIRST_DAYS = 14

# How far the power of a hero's skills may be turned.
WEAKEST, STRONGEST = 0.75, 1.5

# How far the strength of guards may be turned: from three with one star to five with five.
WEAKEST_GUARDS, STRONGEST_GUARDS = 0.54, 1.37

SEEDS = 48
NEWCOMERS = 16
LAST_TRIAL = 24000
LINE = re.compile(r"(?:stage|guards) (\d+).*\s+\d+ fights\s+won\s+([\d.]+)%.*stars ([\d.]+)  a wave\s+([\d.]+) s")
HERO = re.compile(r"hero +(\d+) .*won +([\d.]+)%")
TRIES = re.compile(r"stage +(\d+)(.*)")
HABIT = re.compile(r"(\w+) +([\d.]+) \(")
RAID = re.compile(r"raid (\d+), attacks on each stage:(.*)")


def aim_of(row):
    stage = row["Stage ID"]
    if stage in EASY_STAGES:
        return EASY_STAGES[stage]
    return AIMS["trial" if stage > 20000 else "elite" if stage > 10000 else "key" if row["Key Stage"] else "ordinary"]


def campaign(*options, seeds=SEEDS):
    return subprocess.run([ROOT / "build" / "campaign", "--seeds", str(seeds), *options], cwd=ROOT, check=True,
                          capture_output=True, text=True).stdout


def write_tables():
    if subprocess.run([ROOT / "tools" / "tables"], stdout=subprocess.DEVNULL).returncode:
        sys.exit(1)  # it has said why


def results_of(fought):
    """stage: the share of stars, for guards of fights won, and the seconds of a wave."""
    return {
        int(stage): (float(won) / 100 * (float(stars) / 3 if int(stage) <= LAST_TRIAL else 1), float(seconds))
        for stage, won, stars, seconds in LINE.findall(fought)
    }


def fight_stages(wanted):
    """The results of campaign, elite and trial stages."""
    wanted = [stage for stage in wanted if stage <= LAST_TRIAL]
    if not wanted:
        return {}
    results = results_of(campaign("--stages", "--only", str(min(wanted)), str(max(wanted))))
    return {stage: result for stage, result in results.items() if stage in wanted}


def fight_modes(wanted):
    """The share of fights won against wild guards, and the attacks that raid stages take."""
    if all(stage <= LAST_TRIAL for stage in wanted):
        return {}, {}
    fought = campaign("--modes")
    guards = {stage: won for stage, (won, _) in results_of(fought).items() if stage in wanted}
    firsts = {row["Raid ID"]: int(row["Begin Stage ID"]) for row in read_table("Raid")}
    raids = {stage: attacks for raid, counts in RAID.findall(fought)
             for stage, attacks in enumerate(map(int, counts.split()), firsts[int(raid)]) if stage in wanted}
    return guards, raids


def measure(wanted):
    """What comes of campaign, elite and trial stages, of wild guards and of raid stages."""
    return fight_stages(wanted), *fight_modes(wanted)


def astray(measured, aims):
    """The stages that are out of place: how far."""
    stages, guards, raids = measured
    share, length, attacks = NEAR
    distances = {stage: max(abs(won - aims[stage][0]) / share, abs(seconds - aims[stage][1]) / length)
                 for stage, (won, seconds) in stages.items()}
    distances |= {stage: abs(won - GUARDS_AIM) / share for stage, won in guards.items()}
    distances |= {stage: abs(taken - RAID_AIM) / attacks for stage, taken in raids.items()}
    return {stage: distance for stage, distance in distances.items() if distance > 1}


def turn(measured, aims, turned, step):
    """Turns the factors of those stages once."""
    stages, guards, raids = ({stage: result for stage, result in each.items() if stage in turned} for each in measured)
    factors = tuning.load()
    for stage, (won, seconds) in stages.items():
        aim, length = aims[stage]
        health, attack = factors.get(stage, (1, 1))
        health *= math.exp(max(-0.3, min(0.3, 0.6 * step * math.log(length / seconds))))
        attack *= math.exp(max(-0.3, min(0.3, step * (won - aim))))
        factors[stage] = [health, attack]
    for stage, won in guards.items():
        health, attack = factors.get(stage, (1, 1))
        attack = max(WEAKEST_GUARDS, min(STRONGEST_GUARDS, attack * math.exp(0.6 * step * (won - GUARDS_AIM))))
        factors[stage] = [health, attack]
    for stage, attacks in raids.items():
        health, attack = factors.get(stage, (1, 1))
        factors[stage] = [health * (RAID_AIM / attacks) ** 0.7, attack]
    use(factors)


def use(factors):
    tuning.save(factors)
    write_tables()


def fit(wanted, aims, rounds):
    """Turns the stages that are out of place until none is, or the rounds are over, and keeps the best round."""
    least, best = math.inf, None
    for number in range(1, rounds + 2):
        measured = measure(wanted)
        judge(measured, aims)
        out = astray(measured, aims)
        if sum(out.values()) < least:
            least, best = sum(out.values()), tuning.load()
        if not out or number > rounds:
            break
        # Large steps first, small ones at the end.
        turn(measured, aims, out, 1 / (1 + 0.2 * number))
    use(best)


def stuck_at(wanted):
    """The stages at which newcomers are stuck."""
    stuck = []
    for stage, habits in TRIES.findall(campaign("--tries", str(FIRST_DAYS), seeds=NEWCOMERS)):
        tries = {habit: float(mean) for habit, mean in HABIT.findall(habits)}
        if int(stage) in wanted and any(mean > BEARABLE[habit] for habit, mean in tries.items()):
            stuck.append(int(stage))
    if stuck:
        print("newcomers are stuck at", *stuck, flush=True)
    return stuck


def ease(stuck):
    factors = tuning.load()
    for stage in stuck:
        factors[stage] = [EASE * factor for factor in factors.get(stage, (1, 1))]
    use(factors)


def judge(measured, aims, each=False):
    """Prints how far the stages are off their aims, and a line for each of them if wanted."""
    results, guards, raids = measured
    if each:
        out = astray(measured, aims)
        place = {stage: "out of place" if stage in out else "in place" for stage in [*results, *guards, *raids]}
        for stage, (won, seconds) in results.items():
            aim, length = aims[stage]
            print(f"stage {stage}: {100 * won:.0f} of {100 * aim:.0f} percent of the stars, "
                  f"a wave {seconds:.0f} of {length:.0f} s, {place[stage]}")
        for stage, won in guards.items():
            print(f"guards {stage}: {100 * won:.0f} of {100 * GUARDS_AIM:.0f} percent, {place[stage]}")
        for stage, attacks in raids.items():
            print(f"raid stage {stage}: {attacks} of {RAID_AIM} attacks, {place[stage]}")
    if results:
        off = [won - aims[stage][0] for stage, (won, _) in results.items()]
        print(f"a stage is {100 * sum(map(abs, off)) / len(off):.1f} points off its aim, all together "
              f"{100 * sum(off) / len(off):+.1f}", flush=True)


def fit_heroes(wanted, rounds):
    """Moves the power of the heroes' skills, of all when none is named, until each is on the winning side half of the
    time, as far as it goes."""
    for number in range(1, rounds + 1):
        write_tables()
        powers = tuning.load_heroes()
        fought = campaign("--heroes")
        won = {int(hero): float(share) / 100 for hero, share in HERO.findall(fought)
               if not wanted or int(hero) in wanted}
        for hero, share in won.items():
            power = powers.get(hero, 1) * math.exp((0.5 - share) / (1 + 0.1 * number))
            powers[hero] = max(WEAKEST, min(STRONGEST, power))
        tuning.save_heroes(powers)
        ends = sum(powers[hero] in (WEAKEST, STRONGEST) for hero in won)
        limit = f", but the power of {ends} can go no further" if ends else ""
        print(f"round {number}: heroes win {100 * min(won.values()):.0f} to {100 * max(won.values()):.0f} percent; "
              f"50 are right{limit}", flush=True)
    write_tables()


def main():
    parser = argparse.ArgumentParser(description=__doc__.splitlines()[0])
    parser.add_argument("--stages", type=int, nargs="+", metavar="ID")
    parser.add_argument("--judge", action="store_true")
    parser.add_argument("--heroes", type=int, nargs="*", metavar="ID")
    parser.add_argument("--rounds", type=int, default=10)
    options = parser.parse_args()
    subprocess.run([ROOT / "tools" / "build", "campaign"], check=True)
    if options.heroes is not None:
        if unknown := set(options.heroes) - {row["ID"] for row in read_table("Unit") if row["Unit Type"] == "Hero"}:
            parser.error(f"no hero {min(unknown)}")
        fit_heroes(options.heroes, options.rounds)
        return
    aims = {int(row["Stage ID"]): aim_of(row) for row in read_table("Stage") if row["Stage ID"] > 0}
    aims |= tuning.load_eased()
    wanted = set(options.stages or aims)
    if unknown := wanted - set(aims):
        parser.error(f"no stage {min(unknown)}")
    eased = set()
    if not options.judge:
        write_tables()
        fit(wanted, aims, options.rounds)
        # Whoever is helped at one stage comes to the next ones earlier, and is stuck there.
        for _ in range(2 * options.rounds):
            if not (stuck := stuck_at(wanted)):
                break
            ease(stuck)
            eased.update(stuck)
    measured = measure(wanted)
    if eased:
        # The next fit would take them for too easy otherwise.
        known = tuning.load_eased() | {stage: measured[0][stage] for stage in eased}
        tuning.save_eased(known)
        aims |= known
    judge(measured, aims, each=options.judge or options.stages)
    if options.judge:
        stuck_at(wanted)


if __name__ == "__main__":
    main()
