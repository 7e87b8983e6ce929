/*
 * Shows the server groups, the servers of one group and the last server used, and hands the name
 * of a chosen server to the sign-in screen. create keeps a single panel object, whose constructor
 * fills the lists and opens the group that holds server number 1. Touches come back through
 * handlers registered by name, and the data stored in each row tells which group or server is
 * meant. A choice takes the panel off the screen, but the object lives on until a later create
 * replaces it.
 */
#include "screens/login/serverlist.h"

#include <memory>

#include "core/localstring.h"
#include "core/memory.h"
#include "core/text.h"
#include "engine/director.h"
#include "host/preferences.h"
#include "screens/login/servergroups.h"
#include "screens/login/serverlogin.h"
#include "ui/layout/panel.h"
#include "ui/ontop.h"

namespace qv::serverlist {

namespace {

using servergroups::Group;
using ui::ListRow;
using ui::ListView;

constexpr double panelZ = 500;
constexpr Color3 pressedGroup{255, 234, 198};
constexpr Color3 restingGroup{238, 204, 119};

class ServerListPanel {
 public:
  // The handlers are made while panel is still under construction. They only capture this and use
  // panel when a touch comes, so that order works.
  ServerListPanel(const ServerList& list, const std::shared_ptr<engine::Scene>& scene)
      : list(list), root(make<Layer>()), panel(root, ui::layerList("login", "serverlist"), handlers()) {
    for (const Group& group : servergroups::groupsOf(int(list.size())))
      groups().addItem({group.label()}, Value::record({{"first", group.first}, {"last", group.last}}));
    addServer(lastServers(), servergroups::lastServer(list, host::preferences().text("lastservername")));
    // The groups come highest first, so the last one starts at number 1. back() needs at least one
    // group, as lastServer needs one server; create turns empty lists away.
    showGroup(servergroups::groupsOf(int(list.size())).back());
    openOnTop(root, panelZ, scene);
  }
  // Takes root off its scene, so that it does not stay on show after the object that its handlers
  // point to is gone.
  ~ServerListPanel() { root->removeFromParent(); }

  bool isShown() const { return root->isRunning() && root->visible(); }

 private:
  ListView& groups() { return *panel.control<ListView>("ListView"); }
  ListView& servers() { return *panel.control<ListView>("serverInfo"); }
  ListView& lastServers() { return *panel.control<ListView>("lastServerInfo"); }

  ui::PanelLogic handlers() {
    ui::PanelLogic logic;
    logic.onRow("onListClick", [this](ListRow& row, Point, int) {
      showGroup({row.extraData["first"].integer(), row.extraData["last"].integer()});
    });
    logic.onRow("listDownClick", [this](ListRow& row, Point, int) { markGroup(row); });
    logic.onRow("onClickServerinfo",
                [this](ListRow& row, Point, int) { choose(row.extraData["name"].text()); });
    logic.onRow("serverInfoDownClick", [this](ListRow& row, Point, int) { light(&row); });
    logic.onRow("serverInfoUpClick", [this](ListRow&, Point, int) { light(nullptr); });
    return logic;
  }

  void showGroup(const Group& group) {
    setString(panel.get<Label>("servernum"), group.header());
    servers().clear();
    for (int number = group.first; number <= group.last; ++number) {
      ListRow& row = addServer(servers(), servergroups::serverOfNumber(list, number));
      // Nothing follows below the last line.
      if (number >= group.last - 1) row.controllers["lineinfo"]->setVisible(false);
    }
  }

  static ListRow& addServer(ListView& view, const ServerRecord& server) {
    const ServerState& state = serverState(server.state);
    ListRow& row =
        view.addItem({server.name, T(LSTR(state.textKey))}, Value::record({{"name", server.name}}));
    for (const char* label : {"servername", "serverstate"})
      setLabelColor(row.controllers.get<Label>(label), state.color);
    return row;
  }

  // Finds the row by its address, so pressed must be one of the group list's own rows. Places
  // count from 1.
  void markGroup(const ListRow& pressed) {
    for (int place = 1; place <= groups().getListDataNum(); ++place) {
      const ListRow* row = groups().getListData(place);
      row->controllers["bg"]->setVisible(row == &pressed);
      setLabelColor(row->controllers.get<Label>("servername"), row == &pressed ? pressedGroup : restingGroup);
    }
  }

  // Goes through both lists of servers, so that a press in one also clears the light in the other.
  // A null pointer matches no row and clears them all.
  void light(const ListRow* pressed) {
    for (ListView* view : {&servers(), &lastServers()}) {
      for (int place = 1; place <= view->getListDataNum(); ++place) {
        const ListRow* row = view->getListData(place);
        row->controllers["bg"]->setVisible(row == pressed);
      }
    }
  }

  // The panel is in the middle of its own touch here, so it only leaves the screen; the next one replaces it.
  void choose(const std::string& name) {
    ui::ServerLogin::refreshCurrentServerInfo(name);
    root->removeFromParent();
  }

  // A copy, since showGroup reads it on later touches, when the caller's list may have changed.
  // root comes before panel because panel is built on it.
  const ServerList list;
  const std::shared_ptr<Layer> root;
  ui::Panel panel;
};

std::unique_ptr<ServerListPanel>& current() {
  return duringGame<std::unique_ptr<ServerListPanel>>();
}

}  // namespace

void create(const ServerList& list) {
  const auto scene = engine::director().topScene();
  if (list.empty() || !scene || (current() && current()->isShown())) return;
  // The new panel is built and opened before the assignment destroys the old one.
  current() = std::make_unique<ServerListPanel>(list, scene);
}

}  // namespace qv::serverlist
