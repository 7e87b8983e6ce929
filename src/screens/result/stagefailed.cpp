/*
 * Shows the end of a lost battle and turns the state of the player's heroes into advice. hints()
 * walks a table of advice in order of priority and picks heroes for whom it holds; showHints draws
 * that choice, and followHint acts on a tap. A potion is given on the spot, while other advice
 * leaves through doClickMenu and opens its page as news afterwards. doClickBack leads to the
 * stage's detail instead. Leaving can end the scene's life, so whatever is needed later is copied
 * out of it first.
 */
#include "screens/result/stagefailed.h"

#include <algorithm>
#include <cctype>

#include "core/localstring.h"
#include "core/writing.h"
#include "player/heroslots.h"
#include "player/playerlimit.h"
#include "player/readhero.h"
#include "screens/announce/announcewindow.h"
#include "screens/battle/battleexit.h"
#include "screens/battle/battlescene.h"
#include "screens/result/battlestatist.h"
#include "screens/result/sharebutton.h"
#include "screens/result/stagedone.h"
#include "tables/items.h"
#include "tables/parameter.h"
#include "ui/closedarea.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "ui/news.h"
#include "ui/openscreen.h"
#include "ui/report.h"
#include "ui/toast.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

constexpr size_t mostHints = 2;

// Strictly below: a hero who stands exactly at the limit that the team's level sets cannot grow.
bool canGrow(const Player& player, const Hero& hero) {
  return hero.level() < playerlimit::heroLevelLimit(player);
}

// 0 without one.
int potionInBag(const Player& player) {
  // An entry may remain in the bag with an amount of 0, so the amount is checked as well. The
  // first item that gives experience is taken, not the best one.
  for (const auto& [item, amount] : player.equip_qunty()) {
    if (amount > 0 && itemProfile(item)->exp > 0) return item;
  }
  return 0;
}

// One line of advice. The name picks the picture, the text and the action in followHint, so a new
// name needs all three; an empty panel asks for no particular part of the hero's page.
struct Advice {
  const char* name;
  const char* panel;
  bool ofTeam;  // only who fought counts; otherwise they come first
  bool (*holds)(const Player& player, const HeroPtr& hero);
};
// The first that hold are shown; a hero can always gain levels, and at once when the bag holds potions.
constexpr Advice adviceTable[] = {
    {"herolevelup", "", true,
     [](const Player& player, const HeroPtr& hero) {
       // Both must be true, or the tap could not lead to a potion at once. If this fails, the
       // later row of the same name can still offer levels, behind the more specific advice.
       return canGrow(player, *hero) && potionInBag(player) != 0;
     }},
    {"evolve", "", false,
     [](const Player& player, const HeroPtr& hero) { return readhero::canEvolve(player, *hero); }},
    {"heroupgrade", "", false, [](const Player&, const HeroPtr& hero) { return canAdvance(*hero); }},
    {"skillupgrade", "skill", false,
     [](const Player& player, const HeroPtr& hero) { return readhero::canSkillLevelup(player, *hero); }},
    {"equip", "", true,
     [](const Player& player, const HeroPtr& hero) { return readhero::canHeroWearEquip(player, {hero}); }},
    {"herolevelup", "", false, [](const Player&, const HeroPtr&) { return true; }},
    {"enhance", "", true,
     [](const Player&, const HeroPtr& hero) { return readhero::canHeroEnhanceEquip({hero}); }}};

}  // namespace

