#pragma once

#include <any>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "net/request.h"
#include "player/readhero.h"
#include "screens/prepare/lineup.h"
#include "ui/basescene.h"
#include "ui/dialog.h"
#include "ui/widget/heroicon.h"

namespace qv::ui {

// Heroes whom members of the guild lend for a commission.
struct Hiring {
  std::string from;  // what the guild is told the hero is for
  // Who was hired earlier and stays for all fights of this kind. Nobody else can be hired then.
  HeroPtr stays = nullptr;
  int stage = 0;  // of a raid
};

// Whom the player can choose, and how.
struct Terms {
  readhero::HeroLimit heroLimit = {};
  std::optional<CarryMode> wounds = std::nullopt;  // the wounds that heroes bring along
  std::optional<Hiring> hiring = std::nullopt;     // none: nobody is for hire
  std::optional<int> seconds = std::nullopt;       // in which the fight must begin
  const char* button = "go";                       // the node list of the one that ends the choice
};

// What becomes of a tap on a hero in the list.
struct PickAnswer {
  enum class Kind { pick, refuse, askToRecall } kind = Kind::pick;
  std::string text = "";
};

// Why the team cannot set out now. Without a text the player is not told.
struct StartRefusal {
  std::string text = "";
  std::function<void()> instead = {};  // what happens in place of it
};

// What the server is asked for.
struct StartMessage {
  Message message;
  bool withDigest = false;  // the server compares what the player owns before it lets him fight
  std::any data = {};       // for whoever takes the reply
  bool leavesAtOnce = false;
};

// What a team is chosen for. Each mode of play makes one in its own folder and says there what is special
// about it; the preparation asks nobody which mode it serves. What leads to a battle derives from `Fight`.
//
//     prepareFor<ArenaFight>(opponent);
class Occasion {
 public:
  explicit Occasion(Terms terms) : terms(std::move(terms)) {}
  virtual ~Occasion() = default;

  const Terms terms;

  // Whether one of the player's own heroes can come along; nobody asks about the fallen.
  virtual PickAnswer checkHero(const Hero& /*hero*/) const { return {}; }
  virtual readhero::HeroIconOptions iconOptions() const;
  // The line over a list; "" for none.
  virtual std::string listTitle(HeroList /*list*/, int /*secondsLeft*/) const { return ""; }

  // The team that the player begins with, without whoever has fallen since.
  std::vector<HeroPtr> firstTeam() const;
  // At the start, for the next time.
  virtual void keepTeam(const Lineup& /*lineup*/) const {}

  // The player wants to set out. This comes before all questions.
  virtual void pressedGo(const Lineup& /*lineup*/) const {}
  virtual std::optional<StartRefusal> checkStart(const Lineup& lineup) const;
  virtual std::optional<ConfirmInfo> question(const Lineup& /*lineup*/) const { return std::nullopt; }
  virtual int vitality() const { return 0; }  // that it takes
  virtual StartMessage startMessage(const Lineup& lineup) const = 0;
  // What the answer changes in the player, and then on the screen, which may have been left meanwhile.
  virtual void apply(const Reply& /*reply*/) const {}
  virtual void takeReply(const BaseScene& /*preparation*/, const Lineup& /*lineup*/,
                         const Reply& /*reply*/) const {}

 protected:
  // In their order; null at the place of one who is gone.
  virtual std::vector<HeroPtr> lastTeam() const = 0;
};

// Opens the preparation for it.
void prepareFor(std::shared_ptr<const Occasion> occasion);
template <typename Kind, typename... Arguments>
void prepareFor(Arguments&&... arguments) {
  prepareFor(std::make_shared<Kind>(std::forward<Arguments>(arguments)...));
}

}  // namespace qv::ui
