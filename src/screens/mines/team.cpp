/*
 * Shows one team at a treasure and offers what the player may do with it. Treasure and team are
 * looked up afresh by their ids before each step, because they can change or vanish while the
 * window is open. Entering fills the window or closes it, and the update handler closes it once
 * the team is gone. An attack passes through the rules of defencepoint, perhaps through a question
 * about another battle, and ends in the preparation for the fight.
 */
#include "screens/mines/team.h"

#include <algorithm>
#include <cmath>

#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/account.h"
#include "player/excavation.h"
#include "screens/mines/defencepoint.h"
#include "screens/mines/giveup.h"
#include "screens/mines/map.h"
#include "screens/mines/minerequests.h"
#include "screens/mines/mineteams.h"
#include "screens/mines/yieldicon.h"
#include "ui/dialog.h"
#include "ui/followplayer.h"
#include "ui/handydialog.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"
#include "ui/widget/heroicon.h"
#include "view/headicon.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

// Measured in the time that the update handler adds up; the yield of an own point is shown anew
// after it.
constexpr double recordInterval = 180;
constexpr size_t slots = 5;
// Guards of the wild come from no guild, so the line for it is left out.
constexpr double guildLine = 27;
// For guards of the wild the height becomes 234 - 27 = 207.
constexpr Size frameSize{633, 234};
constexpr Color3 enough{254, 234, 197}, tooMuch{255, 0, 0};

}  // namespace

// Only the owner is noted here; the contents are filled in on entering. If the treasure is already
// gone, owner stays empty and entering closes the window.
ExcavateTeam::ExcavateTeam(std::int64_t excavateId, std::int64_t teamId)
    : PopWindow("excavateteam", {.z = 100}), excavateId(excavateId), teamId(teamId) {
  editorui(nodeList("mines", "excavateteam"), ui, container);
  if (const auto treasure = excavation::getData(player, excavateId)) owner = (*treasure)["_owner"].text();
  registerOnEnterHandler("enterExcavateTeam", [this] { enterExcavateTeam(); });
  registerUpdateHandler("watch", [this](double dt) { watch(dt); });
  leaveBy("close_button");
}

bool ExcavateTeam::isOver() const {
  const auto treasure = excavation::getData(player, excavateId);
  const auto team = excavation::getTeamData(player, excavateId, teamId);
  if (!treasure || !team) return true;
  // On the first entry a point that is no longer held may still be shown, with a button that says
  // so. From the second entry on, a new owner or a fallen point ends the window.
  return isMultiEnter && (!((*treasure)["_owner"] == owner) || !defencepoint::isHeld(*team));
}

void ExcavateTeam::enterExcavateTeam() {
  if (isOver()) return destroy({}, true);
  // Set only after the test above, which would otherwise treat the first entry as a return.
  isMultiEnter = true;
  // This runs at each entry, so the init methods empty their containers before they fill them.
  initTeam(*excavation::getData(player, excavateId), *excavation::getTeamData(player, excavateId, teamId));
}

void ExcavateTeam::watch(double dt) {
  if (!excavation::getTeamData(player, excavateId, teamId)) return destroy({}, true);
  recordAge += dt;
  // refreshBaseRecord sets the age back to 0, so this comes once in each interval and not in each
  // frame.
  if (owner == "mine" && recordAge > recordInterval) refreshBaseRecord();
}

// --- what is shown ---

void ExcavateTeam::initTeam(const Message& treasure, const Message& team) {
  // The owner is "mine", "monster" or "others", and the parts of the window are shown accordingly.
  const bool own = owner == "mine", wild = owner == "monster";
  initOwner(treasure, team);
  initHeroes(team, own);
  ui["explain_container"]->setVisible(own);
  ui["vitality_container"]->setVisible(!own);
  ui["guild_container"]->setVisible(owner == "others");
  ui["frame"]->setContentSize({frameSize.width, frameSize.height - (wild ? guildLine : 0)});
  // The container moves down by as much as the frame loses in height.
  ui["frame_container"]->setPosition(0, wild ? -guildLine : 0);
  // An own point shows its yield and needs neither the price of an attack nor the origin of its
  // holder.
  if (own) return refreshBaseRecord();
  followPlayer(container, [this] { refreshVitalityCost(); });
  if (!wild) refreshOrigin(team);
}

void ExcavateTeam::initOwner(const Message& treasure, const Message& team) {
  const defencepoint::Holder holder = defencepoint::holderOf(treasure, team);
  const auto put = [this](const char* place, const NodePtr& node, double scale) {
    ui[place]->removeAllChildren();
    // Without a picture the place simply stays empty.
    if (!node) return;
    node->setScale(scale);
    ui[place]->addChild(node);
  };
  put("head_container", getHeroIconByID({.id = holder.avatar, .vip = holder.vip}).node, 0.65);
  put("level_container", getLevelIcon(holder.level, holder.vip).node, 0.8);
  setString(ui.get<Label>("name"), holder.name);
}

