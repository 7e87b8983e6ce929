/*
 * Listens for the events of the device and answers them over the running screen: announcements
 * open in a scroll window, changes between background and foreground go to the application, and
 * errors are reported. The two kinds of announcement meet in openDialog(), the JSON kind passing
 * through contentOf() first. Both run inside host::protect, because contentOf() throws on a
 * document of the wrong shape.
 */
#include "screens/login/devicenews.h"

#include <stdexcept>

#include "core/literal.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "engine/htmllabel.h"
#include "event/event.h"
#include "host/application.h"
#include "host/log.h"
#include "host/protect.h"
#include "host/updater.h"
#include "ui/confirmdialog.h"
#include "ui/dialog.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"
#include "view/app.h"

namespace qv {

namespace {

constexpr int dialogTag = 43267;
constexpr double leaveDelay = 0.5;
constexpr double reportDelay = 1;

// What the links of an announcement do.
enum LinkId { moveAnnouncement = 1001, hideAnnouncement = 1002, openAddress = 2000 };

// Every entry on lines of its own.
std::string contentOf(const std::string& document) {
  // One bad entry throws away the whole text, so no window opens with only a part of it. Entries
  // "A" and "B" give "\nA\nB"; an empty list gives "", which openDialog() ignores.
  const Value entries = readJson(document)["announcementConfig"];
  if (!entries.isTable()) throw std::runtime_error("an announcement without its list of entries");
  std::string content;
  for (const Value::Entry& entry : entries.entries()) {
    const Value& message = entry.value["Msg"];
    if (!message.isText()) throw std::runtime_error("an announcement without a text");
    content += "\n" + message.text();
  }
  return content;
}

// A finger that comes down on such a link takes the whole text with it, and the list stays.
void letMove(ui::ScrollWindow& window, const std::weak_ptr<engine::HtmlLabel>& label) {
  window.btRegisterHandler({.key = "move"}, [list = window.draglist.get(), label, last = Point()](
                                                const engine::Touch& touch, bool pressed) mutable {
    const auto shown = label.lock();
    if (!shown || !shown->visible()) return false;
    // Remembered on every touch while the label is visible, so that the first move is measured
    // from where the finger came down. A move from (100, 200) to (110, 190) shifts the label by
    // (10, -10).
    const Point before = std::exchange(last, touch.point);
    if (touch.phase == engine::TouchPhase::Began) {
      if (shown->linkAt(shown->convertToNode(touch.point)) != moveAnnouncement) return false;
      // The list must let go of this touch, or it would scroll while the label is being dragged.
      list->cancelTouch();
    } else if (pressed && touch.phase == engine::TouchPhase::Moved) {
      shown->setPosition(shown->position() + touch.point - before);
    }
    return true;
  });
}

void openDialog(const std::string& content) {
  if (content.empty() || !engine::director().topScene()) return;
  auto window = ui::makeWindow<ui::ScrollWindow>(T(LSTR("scrolldialog.1.10.1.001")));
  auto label = make<engine::HtmlLabel>(content, Size{485, 200});
  label->setAnchor(0, 1);
  label->setPosition(ui::BZccp(192, 485));
  // The label keeps its own click handler, so a shared pointer captured there would hold the label
  // alive forever.
  const std::weak_ptr<engine::HtmlLabel> weak = label;
  label->setClickHandler([weak](int id, const std::string& value) {
    if (id == openAddress) host::KorvaxOpenURL(value);
    if (auto shown = weak.lock(); shown && id == hideAnnouncement) shown->setVisible(false);
  });
  window->draglist->hooks.doPressIn = [](Point) { return 1; };
  // The list receives the click; the label needs the point in its own coordinates to find the link
  // under it.
  window->draglist->hooks.doClickIn = [weak](Point point, int) {
    if (auto shown = weak.lock(); shown && shown->visible()) shown->click(shown->convertToNode(point));
  };
  window->draglist->addItem(label);
  window->draglist->initListHeight(label->contentSize().height);
  letMove(*window, label);
  window->popWindow();
  window->setTag(dialogTag);
}

}  // namespace

void showAnnouncement(const std::string& fileContent) {
  host::protect([&] { openDialog(contentOf(fileContent)); });
}

void showAnnouncement2(const std::string& annStr) {
  host::protect([&] { openDialog(annStr); });
}

void showAnnouncementDownloadFailed() {
  showConfirmDialog(
      {.text = T(LSTR("MAIN.ANNOUNCEMENTDOWNLOADFAILED")), .rightHandler = [] { host::startDown(); }});
}

namespace devicenews {

void load() {
  // A desktop sends only the first; the others come from phones.
  ListenEvent("showAnnouncement", [](const EventArguments& news) { showAnnouncement(news[0].text()); });
  ListenEvent("showAnnouncement2", [](const EventArguments& news) { showAnnouncement2(news[0].text()); });
  ListenEvent("showAnnouncementDownloadFailed", showAnnouncementDownloadFailed);
  ListenEvent("EnterGroud", [](const EventArguments& ground) {
    const bool background = ground[0] == 1;
    host::KorvaxLog(background ? "EnterGroud: background" : "EnterGroud: foreground");
    background ? applicationDidEnterBackground() : applicationWillEnterForeground();
  });
  ListenEvent("PrintError", [](const EventArguments& error) {
    // Both timers start together: the scene is left after 0.5 seconds and the report follows at 1
    // second, with its own copy of the text.
    ListenTimer(Timer::Once(leaveDelay), whileHere([](const EventArguments&) { popScene(); }));
    ListenTimer(Timer::Once(reportDelay), [text = error[0].text()] { host::reportFailure(text); });
  });
}

}  // namespace devicenews

}  // namespace qv
