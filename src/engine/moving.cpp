/*
 * Turns a resource name and a moment of an action into something drawn. A caller gets a shared
 * picture from a table keyed by the name, where the name alone decides its kind, and then draws it
 * with a Moment for each frame. Figures paint a body part into a stamp when it is first needed and
 * place the stamps by the pose; listed pictures are loaded whole and moved by transforms. The
 * table holds one reference to a picture, so a higher use count tells that somebody still plays
 * it. Time passes for the table through collectMovingPictures, which therefore has to be called
 * regularly.
 */
#include "engine/moving.h"

#include <array>
#include <cmath>
#include <map>
#include <numbers>

#include "engine/art/person.h"
#include "engine/canvas.h"
#include "engine/paint.h"
#include "engine/shader.h"
#include "engine/stamp.h"

namespace engine {
namespace {

using std::numbers::pi;

// Heroes and monsters: their parts are painted once and then moved.
class FigurePicture : public MovingPicture {
 public:
  explicit FigurePicture(const std::string& resource) : person(art::personOf(resource)) {}

  // Whole names are compared first and the prefix last, so "atk1" and "atk2" sound alike, by the
  // body or the weapon. A blow is heard when 0.3 of the action has passed, the other sounds at its
  // start.
  ActionSound soundOf(std::string_view action) const override {
    // Golems, dragons and treants.
    const bool heavy = person.height * person.width > 1.4;
    if (action == "Damaged") return {heavy ? "hit_heavy" : "hit"};
    if (action == "Death") return {heavy ? "fall_heavy" : "fall"};
    if (action == "ult") return {"sound_menu/heroes_voice/voice_" + person.name + "_ult.mp3"};
    if (!action.starts_with("atk")) return {};
    constexpr double swing = 0.3;
    if (person.onFours()) return {person.body == art::Person::Body::Machine ? "hammer" : "claws", swing};
    return {art::weapons().at(person.weapon).sound, swing};
  }

  void draw(Renderer& renderer, const Transform& transform, Color4 color, const std::string& shader,
            const Moment& moment) override {
    const Transform units = transform * stretch(gridSteps, gridSteps);
    static const Stamp shadow = shadowStamp();
    // The shadow grows wider, not deeper, as the figure falls: with a height of 1.2 and half of
    // the death over, it is stretched by 1.2 * 1.25 = 1.5 across and by 1.2 in depth.
    const double fallen = moment.action.find("Death") != std::string_view::npos ? moment.share : 0;
    shadow.draw(renderer, units * stretch(person.height * (1 + fallen * 0.5), person.height),
                faded(color, 0.45));
    // The parts lie over each other, so a faint figure fades as a whole.
    const double opacity = color.a * shaderOpacity(shader);
    // With the opacity put on single parts, two that overlap at one half would cover three
    // quarters and show their seams. The parts are drawn at 255 instead, and endGroup applies the
    // opacity once.
    const bool faint = opacity < 255;
    if (faint) renderer.beginGroup();
    // The pose comes from this figure even for an exchanged part, so a borrowed part follows this
    // body and brings just its painting along.
    for (const art::PlacedPart& placed : art::pose(person, moment.action, moment.share, moment.time)) {
      ownerOf(placed.part, moment)
          .stampOf(placed.part)
          .draw(renderer, units * placed.place, {color.r, color.g, color.b, 255}, shader);
    }
    if (faint) renderer.endGroup(opacity);
  }

 private:
  static Stamp shadowStamp() {
    auto texture = std::make_shared<Texture>("", Size{64, 16}, [](double density) {
      Canvas canvas({64, 16}, density);
      // Squeezes y to a quarter, so the circle of radius 32 around (32, 32) becomes an ellipse
      // that fills the 64 by 16 canvas.
      canvas.setTransform({1, 0, 0, 0.25, 0, 0});
      canvas.fill(Path::circle({32, 32}, 32),
                  Ink::radial({32, 32}, 32, {rgb(0x000000), rgb(0x000000, 200), rgb(0x000000, 0)}));
      return canvas.take();
    });
    return {texture, {-32, -8, 64, 16}};
  }

