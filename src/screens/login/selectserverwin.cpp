/*
 * Lists the servers from the game server's reply and asks for a move to the one picked. The
 * constructor builds the screen and sends change_server with _op_type 0; the reply comes in
 * through the static updateServerList, which looks the screen up as the current scene and has it
 * draw the rows. A press on a row fills choice, the entergame button confirms it, and move sends
 * the same message with _op_type 1. Leaving or moving clears open, after which replies are
 * dropped.
 */
#include "screens/login/selectserverwin.h"

#include "core/localstring.h"
#include "core/text.h"
#include "host/preferences.h"
#include "net/request.h"
#include "player/account.h"
#include "player/player.h"
#include "player/session.h"
#include "screens/login/servers.h"
#include "ui/dialog.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double mostNameWidth = 140;

std::string levelText(int level) {
  return T(LSTR("SELECT.SERVER.LEVEL"), level);
}

}  // namespace

SelectServerWin::SelectServerWin() : BaseScene("selectserverwin"), container(make<Layer>()) {
  auto background = createSprite("UI/alpha/HVGA/bg.png");
  background->setPosition(400, 240);
  mainLayer->addChild(background, -1);
  editorui(nodeList("login", "selectserverwin"), ui, container);
  mainLayer->addChild(container);
  keepInWindow(ui["backbtn"]);
  createList();
  followPlayer(container, [this] { fillCurrent(); });
  onTap("entergame", [this] { confirmChoice(); });
  leaveBy("backbtn", [this] { back(); });

  auto message = upmsg("change_server");
  message["_op_type"] = 0;
  message["_server_id"] = 0;
  send(std::move(message), "change_server");
}

void SelectServerWin::createList() {
  DragListInfo info{.cliprect = {110, 104, 580, 206}, .noshade = true};
  info.hooks.doPressIn = [this](Point point) {
    const int row = rows->rowAt(point);
    rows->light(row);
    // Rows count from 1 and servers from 0, so row 3 is servers[2]. A press that hits no row
    // leaves the earlier choice as it is.
    if (row > 0) choice = servers.at(row - 1);
    return row;
  };
  rows = std::make_unique<ServerRows>(container, info);
}

std::vector<SelectServerWin::Server> SelectServerWin::readServers(const Message& reply) {
  std::vector<Server> servers;
  for (const Message& record : reply["_server_info"].records()) {
    Server server{std::to_string(record["_server_id"].integer()), record["_server_name"].text(), {}, {}};
    // A missing name must stay distinct from an empty one, because confirmChoice asks its question
    // only when playerName has no value.
    if (record.has("_player_name")) server.playerName = record["_player_name"].text();
    if (record.has("_player_level")) server.playerLevel = record["_player_level"].int32();
    servers.push_back(std::move(server));
  }
  return servers;
}

void SelectServerWin::updateServerList(const Message& reply) {
  auto scene = std::dynamic_pointer_cast<SelectServerWin>(getCurrentScene());
  if (scene && scene->open) scene->draw(readServers(reply));
}

void SelectServerWin::draw(std::vector<Server> list) {
  loadEnd();
  currentName.clear();
  for (const Server& server : list) {
    if (server.id == qv::session().server) currentName = server.name;
  }
  // Nameless servers have to go before the rows are made, so that row n stays servers[n - 1] for
  // doPressIn.
  std::erase_if(list, [](const Server& server) { return server.name.empty(); });
  servers = std::move(list);
  rows->clear();
  for (const Server& server : servers) {
    const ServerState& state = serverStateById(serverListData(), server.id);
    rows->addRow({{server.name, 16, 0, mostNameWidth},
                  {T(LSTR(state.textKey)), 180, 0, 120},
                  {server.playerName.value_or(""), 320, 0, mostNameWidth},
                  {server.playerLevel ? levelText(*server.playerLevel) : "", 564, 1, 90}},
                 state.color);
  }
  fillCurrent();
}

void SelectServerWin::fillCurrent() {
  setString(ui.get<Label>("lastservername"), currentName);
  setString(ui.get<Label>("lastserverplayername"), getName(player));
  setString(ui.get<Label>("lastserverplayerlevel"), levelText(player.getLevel()));
}

void SelectServerWin::confirmChoice() {
  if (!choice) {
    showAlertDialog({.text = T(LSTR("SELECT.SERVER.EMPTY"))});
    return;
  }
  // The sign-in screen reads this name to choose its server, so it is written and flushed before
  // the move is sent.
  host::preferences().setText("lastservername", choice->name);
  host::preferences().flush();
  if (choice->playerName) {
    move(*choice);
    return;
  }
  ConfirmInfo question{.text = T(LSTR("SELECT.SERVER.OK"), currentName), .textSize = 17};
  // The handler holds a copy, so the answer applies to the server in question even if choice has
  // changed since.
  question.rightDestroyHandler = lifetime.guard([this, server = *choice] { move(server); });
  showConfirmDialog(question);
}

void SelectServerWin::move(const Server& server) {
  open = false;
  auto message = upmsg("change_server");
  message["_op_type"] = 1;
  // The id was made from an integer by readServers, so it converts back without loss.
  message["_server_id"] = std::atoll(server.id.c_str());
  send(std::move(message), "change_server");
}

void SelectServerWin::back() {
  open = false;
  leaveScene(*this);
}

}  // namespace qv::ui
