/*
 * Clicks on whatever the screens offer, several times in quick succession, and records where hasty
 * clicks cost more than a single one. walk() goes from a screen to the places behind it, nearest
 * first; reach() puts the account back and repeats the clicks that lead to a place. There
 * clickOnAll() tries each spot, clickOn() measures on the server's side what each click took, and
 * compare() repeats a suspicious one before it enters `losses`. enterWithPurse() has to come
 * first, as it sets the state that comeBack() returns to and the hook that notices requests.
 */
#include "road/everyscreen/clickwalk.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <utility>

#include "core/datatable.h"
#include "core/text.h"
#include "engine/director.h"
#include "engine/label.h"
#include "host/preferences.h"
#include "net/request.h"
#include "player/choices.h"
#include "player/shops.h"
#include "player/tavern.h"
#include "practice/shops.h"
#include "practice/visit.h"
#include "support/touches.h"
#include "view/app.h"
#include "view/geometry.h"

namespace qv {

namespace {

using engine::director;
using engine::NodePtr;

constexpr int mostClicks = 6;
constexpr double hour = 3600;
// Time passes in longer steps while nobody clicks.
constexpr double longFrame = 0.1, shortFrame = 0.05;

// {"gold": 50, "vitality": 6} becomes "50 gold, 6 vitality".
std::string textOf(const std::map<std::string, std::int64_t>& purse) {
  std::string all;
  for (const auto& [what, amount] : purse) all += T(all.empty() ? "%d %s" : ", %d %s", amount, what);
  return all;
}

bool isOpen(const NodePtr& node) {
  return !director().touches().isCovered(*node);
}

bool contains(const NodePtr& node, Point point) {
  const auto area = getNodeSize(node, true);
  return area && area->contains(point);
}

// The topmost such node there that nothing covers.
template <typename Condition>
NodePtr topmostAt(Point point, Condition isWanted, const NodePtr& node = director().runningScene()) {
  // Children are asked from the last to the first and before their parent, because the later ones
  // lie on top. An invisible node hides everything below it.
  if (!node->visible()) return nullptr;
  const auto& children = node->children();
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    if (NodePtr found = topmostAt(point, isWanted, *child)) return found;
  }
  return isWanted(*node) && contains(node, point) && isOpen(node) ? node : nullptr;
}

NodePtr buttonAt(Point point) {
  return topmostAt(point, [](const engine::Node& node) { return node.isButton(); });
}

// Where each tap is meant, however quickly they come: a skill that is trained, a hero who is fed.
bool countsEachTap(Point point) {
  return topmostAt(point, [](const engine::Node& node) {
           return node.name().starts_with("train") || node.name().starts_with("eat");
         }) != nullptr;
}

void visitSeen(const NodePtr& node, const std::function<void(const NodePtr&)>& visit) {
  if (!node->visible()) return;
  visit(node);
  for (const NodePtr& child : node->children()) visitSeen(child, visit);
}

// What can be seen at one moment. Two of them are compared to learn whether a click did anything;
// the number of nodes also reveals a change among those without a name.
struct Glance {
  std::set<std::pair<std::string, int>> names;  // of what nothing covers
  int nodes = 0;
  bool operator==(const Glance&) const = default;
};

Glance see() {
  Glance glance;
  visitSeen(director().runningScene(), [&](const NodePtr& node) {
    ++glance.nodes;
    // The place is packed into one number: 120, 75 becomes 120075. A named node that moves thus
    // counts as a change.
    const Point point = node->convertToWorld({0, 0});
    if (!node->name().empty() && isOpen(node))
      glance.names.insert({node->name(), int(std::round(point.x)) * 1000 + int(std::round(point.y))});
  });
  return glance;
}

// Two places are the same when they have the same buttons.
std::string placeInSight() {
  std::set<std::string> words;
  std::vector<engine::Rect> buttons;
  const auto add = [&](std::string word) {
    // Numbers are dropped, so that "hero1" and "hero2" are one word and a changed amount does not
    // make a new place.
    std::erase_if(word, [](char letter) { return letter >= '0' && letter <= '9'; });
    words.insert(word);
  };
  visitSeen(director().runningScene(), [&](const NodePtr& node) {
    if (!isOpen(node)) return;
    const auto area = node->isButton() ? getNodeSize(node, true) : std::nullopt;
    if (area) buttons.push_back(*area);
    // A button's height on the screen becomes a letter, since add() would strike out a digit: y =
    // 250 gives 2.5 + 10, cut to 12, which is 'm'. The same buttons at other heights are then
    // another place.
    if (!node->name().empty())
      add(node->name() + (area ? std::string(1, 'a' + char(std::clamp(area->y / 100 + 10, 0., 20.))) : ""));
  });
  const auto isCaption = [&](Point middle) {
    return std::ranges::any_of(buttons, [&](const engine::Rect& button) {
      return distance(middle, {button.x + button.width / 2, button.y + button.height / 2}) < 10;
    });
  };
  // Needs a second pass, because a label can only be known as a caption once all buttons are
  // collected.
  visitSeen(director().runningScene(), [&](const NodePtr& node) {
    const auto* label = dynamic_cast<const engine::Label*>(node.get());
    const auto area = label ? getNodeSize(node, true) : std::nullopt;
    if (area && isCaption({area->x + area->width / 2, area->y + area->height / 2})) add(label->text());
  });
  const auto scene = getCurrentScene();
  std::string all = scene ? scene->identity : "";
  for (const std::string& word : words) all += " " + word;
  return all;
}

}  // namespace

