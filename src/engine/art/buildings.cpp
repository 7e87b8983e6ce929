/*
 * Draws the buildings as vector pictures, each put together from a small kit of walls, roofs,
 * towers, doors, flags and signs. The painter scales a sheet of 200 by 200 to the canvas, lays a
 * shadow on the ground, and hands a Mason to the first drawing in its table whose name the order
 * has. The Mason carries the canvas and the tone of the order, which colours roofs, flags and
 * awnings, while walls and signs keep colours of their own. Nothing is sorted by depth: what is
 * drawn later covers what came before, so the order of calls within each building matters.
 */
#include <array>

#include "engine/art/painter.h"

namespace engine::art {
namespace {

// Buildings. Each is drawn on a sheet of 200 by 200, with its feet at y = 170; a higher one is empty below.
class Mason {
 public:
  // Keeps references only, so canvas and tone must outlive the Mason; building() makes one for a
  // single drawing.
  Mason(Canvas& canvas, const Tone& roofs) : canvas(canvas), roofs(roofs) {}

  // The line is stroked first and the filling laid over it, so only the part of the line outside
  // the shape stays visible. Stroked afterwards, it would look thicker and eat into small shapes
  // such as windows.
  void solid(const Path& path, Color4 color, double line = 3) {
    canvas.stroke(path, line, outlineColor);
    const Rect box = path.bounds();
    canvas.fill(path, Ink::linear({box.x, box.y}, {box.x + box.width, box.y + box.height * 0.5},
                                  {lighter(color, 0.28), color, darker(color, 0.25)}));
  }
  void wall(const Rect& rect, Color4 color = rgb(0xD8C4A0)) {
    const Path path = Path::rect(rect);
    solid(path, color);
    canvas.grain(path, 0.06, 9, 5, 3);
  }
  void roof(double x, double y, double half, double high) {
    solid(Path::polygon({{x - half, y}, {x, y - high}, {x + half, y}}), roofs.base);
    for (double share : {0.35, 0.65})
      canvas.fill(
          Path::line({{x - half * share, y - high * (1 - share)}, {x + half * share, y - high * (1 - share)}},
                     1.6),
          faded(roofs.deep, 0.5));
  }
  // The proportions follow from half alone; top is where the wall ends and the roof begins. The
  // roof hangs over by a third and adds 2.2 times half: the castle's middle tower, with top 72 and
  // half 21, has its tip at 25.8, so a flag with its foot at 28 stands firmly on it.
  void tower(double x, double top, double half, double foot) {
    wall({x - half, top, 2 * half, foot - top});
    roof(x, top, half * 1.35, half * 2.2);
    window(x, top + half * 1.1, half * 0.32);
  }
  void battlements(double x, double y, double width, int count) {
    // There are count teeth and count - 1 gaps of the same width, so the row starts and ends with
    // a tooth. A width of 96 with 6 teeth gives 96 / 11 = 8.7 for each. The teeth reach a tenth of
    // that below y, which closes the seam with the wall.
    const double each = width / (2 * count - 1);
    for (int index = 0; index < count; ++index)
      solid(Path::rect({x + index * 2 * each, y - each * 1.1, each, each * 1.2}), rgb(0xD8C4A0), 2);
  }
  // Here y is not the middle: the window goes from half above it to 1.6 times half below.
  void window(double x, double y, double half) {
    solid(Path::roundRect({x - half, y - half, 2 * half, half * 2.6}, half), rgb(0xFFD870), 2.2);
  }
  // In the middle, on the ground.
  void door(double half, double high) {
    const double x = 100, foot = 168;
    // The height at which the straight sides end. The curve above rises by three quarters of 1.3
    // times half, nearly half itself, so the top of the door comes out at about high above the
    // foot: for 13 and 30 the sides end at 151 and the top is near 138.
    const double arch = foot - high + half;
    solid(Path()
              .moveTo({x - half, foot})
              .lineTo({x - half, arch})
              .curveTo({x - half, arch - half * 1.3}, {x + half, arch - half * 1.3}, {x + half, arch})
              .lineTo({x + half, foot})
              .straightened(),
          rgb(0x7A4A28));
    canvas.fill(Path::circle({x + half * 0.5, foot - high * 0.4}, 2), rgb(0xF2BC3C));
  }
  // The foot of the pole is at x, y and the cloth flies to the right. It starts 1 from the middle
  // of a pole 3 wide, so the two overlap without a gap.
  void flag(double x, double y, double high) {
    canvas.fill(Path::line({{x, y}, {x, y - high}}, 3), outlineColor);
    solid(Path::polygon({{x + 1, y - high}, {x + high * 0.9, y - high * 0.78}, {x + 1, y - high * 0.52}}),
          roofs.base, 2);
  }
  // The stripes narrow towards the top and hang in scallops below. The control points lie at 1.4
  // times high, but the curve gets only to 1.3 times: the shop's awning, from 104 with high 22,
  // ends near 132.6.
  void awning(double x, double y, double width, double high) {
    const int stripes = 6;
    for (int index = 0; index < stripes; ++index) {
      const double left = x + width * index / stripes;
      const double each = width / stripes;
      solid(Path()
                .moveTo({left + each * 0.12, y})
                .lineTo({left + each * 0.88, y})
                .lineTo({left + each, y + high})
                .curveTo({left + each, y + high * 1.4}, {left, y + high * 1.4}, {left, y + high})
                .straightened(),
            index % 2 ? rgb(0xFFF3DC) : roofs.base, 2);
    }
  }
  // The point is the middle of the symbol. The tone is looked up by name, so signs don't change
  // with the roofs.
  void sign(std::string_view symbol, double x, double y, double size, const char* tone) {
    drawSymbol(canvas, symbol, {x - size / 2, y - size / 2, size, size}, toneOf(tone));
  }

