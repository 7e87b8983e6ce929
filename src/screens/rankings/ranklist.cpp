/*
 * Runs the ranking screen: a tree of buttons on the left and a sliding list on the right. A tap
 * only changes the tree and puts a kind into `operations`; the update handler takes out one kind
 * at a time, and doPushPage shows its stored board or fetches it. showBoard then builds a new grid
 * and slides the old one away. `lockTurnPage` holds back the next kind until the slide has ended
 * or the request has failed. Which groups are closed is kept with the player and not in the scene.
 */
#include "screens/rankings/ranklist.h"

#include <algorithm>
#include <array>
#include <utility>

#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "player/player.h"
#include "screens/arena/opponentcard.h"
#include "screens/rankings/rows.h"
#include "screens/rankings/summaries.h"
#include "ui/layout/readnode.h"
#include "view/geometry.h"
#include "view/placement.h"

namespace qv::ui::rankings {

namespace {

const std::string listArt = "UI/alpha/HVGA/ranklist/ranklist_";
constexpr Rect treeArea{50, 26, 198, 380}, listArea{249, 26, 512, 380};
constexpr double rowStep = 82, ownLineHeight = 75, slideWay = 566.4;

// Which groups are closed outlives the screen, unless the player leaves by its back button.
constexpr std::array<bool, 3> closedAtFirst{false, true, true};
struct Groups {
  std::array<bool, 3> collapsed = closedAtFirst;
};
// Hands out a reference to the remembered state, so writing through it is what keeps a change
// beyond this scene.
std::array<bool, 3>& collapsed() {
  return player.remembered<Groups>().collapsed;
}

// The group is opened, and those before it closed.
Kind openKindAt(int position) {
  // The groups hold 2, 3 and 1 kinds. Position 4 passes the first group, which closes, and becomes
  // 2; that fits into the second, which opens, and its second kind, bestHeroes, is returned.
  // Groups after the one found keep their state.
  for (size_t group = 0; group < groups().size(); ++group) {
    const std::vector<Kind>& kinds = groups()[group].kinds;
    const int amount = static_cast<int>(kinds.size());
    collapsed()[group] = position > amount;
    // Zero and negative positions count as 1.
    if (position <= amount) return kinds[static_cast<size_t>(std::max(position, 1)) - 1];
    position -= amount;
  }
  // A position beyond the last kind ends here, with the first group open to match the kind
  // returned.
  collapsed() = closedAtFirst;
  return Kind::dailyArena;
}

}  // namespace

RankList::RankList(int position) : BaseScene("ranklist") {
  const auto container = make<Node>();
  mainLayer->addChild(container);
  NodeReader(container, &ui).addNode(nodeList("rankings", "screen"));
  ui.set("container", container);
  leaveBy("back", [this] {
    collapsed() = closedAtFirst;
    leaveScene(*this);
  });
  // Has to come before createTree, which lays out the buttons by `selected` and the closed groups.
  // The first kind goes through the same queue as a tapped one.
  selected = openKindAt(position);
  operations.push_back(*selected);
  createTree();
  registerOnEnterHandler("enter_ranklist", [this] { doTurnPage(); });
  registerUpdateHandler("turn_page", [this](double) { doTurnPage(); });
}

// --- the tree ---

void RankList::createTree() {
  DragListInfo info{.cliprect = treeArea, .noshade = true};
  info.hooks.doPressIn = [this](Point point) {
    for (size_t i = 0; i < buttons.size(); ++i) {
      // Buttons of a closed group are hidden but keep their last position, so without this test
      // they would still catch touches.
      if (!buttons[i].button->visible() || !containsPoint(buttons[i].button, point)) continue;
      buttons[i].press->setVisible(true);
      // Counted from 1, since 0 means that no button was hit; the other hooks subtract 1 again.
      return static_cast<int>(i) + 1;
    }
    return 0;
  };
  info.hooks.cancelPressIn = info.hooks.cancelClickIn = [this](Point, int item) {
    if (item > 0) buttons[static_cast<size_t>(item) - 1].press->setVisible(false);
  };
  info.hooks.doClickIn = [this](Point point, int item) {
    if (item == 0) return;
    const TreeButton& button = buttons[static_cast<size_t>(item) - 1];
    // Counts as a tap only if the finger is still on the button where the press began.
    if (containsPoint(button.button, point)) clickTree(button);
  };
  tree = DragList::create(info, ui["container"], 99);
  // The order matters: layOutTree places the buttons from top to bottom as they stand in
  // `buttons`, so each group has to come right before its kinds.
  for (size_t group = 0; group < groups().size(); ++group) {
    addTreeButton(group, std::nullopt, groups()[group].name);
    for (Kind kind : groups()[group].kinds) addTreeButton(group, kind, infoOf(kind).name);
  }
  layOutTree();
}

void RankList::addTreeButton(size_t group, std::optional<Kind> kind, const char* name) {
  // Both sprites start without a picture; layOutTree gives them one by their state.
  TreeButton added{group, kind, make<Sprite>(), make<Sprite>(),
                   createLabelWithFontInfo(T(LSTR(name)), "ui_normal_button")};
  added.button->setName(name);
  added.press->setVisible(false);
  added.button->addChild(added.press);
  added.button->addChild(added.label, 1);
  tree->addItem(added.button);
  buttons.push_back(added);
}

void RankList::layOutTree() {
  constexpr double start = 385, gap = 5, step = 47, center = 146, indent = 8, labelRoom = 114;
  constexpr Color3 openGroup{251, 206, 16}, closedGroup{234, 225, 205}, chosenKind{254, 255, 152},
      otherKind{222, 222, 222};
  // The upper edge of the next button, moving down. With only the first group open, its button
  // takes 385 - 5 = 380 and stands at 380 - 23.5 + 20 = 376.5; the edge drops to 333, and its
  // first kind stands at 333 - 23.5 - 5 + 20 = 324.5.
  double height = start;
  for (const TreeButton& each : buttons) {
    const bool isOpen = !collapsed()[each.group];
    // A kind is lit when it is selected, a group when it is open.
    const bool lit = each.kind ? each.kind == selected : isOpen;
    const std::string kind = each.kind ? "subbutton_" : "button_";
    initSpriteWithFrame(each.button, listArt + kind + (lit ? "current_1.png" : "normal_1.png"));
    initSpriteWithFrame(each.press, listArt + kind +
                                        (lit         ? "current_2.png"
                                         : each.kind ? "normal_2.png"
                                                     : "nromal_2.png"));
    const Size size = each.button->contentSize();
    each.press->setPosition(size.width / 2, size.height / 2);
    each.label->setPosition(size.width / 2, size.height / 2);
    shrinkNodeToWidth(each.label, labelRoom);
    setLabelColor(each.label, each.kind ? (lit ? chosenKind : otherKind) : (lit ? openGroup : closedGroup));
    each.button->setVisible(!each.kind || isOpen);
    if (!each.kind) height -= gap;
    // Hidden buttons take no room, so the groups below move up.
    if (each.button->visible()) {
      each.button->setPosition(center + (each.kind ? indent : 0),
                               height - step / 2 - (each.kind ? gap : 0) + 20);
      height -= step;
    }
  }
  // What has been used up from the top of the area is the height of the list. With only the first
  // group open, `height` ends at 135, which gives 380 - 135 = 245.
  tree->initListHeight(treeArea.height - height, false);
}

// A group shows its first kind, whether it opens or closes.
void RankList::clickTree(const TreeButton& button) {
  // True only for the button of a group that is open. It has to be read before the next line
  // closes all groups. A tap on a kind leaves its own group open.
  const bool closes = !button.kind && !collapsed()[button.group];
  collapsed().fill(true);
  collapsed()[button.group] = closes;
  selected = button.kind.value_or(groups()[button.group].kinds.front());
  // The kind may be the one already shown; doPushPage drops it then.
  operations.push_back(*selected);
  layOutTree();
}

// --- from list to list ---

void RankList::doTurnPage() {
  if (lockTurnPage || operations.empty()) return;
  const Kind kind = operations.front();
  operations.pop_front();
  doPushPage(kind);
}

void RankList::doPushPage(Kind kind) {
  // Returns before the lock is set, so the next update can take the next kind.
  if (kind == shown) return;
  lockTurnPage = true;
  const auto known = boards.find(kind);
  // The arena is asked for anew each time, though its board is stored as well; other kinds are
  // fetched once per screen.
  if (known != boards.end() && kind != Kind::arena) return showBoard(kind, known->second);
  fetch(
      kind, lifetime,
      [this, kind](const Board& board) {
        // An empty daily ladder may have been asked for too early.
        if (kind != Kind::dailyArena || !board.entries.empty()) boards.insert_or_assign(kind, board);
        showBoard(kind, board);
      },
      [this](bool answered) {
        // After an answer the handler has called showBoard, which releases the lock itself when
        // the slide is over.
        if (answered) return;
        lockTurnPage = false;
        // The tree goes back to the list on show only if there is one and no other tap waits. With
        // a tap waiting, the tree already points to that kind.
        if (!shown || !operations.empty()) return;
        selected = shown;
        // Its group opens again, too.
        for (size_t group = 0; group < collapsed().size(); ++group)
          collapsed()[group] = std::ranges::count(groups()[group].kinds, *shown) == 0;
        layOutTree();
      });
}

void RankList::showBoard(Kind kind, const Board& board) {
  // The old grid has to move out first, because initListLayer puts the new one into `scrollView`.
  // It also reads `shown` and `current`, so these are set before the call.
  leaving = std::move(scrollView);
  shown = kind;
  current = board;
  initListLayer();
  // The first list of the screen appears in place, with nothing to slide away.
  if (!leaving) {
    lockTurnPage = false;
    return;
  }
  // Neither list takes touches while they move: a row tapped in the old one would be looked up in
  // `current`, which already belongs to the new one.
  leaving->setTouchEnabled(false);
  // The field is emptied before the grid is destroyed, so that the next showBoard finds it free.
  leaving->doMoveLayer({-slideWay, leaving->list()->getListPos().y},
                       lifetime.guard([this] { std::exchange(leaving, nullptr)->destroy(); }));
  scrollView->setTouchEnabled(false);
  const Point home = scrollView->list()->getListPos();
  // The new list starts one slide to the right of its home and moves back there, side by side with
  // the old one.
  scrollView->list()->setListPos(home + Point{slideWay, 0});
  scrollView->doMoveLayer(home, lifetime.guard([this] {
    scrollView->setTouchEnabled(true);
    lockTurnPage = false;
  }));
}

void RankList::initListLayer() {
  constexpr double margin = 6, barThickness = 3;
  constexpr int noRow = -1;  // the list tells the end of a press only when there was something
  if (ownLine) ownLine->removeFromParent();
  ownLine = ownRank(*shown, current);
  const double offset = ownLine ? ownLineHeight : 0;
  // 26 + 380 - 6 - 70 = 330 for the own line. The first row then begins 75 lower, at 255; without
  // an own line it takes the 330 itself.
  const double top = listArea.y + listArea.height - margin - rowSize.height;
  const double left = listArea.x + (listArea.width - rowSize.width) / 2;
  if (ownLine) {
    ownLine->setPosition(left, top);
    ui["container"]->addChild(ownLine, 99);
  }
  PagedGrid::Settings settings;
  settings.cliprect = listArea;
  settings.noshade = true;
  settings.container = ui["container"];
  settings.zorder = 10;
  settings.oriPosition = {left, top - offset};
  settings.itemSize = {0, rowStep};
  settings.heightOffset = 10 + offset;
  settings.useBar = settings.barAtStart = true;
  settings.barLenOffset = -10;
  settings.barPosOffset = {-barThickness, -2};
  settings.hooks.doPressIn = [this](Point point) {
    pressList(true);
    if (containsPoint(ownLine, point)) return noRow;  // rows pass below it
    for (int place = 1; place <= scrollView->size(); ++place) {
      if (containsPoint(scrollView->cell(place), point)) return place;
    }
    return noRow;
  };
  settings.hooks.cancelPressIn = settings.hooks.cancelClickIn = [this](Point, int) { pressList(false); };
  settings.hooks.doClickIn = [this](Point point, int place) {
    // Rows count from 1, entries from 0. `noRow` is negative and fails the first test.
    if (place > 0 && containsPoint(scrollView->cell(place), point)) clickRow(static_cast<size_t>(place) - 1);
  };
  scrollView = std::make_unique<PagedGrid>(settings);
  const auto push = [this](int rank, const Ranked& entry) {
    ranks.push_back(rank);
    scrollView->push([&](const NodePtr& cell) {
      cell->setContentSize(rowSize);
      cell->setName("rank" + std::to_string(rank));
      drawRow(cell, *shown, rank, entry);
    });
  };
  // Has to be empty before the loop, which derives each rank from the number of rows pushed so
  // far.
  ranks.clear();
  for (const Ranked& entry : current.entries) push(static_cast<int>(ranks.size()) + 1, entry);
  // A guild far down is seen all the same.
  if (*shown == Kind::guilds && current.guild && current.rank > static_cast<int>(current.entries.size())) {
    // The entry is added to `current`, where clickRow looks it up, and not to the stored board,
    // which would otherwise grow with each visit. A guild at rank 57 below a list of 50 becomes
    // row 51, and `ranks` remembers the 57.
    current.entries.push_back({*current.guild, 0, current.value});
    push(current.rank, current.entries.back());
  }
}

void RankList::pressList(bool pressed) {
  if (!ownLine) return;
  // Relies on ownRank adding the background first. A fade still running is stopped, so that two do
  // not pull at the same opacity.
  const NodePtr background = ownLine->children().front();
  background->stopAllActions();
  background->run(engine::fadeTo(0.2, pressed ? 128 : 255));
}

// --- who is it? ---

void RankList::clickRow(size_t place) {
  // The second of two hasty taps.
  if (getPopWindow("usersummary") || getPopWindow("opponentcard")) return;
  const Ranked& entry = current.entries[place];
  // Ladder rows bring a user id, with which the server is asked for the opponent; the other kinds
  // show what the row already holds.
  if (infoOf(*shown).isLadder) return askForPlayer(entry.userId);
  if (*shown == Kind::guilds) {
    openWindow<GuildSummary>(ranks[place], entry.summary);
  } else {
    openWindow<PlayerSummary>(entry.summary);
  }
}

void RankList::askForPlayer(std::int64_t userId) {
  Message message = upmsg("ladder");
  message["_query_oppo"]["_oppo_user_id"] = userId;
  send(std::move(message), "ladder",
       {.owner = lifetime,
        .handler =
            [this](const Reply& reply) {
              // The answer may come when another scene is on top, and the card must not open
              // there.
              if (!reply.record.has("_user") || getCurrentScene().get() != this) return;
              // The card is to show the fights that the server has counted, for robots, too.
              Message user = reply.record["_user"].record().copy();
              user.clear("_is_robot");
              showHeroInfo(user);
            },
        .purpose = "opponent"});
}

}  // namespace qv::ui::rankings