void ClickWalk::enterWithPurse(int vipLevel) {
  enterRich();
  Player& who = theirs();
  Message record = who.record();
  record["_recharge_sum"] = lookupDataTable("VIP", "Recharge", vipLevel).integer();
  record["_money"] = 10000000;
  record["_rmb"] = 100000;
  for (const char* points : {"crusadepoint", "arenapoint", "guildpoint"}) who.addPoint(points, 100000);
  std::map<std::pair<ItemCategory, ConsumeType>, int> kinds;
  for (int item = 101; item < 1024; ++item) {
    const auto profile = itemProfile(item);
    if (!profile) continue;
    // Two items of each kind are enough to meet every way of using one, and they keep the bag
    // short.
    if (kinds[{profile->category, profile->consumeType}]++ < 2) who.addEquip(item, 50);
  }
  for (int slot = 1; slot <= 6; ++slot) who.getHero(2)->equip(slot);
  for (int guard = 8; guard <= 12; ++guard) who.getHero(guard)->data["_level"] = 50;
  // What is free has been used, so that whatever costs something does so at once.
  for (const char* box : {"bronze", "gold", "magic"}) {
    while (isTavernFree(who, box)) useFreeTavern(who, box);
  }
  account().stored["_uses"].removeIf([](const Message& use) { return use["_what"] == "worship"; });
  std::mt19937_64 dice(1);
  practice::Visit visit(account(), server->accounts, dice);
  Message merchant = practice::inviteMerchant(visit, 2), trader = practice::inviteStarTrader(visit);
  // A day is longer than the three hours after which comeBack() sets the clock back, so the shops
  // do not close during a walk.
  for (Message shop : {merchant, trader}) shop["_expire_time"] = who.now() + 24 * 3600;
  refreshShopData(who, merchant);
  refreshStarShopData(who, trader);

  // Keeps the hook that was there and calls it first. A fight counts when its field is the only
  // one in the request; each comparison adds 0 or 1.
  server->overheard = [this, learn = server->overheard](practice::Account& who, const Message& request) {
    if (learn) learn(who, request);
    isChanged = isHeard = true;
    const std::vector<std::string> parts = request.fieldNames();
    for (const char* fight : {"_start_battle", "_start_bat", "_excavate_start_battle", "_instance_start"})
      fights += parts.size() == 1 && parts.front() == fight;
    fights += request.type() == "enter_stage" || request.type() == "enter_act_stage";
    if (request.type() == "sweep_stage") sweeps += request["_times"].int32();
  };
  // Both must be set before signInAnew(), which starts from them.
  begin = device.now;
  before = account().pack();
  signInAnew();
}

