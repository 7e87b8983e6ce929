"""Factors on the health and attack of a stage's monsters, found by fighting it: see fit.py and tuning.csv.

Wild guards have their own health and attack; the second factor turns their stars instead.
"""

import csv
import pathlib

PATH = pathlib.Path(__file__).with_name("tuning.csv")


def load():
    """stage: [factor of health, factor of attack]."""
    if not PATH.exists():
        return {}
    with PATH.open(newline="") as file:
        return {int(row["stage"]): [float(row["health"]), float(row["attack"])] for row in csv.DictReader(file)}


def save(factors):
    with PATH.open("w", newline="") as file:
        writer = csv.writer(file, lineterminator="\n")
        writer.writerow(["stage", "health", "attack"])
        for stage, (health, attack) in sorted(factors.items()):
            writer.writerow([stage, f"{health:.3f}", f"{attack:.3f}"])
