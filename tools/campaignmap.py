"""Writes where the stages stand on the campaign map: data/tables/StageMap.csv, and the routes between them in
data/art/pictures.txt.

Each chapter has a way across its map, drawn by a few bends. The stages are strung along it in order, key stages
with more room around them, because their pictures are larger.
"""
import math
import re

from slips import lines_with, tell
from tablefile import content_of, read_table, write_table, written

# The window that shows a map, in points of the 800 by 480 screen.
LEFT, BOTTOM, WIDTH, HEIGHT = 44, 20, 712, 372

# Bends of the ways, as places on the screen.
WAYS = {
    1: [(100, 112), (215, 98), (330, 118), (450, 98), (575, 108), (690, 140), (690, 200), (600, 212), (480, 190),
        (350, 208), (215, 190), (110, 220), (112, 285), (220, 302), (345, 286), (470, 304), (590, 290), (695, 300)],
    2: [(100, 292), (108, 190), (118, 104), (205, 98), (230, 190), (240, 290), (330, 304), (362, 205), (370, 108),
        (455, 98), (490, 195), (500, 290), (588, 304), (612, 205), (618, 112), (700, 110), (704, 215), (700, 296)],
    3: [(100, 200), (130, 110), (250, 100), (380, 112), (520, 98), (650, 112), (700, 200), (640, 292), (500, 302),
        (360, 290), (230, 298), (215, 215), (330, 196), (460, 205), (560, 200)],
    4: [(700, 104), (590, 112), (475, 98), (350, 114), (225, 100), (110, 122), (106, 200), (210, 206), (335, 190),
        (460, 210), (590, 192), (686, 215), (682, 292), (580, 300), (455, 288), (330, 304), (210, 290), (105, 300)],
    5: [(100, 104), (110, 205), (112, 298), (210, 300), (238, 205), (245, 105), (330, 98), (365, 190), (372, 296),
        (460, 302), (492, 210), (500, 108), (585, 98), (615, 190), (622, 298), (704, 292), (706, 195), (700, 102)],
    6: [(100, 102), (230, 98), (360, 108), (490, 98), (620, 106), (702, 150), (704, 245), (640, 300), (510, 304),
        (380, 292), (250, 304), (125, 292), (102, 215), (200, 196), (320, 206), (440, 192), (570, 202)],
    7: [(100, 300), (220, 288), (345, 304), (470, 290), (595, 302), (700, 270), (690, 205), (575, 190), (450, 206),
        (325, 192), (205, 208), (104, 175), (112, 108), (225, 98), (350, 112), (475, 98), (600, 110), (704, 102)],
    8: [(400, 200), (300, 214), (205, 190), (112, 225), (118, 298), (240, 300), (375, 296), (510, 304), (640, 296),
        (704, 225), (700, 135), (620, 98), (490, 108), (360, 98), (230, 108), (105, 104)],
    9: [(105, 108), (190, 190), (125, 270), (205, 304), (300, 240), (315, 130), (395, 98), (455, 170), (420, 262),
        (490, 304), (575, 245), (570, 140), (640, 98), (704, 165), (690, 255), (640, 304)],
    10: [(700, 300), (580, 290), (455, 304), (330, 288), (205, 302), (105, 275), (112, 205), (225, 190), (350, 208),
         (475, 192), (600, 208), (700, 172), (690, 106), (575, 98), (450, 112), (325, 98), (200, 110), (100, 100)],
    11: [(700, 104), (694, 205), (690, 298), (595, 302), (565, 205), (558, 106), (470, 98), (438, 195), (430, 296),
         (340, 302), (310, 205), (300, 106), (210, 98), (185, 195), (175, 296), (100, 290), (98, 195), (102, 104)],
    12: [(100, 106), (225, 112), (350, 98), (480, 112), (605, 98), (704, 130), (698, 205), (580, 198), (455, 210),
         (330, 192), (200, 206), (102, 235), (118, 300), (245, 292), (370, 304), (500, 290), (625, 304), (706, 296)],
    13: [(105, 298), (100, 195), (150, 105), (270, 98), (310, 190), (300, 285), (390, 304), (480, 280), (470, 180),
         (520, 100), (640, 98), (700, 180), (690, 290)],
    14: [(100, 105), (235, 98), (370, 110), (510, 98), (645, 108), (704, 190), (690, 285), (570, 304), (440, 292),
         (310, 304), (180, 298), (104, 245), (190, 190), (310, 204), (420, 196)],
}

