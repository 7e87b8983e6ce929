#include "screens/result/stagefailed.h"

#include <algorithm>
#include <cctype>

#include "core/localstring.h"
#include "player/readhero.h"
#include "screens/announce/announcewindow.h"
#include "screens/battle/battlescene.h"
#include "screens/result/battlestatist.h"
#include "screens/result/sharebutton.h"
#include "screens/result/stagedone.h"
#include "tables/parameter.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/report.h"
#include "view/geometry.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

constexpr size_t mostHints = 2;

struct Hint {
  const char* name;
  bool (*holds)(const Player& player, const std::vector<HeroPtr>& heroes);
};
// The first that hold are shown; a hero can always gain levels.
constexpr Hint hintTable[] = {
    {"evolve", [](const Player& player, const auto&) { return readhero::canHeroEvolve(player); }},
    {"heroupgrade", [](const Player& player, const auto&) { return readhero::canUpgradeHero(player); }},
    {"skillupgrade", [](const Player& player, const auto&) { return readhero::canHeroSkillLevelup(player); }},
    {"equip",
     [](const Player& player, const auto& heroes) { return readhero::canHeroWearEquip(player, heroes); }},
    {"herolevelup", [](const Player&, const auto&) { return true; }},
    {"enhance", [](const Player&, const auto& heroes) { return readhero::canHeroEnhanceEquip(heroes); }}};

}  // namespace

std::vector<std::string> StageFailed::hints(const Player& player, const std::vector<HeroPtr>& heroes) {
  std::vector<std::string> chosen;
  for (const Hint& hint : hintTable) {
    if (chosen.size() == mostHints) break;
    if (hint.holds(player, heroes)) chosen.push_back(hint.name);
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
  addHints();

  const auto type = stageType(param.stage_id);
  ui["back"]->setVisible(!param.excavate_mode && (type == "normal" || type == "elite" || type == "act"));
  registerOnPopSceneHandler("onExitwork", [] { player.loots.clear(); });
  btRegisterButtonClick(
      {.key = "menu_button"},
      {.button = ui["menu"], .press = ui["menu_press"], .clickHandler = [this] { doClickMenu(); }});
  btRegisterButtonClick(
      {.key = "back_button"},
      {.button = ui["back"], .press = ui["back_press"], .clickHandler = [this] { doClickBack(); }});
  addShareButton(*this, param);
  btRegisterButtonClick({.key = "account_button"},
                        {.button = ui["battleStatist"],
                         .press = ui["battleStatist_press"],
                         .clickHandler = [] { battleStatist::create(clientEngine()->unit_list); }});
}

void StageFailed::addHints() {
  std::vector<HeroPtr> fought;
  for (int id : param.heroes) {
    if (HeroPtr hero = player.getHero(id)) fought.push_back(hero);
  }
  double x = 205;
  const double y = param.excavate_mode ? 150 : 165;
  for (const std::string& name : hints(player, fought)) {
    auto hint = createSprite("UI/alpha/HVGA/battledone_failed_" + name + ".png");
    hint->setPosition(x, y);
    mainLayer->addChild(hint);
    std::string key = "STAGEFAILED." + name;
    std::transform(key.begin(), key.end(), key.begin(),
                   [](unsigned char letter) { return std::toupper(letter); });
    auto words = createLabelWithFontInfo(LSTR(key), "ui_normal_button");
    words->setPosition(x, y - 66);
    mainLayer->addChild(words);
    x += 240;
  }
}

void StageFailed::addExcavation() {
  editorui(nodeList("stagefailed", "excavation"), ui, mainLayer);
  setString(ui.get<Label>("lv"), std::to_string(param.playerInfo.oriLevel));
  const bool atCap = param.playerInfo.oriLevel >= parameter::team_level_max;
  ui["max_level_prompt"]->setVisible(atCap);
  ui["exp_title"]->setVisible(!atCap);
  ui["exp_label"]->setVisible(!atCap);
  setString(ui.get<Label>("exp_label"), "+" + std::to_string(param.exp));
}

void StageFailed::doClickBack() {
  report("stagefailed", "clickBack");
  stopBattleSound();
  playMusic(music("map"));
  const readhero::HeroLimit& limit = param.heroLimit;
  openScreen("stagedetail",
             Value::record({{"stage", param.stage_id},
                            {"isGetWay", param.gwMode},
                            {"isExercise", stageType(param.stage_id) == "act"},
                            {"heroLimit", Value::record({{"type", limit.type}, {"detail", limit.detail}})},
                            {"actType", param.actType},
                            {"replace", true}}));
}

void StageFailed::doClickMenu() {
  report("stagefailed", "clickMenu");
  stopBattleSound();
  const std::string trial = param.actType;
  const bool ofTrial = stageType(param.stage_id) == "act";
  popScene();
  if (ofTrial) openScreen("exercise", Value::record({{"type", trial}, {"replace", true}}));
  playMusic(music("map"));
}

}  // namespace qv::ui
