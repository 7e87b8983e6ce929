/*
 * Keeps an event page in step with the server and holds the registry that makes pages by name. A
 * timer compares `outdated` with the server's time each second and calls ask when it has passed.
 * showLayout sets that moment anew and countDown may bring it forward, so showLayout must come
 * first.
 */
#include "screens/events/activitypage.h"

#include <algorithm>
#include <map>

#include "core/memory.h"
#include "core/time.h"
#include "engine/htmllabel.h"
#include "ui/confirmdialog.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"

namespace qv::activitys {

namespace {

struct Pages {
  std::map<std::string, MakePage> byName;
};

void showTimeLeft(const std::weak_ptr<Label>& label, std::int64_t end) {
  setString(label.lock(), getdhmsCString2(std::max<std::int64_t>(end - getServerTime(), 0)));
}

}  // namespace

ActivityPage::ActivityPage() {
  setTouchHandler(btGetMainTouchHandler());
  const auto look = [this] {
    // A busy page keeps `outdated` and is looked at again a second later. Clearing it before ask
    // makes one expiry cause one request.
    if (!outdated || getServerTime() < *outdated || isBusy()) return;
    outdated.reset();
    ask();
  };
  run(engine::repeatForever(engine::sequence({engine::delay(1), engine::call(look)})));
}

void ActivityPage::showLayout(const std::string& name) {
  // A copy, so removing pages does not disturb the loop. It stops at this page: older ones go,
  // while one added later still waits for its answer.
  const auto pages = parent() ? parent()->children() : std::vector<NodePtr>();
  for (auto page = pages.begin(); page != pages.end() && page->get() != this; ++page)
    (*page)->removeFromParent();
  removeAllChildren();
  ui.clear();
  outdated = getServerTime() + getSecondsUntil();
  addChild(ui::editorui(ui::nodeList("events", name), ui));
}

void ActivityPage::write(const std::string& label, const std::string& text) const {
  setString(ui.get<Label>(label), text);
}

void ActivityPage::countDown(const std::string& name, std::int64_t seconds) {
  const auto label = ui.get<Label>(name);
  // The label runs the action that holds `tick`, so a strong pointer here would make the label
  // keep itself alive.
  const auto tick = [weak = std::weak_ptr(label), end = getServerTime() + seconds] {
    showTimeLeft(weak, end);
  };
  tick();
  // The earlier moment wins: with 3600 seconds until the day turns and 600 to count, the page asks
  // again after 600. A countdown already at 0 is left out, or each answer would cause another
  // request.
  if (seconds > 0) outdated = std::min(*outdated, getServerTime() + seconds);
  label->run(engine::repeatForever(engine::sequence({engine::delay(1), engine::call(tick)})));
}

void explain(const std::string& title, const std::string& rules) {
  auto window = popScrollDialog(title);
  const Rect area = window->draglist->cliprect;
  auto text = make<engine::HtmlLabel>(rules, Size{area.width - 20, area.height});
  text->setAnchor(0, 1);
  window->draglist->addItem(text, Point{area.x + 10, area.y + area.height - 30});
  // The text starts 30 below the top, and the list grows by the same 30 so that its end can be
  // reached.
  window->draglist->initListHeight(text->contentSize().height + 30);
}

// A second registration under the same name replaces the first.
void registerPage(const std::string& name, MakePage make) {
  duringGame<Pages>().byName[name] = std::move(make);
}

std::shared_ptr<ActivityPage> makePage(const std::string& name) {
  const auto& pages = duringGame<Pages>().byName;
  const auto found = pages.find(name);
  return found == pages.end() ? nullptr : found->second();
}

}  // namespace qv::activitys
