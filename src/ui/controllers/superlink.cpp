/*
 * Makes tappable links for messages and turns a tap into a request. create finds a label maker by
 * type and keeps the extra data; touch notes whether the press began on the label and, on a
 * release over it, calls the shared fetch function. Makers and fetch sit in one Links record that
 * must be filled beforehand: without a maker there is no link, and without fetch a tap sends
 * nothing.
 */
#include "ui/controllers/superlink.h"

#include "core/memory.h"
#include "engine/tap.h"
#include "host/protect.h"

namespace qv::ui {

namespace {
struct Links {
  std::function<void(const std::string& channel, std::int64_t chatId)> fetch;
  std::map<std::string, std::function<NodePtr(const std::string& content)>> labels;
};
}  // namespace

std::function<void(const std::string& channel, std::int64_t chatId)>& SuperLink::fetch() {
  return duringGame<Links>().fetch;
}

std::map<std::string, std::function<NodePtr(const std::string& content)>>& SuperLink::labels() {
  return duringGame<Links>().labels;
}

std::shared_ptr<SuperLink> SuperLink::create(const std::string& type, const std::string& content,
                                             const Value& extraData) {
  const auto maker = labels().find(type);
  if (maker == labels().end()) return nullptr;
  auto link = std::make_shared<SuperLink>();
  link->label = maker->second(content);
  if (link->label) link->label->setName("link");
  link->extraData = extraData;
  return link;
}

// Fingers are wider than a line of text, and come from below.
bool SuperLink::isContainPoint(Point point) const {
  constexpr double textRise = 10;
  auto area = getNodeSize(label);
  if (!area) return false;
  // Doubles the height around the middle, and text is raised by 10 more. A label at y 100 with
  // height 20 answers from 100 to 140 if it is text, else from 90 to 130.
  area->y += (std::dynamic_pointer_cast<Label>(label) ? textRise : 0) - area->height / 2;
  area->height *= 2;
  return area->contains(point);
}

bool SuperLink::touch(const Touch& touch) {
  if (!label) return false;
  if (touch.phase == TouchPhase::Began) {
    pressed = isHitBy(touch);
    return pressed;
  }
  // A release counts only after a press that began here, and is then consumed even if no request
  // goes out.
  if (touch.phase != TouchPhase::Ended || !pressed) return false;
  pressed = false;
  bool complete = extraData["channel"].present() && extraData["chatId"].present();
  if (isContainPoint(touch.point) && complete && fetch()) {
    host::protect([&] {
      engine::runTap([&] {
        fetch()(extraData["channel"].text(), static_cast<std::int64_t>(extraData["chatId"].number()));
      });
    });
  }
  return true;
}

}  // namespace qv::ui
