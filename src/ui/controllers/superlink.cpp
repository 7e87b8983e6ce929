#include "ui/controllers/superlink.h"

#include "engine/tap.h"
#include "host/protect.h"

namespace qv::ui {

std::function<void(const std::string& channel, std::int64_t chatId)>& SuperLink::fetch() {
  static std::function<void(const std::string&, std::int64_t)> function;
  return function;
}

std::map<std::string, std::function<NodePtr(const std::string& content)>>& SuperLink::labels() {
  static std::map<std::string, std::function<NodePtr(const std::string&)>> makers;
  return makers;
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