void ClickWalk::signInAnew() {
  device.now = begin;
  account().become(before);
  host::preferences().setText("client_language", "en-US");
  enterHub();
  // Signing in may change the account itself. Packing it again makes that a part of the state to
  // return to, and isChanged is cleared last because the requests of the sign-in have set it.
  before = account().pack();
  start = theirs().record().copy();
  isChanged = false;
}

void ClickWalk::pass(double seconds) {
  const double usual = std::exchange(frameTime, longFrame);
  play(seconds);
  frameTime = usual;
}

void ClickWalk::settle() {
  pass(0.5);
  // Waits 4 more seconds at most, so that a request without an answer cannot hold up the walk.
  for (int waits = 0; waits < 20 && openRequests() > 0; ++waits) pass(0.2);
}

void ClickWalk::click(Point point) {
  director().touch({engine::TouchPhase::Began, point});
  frame();
  director().touch({engine::TouchPhase::Ended, point});
}

void ClickWalk::pause(double pace) {
  // The click has used one frame of the pace already. At 0.5 s with frames of 0.05 s, 0.449 s are
  // left; the thousandth keeps a rounding error from adding a frame.
  play(pace - frameTime - 0.001);
}

// Signs in anew only when the hub is gone or three hours have passed. Otherwise it closes the
// windows and, if a request was heard, puts both sides back. It settles first, since a late
// request would change the restored account.
void ClickWalk::comeBack() {
  // Some clicks end the game, and the day must not.
  if (!hubBelow() || device.now > begin + 3 * hour) return signInAnew();
  close();
  if (!isChanged) return;
  settle();
  account().become(before);
  player.setup(start.copy());
  isChanged = false;
}

// Starts from the restored state each time, so the same steps can lead to the same place. It does
// not report whether they did; walk() asks hubBelow() afterwards.
void ClickWalk::reach(const Way& way) {
  comeBack();
  for (const char* mode : {"common", "pvp", "nophysical", "nomagical", "female"})
    setTeamData(mode, {1, 2, 3, 4, 5});
  frameTime = longFrame;
  open(way.screen);
  frameTime = shortFrame;
  for (const Spot& step : way.steps) {
    aim();
    click(step.point);
    pass(1);
    settle();
  }
  aim();
}

namespace {

Point middleOf(const engine::Rect& area) {
  return {area.x + area.width / 2, area.y + area.height / 2};
}

// Of spots less than 12 apart the first one stays: after 100, 100 a spot at 105, 105 is dropped,
// being about 7 away.
std::vector<Spot> apart(const std::vector<Spot>& spots) {
  std::vector<Spot> all;
  for (const Spot& spot : spots) {
    const auto isNear = [&](const Spot& other) { return distance(spot.point, other.point) < 12; };
    if (std::ranges::none_of(all, isNear)) all.push_back(spot);
  }
  return all;
}

// The middle of whatever has a name, and places all over the screen for what has none.
std::vector<Spot> findSpots() {
  std::vector<Spot> all;
  visitSeen(director().runningScene(), [&](const NodePtr& node) {
    if (!node->isButton() && node->name().empty()) return;
    const auto area = getNodeSize(node, true);
    if (!area || area->width > 700 || !isOpen(node)) return;
    const Point middle = middleOf(*area);
    // Only small things keep their area. For others it stays empty, and findShared() passes them
    // over.
    const bool isSmall = area->width < 300 && area->height < 150;
    if (engine::Rect{0, 0, 800, 480}.contains(middle))
      all.push_back({node->name(), middle, isSmall ? *area : engine::Rect()});
  });
  // Adds 9 columns of 6 points. They come after the named spots, so apart() drops a point that
  // lies near one of those.
  for (double x = 60; x < 800; x += 85) {
    for (double y = 50; y < 480; y += 75) all.push_back({"", {x, y}});
  }
  return apart(all);
}

// Where what was clicked lies over a part of what has come.
std::vector<Spot> findShared(const Spot& clicked, const std::vector<Spot>& come) {
  std::vector<Spot> all;
  for (const Spot& spot : come) {
    const engine::Rect both = clicked.area.intersection(spot.area);
    // A spot that contains the clicked point was already hit by the repeated clicks. Example: 80
    // by 40 at 100, 100 was clicked in its middle, 140, 120; what comes is 100 by 60 at 160, 110.
    // They share 20 by 30, and 170, 125 is tried.
    if (both.width < 4 || both.height < 4 || spot.area.contains(clicked.point)) continue;
    all.push_back({clicked.name + " over " + spot.name, middleOf(both)});
  }
  return apart(all);
}

}  // namespace