  // The figure that the part is taken from: another one where it was exchanged.
  FigurePicture& ownerOf(art::Part part, const Moment& moment) {
    // The part's number is the index here, so the names must stand in the order of art::Part; the
    // assertion below compares the counts, not the order.
    static constexpr const char* names[] = {"Cape", "Wing", "BackArm", "Shield",   "BackLeg", "FrontLeg",
                                            "Body", "Head", "Weapon",  "FrontArm", "Tail",    "OtherHead"};
    static_assert(std::size(names) == size_t(art::Part::Count));
    if (!moment.components) return *this;
    const auto exchanged = moment.components->find(names[size_t(part)]);
    if (exchanged == moment.components->end()) return *this;
    // The table goes on holding the picture after this temporary pointer is gone, which keeps the
    // returned reference valid while the part is drawn. Asking also sets the lender's idle time
    // back to 0. A resource that is no figure gives null, and the figure's own part is used.
    auto* other = dynamic_cast<FigurePicture*>(movingPicture(exchanged->second).get());
    return other ? *other : *this;
  }

  // A texture in the slot marks the part as prepared, so the box is worked out once for each part.
  const Stamp& stampOf(art::Part part) {
    Stamp& stamp = stamps[size_t(part)];
    if (!stamp.texture) {
      // The part's box has y down and the stamp's has y up: a box from y = -30 that is 40 high
      // gets its lower edge at 30 - 40 = -10.
      const Rect box = art::partBox(person, part);
      // Drawn with y down from the upper left corner of the box.
      stamp.box = {box.x, -box.y - box.height, box.width, box.height};
      // Captures the address of the person itself, not of this picture, so the texture can still
      // be painted after the picture is gone.
      stamp.texture = std::make_shared<Texture>("", box.size(), [who = &person, part, box](double density) {
        // Figures are often shown larger than their units are.
        Canvas canvas(box.size(), density * 1.25);
        canvas.setTransform({1, 0, 0, 1, -box.x, -box.y});
        art::paintPart(canvas, *who, part);
        return canvas.take();
      });
    }
    return stamp;
  }

  // Not owned: the person must outlive this picture and the textures that paint from it.
  const art::Person& person;
  std::array<Stamp, size_t(art::Part::Count)> stamps;
};

// A picture from the list that stands and moves a little: buildings sway, chests shake and open.
class StandingPicture : public MovingPicture {
 public:
  // The grid factor is 1 for sizes in points and 10 / 3.9, about 2.56, otherwise, so a picture 39
  // wide then covers 100 grid steps.
  explicit StandingPicture(const std::string& resource, bool inPoints)
      : grid(inPoints ? 1 : gridSteps / 3.9) {
    closed = stampFor(resource);
    still = resource.find("main_bg") != std::string::npos;
    drifts = resource.find("Fog") != std::string::npos;
    if (resource.find("eff_UI_box") != std::string::npos) {
      opened = stampFor(resource + "_open");
      chest = true;
    }
    // Landscapes are anchored at their lower left corner, buildings at their middle.
    // They reach a little further to the left, for when the view is drawn beyond its end.
    if (still) closed.box = {-100, 0, closed.box.width, closed.box.height};
  }