# Key stages that are meetings with somebody from before wear the picture of the first one.
PICTURES = {23: 7, 94: 7, 134: 18}

# What lies around the way; the painter of maps knows these places.
PLACES = {1: "wood", 2: "quarry", 3: "graves", 4: "coast", 5: "hills", 6: "bastion", 7: "valley", 8: "catacombs",
          9: "grove", 10: "steppe", 11: "temple", 12: "road", 13: "gate", 14: "roost"}


def curve(bends):
    """A smooth line through the bends, as close points."""
    points = []
    ends = [bends[0], *bends, bends[-1]]
    for a, b, c, d in zip(ends, ends[1:], ends[2:], ends[3:]):
        for step in range(40):
            t = step / 40
            points.append(tuple(
                0.5 * (2 * b[i] + (c[i] - a[i]) * t + (2 * a[i] - 5 * b[i] + 4 * c[i] - d[i]) * t * t
                       + (3 * b[i] - a[i] - 3 * c[i] + d[i]) * t ** 3) for i in (0, 1)))
    return points + [bends[-1]]


def string(stages, points):
    """Places for the stages along a line, (id, key, x, y) each."""
    lengths = [0.0]
    for a, b in zip(points, points[1:]):
        lengths.append(lengths[-1] + math.dist(a, b))
    room = [1.0 if key else 0.62 for _, key in stages]
    marks = [0.0]
    for a, b in zip(room, room[1:]):
        marks.append(marks[-1] + a + b)
    placed, at = [], 0
    for (stage, key), mark in zip(stages, marks):
        wanted = mark / marks[-1] * lengths[-1]
        while at + 1 < len(points) and lengths[at] < wanted - 1e-6:
            at += 1
        x, y = points[at]
        if key:  # their stars need room, too
            x = min(x, 698)
        placed.append((stage, key, round(x), round(y)))
    return placed


def crowded(placed):
    """Pairs whose pictures would touch."""
    for i, (stage, key, x, y) in enumerate(placed):
        for other, other_key, ox, oy in placed[i + 1:]:
            least = {2: 84, 1: 64, 0: 46}[key + other_key]
            if math.dist((x, y), (ox, oy)) < least:
                yield f"{stage} and {other}"


def main():
    chapters = {}
    for row in read_table("Stage"):
        if 0 < row["Stage ID"] < 10000:
            chapters.setdefault(int(row["Chapter ID"]), []).append((int(row["Stage ID"]), row["Key Stage"]))
    rows, pictures = [], []
    for chapter, stages in sorted(chapters.items()):
        line = curve(WAYS[chapter])
        placed = string(sorted(stages), line)
        bends = lines_with(__file__, chapter, "WAYS")[0]
        for x, y in WAYS[chapter]:
            if not (LEFT <= x <= LEFT + WIDTH and BOTTOM <= y <= BOTTOM + HEIGHT):
                tell(bends, f"the way of chapter {chapter} leaves the map at {x}, {y}")
        for pair in crowded(placed):
            tell(bends, f"the way of chapter {chapter} has no room for stages {pair}")
        for stage, _, x, y in placed:
            rows.append({"Stage ID": stage, "X": x, "Y": y, "Picture": PICTURES.get(stage, 0)})
        corners = [f"{round(x - LEFT)}_{round(BOTTOM + HEIGHT - y)}" for x, y in line[::20] + [line[-1]]]
        way = ",".join(corners)
        # Nothing grows where a stage is.
        stages = ",".join(f"{x - LEFT}_{BOTTOM + HEIGHT - y}_{40 if key else 20}" for _, key, x, y in placed)
        pictures.append(f"{WIDTH}x{HEIGHT} map:{PLACES[chapter]},{way},{stages} ~/stageselect_map_bg_{chapter}.jpg")
        pictures.append(f"{WIDTH}x{HEIGHT} route:{way} ~/map{chapter}")
    write_table("StageMap", {"Stage ID": "KN", "X": "N", "Y": "N", "Picture": "N"}, rows)

    path = "data/art/pictures.txt"
    begin, end = "# chapters, by tools/campaignmap.py\n", "# end of the chapters\n"
    block = begin + "\n".join(pictures) + "\n" + end
    now = content_of(path).decode()
    written[path], count = re.subn(re.escape(begin) + ".*?" + re.escape(end), lambda _: block, now, flags=re.S)
    if count != 1:
        raise SystemExit(f'{path}: the chapters stand between the lines "{begin.strip()}" and "{end.strip()}"')
