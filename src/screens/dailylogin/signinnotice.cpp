/*
 * Turns a granted sign-in reward into changes to the player and into the content of a notice.
 * takeSignInReward runs first and returns a count; signInNotice takes that count for hero rewards
 * and arranges headings and reward lines by the kind of claim.
 */
#include "screens/dailylogin/signinnotice.h"

#include "core/localstring.h"
#include "core/packing.h"
#include "core/text.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

// "VIP3" in gold before the text.
NodePtr vipTitle(int vip, const char* textKey) {
  constexpr Color3 dark = {63, 5, 0};
  auto level = createttf(fillPatterns("VIP%d ", {vip}), 18);
  setLabelColor(level, {255, 204, 17});
  auto text = createttf(T(LSTR(textKey)), 18);
  for (const auto& label : {level, text}) setLabelShadow(label, dark, {0, 2});
  auto title = horizontalArrange({{level}, {text}});
  title->setAnchor(0.5, 0.5);
  return title;
}

}  // namespace

// The count is 1 unless the reward is a hero who did not come in person; then it is the amount of
// his stones. A hero granted as 30 stones gives 30. Heroes are booked before items because `came`
// must be settled when the stones are looked at.
int takeSignInReward(Player& who, const SignInReward& reward, const Message& granted) {
  int count = 1;
  bool came = false;
  for (const Message& hero : granted["_hero"].records()) {
    const int tid = hero["_tid"].int32();
    who.addHero(tid);
    came = came || tid == reward.id;
  }
  for (std::int64_t word : granted["_items"].integers()) {
    const ItemAmount item = analyzeItem(word);
    who.addEquip(item.id, item.amount);
    if (reward.type == "Hero" && !came && item.id == readhero::getStoneid(reward.id)) count = item.amount;
  }
  who.addrmb(granted["_diamond"].integer());
  return count;
}

announcement::GetProp signInNotice(const std::string& shownAs, const SignInReward& reward, int heroCount) {
  announcement::Reward line = {.type = reward.type, .id = reward.id, .amount = reward.amount};
  if (reward.type == "Hero") {
    // A hero's line carries two numbers: the count that was booked, and the amount the calendar
    // promised for display.
    line.amount = heroCount;
    line.displayAmount = reward.amount;
  }
  auto text = [](const std::string& words) { return announcement::Reward{.explain = words}; };
  announcement::GetProp notice;
  if (shownAs == "common") {
    notice.title = T(LSTR("DAILYLOGIN.REWARDED"));
    notice.items = {text(T(LSTR("DAILYLOGIN.REWARDED"))), line};
    if (reward.vip > 0) {
      notice.items.push_back(text(T(LSTR("DAILYLOGIN.VIP_D_CAN_RECEIVE_DOUBLE_REWARD"), reward.vip)));
      // Moves the VIP hint alone, which is the last entry at this point.
      notice.items.back().offsety = 20;
    }
    return notice;
  }
  // Everything but "common" gets the VIP title. "all" yields heading, reward, heading, reward;
  // otherwise the VIP heading and one reward remain.
  const bool both = shownAs == "all";
  notice.titleNode =
      vipTitle(reward.vip, both ? "DAILYLOGIN.EARN_DOUBLE_AWARD" : "DAILYLOGIN.ADDITIONAL_INCENTIVES");
  if (both) notice.items = {text(T(LSTR("DAILYLOGIN.REWARDED_"))), line};
  notice.items.push_back(text(T(LSTR("DAILYLOGIN.VIP_REWARDS_"))));
  notice.items.push_back(line);
  // Two rewards with their headings fill the list, and nobody has to scroll for the second.
  for (announcement::Reward& item : notice.items) item.bottomy = both && !item.explain.empty() ? -12 : 0;
  return notice;
}

}  // namespace qv::ui