void ExcavateTeam::initHeroes(const Message& team, bool own) {
  constexpr double iconLength = 80;
  const std::vector<battle::CarriedState> states = defencepoint::statesOf(team);
  const std::vector<Message> heroes = team["_hero_bases"].records();
  for (size_t slot = 0; slot < slots; ++slot) {
    const auto place = ui["hero_container_" + std::to_string(slot + 1)];
    // Emptied before the test below, so a slot whose hero has left doesn't keep his icon.
    place->removeAllChildren();
    if (slot >= heroes.size()) continue;
    const auto number = [&](FieldName field) { return heroes[slot][field].int32(); };
    readhero::IconInfo icon{.id = number("_tid"),
                            .rank = number("_rank"),
                            .level = number("_level"),
                            .stars = number("_stars"),
                            .length = iconLength};
    // States and heroes are matched by slot, so both lists must have the same order. Heroes on an
    // own treasure are drawn without their health.
    if (!own) icon.hp = states[slot].hp_perc;
    place->addChild(readhero::createIcon(icon));
  }

  // The player's own team bears his user id. At a partner's team on an own treasure he gets
  // neither these buttons nor the one for battle.
  const bool ownTeam = own && teamId == getUserid();
  ui["cg_button_container"]->setVisible(ownTeam);
  ui["go_battle_button"]->setVisible(!own);
  if (ownTeam) {
    onTap("change_team_button", [this] { enterExcavateChange(); });
    onTap("give_up_button", [this] { giveUp(); });
  } else if (!own && defencepoint::isHeld(team)) {
    ui["go_battle_button_press"]->setVisible(false);
    onTap("go_battle_button", [this] { attack(); });
  } else if (!own) {
    // The button looks pressed, but still takes a tap to say that the point has been captured.
    ui["go_battle_button_press"]->setVisible(true);
    onTap("go_battle_button",
          [] { showToast(T(LSTR("EXCAVATETEAM.THIS_DEFENSIVE_POINT_HAS_BEEN_CAPTURED_"))); });
  }
}

// The guild and the server of another player.
void ExcavateTeam::refreshOrigin(const Message& team) {
  constexpr double gap = 8, serverGap = 50;
  const std::string guild = stringutil::foreignName(team["_player"]["_guild_name"].text());
  const auto title = ui.get<Label>("guild_title"), name = ui.get<Label>("guild_name"),
             server = ui.get<Label>("server_name");
  // Without a guild the title alone says so, and the label for the name is hidden.
  setString(title, T(LSTR(guild.empty() ? "EXCAVATETEAM.THE_PLAYER_IS_NOT_A_MEMBER_OF_ANY_GUILD"
                                        : "EXCAVATETEAM.FROM_GUILD_")));
  name->setVisible(!guild.empty());
  if (!guild.empty()) setString(name, guild);
  right2(name, title, gap);
  server->setVisible(team.has("_display_svr_id"));
  if (team.has("_display_svr_id")) {
    setString(server, T(LSTR("excavateteam.1.10.1.001"), team["_display_svr_id"].integer(),
                        stringutil::foreignName(team["_svr_name"].text())));
  }
  // Placed last, since it follows the guild's name, or the title when that name is hidden.
  right2(server, guild.empty() ? NodePtr(title) : NodePtr(name), serverGap);
}

void ExcavateTeam::refreshBaseRecord() {
  constexpr double iconSize = 22, gap = 6;
  // Set back before the test for an unknown kind, so that watch waits a whole interval in that
  // case too.
  recordAge = 0;
  const auto kind = excavation::getKind(player, excavateId);
  if (!kind->id) return;
  const auto showLine = [&](const std::string& line, const std::string& amount) {
    const auto icon = ui[line + "_icon"];
    icon->removeAllChildren();
    auto picture = createSprite(yieldIcon(*kind));
    fixNodeSize(picture, {iconSize, iconSize});
    picture->setAnchor(0, 0);
    icon->addChild(picture);
    // The size must be set before the icon and the number are lined up, as each is placed by the
    // one before it.
    icon->setContentSize({iconSize, iconSize});
    right2(icon, ui[line + "_label_title"], gap);
    const auto number = ui.get<Label>(line + "_number_label");
    setString(number, amount);
    right2(number, icon, gap);
  };
  // Only whole units are shown: 1234.9 counts as 1234.
  const double produced = std::floor(excavation::getProduced(player, excavateId, teamId));
  showLine("lack", "x" + formatNumWithComma(static_cast<std::int64_t>(produced)));
  showLine("speed", defencepoint::speedText(excavation::getProduceSpeed(player, excavateId, teamId)));
}

