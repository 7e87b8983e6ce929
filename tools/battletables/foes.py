"""Which monsters live where in the campaign."""

# From that stage on these kinds fight, until the next line. They follow the names and the stories of the stages.
KINDS = {
    # Whispering Wood: trees, druids and spiders, and trolls on bats further in. At its end the collector's ghouls.
    1: "Treant DOT",
    2: "Goblinjr Treant Archer",
    3: "Treant Spider DOT",
    4: "Treant Goblinjr Archer",
    5: "Goblinjr Spider DOT",
    6: "Spider Goblinjr DOT Archer",
    7: "Treant Spider DOT",
    9: "Goblinjr Treant DOT Archer",
    10: "Spider DOT Archer",
    11: "Goblinjr Treant BatRider",
    12: "Treant Spider DOT",
    14: "Treant Goblinjr BatRider Archer",
    15: "Spider Goblinjr BatRider",
    16: "Treant Ghoul DOT Archer",
    17: "Treant Spider DOT Archer",
    18: "Ghoul Treant DOT Archer",
    # Goblin Quarry: goblins and their machines, and what lives in the shafts.
    19: "Goblinjr CGjr GlaiveThrower Mortar",
    21: "Goblinjr CGjr SuicideGoblinjr GlaiveThrower",
    24: "Golem CGjr GlaiveThrower Mortar",
    26: "SuicideGoblinjr Goblinjr Mortar GlaiveThrower",
    28: "Goblinjr CGjr Golem GlaiveThrower Mortar",
    31: "SuicideGoblinjr CGjr GlaiveThrower Mortar",
    35: "Tank CGjr GlaiveThrower Mortar",
    36: "Golem Goblinjr GlaiveThrower Mortar",
    37: "Golem Spider GlaiveThrower Mortar",
    # Restless Graves: the dead, and those who dig them up.
    40: "SkeletonWarrior Ghoul SkeletonArcher MeatWagon",
    43: "Ghoul SkeletonWarrior Necromancer SkeletonArcher",
    46: "SkeletonWarrior Ghoul Necromancer MeatWagon",
    49: "Ghoul SkeletonWarrior Necromancer SkeletonArcher MeatWagon",
    # Drowned Coast: the people of the tide, and sailors who never came home.
    56: "DragonTurtle SkeletonWarrior NagaArcher NagaPriest",
    63: "DragonTurtle SkeletonWarrior NagaArcher Sorceress",
    67: "GoldenTurtle DragonTurtle NagaArcher NagaPriest Sorceress",
    70: "DragonTurtle SkeletonWarrior NagaArcher NagaPriest Sorceress",
    # Drum Hills: bulls and their shamans, apes among the rocks, riders above.
    75: "Tauren CGjr Shaman GlaiveThrower",
    78: "Tauren CGjr BatRider Shaman",
    82: "Tauren Gorilla BatRider Shaman GlaiveThrower",
    86: "Gorilla CGjr BatRider GlaiveThrower",
    89: "Tauren Gorilla BatRider Shaman",
    # Broken Bastion: what is left of the garrison.
    95: "Footman SpellBreaker Archer HumanPriest",
    102: "Footman SpellBreaker Archer Mortar",
    104: "SpellBreaker Footman Sorceress HumanPriest",
    107: "Footman SpellBreaker Archer Sorceress HumanPriest",
    # Valley of Stone: rocks that stand up, and dragons that sun themselves on them.
    115: "Golem Gorilla DragonBaby",
    118: "Golem Spider DragonBaby DOTsr",
    124: "GraniteGolem Golem DragonBaby DOTsr",
    128: "GraniteGolem Gorilla DragonBaby DOTsr",
    134: "GraniteGolem Ghoul DragonBaby Necromancer",
    # Candlelit Catacombs: the dead again, and flames with a will.
    135: "SkeletonWarrior Ghoul SkeletonArcher FireElement",
    140: "Infernal SkeletonWarrior FireElement Necromancersr",
    144: "SkeletonWarrior Ghoul Necromancersr SkeletonArcher",
    147: "SkeletonWarrior Infernal FireElement SkeletonArcher",
    150: "Ghoul Infernal Necromancersr FireElement",
    # Elder Grove: the oldest trees, and those who charm and guard them.
    155: "Treant Gorilla DOTsr Sorceress Archer",
    159: "Treant Spider DOTsr Archer",
    163: "Treant Gorilla DOTsr Sorceress",
    167: "Treant Spider Archer Sorceress DOTsr",
    171: "Treant Gorilla DOTsr Archer",
    # Storm Steppe: herds, and weather with its makers.
    175: "Tauren CGjr DOT GlaiveThrower",
    177: "SuicideGoblinjr Goblinjr BatRider DOT",
    179: "Tauren CGjr DOT DOTsr GlaiveThrower",
    182: "Tauren SuicideGoblinjr DOTsr BatRider",
    187: "Tauren CGjr DOT BatRider GlaiveThrower",
    # Sunken Temple: shells, statues and the priests of the bell.
    195: "DragonTurtle GoldenTurtle NagaArcher NagaPriest",
    198: "Golem GoldenTurtle NagaArcher Necromancer",
    203: "DragonTurtle Golem NagaArcher NagaPriest",
    207: "GoldenTurtle Golem Necromancer NagaArcher NagaPriest",
    211: "DragonTurtle SkeletonWarrior NagaArcher Necromancer",
    # The King's Road: the royal army, on wheels.
    215: "Tank Footman Mortar Archer",
    219: "Tank SpellBreaker Mortar HumanPriest",
    224: "SpellBreaker Tank Sorceress Mortar",
    229: "Tank Footman Mortar HumanPriest Sorceress",
    # Titan's Gate: giants of granite, falling stars, and souls that want in.
    235: "GraniteGolem Infernal DOTsr Mortar",
    241: "GraniteGolem Infernal DragonBaby DOTsr",
    244: "Treant GraniteGolem DOTsr DragonBaby",
    247: "GraniteGolem Infernal Necromancersr DOTsr",
    # Dragon Roost: dragons, their gold, their fires and their thieves.
    251: "GoldenDragon Infernal DragonBaby FireElement",
    253: "SuicideGoblinjr Goblinjr DragonBaby GlaiveThrower",
    254: "Infernal GoldenDragon DragonBaby FireElement",
    262: "Infernal GoldenTurtle FireElement DragonBaby",
    265: "GoldenDragon Infernal DragonBaby FireElement",
}

# Who fights in a single wave, in the place of one who would stand there: (stage, wave): "Name".
GUESTS = {}


def living_at(stage):
    """The names of the kinds that fight in a stage of the campaign."""
    return KINDS[max(first for first in KINDS if first <= stage)].split()
