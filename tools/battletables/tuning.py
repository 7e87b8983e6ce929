"""Factors on the strength of stages, found by fighting them (tools/campaign)."""


def of_stage(row):
    """The factors of health and attack of a stage's monsters."""
    return 1, 1
