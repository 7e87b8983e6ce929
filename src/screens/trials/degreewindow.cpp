/*
 * Shows the difficulties of one group as buttons on a panel, together with the entries left today
 * and the wait for the next one. The buttons are built once by the constructor. The line with the
 * count is made anew by createcdBoard, which is handed to followPlayer, while refreshCountdown
 * only updates the clock in it. A tap goes through doGotoStage, which checks everything again
 * before it pushes the details of the stage.
 */
#include "screens/trials/degreewindow.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "screens/campaign/stagedetail.h"
#include "ui/closedarea.h"
#include "ui/followplayer.h"
#include "ui/handydialog.h"
#include "ui/layout/readnode.h"
#include "ui/report.h"
#include "ui/toast.h"

namespace qv::ui {

namespace {

const std::string trialArt = "UI/alpha/HVGA/act/";
// The middle of the first button on the panel, and the way to the next one.
constexpr Point firstButton{105, 160};
constexpr double step = 165;
constexpr Point firstReward{574, 278};
constexpr double rewardLength = 30;
// Where the count begins, with and without a wait before it.
constexpr double countBesideClock = 384, countAlone = 260;

}  // namespace

DegreeWindow::DegreeWindow(int group, const std::string& descres, const std::string& type)
    : PopWindow("degreeWindow", {.shade = noShade}), group(group), type(type) {
  NodeReader(container, &ui).addNode(nodeList("trials", "degrees"));
  initSpriteWithFrame(ui.get<Sprite>("group"), descres);
  addRewards(group, ui["frame"], firstReward, rewardLength);
  int number = 0;
  // Numbers start at 1 and decide the place, the pictures and the key of a button.
  for (const Difficulty& difficulty : getDifficulties(group)) createDegree(difficulty, ++number);
  leaveBy("close");
  leaveBeside(ui["frame"]);
  followPlayer(ui["frame"], [this] { createcdBoard(); });
  // The wait runs down with time alone, without any change of the player, so the clock needs a
  // handler of its own.
  registerUpdateHandler("refreshCountdown", [this](double) { refreshCountdown(); });
}

// --- entries left, and the wait for the next one ---

void DegreeWindow::createcdBoard() {
  if (cdContainer) cdContainer->removeFromParent();
  cdContainer = make<Node>();
  ui["frame"]->addChild(cdContainer, 2);
  // The names of the removed nodes must go too, or refreshCountdown would go on working with the
  // clock of the old line.
  cdui.clear();
  const int left = getLeftTimes(player, group);
  NodeReader(cdContainer, &cdui).addNode(nodeList("trials", left > 0 ? "times" : "used_up"));
  // With no entries left there is neither a count nor a clock to fill in.
  if (left <= 0) return;
  setString(cdui.get<Label>("times_title"), T(LSTR("EXERCISE.REMAINING_TIMES_FOR_TODAY_"), left));
  refreshCountdown();
}

void DegreeWindow::refreshCountdown() {
  const auto clock = cdui.get<Label>("cd");
  // The update handler also runs while the line has no clock.
  if (!clock) return;
  const std::int64_t wait = getcd(player, group);
  const std::string text = wait > 0 ? getmsNString(wait) : "";
  cdui["cd_title"]->setVisible(wait > 0);
  // Without a wait the title and the clock show nothing, so the count moves from x 384 to 260; its
  // height stays as the layout set it.
  cdui["times_title"]->setPosition(wait > 0 ? countBesideClock : countAlone,
                                   cdui["times_title"]->position().y);
  // This runs again and again, so the label is only touched when its text differs.
  if (clock->text() != text) setString(clock, text);
}

// --- difficulties ---

void DegreeWindow::createDegree(const Difficulty& difficulty, int number) {
  // The number picks the numeral, so it must lie between 1 and 4: number 3 gives
  // act_select_difficulty_iii.
  static constexpr const char* numerals[] = {"i", "ii", "iii", "iv"};
  const bool locked = player.getLevel() < difficulty.unlockLevel;
  const std::string title = trialArt + "act_select_difficulty_" + numerals[number - 1];
  auto place = make<Node>();
  // Buttons stand 165 apart: the third lies at x 105 + 330 = 435.
  place->setPosition(firstButton + Point{step * (number - 1), 0});
  ui["frame"]->addChild(place, 1);
  // Each button has its own table, since the same node list is read for all of them and the names
  // would clash in a shared one.
  NodeTable degree;
  NodeReader(place, &degree).addNode(nodeList("trials", "degree"));
  initSpriteWithFrame(degree.get<Sprite>("button_icon"),
                      trialArt + "act_icon_difficulty_" + std::to_string(number) + ".png");
  initSpriteWithFrame(degree.get<Sprite>("title_normal"),
                      locked ? trialArt + "act_select_lock.png" : title + "_1.png");
  initSpriteWithFrame(degree.get<Sprite>("title_press"), title + "_2.png");
  setString(degree.get<Label>("vit_number"), std::to_string(difficulty.vit));
  setString(degree.get<Label>("level"), T(LSTR("HANDBOOK.LV_D_ACTIVATED"), difficulty.unlockLevel));
  setString(degree.get<Label>("gold"), T("%d", difficulty.money));
  if (locked) {
    setSpriteGray(degree.get<Sprite>("button"));
    setSpriteGray(degree.get<Sprite>("button_icon"));
  }
  const std::string key = "degree_" + std::to_string(number);
  // The layout gives each button the same name, so it gets one of its own, which is also the key
  // for the tap.
  degree["button"]->setName(key);
  ButtonClick click{.button = degree["button"], .moreButtons = {degree["title_normal"]}};
  // A locked button shows no pressed pictures but still takes the tap, so that doGotoStage can
  // tell which level is needed.
  if (!locked) click.morePresses = {degree["button_press"], degree["title_press"]};
  // The difficulty is copied, because the tap comes long after the loop in the constructor.
  const auto choose = [this, difficulty] {
    report("exercise", "clickDegreeButton");
    doGotoStage(difficulty);
  };
  onTap(key, choose, std::move(click));
}

// Level, entries, vitality and wait may have changed since the buttons were made, so they are read
// at the tap. The first check that fails decides the message; a player without entries is thus not
// offered vitality that he could not use here.
void DegreeWindow::doGotoStage(const Difficulty& difficulty) {
  if (player.getLevel() < difficulty.unlockLevel) {
    return tellLevelTooLow(
        T(LSTR("EXERCISE.YOU_CAN_ACCESS_HERE_ONCE_YOUR_CLAN_LEVEL_REACHES__D"), difficulty.unlockLevel));
  }
  if (getLeftTimes(player, group) <= 0) {
    return showToast(T(LSTR("EXERCISE.YOUVE_REACHED_OUT_THE_MAXIMUM_NUMBERS_TODAY")));
  }
  if (player.getVitality() < difficulty.vit) return showHandyDialog(HandyDialog::buyVitality);
  if (getcd(player, group) > 0) {
    return showToast(T(LSTR("EXERCISE.COOL_DOWN_TIME_IS_NOT_END_YOU_CAN_NOT_ACCESS_IT")));
  }
  pushScene(std::make_shared<StageDetail>(
      StageDetailInfo{.stage = difficulty.stage, .isExercise = true, .actType = type}));
}

void openDegreeWindow(int group, const std::string& descres, const std::string& type) {
  openWindow<DegreeWindow>(group, descres, type);
}

}  // namespace qv::ui
