#include "ui/report.h"

#include <map>
#include <string>
#include <utility>

#include "view/sound.h"

namespace qv::ui {

namespace {

using Name = std::pair<std::string_view, std::string_view>;

// The sounds of reports, by group and entry.
const std::map<Name, Name>& sounds() {
  static const std::map<Name, Name> all = {
      {{"framework", "openShortcut"}, {"common", "popShortcut"}},
      {{"framework", "closeShortcut"}, {"common", "pushShortcut"}},
      {{"framework", "clickBack"}, {"common", "back"}},
      {{"framework", "clickMoney"}, {"main", "clickMoney"}},
      {{"framework", "clickRecharge"}, {"main", "clickRecharge"}},
      {{"framework", "clickHeroPackage"}, {"main", "clickHeroPackage"}},
      {{"framework", "clickPackage"}, {"main", "clickPackage"}},
      {{"framework", "clickFragment"}, {"main", "clickFragment"}},
      {{"framework", "clickTask"}, {"main", "clickTask"}},
      {{"main", "clickcot"}, {"main", "clickcot"}},
      {{"main", "clickpve"}, {"main", "clickPVE"}},
      {{"main", "clickpvp"}, {"main", "clickPVP"}},
      {{"main", "clickshop"}, {"main", "clickShop"}},
      {{"main", "clicksshop"}, {"main", "clickSpecialShop"}},
      {{"main", "clickssshop"}, {"main", "clickSoSpecialShop"}},
      {{"main", "clickstarshop"}, {"main", "clickStarshop"}},
      {{"main", "clickestren"}, {"main", "clickEstrenUpgrade"}},
      {{"main", "clicktavern"}, {"main", "clickTarvern"}},
      {{"main", "clickexercise"}, {"main", "clickexercise"}},
      {{"stageselect", "clickKeyStage"}, {"selectStage", "clickStage"}},
      {{"stageselect", "clickNotKeyStage"}, {"selectStage", "clickStage"}},
      {{"stageselect", "clickNormalMode"}, {"selectStage", "clickNormalMode"}},
      {{"stageselect", "clickEliteMode"}, {"selectStage", "clickNormalMode"}},
      {{"stageselect", "clickChangeChapter"}, {"selectStage", "clickChapter"}},
      {{"stagedetail", "clickgo"}, {"stageDetail", "clickGo"}},
      {{"stagedetail", "clickDisabledgo"}, {"stageDetail", "clickDisabledGo"}},
      {{"stagedetail", "pressEnemy"}, {"stageDetail", "clickEnemy"}},
      {{"stagedetail", "pressReward"}, {"stageDetail", "clickReward"}},
      {{"battleprepare", "clickgo"}, {"prepare", "clickGo"}},
      {{"battleprepare", "clickAddHeroTeamFilled"}, {"prepare", "heroFilled"}},
      {{"battleprepare", "clickTeamRemoveHero"}, {"prepare", "clickDeleteHero"}},
      {{"battleprepare", "clickHeadRemoveHero"}, {"prepare", "disSelectHero"}},
      {{"battleprepare", "clickChangeList"}, {"prepare", "clickFilter"}},
      {{"battleprepare", "clickBack"}, {"common", "back"}},
      {{"equipstrengthen", "clickBack"}, {"common", "back"}},
      {{"equipstrengthen", "clickHeroHead"}, {"equipStrengthen", "clickHeroHead"}},
      {{"equipstrengthen", "clickSelectHero"}, {"equipStrengthen", "clickSelectHero"}},
      {{"equipstrengthen", "clickEquip"}, {"equipStrengthen", "clickEquip"}},
      {{"equipstrengthen", "createMaterialList"}, {"equipStrengthen", "clickOpenPackage"}},
      {{"equipstrengthen", "clickMaterial"}, {"equipStrengthen", "clickMaterial"}},
      {{"equipstrengthen", "clickEnhance"}, {"equipStrengthen", "clickStren"}},
      {{"equipstrengthen", "clickFastEnhance"}, {"equipStrengthen", "clickFastStren"}},
      {{"equipstrengthen", "enhanceSuccess"}, {"equipStrengthen", "strenSuccess"}},
      {{"eatexp", "closeWindow"}, {"eatExpList", "closeWindow"}},
      {{"eatexp", "clickHero"}, {"eatExpList", "clickHero"}},
      {{"eatexp", "levelupAnim"}, {"eatExpList", "levelUp"}},
      {{"heropackage", "clickListButton"}, {"heroPackage", "changeList"}},
      {{"heropackage", "clickHeroOwned"}, {"heroPackage", "clickHero"}},
      {{"heropackage", "summonSuccess"}, {"heroPackage", "summonHero"}},
      {{"main", "clickMailbox"}, {"main", "clickMailbox"}},
      {{"package", "clickSellButton"}, {"package", "clickSell"}},
      {{"package", "clickUseProp"}, {"package", "clickUseEquip"}},
      {{"package", "clickCheckDetail"}, {"package", "clickDetail"}},
      {{"package", "clickProp"}, {"package", "clickElement"}},
      {{"package", "clickChangeList"}, {"package", "clickFilter"}},
      {{"package", "sellPropSuccess"}, {"sellProp", "sellProp"}},
      {{"package", "composeFragmentSuccess"}, {"fragmentCompose", "composeSuccess"}},
      {{"package", "composeFragmentFailed"}, {"fragmentCompose", "composeFailed"}},
      {{"fragmentcompose", "createWindow"}, {"fragmentCompose", "openWindow"}},
      {{"fragmentcompose", "closeWindow"}, {"fragmentCompose", "closeWindow"}},
      {{"equipdetail", "closeWindow"}, {"equipDetail", "closeWindow"}},
      {{"equipcraft", "createWindow"}, {"equipCraft", "openWindow"}},
      {{"equipcraft", "closeWindow"}, {"equipCraft", "closeWindow"}},
      {{"equipcraft", "clickOpenCraftLayer"}, {"equipCraft", "clickOpenCraft"}},
      {{"equipcraft", "clickWearEquip"}, {"equipCraft", "clickWearEquip"}},
      {{"equipcraft", "clickCraftButton"}, {"equipCraft", "clickCraftBackButton"}},
      {{"equipcraft", "clickCraftButtonDisenabled"}, {"equipCraft", "clickDisenabledCraftButton"}},
      {{"equipcraft", "clickTreeNode"}, {"equipCraft", "clickTreeIcon"}},
      {{"equipcraft", "clickHistoryNode"}, {"equipCraft", "clickTreeIcon"}},
      {{"equipcraft", "craftFailed"}, {"equipCraft", "craftFailed"}},
      {{"exercise", "clickActButton"}, {"exercise", "clickExercise"}},
      {{"exercise", "clickDegreeButton"}, {"exercise", "clickDegree"}},
      {{"handbook", "clickArrow"}, {"handbook", "clickLeftArrow"}},
      {{"handbook", "tuenPageFailed"}, {"handbook", "turnPageFailed"}},
  };
  return all;
}

// Screens whose reports sound like the entries of the same name in one group.
const std::map<std::string_view, std::string_view>& soundGroups() {
  // A new screen that sounds like its group adds its line here.
  static const std::map<std::string_view, std::string_view> all = {
      {"herodetail", "heroDetail"},  //
      {"sellprop", "sellProp"},      //
      {"buyprop", "buyProp"},        //
      {"handbook", "handbook"},      //
      {"task", "task"},              //
      {"shop", "shop"},              //
      {"tavern", "tavern"},          //
      {"poptavernloot", "tavern"},
  };
  return all;
}

std::string soundOf(std::string_view screen, std::string_view key) {
  if (auto found = sounds().find({screen, key}); found != sounds().end()) {
    return sound(found->second.first, found->second.second);
  }
  auto group = soundGroups().find(screen);
  return group == soundGroups().end() ? "" : sound(group->second, key);
}

}  // namespace

std::function<void(std::string_view, std::string_view, const Value&)>& reportListener() {
  static std::function<void(std::string_view, std::string_view, const Value&)> listener;
  return listener;
}

void report(std::string_view screen, std::string_view key, const Value& parameter) {
  if (const std::string name = soundOf(screen, key); !name.empty()) playEffect(name);
  if (screen == "main" && key == "enterScene") playMusic(music("map"));
  if (reportListener()) reportListener()(screen, key, parameter);
}

}  // namespace qv::ui