// Works on sorted copies, so the caller's order stays as it was. The result follows the order of
// the table, not the levels: the level decides which hero stands for a piece of advice, the table
// decides which advice is given.
std::vector<StageFailed::Hint> StageFailed::hints(const Player& player, const std::vector<HeroPtr>& heroes) {
  // Whoever is furthest behind gains most.
  std::vector<HeroPtr> team = heroes, all = player.ownHeroes();
  for (auto* list : {&team, &all}) {
    // Stable, so heroes of equal level keep their order and the same input gives the same hint.
    // With levels 30, 12 and 25 the hero of level 12 is asked first.
    std::stable_sort(list->begin(), list->end(),
                     [](const HeroPtr& a, const HeroPtr& b) { return a->level() < b->level(); });
  }
  // Fighters now stand in the list twice. That does no harm, because the search below stops at the
  // first match, and it makes a fighter win over a weaker hero who stayed at home.
  all.insert(all.begin(), team.begin(), team.end());
  std::vector<Hint> chosen;
  for (const Advice& advice : adviceTable) {
    if (chosen.size() == mostHints) break;
    // "herolevelup" has two rows in the table; once the first has been chosen, the second must not
    // show the same picture again.
    if (std::ranges::find(chosen, advice.name, &Hint::name) != chosen.end()) continue;
    const std::vector<HeroPtr>& asked = advice.ofTeam ? team : all;
    const auto who = std::find_if(asked.begin(), asked.end(),
                                  [&](const HeroPtr& hero) { return advice.holds(player, hero); });
    // With an empty team the rows marked ofTeam find nobody and are passed over, so fewer hints
    // than the limit, or none, can come out.
    if (who != asked.end()) chosen.push_back({advice.name, *who, advice.panel});
  }
  return chosen;
}

StageFailed::StageFailed(stageaccount::Account account)
    : BaseScene("stageFailed"), param(std::move(account)) {
  addResultBackground(mainLayer, param.stage_id, 200);
  editorui(nodeList("stagefailed", "stagefailed"), ui, mainLayer);
  turnForever(ui["light"]);
  auto title = createSprite(stageaccount::getLoseTitleRes(param.loseType));
  title->setPosition(325, param.excavate_mode ? 380 : 350);
  mainLayer->addChild(title);
  if (param.excavate_mode) addExcavation();
  followPlayer(
      mainLayer, [this] { return hints(player, fought()); },
      [this](const std::vector<Hint>& now) { showHints(now); });

  const auto type = stageType(param.stage_id);
  // Another try is offered for these three types of stage, and not after an excavation.
  ui["back"]->setVisible(!param.excavate_mode && (type == "normal" || type == "elite" || type == "act"));
  // Neither way out clears the loot itself; that is tied to the scene being popped.
  registerOnPopSceneHandler("onExitwork", [] { player.loots.clear(); });
  leaveBy("menu", [this] { doClickMenu(); });
  onTap("back", [this] { doClickBack(); });
  addShareButton(*this, param);
  onTap("battleStatist", [] { battleStatist::create(clientEngine()->unit_list); });
}

std::vector<HeroPtr> StageFailed::fought() const {
  std::vector<HeroPtr> team;
  for (int id : param.heroes) {
    // An id for which the player has no hero is skipped, so the team can be smaller than the list
    // in the account.
    if (HeroPtr hero = player.getHero(id)) team.push_back(hero);
  }
  return team;
}

void StageFailed::showHints(const std::vector<Hint>& shown) {
  // The hints can change while the screen stands. The old layer goes as a whole, or new pictures
  // would be drawn over the earlier ones; on the first call there is none yet.
  if (hintLayer) hintLayer->removeFromParent();
  hintLayer = make<Node>();
  mainLayer->addChild(hintLayer);
  // Two hints stand at x 205 and 445; a single one keeps the left place.
  double x = 205;
  const double y = param.excavate_mode ? 150 : 165;
  for (const Hint& hint : shown) {
    auto picture = addPicture(hintLayer, "UI/alpha/HVGA/battledone_failed_" + hint.name + ".png", {x, y});
    picture->setName("hint_" + hint.name);
    std::string key = "STAGEFAILED." + hint.name;
    // The texts are filed in capitals: "equip" becomes "STAGEFAILED.EQUIP". The letter is taken as
    // unsigned char because toupper is undefined for negative values.
    std::transform(key.begin(), key.end(), key.begin(),
                   [](unsigned char letter) { return std::toupper(letter); });
    auto words = createLabelWithFontInfo(LSTR(key), "ui_normal_button");
    words->setPosition(x, y - 66);
    hintLayer->addChild(words);
    // The hint is captured by value, since the list it comes from does not outlive this call for
    // certain.
    onTap("hint_" + hint.name, [this, hint] { followHint(hint); },
          {.button = picture, .pressScale = 0.95, .moreButtons = {words}});
    x += 240;
  }
}

