"""What heroes draw from their items and ranks.

A rank is completed with six items, which are used up when the hero advances. What they gave in body and power stays
with the rank, and what they took goes with them, so that an advance never makes a hero weaker.
"""

from tablefile import read_table

RANKS = 12

# What a rank keeps of the items that were given for it. Shares and ratings such as life steal do not add up.
KEPT = ("STR", "AGI", "INT", "HP", "AD", "AP", "ARM", "MR", "CRIT", "MCRIT", "HPS", "MPS")


class Gear:
    def __init__(self):
        items = {int(item["Item_ID"]): item for item in read_table("equip")}
        self.plans = {}
        for plan in read_table("hero_equip"):
            worn = [items.get(int(plan[f"Equip{slot} ID"]), {}) for slot in range(1, 7)]
            given = {name: sum(max(0, item.get(name, 0)) for item in worn) for name in KEPT}
            self.plans.setdefault(int(plan["Hero_ID"]), {})[int(plan["Quality"])] = (plan["LvReq"], given)

    def rank_at(self, hero, level):
        """The rank that a hero has reached who keeps up with its level."""
        plans = self.plans.get(hero, {})
        return max([rank for rank, (needed, _) in plans.items() if needed <= level], default=1)

    def of_rank(self, hero, rank):
        """What the rank itself gives: all items of the ranks below."""
        plans = self.plans.get(hero, {})
        return {name: sum(plans[below][1][name] for below in range(1, rank) if below in plans) for name in KEPT}

    def at(self, hero, level):
        """Rank and items of a hero who wears half of its rank's items."""
        rank = self.rank_at(hero, level)
        given = self.of_rank(hero, rank)
        needed, worn = self.plans.get(hero, {}).get(rank, (0, {}))
        if worn and needed <= level:
            given = {name: given[name] + worn[name] / 2 for name in KEPT}
        return given