  void draw(Renderer& renderer, const Transform& transform, Color4 color, const std::string& shader,
            const Moment& moment) override {
    Transform place = transform * stretch(grid, grid);
    // The box is centred, so its y is minus half the height. A picture 100 high gets -35, a point
    // near its foot that stays in place while the rest turns or stretches.
    const double low = closed.box.y * 0.7;
    if (still) {
      closed.draw(renderer, place, color, shader);
      return;
    }
    if (drifts) {
      closed.draw(renderer, place * shift(std::sin(moment.time * 0.35) * 60, std::sin(moment.time * 0.6) * 5),
                  faded(color, 0.5), shader);
      return;
    }
    const bool opens = moment.action == "Opening";
    // An opening chest shakes up to 0.45 of the action and shows its open picture after that.
    const bool open = moment.action == "Opened" || (opens && moment.share > 0.45);
    if (moment.action == "Shake" || (opens && !open)) {
      // Transforms act from right to left: the foot goes to the origin, the turn happens there,
      // and the foot goes back. The swing starts with an amplitude of 5 and dies out as the share
      // nears 1.
      place =
          place * shift(0, low) * turn(std::sin(moment.share * 40) * 5 * (1 - moment.share)) * shift(0, -low);
    } else if (moment.action == "Start") {
      // A light hop, as a greeting.
      const double hop = std::sin(std::min(1.0, moment.share * 1.6) * pi);
      place = place * shift(0, low) * stretch(1 - hop * 0.03, 1 + hop * 0.06) * shift(0, -low);
    } else if (!chest) {
      // Follows the time and not the share, so the pace does not depend on the action's length:
      // one breath takes 2 * pi / 1.7, about 3.7 seconds.
      const double breath = std::sin(moment.time * 1.7);
      place = place * shift(0, low) * stretch(1 - breath * 0.006, 1 + breath * 0.012) * shift(0, -low);
    }
    if (open) {
      // Starts at 0.4 when the lid opens, reaches 1 at a share of about 0.73 and is back near 0.4
      // at the end, so the change to the steady glow of "Opened" does not jump.
      const double glow = opens ? std::sin(std::min(1.0, (moment.share - 0.45) * 1.8) * pi) * 0.6 + 0.4 : 0.4;
      effectStamp("glow").draw(renderer, place * stretch(closed.box.width / 50, closed.box.height / 50),
                               faded({255, 230, 140, color.a}, glow));
    }
    (open && opened.texture ? opened : closed).draw(renderer, place, color, shader);
  }

 private:
  static Stamp stampFor(const std::string& path) {
    const Size size = paintedSize(path + ".png");
    return {textureCache().load(path + ".png"), {-size.width / 2, -size.height / 2, size.width, size.height}};
  }

  double grid;
  Stamp closed;
  Stamp opened;
  bool still = false;
  bool drifts = false;
  bool chest = false;
};

// The order of the tests matters. A listed effect comes before a spell's own sign, and that before
// the general "eff_" pictures, which would otherwise take its name. Whatever is left counts as a
// figure.
std::shared_ptr<MovingPicture> create(const std::string& resource) {
  const size_t slash = resource.rfind('/');
  const std::string name = resource.substr(slash == std::string::npos ? 0 : slash + 1);
  if (name == "Particle_Waterfall") return waterfallPicture();
  if (resource.starts_with("spine/")) {
    // Skeletons without an entry in the list are figures.
    if (isListedPicture(resource + ".png")) return std::make_shared<StandingPicture>(resource, true);
    return std::make_shared<FigurePicture>(name);
  }
  if (isListedPicture("effect/" + name + ".png"))
    return std::make_shared<StandingPicture>("effect/" + name, false);
  if (auto spell = spellPicture(name)) return spell;
  if (name.starts_with("eff_")) return effectPicture(name);
  return std::make_shared<FigurePicture>(name);
}

struct Kept {
  std::shared_ptr<MovingPicture> picture;
  // Seconds since the picture was last asked for or seen in use.
  double idle = 0;
};

std::map<std::string, Kept>& kept() {
  static std::map<std::string, Kept> pictures;
  return pictures;
}

}  // namespace

std::shared_ptr<MovingPicture> movingPicture(const std::string& resource) {
  // Map entries stay where they are when others are added, so this reference holds while the
  // picture is created. If creation throws, the empty entry remains and the next call tries again.
  Kept& entry = kept()[resource];
  if (!entry.picture) entry.picture = create(resource);
  entry.idle = 0;
  return entry.picture;
}

void collectMovingPictures(double elapsed, double lifetime) {
  for (auto entry = kept().begin(); entry != kept().end();) {
    Kept& one = entry->second;
    // A count of 1 is the table's own reference. With a lifetime of 10 and calls 4 seconds apart,
    // an unused picture reaches 4, 8 and 12 and goes at the third call.
    one.idle = one.picture.use_count() > 1 ? 0 : one.idle + elapsed;
    entry = one.idle > lifetime ? kept().erase(entry) : std::next(entry);
  }
}

// Pictures still held by players live on until those let go; the same name asked for again gives a
// new one beside them.
void forgetMovingPictures() {
  kept().clear();
}

}  // namespace engine