// Potions are given here, with the next try at hand. Every other advice opens over the screen from which the
// player went to fight.
void StageFailed::followHint(const Hint& hint) {
  // The argument belongs to the tap handler, which may go together with the scene in doClickMenu.
  // The copy stays valid and is what the news below carry along.
  const Hint followed = hint;
  if (followed.name == "herolevelup") {
    // The final cap is checked before the limit of the team's level, because a hero at the cap
    // would gain nothing from the advice to raise the team. Without a potion the hint falls
    // through to the hero's page.
    if (followed.who->level() >= parameter::team_level_max) {
      return showToast(T(LSTR("STAGEDONE.HAS_REACHED_THE_LEVEL_CAP")));
    }
    if (!canGrow(player, *followed.who)) {
      return tellLevelTooLow(T(LSTR("TUTORIALRES.UPGRADE_CLAN_LEVEL_CAN_INCREASE_THERES_LEVEL_CAP")));
    }
    if (const int potion = potionInBag(player); potion != 0) {
      return openScreen("eatexp", Value::record({{"item", potion}}));
    }
  }
  // From here on the scene may be gone, so the step below captures the copied hint and not this.
  doClickMenu();
  // The team's new level comes first.
  tellNews(News::wayOn, [followed]() -> NodePtr {
    // While the area is still locked, the advice to enhance opens the hero's page instead.
    if (followed.name == "enhance" && playerlimit::checkAreaUnlock(player, "Enhance")) {
      openScreen("equipstrengthen");
    } else {
      openScreen("herodetail", Value::record({{"hero", followed.who->tid()}, {"mode", followed.panel}}));
    }
    return nullptr;
  });
}

void StageFailed::addExcavation() {
  editorui(nodeList("stagefailed", "excavation"), ui, mainLayer);
  setString(ui.get<Label>("lv"), T(LSTR("SHORT.LEVEL_NUMBER"), param.playerInfo.oriLevel));
  // At the cap a prompt takes the place of the experience, which is still written into its hidden
  // label.
  const bool atCap = param.playerInfo.oriLevel >= parameter::team_level_max;
  ui["max_level_prompt"]->setVisible(atCap);
  ui["exp_title"]->setVisible(!atCap);
  ui["exp_label"]->setVisible(!atCap);
  setString(ui.get<Label>("exp_label"), "+" + formatNumWithComma(param.exp));
}

void StageFailed::doClickBack() {
  report("stagefailed", "clickBack");
  stopBattleSound();
  playMusic(music("map"));
  openScreen("stagedetail", Value::record({{"stage", param.stage_id},
                                           {"isGetWay", param.gwMode},
                                           {"isExercise", stageType(param.stage_id) == "act"},
                                           {"actType", param.actType},
                                           {"replace", true}}));
}

void StageFailed::doClickMenu() {
  report("stagefailed", "clickMenu");
  stopBattleSound();
  // Copied before leaveScene, because param belongs to the scene and must not be read after it.
  const std::string trial = param.actType;
  const bool ofTrial = stageType(param.stage_id) == "act";
  const int levelBefore = param.levelBefore;
  leaveScene(*this);
  // A team learns from a fight for a treasure even when it loses.
  tellNewLevel(levelBefore);
  // Comes after the scene has been left and the new level told, so the list of trials opens on the
  // screen below.
  if (ofTrial) openScreen("exercise", Value::record({{"type", trial}, {"replace", true}}));
  playMusic(music("map"));
}

}  // namespace qv::ui