ClickWalk::Purse ClickWalk::purse() {
  Player& who = theirs();
  // Every loss has to be a fall. What grows when something is spent is therefore negative: a third
  // fight takes -2 to -3, a loss of 1.
  Purse all = {{"gold", who.money()},
               {"diamonds", who.rmb()},
               {"money", -who.record()["_recharge_sum"].integer()},
               {"vitality", who.getVitality()},
               {"heroes", who.ownHeroes().size()},
               {"fights", -fights}};
  for (const char* points : {"crusadepoint", "arenapoint", "guildpoint"}) all[points] = who.getPoint(points);
  for (const auto& [item, amount] : who.equip_qunty()) all["item " + std::to_string(item)] = amount;
  return all;
}

// Gives one entry for each click with what it lost, or nothing at all when the first click neither
// sent a request nor changed the sight.
ClickWalk::Cost ClickWalk::clickOn(const Spot& spot, int clicks, double pace) {
  const Glance here = see();
  Cost cost;
  Purse had = purse();
  const NodePtr first = buttonAt(spot.point);
  const auto place = first ? getNodeSize(first, true) : std::nullopt;
  const auto screen = getCurrentScene();
  bool isSame = first != nullptr, isCounted = true;
  double paid = -hour;
  const double start = device.now;
  for (int number = 1; number <= clicks; ++number) {
    const double now = device.now;
    const NodePtr button = buttonAt(spot.point);
    // A screen may build its button anew after a click. With the same name and place on the same
    // screen it still counts as the same.
    const auto isAnew = [&] {
      return getCurrentScene() == screen && button->name() == first->name() &&
             getNodeSize(button, true) == place;
    };
    isSame = isSame && button && (button == first || isAnew());
    isCounted = isCounted && countsEachTap(spot.point);
    isHeard = false;
    sweeps = 0;
    click(spot.point);
    pause(pace);
    if (number == 1 && !isHeard && see() == here) return {};
    if (number == clicks) {
      // Measures until the same moment however many clicks there are: at a pace of 0.5 s that is 5
      // s after the start. One click and six can then be compared fairly, and late answers fall
      // into the last entry.
      pass(start + mostClicks * pace + 2 - device.now);
      settle();
      close();
      settle();
    }
    cost.push_back({});
    // `had` stays as it was, so a loss that is noticed later goes to the next click with a
    // request.
    if (!isHeard) continue;
    Purse has = purse();
    Purse& lost = cost.back();
    for (const auto& [what, amount] : had) {
      if (amount > has[what]) lost[what] = amount - has[what];
    }
    // A repeated click may cost again where each tap counts, where the same button was still there
    // more than 0.99 s after the last click that cost something, or for a single sweep. Such
    // losses are forgotten, except the first click's, which is always kept.
    const bool isMeant = isCounted || (isSame && now - paid > 0.99) || sweeps == 1;
    if (!lost.empty()) paid = now;
    if (isMeant && number > 1) lost.clear();
    had = std::move(has);
  }
  return cost;
}

