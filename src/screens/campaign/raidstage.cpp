/*
 * Reads how a raid stage stands, judges whether the player may go there, and keeps a panel in step
 * with the server. The panel's update counts the time and asks for the details; the answer goes to
 * refreshGuildInstanceUI, which replaces the stored state and runs the changed callback if wave or
 * health differ. clickGo judges by that stored state before it asks for the turn. A list of raids
 * from the server ends the stage here through whenToldOfRaids.
 */
#include "screens/campaign/raidstage.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "event/event.h"
#include "net/request.h"
#include "player/account.h"
#include "screens/campaign/raidfight.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/toast.h"
#include "view/app.h"
#include "view/headicon.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double askInterval = 10;
constexpr double hintStep = 0.5;
constexpr int longestHint = 3;  // dots

}  // namespace

RaidStage readRaidStage(const Message& detail) {
  RaidStage now;
  now.stage = detail["_stage"].int32();
  now.step = detail["_wave"].int32();
  size_t slot = 0;
  for (const std::int64_t health : detail["_hp"].integers()) {
    // Slots without a value keep 0 and values past the fifth are dropped, so hp has five entries
    // whatever arrives: the values 10000, 500, 0 give 10000, 500, 0, 0, 0.
    if (slot < now.hp.size()) now.hp[slot++] = static_cast<int>(health);
  }
  if (detail.has("_challenger")) now.challenger = guilds::readMember(detail["_challenger"].record());
  now.state = detail["_challenger_status"].text();
  return now;
}

void askRaidStage(int stage, Owner owner, std::function<void(const RaidStage&)> answered) {
  sendPart("guild", "_instance_detail", Value::record({{"_stage_id", stage}}),
           {.owner = std::move(owner), .handler = [answered = std::move(answered)](const Reply& reply) {
              answered(readRaidStage(reply.record));
            }});
}

// The first reason that fits wins. A null raid skips the check of the time left, and a challenger
// with the player's own name is no hindrance, so he can go back to a turn he already holds.
std::string raidRefusal(const Player& player, const raids::OpenRaid* raid, const RaidStage& now, bool ended,
                        int hour) {
  if (raids::raidsRest(hour)) return T(LSTR("battleprepare.1.10.1.001"));
  if (raid && raid->leftTime <= 0) return T(LSTR("stagedetail.1.10.1.001"));
  if (now.challenger && now.challenger->name != getName(player)) return T(LSTR("stagedetail.1.10.1.002"));
  return ended ? T(LSTR("stagedetail.1.10.1.003")) : "";
}

RaidStagePanel::RaidStagePanel(BaseScene& scene, const NodePtr& parent, const StageInformation& info,
                               RaidStage now, std::function<void()> changed)
    : scene(scene),
      info(info),
      guildInstanceData(std::move(now)),
      changed(std::move(changed)),
      root(make<Node>()) {
  parent->addChild(root, 3);
  NodeReader(root, &ui).addNode(nodeList("campaign", "raidstage"));
  scene.onTap(ui, {"raid_rank", -2}, lifetime.guard([this] {
    sendPart("guild", "_guild_stage_rank", Value::record({{"_stage_id", this->info.stage}}),
             {.owner = lifetime, .handler = whileHere([](const Reply& reply) {
                                   openScreen("guildInstanceRank", reply.record.value());
                                 })});
  }));
  addChallengerIcon();
  // With the counter full, the first update after coming in asks without the wait, provided no
  // request is open.
  scene.registerOnEnterHandler("raid_stage_enter", [this] { sinceAsked = askInterval; });
  scene.registerUpdateHandler("raid_stage", [this](double dt) { update(dt); });
  // As when somebody has won a stage.
  whenToldOfRaids(scene, [this] { end(); });
}

