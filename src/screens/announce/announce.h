#pragma once

#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "player/readhero.h"
#include "view/resources.h"

// Windows that tell the player what has just happened, one after the other. They lie above everything else,
// take every touch until they are closed, and then call back:
//
//     announce(announcement::GetProp{.items = {{.id = 101, .amount = 3}, {.type = "Gold", .amount = 500}},
//                                    .callback = [] { ... }});
//
// A window only shows: whoever received a reward has booked it before.
namespace qv {

namespace announcement {

// A hero that has just joined.
struct GetNewHero {
  int id = 0;
  std::function<void()> handler = {};
};

// A rank advance of an own hero, who has it already. `preHero` was taken before.
struct HeroUpgrade {
  int id = 0;
  readhero::UpgradeInfo preHero;
  std::function<void()> handler = {};
};

// A new star of an own hero, who has it already. `preAtt` was taken before.
struct HeroEvolve {
  int id = 0;
  readhero::AttributeInfo preAtt;
};

// A higher team level. Without levels the player's own, and the one below it.
struct PlayerLevelup {
  std::optional<int> preLevel = std::nullopt;
  std::optional<int> level = std::nullopt;
};

// Where a row of rewards stands: centred, or from one of two places on the left.
enum class RowAlignment { center, left, leftSide };

// One row: a reward, or with `explain` a text between them.
struct Reward {
  // "item", "Item" and "Hero" go with an id; "Gold", "Coin", "Diamond", "PlayerEXP", "Vitality", "GuildCoin",
  // "MonthCard" and "rand_soul", the soul stone of some hero, without.
  std::string type = "item";
  int id = 0;
  int amount = 0;
  std::optional<int> displayAmount = std::nullopt;  // shown in place of the amount
  std::string name = "";                            // of a reward without an id
  std::string title = "";                           // in front of the icon
  std::string explain = "";
  std::optional<RowAlignment> alignment = std::nullopt;
  std::optional<Point> nodeAnchor = std::nullopt;
  HorizontalAlignment horizontalAlignment = HorizontalAlignment::Left;
  VerticalAlignment verticalAlignment = VerticalAlignment::Top;
  double offsety = 0;  // room above the row
  double bottomy = 0;  // and below it
};

// A list of what the player has received, and then the cards of the heroes among it.
struct GetProp {
  std::vector<Reward> items;
  std::string title = "";
  NodePtr titleNode = nullptr;  // in place of the title
  std::string buttonText = "";
  bool hasCloseButton = false;
  RowAlignment alignment = RowAlignment::center;
  bool forbidPopHero = false;
  std::function<void()> callback = {};  // when all of it is closed
  std::string identity = "";            // "task" sounds like the task screen
};

// The card of a hero. An amount above 1 is that of the soul stones into which a second one has turned.
struct PopHeroCard {
  int id = 0;
  int amount = 0;
  std::function<void()> callback = {};
};

// What the player's VIP level brings that an earlier one did not, by default the one below.
struct VipPrivilege {
  std::optional<int> previp = std::nullopt;
};

// An awakened hero. There is nothing to see yet, so it is over at once.
struct HeroAwaken {
  int id = 0;
  std::function<void()> handler = {};
};

}  // namespace announcement

using Announcement =
    std::variant<announcement::GetNewHero, announcement::HeroUpgrade, announcement::HeroEvolve,
                 announcement::PlayerLevelup, announcement::GetProp, announcement::PopHeroCard,
                 announcement::VipPrivilege, announcement::HeroAwaken>;

struct AnnounceOptions {
  bool notshade = false;        // leaves the screen behind as bright as it is
  NodePtr container = nullptr;  // by default the running scene; in a node it opens at once
  bool atOnce = false;          // belongs to what is being told
  double z = 500;
};

// Opens the window when its turn has come (ui/news.h), unless it has nothing to show. One that cannot be
// built leaves a line in the log and nothing on the screen.
void announce(const Announcement& what, const AnnounceOptions& options = {});

}  // namespace qv
