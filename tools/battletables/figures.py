"""The animated figures: how long their actions last and when their blows fall.

Skills ask for actions while they are defined; every figure that may perform them gets the same timing.
"""

FRAME = 1 / 24

# Seconds between the last blow and the end of an action. A battle goes on in steps of an eighth of a second, longer
# ones for a figure in haste, and a blow that falls into the last step is never struck.
REST = 0.25

# The actions that every figure has, with their lengths in seconds.
COMMON = {"Idle": 1.2, "Move": 0.9, "Damaged": 0.6, "Death": 1.2}


def frames(seconds):
    """The time of the nearest whole animation frame, as the tables write it."""
    return round(round(seconds / FRAME) * FRAME, 6)


class Figure:
    def __init__(self, name):
        self.name = name
        self.actions = {action: (length, []) for action, length in COMMON.items()}
        self.scale = 1.0

    def play(self, action, length):
        """The figure knows an action without blows."""
        self.actions.setdefault(action, (length, []))

    def strike(self, action, hits=1, length=None, times=None):
        """The figure knows an attack action with at least that many blows, evenly spread over it."""
        known = self.actions.get(action)
        if known and len(known[1]) >= hits and times is None:
            return
        if times is None:
            if length is None:
                base = 1.8 if action in ("ult", "Rage") else 0.95
                length = max(base, 0.7 + 0.2 * hits)
            share = 0.6 if action in ("ult", "Rage") else 0.45
            first = share if hits == 1 else 0.3
            step = 0 if hits == 1 else (min(0.9, 1 - REST / length) - first) / (hits - 1)
            times = [length * (first + step * i) for i in range(hits)]
        self.actions[action] = (length, [(time, 560, 480) for time in times])


class Figures:
    """All figures by the name of their file, such as "Zeus.cha"."""

    def __init__(self):
        self.figures = {}

    def __getitem__(self, name):
        return self.figures.setdefault(name, Figure(name))

    def tables(self):
        puppets, durations, blows = [], [], []
        for name, figure in sorted(self.figures.items()):
            puppets.append({"Puppet": name, "Resource": name.removesuffix(".cha"), "Scale": figure.scale})
            for action, (length, events) in figure.actions.items():
                durations.append({"Cha": name, "Action": action, "Duration": frames(length)})
                for time, x, y in events:
                    blows.append({"Cha": name, "Action": action, "Time": frames(time), "X": x, "Y": y})
        return puppets, durations, blows


def fixed_figures(figures):
    """Figures whose timing is settled by their art."""
    zeus = figures["Zeus.cha"]
    zeus.actions = {
        "Move": (0.916667, []),
        "Cheer": (1.291667, []),
        "atk3": (1.333333, [(0.5, 121.5, 1759.75)]),
        "Damaged": (0.583333, []),
        "atk2": (0.958333, [(0.333333, 1083.5, 152)]),
        "ult": (1.791667, [(1.125, 993.75, 0)]),
        "Idle": (1.208333, []),
        "atk": (0.958333, [(0.458333, 758.25, 375.75)]),
        "Death": (1.208333, []),
    }
    figures["TH.cha"].play("Switch", 1.166667)
    figures["Treant.cha"].strike("atk", times=[0.666667], length=1.25)
    figures["Treant.cha"].actions["atk"] = (1.25, [(0.666667, 725.875, 352.95)])