void ExcavateTeam::refreshVitalityCost() {
  const auto treasure = excavation::getData(player, excavateId);
  const auto team = excavation::getTeamData(player, excavateId, teamId);
  if (!treasure || !team) return;
  const int cost = defencepoint::vitalityCost(defencepoint::stageOf(*treasure, *team));
  const auto number = ui.get<Label>("vitality_number");
  setString(number, formatNumWithComma(cost));
  // A cost equal to the player's vitality is still enough: with 12 left, 12 keeps the light colour
  // and 13 turns red.
  setLabelColor(number, cost > player.getVitality() ? tooMuch : enough);
}

// --- what the player does ---

void ExcavateTeam::enterExcavateChange() {
  // The heroes now in the team are handed over as the starting choice; if the team is gone, the
  // tap does nothing.
  if (const auto team = excavation::getTeamData(player, excavateId, teamId))
    prepareFor<Garrison>(excavateId, excavation::heroesOf(*team));
}

void ExcavateTeam::giveUp() {
  openGiveUp(excavateId, GiveUpReason::asked, lifetime.guard([this] {
    destroy({}, true);
    // The map is built anew only if it is the scene now shown.
    if (const auto map = std::dynamic_pointer_cast<ExcavateMap>(getCurrentScene())) map->initMap();
  }));
}

void ExcavateTeam::attack() {
  const auto treasure = excavation::getData(player, excavateId);
  const auto team = excavation::getTeamData(player, excavateId, teamId);
  if (!treasure || !team) return;
  using enum defencepoint::Answer;
  // Just two answers lead on towards a fight: attack goes straight to the preparation, and
  // otherAttack asks first. The others end with a message or a dialog.
  switch (defencepoint::answer(defencepoint::factsOf(*treasure, *team))) {
    case higherVip:
      return showHandyDialog(
          HandyDialog::needHighervip,
          {.wholeText =
               T(LSTR("MAP.THE_TREASURE_HAS_REACHED_THE_MAXIMUM_NUMBER_PLEASE_UPGRADE_YOUR_VIP_LEVEL"))});
    case mostHeld:
      return showToast(
          T(LSTR("EXCAVATETEAM.TREASURE_REACHED_THE_MAXIMUM_NUMBER_OF_CURRENT_OCCUPATION_NOT_ATTACK")));
    case sameGuild:
      return showToast(T(LSTR("EXCAVATETEAM.SOCIETY_CAN_NOT_ATTACK_WITH_A_SMALL_PARTNER")));
    case protectedNow:
      return showToast(T(LSTR("EXCAVATETEAM.THIS_TREASURE_IS_TEMPORARILY_UNABLE_TO_ATTACK")));
    case tired:
      return showHandyDialog(HandyDialog::buyVitality);
    case otherAttack:
      return askToLeaveOther();
    case defencepoint::Answer::attack:
      return gotoPrepare();
  }
}

void ExcavateTeam::askToLeaveOther() {
  ConfirmInfo question;
  question.text = T(LSTR("EXCAVATETEAM.COMBAT_DATA_WILL_BE_EMPTIED_BEFORE_THE_FIGHTING_BEGAN_CONTINUE"));
  question.rightHandler = lifetime.guard([this] {
    // The other battle is given up on the server first; the preparation follows only if that
    // succeeds.
    doClearExcavateBattle(lifetime, [this](bool success) {
      if (!success) return showToast(T(LSTR("EXCAVATENET.FAILED_TO_ENTER_BATTLE")));
      // The answer takes time, and the player may have left the window by then.
      if (isRunning()) gotoPrepare();
    });
  });
  showConfirmDialog(question);
}

void ExcavateTeam::gotoPrepare() {
  // Looked up once more, as the question and the request may have taken a while.
  const auto treasure = excavation::getData(player, excavateId);
  const auto team = excavation::getTeamData(player, excavateId, teamId);
  if (treasure && team) prepareFor<MineFight>(*treasure, *team);
}

void openTeam(std::int64_t excavateId, std::int64_t teamId, bool skipWindow) {
  const auto treasure = excavation::getData(player, excavateId);
  if (!treasure) return;
  const auto team = excavation::getTeamData(player, excavateId, teamId);
  // Only the player's own place on his own treasure can skip the window.
  const bool sendsFirst = skipWindow && (*treasure)["_owner"] == "mine" && teamId == getUserid();
  // A team that is missing and one without heroes are treated alike: the choice starts from an
  // empty list. In other cases a missing team isn't caught here, but the window closes itself on
  // entering.
  if (sendsFirst && (!team || (*team)["_hero_bases"].size() == 0))
    return prepareFor<Garrison>(excavateId, std::vector<int>());
  // Two fingers open one window.
  if (const auto open = getPopWindow("excavateteam"); open && open->isRunning()) return;
  // The test above finds this window by the name its constructor passes to PopWindow.
  openWindow<ExcavateTeam>(excavateId, teamId);
}

}  // namespace qv::ui
