"""Factors on the strength of stages by chapter and kind, found by fighting them: see fit.py."""

import csv
import pathlib

PATH = pathlib.Path(__file__).with_name("tuning.csv")


def kind_of(row):
    stage = row["Stage ID"]
    return "trial" if stage > 20000 else "elite" if stage > 10000 else "key" if row.get("Key Stage") else "ordinary"


def load():
    """(kind, chapter): [factor of health, factor of attack]."""
    if not PATH.exists():
        return {}
    with PATH.open(newline="") as file:
        return {(row["kind"], int(row["chapter"])): [float(row["health"]), float(row["attack"])]
                for row in csv.DictReader(file)}


def save(factors):
    with PATH.open("w", newline="") as file:
        writer = csv.writer(file, lineterminator="\n")
        writer.writerow(["kind", "chapter", "health", "attack"])
        for (kind, chapter), (health, attack) in sorted(factors.items()):
            writer.writerow([kind, chapter, f"{health:.3f}", f"{attack:.3f}"])


FACTORS = load()


def of_stage(row):
    """The factors of health and attack of a stage's monsters."""
    return FACTORS.get((kind_of(row), row["Chapter ID"]), (1, 1))
