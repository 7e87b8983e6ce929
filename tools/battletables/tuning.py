"""Factors found by fighting: see fit.py.

tuning.csv holds one for the health and one for the attack of each stage's monsters. Wild guards have their own health
and attack; the second factor turns their number and stars instead. heroes.csv holds one for the power of each hero's
skills. eased.csv holds no factors but aims: of the stages that were eased for newcomers.
"""

import csv
import pathlib

from tablefile import read_plain

HERE = pathlib.Path(__file__).parent
STAGES = HERE / "tuning.csv"
HEROES = HERE / "heroes.csv"
EASED = HERE / "eased.csv"


def read(path):
    return read_plain(path) if path.exists() else []


def write(path, rows):
    with path.open("w", newline="") as file:
        writer = csv.writer(file, lineterminator="\n")
        writer.writerows(rows)


def load():
    """stage: [factor of health, factor of attack]."""
    return {int(row["stage"]): [float(row["health"]), float(row["attack"])] for row in read(STAGES)}


def save(factors):
    write(STAGES, [["stage", "health", "attack"]] + [
        [stage, f"{health:.3f}", f"{attack:.3f}"] for stage, (health, attack) in sorted(factors.items())])


def load_heroes():
    """hero: factor of the power of its skills."""
    return {int(row["hero"]): float(row["power"]) for row in read(HEROES)}


def save_heroes(factors):
    write(HEROES, [["hero", "power"]] + [[hero, f"{power:.3f}"] for hero, power in sorted(factors.items())])


def load_eased():
    """stage: (share of stars, seconds of a wave)."""
    return {int(row["stage"]): (float(row["stars"]), float(row["seconds"])) for row in read(EASED)}


def save_eased(aims):
    write(EASED, [["stage", "stars", "seconds"]] + [
        [stage, f"{stars:.3f}", f"{seconds:.1f}"] for stage, (stars, seconds) in sorted(aims.items())])