  Canvas& canvas;
  const Tone& roofs;
};

void castleBuilding(Mason& m) {
  m.tower(54, 84, 17, 166);
  m.tower(146, 84, 17, 166);
  // The wall covers the inner parts of the side towers, and the middle tower then covers the wall
  // and its battlements. This order makes the side towers stand behind.
  m.wall({52, 108, 96, 60});
  m.battlements(52, 108, 96, 6);
  m.tower(100, 72, 21, 168);
  m.door(13, 30);
  m.flag(100, 28, 24);
}
void arenaBuilding(Mason& m) {
  m.solid(Path()
              .moveTo({24, 166})
              .lineTo({30, 82})
              .curveTo({60, 62}, {140, 62}, {170, 82})
              .lineTo({176, 166})
              .straightened(),
          rgb(0xD0B080));
  for (int arch = 0; arch < 5; ++arch) {
    // Five arches, 27 apart, from 46 to 154: the middle one is at 100, so the row is symmetric.
    const double x = 46 + arch * 27.0;
    m.solid(Path::roundRect({x - 8, 92, 16, 26}, 8), rgb(0x5A3428), 2);
    m.solid(Path::roundRect({x - 9, 130, 18, 38}, 9), rgb(0x4A2A24), 2);
  }
  m.flag(36, 82, 34);
  m.flag(164, 82, 34);
  m.sign("swords", 100, 56, 64, "gold");
}
void shop(Mason& m) {
  m.wall({44, 92, 112, 76}, rgb(0xC89A66));
  m.roof(100, 92, 72, 44);
  m.awning(36, 104, 128, 22);
  // The counter comes before the wares, which reach from 123 to 145 and so overlap its upper edge
  // at 140, as if lying on it.
  m.solid(Path::rect({40, 140, 120, 26}), rgb(0x8C5C36));
  m.sign("coins", 100, 68, 34, "gold");
  m.sign("potion", 66, 134, 22, "red");
  m.sign("gem", 100, 134, 22, "blue");
  m.sign("sword", 134, 134, 22, "gold");
}
void tentBuilding(Mason& m) {
  m.solid(Path()
              .moveTo({30, 168})
              .curveTo({60, 130}, {84, 92}, {100, 56})
              .curveTo({116, 92}, {140, 130}, {170, 168})
              .straightened(),
          m.roofs.base);
  m.solid(Path::polygon({{100, 92}, {78, 168}, {122, 168}}), rgb(0x3A2228));
  m.flag(100, 60, 26);
  m.sign("bag", 52, 150, 38, "gold");
  m.sign("potion", 148, 152, 32, "purple");
}
void hall(Mason& m) {
  m.wall({20, 96, 160, 72}, rgb(0xE0C89C));
  m.roof(100, 98, 98, 60);
  for (double x : {44.0, 156.0}) {
    m.solid(Path::rect({x - 9, 104, 18, 62}), rgb(0xF0E4C8));
    // The windows sit 26 inwards of the pillars, at 70 and 130, between pillar and door.
    m.window(x + (x < 100 ? 26 : -26), 126, 7);
  }
  m.door(17, 42);
  m.sign("shield", 100, 76, 44, "red");
  m.flag(24, 86, 30);
  m.flag(176, 86, 30);
}
void wizardTower(Mason& m) {
  m.wall({70, 70, 60, 98}, rgb(0xC4B8D0));
  // Wall and roof are separate here instead of a tower(), for a wider roof. Its tip is at 8 and
  // the star above goes up to 1, so there is no more room on the sheet.
  m.roof(100, 72, 46, 64);
  m.window(100, 90, 9);
  m.door(13, 32);
  m.sign("book", 146, 140, 42, "purple");
  m.sign("star", 100, 14, 26, "gold");
  m.sign("orb", 52, 140, 36, "blue");
}
void inn(Mason& m) {
  m.wall({36, 100, 128, 68}, rgb(0xE4CC9C));
  for (double x : {36.0, 78.0, 122.0, 164.0})
    m.canvas.fill(Path::line({{x, 100}, {x, 168}}, 5), rgb(0x6A4024));
  // Drawn after the beams, so that the eaves hide their upper ends. The windows below are centred
  // between the beams: 57 lies halfway from 36 to 78.
  m.roof(100, 102, 84, 58);
  m.door(14, 36);
  m.window(57, 122, 8);
  m.window(143, 122, 8);
  m.sign("chest", 100, 78, 46, "gold");
}
void yard(Mason& m) {
  m.solid(Path::ellipse({100, 152}, 82, 22), rgb(0xC8A468));
  for (double x : {58.0, 142.0}) {
    m.solid(Path::roundRect({x - 4, 84, 8, 74}, 3), rgb(0x8C5C36));
    m.solid(Path::roundRect({x - 22, 100, 44, 8}, 3), rgb(0x8C5C36));
    m.solid(Path::ellipse({x, 118}, 14, 18), rgb(0xE4C47C));
    m.solid(Path::circle({x, 88}, 11), rgb(0xE4C47C));
  }
  m.sign("fist", 100, 100, 56, "red");
  m.flag(100, 78, 36);
}
void letterbox(Mason& m) {
  // The post goes first; the box, which ends at 118, covers its top at 110.
  m.solid(Path::roundRect({93, 110, 14, 58}, 3), rgb(0x8C5C36));
  m.solid(Path()
              .moveTo({58, 118})
              .lineTo({58, 84})
              .curveTo({58, 54}, {142, 54}, {142, 84})
              .lineTo({142, 118})
              .straightened(),
          m.roofs.base);
  m.solid(Path::roundRect({74, 80, 52, 9}, 4), rgb(0x2A1A20), 2);
  m.sign("mail", 100, 104, 34, "gold");
  m.flag(148, 102, 34);
}
void portal(Mason& m) {
  // The radius is half the width, here and in the gate, which turns the upper end into a full
  // round arch.
  m.solid(Path::roundRect({42, 42, 116, 128}, 58), rgb(0xA8A0A4));
  const Path gate = Path::roundRect({58, 58, 84, 112}, 42);
  m.canvas.stroke(gate, 3, outlineColor);
  m.canvas.fill(gate,
                Ink::radial({100, 112}, 66, {rgb(0xFFFFFF), m.roofs.light, m.roofs.base, m.roofs.dark}));
  for (int ring = 1; ring < 4; ++ring)
    m.canvas.stroke(Path::ellipse({100, 114}, ring * 10.0, ring * 13.0), 2, rgb(0xFFFFFF, 130));
  m.sign("hourglass", 100, 40, 40, "gold");
}
// A low one: the hub has buttons above it.
void volcanoBuilding(Mason& m) {
  m.solid(Path()
              .moveTo({34, 166})
              .curveTo({56, 150}, {64, 122}, {74, 96})
              .lineTo({126, 96})
              .curveTo({136, 122}, {144, 150}, {166, 166})
              .straightened(),
          rgb(0x7A5258));
  m.solid(Path()
              .moveTo({76, 96})
              .curveTo({88, 106}, {84, 130}, {92, 144})
              .curveTo({98, 128}, {104, 118}, {106, 134})
              .curveTo({112, 122}, {112, 108}, {124, 96})
              .straightened(),
          rgb(0xFF8A30), 2);
  // As wide as the flat top of the mountain, from 74 to 126, so it hides the straight edge and the
  // upper end of the lava.
  m.canvas.fill(Path::ellipse({100, 96}, 26, 7), rgb(0xFFE080));
  m.canvas.fill(Path::circle({100, 84}, 40),
                Ink::radial({100, 84}, 40, {rgb(0xFFC050, 170), rgb(0xFF8030, 0)}));
  // It stands far off, its foot in the clouds.
  for (const auto& [x, y, size] : {std::array{52.0, 160.0, 66.0},
                                   {148.0, 162.0, 66.0},
                                   {100.0, 168.0, 100.0},
                                   {52.0, 170.0, 60.0},
                                   {150.0, 172.0, 60.0},
                                   {100.0, 176.0, 90.0}}) {
    // The list runs from back to front: the nearly opaque clouds cover earlier ones, and the last
    // and lowest hides the foot.
    drawCloud(m.canvas, {x, y}, size * 0.9, rgb(0xFFFFFF, 245));
  }
}
void statue(Mason& m) {
  m.wall({62, 138, 76, 30}, rgb(0xD8D0C0));
  m.wall({72, 122, 56, 18}, rgb(0xE8E0D0));
  m.sign("crown", 100, 92, 66, "red");
  m.sign("medal", 100, 152, 28, "gold");
}
void pitBuilding(Mason& m) {
  m.solid(Path::blob({{20, 166}, {40, 100}, {100, 66}, {160, 100}, {182, 166}, {100, 176}}), rgb(0x9A7A58));
  m.solid(Path::roundRect({66, 102, 68, 72}, 32), rgb(0x2A1A20));
  for (double x : {64.0, 130.0}) m.solid(Path::rect({x, 104, 7, 64}), rgb(0x8C5C36), 2);
  // The beam comes after the posts and covers their tops, which begin at 104, above its lower edge
  // at 106.
  m.solid(Path::rect({58, 98, 84, 8}), rgb(0x8C5C36), 2);
  m.sign("gem", 100, 148, 36, "blue");
  m.sign("coins", 150, 154, 32, "gold");
}

// The order of the table decides when an order has several of these names; with none of them it
// becomes a castle. A new building needs only its function and an entry here.
void building(Canvas& canvas, const Order& order) {
  static const std::pair<const char*, void (*)(Mason&)> kinds[] = {{"castle", castleBuilding},
                                                                   {"arena", arenaBuilding},
                                                                   {"shop", shop},
                                                                   {"tent", tentBuilding},
                                                                   {"hall", hall},
                                                                   {"tower", wizardTower},
                                                                   {"inn", inn},
                                                                   {"yard", yard},
                                                                   {"letterbox", letterbox},
                                                                   {"portal", portal},
                                                                   {"volcano", volcanoBuilding},
                                                                   {"statue", statue},
                                                                   {"pit", pitBuilding}};
  const Rect area = canvas.area();
  const double unit = std::min(area.width, area.height) / 200;
  // The sheet is centred across but kept at the top. On a canvas of 300 by 200 the unit is 1 and
  // the sheet starts at 50; on one of 200 by 300 it starts at 0 and the lowest 100 stay empty.
  canvas.setTransform({unit, 0, 0, unit, (area.width - 200 * unit) / 2, 0});
  canvas.fill(Path::ellipse({100, 170}, 86, 16),
              Ink::radial({100, 170}, 86, {rgb(0x000000, 120), rgb(0x000000, 90), rgb(0x000000, 0)}));
  Mason mason(canvas, order.tone("red"));
  for (const auto& [name, draw] : kinds) {
    if (order.has(name)) return draw(mason);
  }
  castleBuilding(mason);
}

}  // namespace

const std::vector<NamedPainter>& buildingPainters() {
  static const std::vector<NamedPainter> painters{{"building", building}};
  return painters;
}

}  // namespace engine::art
