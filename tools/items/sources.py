"""Where items drop: the stages that the ways to get an item name."""

import bisect

from catalogue import PARTS, SCROLL, SOUL_STONE, WORN, drawn
from tablefile import read_table

# Parts and scrolls of a quality drop from these stages only.
STAGES = {1: (1, 55), 2: (12, 114), 3: (58, 218), 4: (101, 234), 5: (167, 250)}
# A stage shows so many rewards.
ROOM = 7
# The last way to these lies in the last chapter.
LAST_CHAPTER_TOO = {338, 339, 342, 343}
# Their last way is an elite stage.
ELITE_TOO = {299: 10047, 337: 10060, 340: 10064, 341: 10072}
# Simple crafted items that an elite stage gives as well.
FOUND_CRAFTED = {120: 10001, 121: 10002, 122: 10004, 197: 10009}
# The pills drop from the first chapters on, and further up the greater they are.
PILLS = {169: (1, 3, 5), 218: (7, 10, 14)}
# Stones of heroes that no stage gives.
NOT_FOUND = {150, 155, 156}
DEFAULT_WAY = "STONEDETAIL.THE_HERO_DEBRIS_WILL_NOT_BE_GAINED_FROM_THIS_CROSS_TEMPORARILY"
# The later heroes of the campaign have two stages, the others three.
TWO_STAGES = 11


class Campaign:
    """The key stages by chapter, and how often each of them is named already. A player who has passed an
    ordinary stage cannot go back to it."""

    def __init__(self):
        self.stages = {}
        for row in read_table("Stage"):
            if 0 < row["Stage ID"] < 10000 and row["Key Stage"]:
                self.stages.setdefault(int(row["Chapter ID"]), []).append(int(row["Stage ID"]))
        self.opening = [row["Unlock Level"] for row in sorted(read_table("Chapter"), key=lambda c: c["Chapter ID"])
                        if row["Chapter ID"] in self.stages]
        # Some stages give a hero, too.
        self.named = {int(row["Stage ID"]): int(0 < (row["UI reward1"] or 0) < 100) for row in read_table("Stage")}
        self.dice = drawn("drops")

    def open_at(self, level):
        return max(1, bisect.bisect_right(self.opening, level))

    def pick(self, chapter, low=1, high=268, weight=1):
        """The stage of the chapter that names fewest items, or of the next one that still has room for more."""
        for later in range(chapter, 15):
            stages = [stage for stage in self.stages[later]
                      if low <= stage <= high and self.named[stage] + weight <= ROOM]
            if stages:
                stage = min(stages, key=lambda stage: (self.named[stage], self.dice.random()))
                self.named[stage] += weight
                return stage
        raise SystemExit(f"no stage from {low} to {high} has room for another item")

    def three(self, item, need):
        """A stage that opens a few levels before the item is needed, and two further on."""
        low, high = STAGES[item["Quality"]]
        chapters = [chapter for chapter, stages in self.stages.items() if stages[0] <= high and stages[-1] >= low]
        first = min(max(self.open_at(need - 2), chapters[0]), chapters[-1] - 2)
        step = 2 if first + 4 <= chapters[-1] else 1
        # What has fragments drops together with them.
        weight = 2 if item["Quality"] > 2 else 1
        found = []
        for chapter in (first, first + step, first + 2 * step):
            if len(found) == 2 and item["Item_ID"] in LAST_CHAPTER_TOO:
                chapter, high = 14, 268
            found.append(self.pick(chapter, max(low, found[-1] + 1 if found else low), high, weight))
        return found


def give(item, stages):
    for place in (1, 2, 3):
        item.settle(f"Drop {place}", stages[place - 1] if place <= len(stages) else 0)


def needed_levels(items, recipes):
    """The team level at which each item is first wanted, for itself or for what is made of it."""
    levels = {ident: item["Display Level"] if item.family in WORN else 100 for ident, item in items.items()
              if "Display Level" in item}
    changed = True
    while changed:
        changed = False
        for product, parts in recipes.items():
            for part in parts:
                if levels[part] > levels[product]:
                    levels[part] = levels[product]
                    changed = True
    return levels


def add_sources(items, recipes):
    levels = needed_levels(items, recipes)
    campaign = Campaign()
    for item in items.values():
        for place in (1, 2, 3):
            if item.get(f"Drop {place}", 10000) < 10000 and item[f"Drop {place}"]:
                campaign.named[item[f"Drop {place}"]] += 1
    for ident, item in items.items():
        if item.get("Drop 1"):
            item.choose("Drop 2", 0)
            item.choose("Drop 3", 0)
        elif ident in FOUND_CRAFTED:
            give(item, [FOUND_CRAFTED[ident]])
        elif ident in PILLS:
            give(item, [campaign.pick(chapter) for chapter in PILLS[ident]])
        elif item.family in (PARTS, SCROLL):
            stages = campaign.three(item, levels[ident])
            if ident in ELITE_TOO:
                stages[-1] = ELITE_TOO[ident]
            give(item, stages)
    stones = [item for ident, item in items.items() if item.family == SOUL_STONE and ident < 200]
    found = [stone for stone in stones if stone["Item_ID"] not in NOT_FOUND]
    for place, stone in enumerate(found, 1):
        ways = 2 if place > len(found) - TWO_STAGES else 3
        give(stone, [10000 + place + 32 * way for way in range(ways)])
    items[155].settle("How To Get", DEFAULT_WAY)