// A question in between would make the wait for another answer begin anew.
void RaidStagePanel::update(double dt) {
  sinceAsked += dt;
  hintTime += dt;
  // Runs through 1, 2, 3 and 0 dots, half a second each: at 0.6 the division gives 1, so 2 dots;
  // at 1.5 it gives 3, and 4 % 4 leaves none.
  const int dots = (static_cast<int>(hintTime / hintStep) + 1) % (longestHint + 1);
  std::string shown;
  for (int dot = 0; dot < dots; ++dot) shown += "·";
  setString(ui.get<Label>("challenger_dots"), shown);
  if (sinceAsked < askInterval || openRequests() > 0) return;
  sinceAsked = 0;
  askRaidStage(info.stage, lifetime, [this](const RaidStage& told) { refreshGuildInstanceUI(told); });
}

void RaidStagePanel::refreshGuildInstanceUI(const RaidStage& told) {
  if (told.stage != info.stage) return;
  // Compared before the old state is overwritten. A new challenger alone redraws this panel but
  // does not run changed.
  const bool other = told.step != guildInstanceData.step || told.hp != guildInstanceData.hp;
  guildInstanceData = told;
  addChallengerIcon();
  // The callback may read now(), so the new state has to be stored before it runs.
  if (other) changed();
  const bool isWon = std::all_of(told.hp.begin(), told.hp.end(), [](int health) { return health <= 0; });
  // Once the guild has moved on, the stage is no longer the current one and the list is not asked
  // for again.
  if (!isWon || !raids::isCurrentStageId(player, info.stage)) return;
  // Others have won the stage. Its end comes with the list that tells how the guild goes on.
  sendPart("guild", "_instance_query");
}

void RaidStagePanel::addChallengerIcon() {
  setString(ui.get<Label>("raid_wave"), T(LSTR("stagedetail.1.10.1.007"), guildInstanceData.step));
  const auto& challenger = guildInstanceData.challenger;
  ui["challenger"]->setVisible(challenger.has_value());
  if (!challenger) return;
  // This runs with each accepted answer, so without clearing the icons would pile up.
  ui["challenger_icon"]->removeAllChildren();
  WholeHeadIcon head;
  head.id = challenger->avatar;
  head.vip = challenger->vip;
  head.level = challenger->level;
  ui["challenger_icon"]->addChild(getWholeHeadIcon(head));
  setString(ui.get<Label>("challenger_name"), challenger->name);
  const bool fights = guildInstanceData.state == "battle";
  setString(ui.get<Label>("challenger_hint"),
            T(LSTR(fights ? "stagedetail.1.10.1.005" : "stagedetail.1.10.1.006")));
  right2(ui["challenger_dots"], ui["challenger_hint"], 2);
}

void RaidStagePanel::end() {
  alreadyEnd = true;
  // The members left out take their defaults, so the wave goes to 3 and all health to 0.
  guildInstanceData = {.stage = info.stage, .challenger = std::nullopt, .state = ""};
  addChallengerIcon();
  changed();
}

void RaidStagePanel::clickGo() {
  const std::string refusal = raidRefusal(player, raids::getInstanceInfo(player, info.chapter),
                                          guildInstanceData, alreadyEnd, serverDate().hour);
  if (!refusal.empty()) return showToast(refusal);
  sendPart("guild", "_instance_prepare", Value::record({{"_stage_id", info.stage}}),
           {.owner = lifetime, .handler = [this](const Reply& reply) {
              // A second tap is answered when the player is at his team already.
              if (!scene.checkRunning()) return;
              if (!reply.success) return showToast(T(LSTR("stagedetail.1.10.1.009")));
              prepareFor<RaidFight>(info.stage, reply.record["_left_time"].int32(RaidFight::usualSeconds));
            }});
}

void whenToldOfRaids(BaseScene& scene, std::function<void()> then) {
  ListenEvent(
      "GuildRsp",
      [&scene, then = std::move(then)](const EventArguments& arguments) {
        const Message* reply = arguments.object.as<Message>();
        // Other guild replies come under the same event; those with a list of raids pass, whether
        // asked for or not.
        if (!reply || !reply->has("_instance_query") || !scene.checkRunning()) return;
        then();
      },
      scene.visibleEventScope);
}

}  // namespace qv::ui