void ClickWalk::walk(const std::string& screen) {
  if (triesEachPace) known.clear();
  // What is near comes first.
  std::deque<Way> ways = {{screen, {}}};
  std::string home;
  for (; !ways.empty(); ways.pop_front()) {
    const Way way = ways.front();
    reach(way);
    if (!hubBelow()) continue;
    if (way.steps.empty()) home = currentScreen();
    const std::vector<Spot> spots = findSpots();
    // The conditions before insert() matter: a place is only remembered when it is really tried.
    // Unless each pace is tried, places are also confined to the screen where the walk began.
    const bool isNew = way.steps.size() < 3 && (triesEachPace || currentScreen() == home) &&
                       known.insert(placeInSight()).second;
    if (isNew) {
      for (const Spot& spot : clickOnAll(way, spots)) {
        if (way.steps.size() == 2 && !triesEachPace) break;
        ways.push_back(way);
        ways.back().steps.push_back(spot);
      }
    }
    if (way.steps.empty()) continue;
    Way before = way;
    before.steps.pop_back();
    const auto shared = findShared(way.steps.back(), spots);
    if (shared.empty()) continue;
    // Goes back one step and clicks where the old button and the new one overlap, so that the
    // hasty clicks hit what has just come.
    reach(before);
    clickOnAll(before, shared);
  }
  comeBack();
}

static std::string textOf(const Spot& spot) {
  return spot.name.empty() ? T("%d %d", int(spot.point.x), int(spot.point.y)) : spot.name;
}

// Expects that the way has been reached. Returns the spots that answered, from which walk() makes
// longer ways.
std::vector<Spot> ClickWalk::clickOnAll(const Way& way, const std::vector<Spot>& spots) {
  std::vector<Spot> answering;
  bool isThere = true;
  for (const Spot& spot : spots) {
    // Two steps deep only every third spot is tried. The count runs on from call to call, so
    // different spots get their turn.
    if (!triesEachPace && way.steps.size() == 2 && ++skipped % 3) continue;
    const int first = tried;
    for (int turn = 0; turn < (triesEachPace ? int(std::size(paces)) : 1); ++turn) {
      if (!isThere) reach(way);
      // The pace changes with the number of tries so far. `first` stays fixed for the spot, so its
      // turns go through each pace once.
      const double pace = paces[(first + turn) % std::size(paces)];
      const Cost cost = clickOn(spot, mostClicks, pace);
      isThere = cost.empty();
      if (isThere) break;
      ++tried;
      if (turn == 0) answering.push_back(spot);
      // What the first click costs is fair; only losses from the second on call for a comparison.
      if (std::any_of(cost.begin() + 1, cost.end(), [](const Purse& lost) { return !lost.empty(); }))
        compare(way, spot, pace);
    }
  }
  return answering;
}

void ClickWalk::compare(const Way& way, const Spot& spot, double pace) {
  reach(way);
  Purse allowed;
  // A single click, watched just as long, shows what may be lost, including what is only noticed
  // late.
  for (const Purse& lost : clickOn(spot, 1, pace)) allowed.insert(lost.begin(), lost.end());
  reach(way);
  const Cost cost = clickOn(spot, mostClicks, pace);
  Purse more;
  int number = 0, at = 0;
  for (const Purse& lost : cost) {
    ++number;
    for (const auto& [what, amount] : lost) {
      // Uses up the allowance as it goes. With 100 allowed and losses of 60 and 60, the first
      // leaves 40 and the second exceeds it by 20.
      const std::int64_t excess =
          amount - std::exchange(allowed[what], std::max<std::int64_t>(0, allowed[what] - amount));
      // More from the first click alone is no sign of haste, so it is not reported.
      if (excess <= 0 || number == 1) continue;
      more[what] += excess;
      if (!at) at = number;
    }
  }
  if (more.empty()) return;
  std::string name = way.screen;
  for (const Spot& step : way.steps) name += " > " + textOf(step);
  losses.push_back(T("%s > %s: %d clicks, %.2f s apart, %s", name, textOf(spot), at, pace, textOf(more)));
}

}  // namespace qv
