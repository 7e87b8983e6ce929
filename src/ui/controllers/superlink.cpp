#include "ui/controllers/superlink.h"

#include <cstdlib>

#include "host/protect.h"

namespace qv::ui {

namespace {

// Players name what they share.
constexpr double widestLink = 440;

}  // namespace

std::function<void(const std::string& channel, std::int64_t chatId)>& SuperLink::fetch() {
  static std::function<void(const std::string&, std::int64_t)> function;
  return function;
}

std::function<NodePtr(int typeId)>& SuperLink::treasureTag() {
  static std::function<NodePtr(int)> function;
  return function;
}

std::shared_ptr<SuperLink> SuperLink::create(const std::string& type, const std::string& content,
                                             const Value& extraData) {
  if (type != "pvp" && type != "excavate") return nullptr;
  auto link = std::make_shared<SuperLink>();
  link->type = type;
  link->setString(content);
  link->setExtraData(extraData);
  return link;
}

void SuperLink::setString(const std::string& content) {
  if (type == "pvp") {
    auto text = std::dynamic_pointer_cast<Label>(label);
    if (text) {
      qv::setString(text, content);
    } else {
      auto name = createLabelWithFontInfo(content, "chat_pvp_link");
      name->setRoom({widestLink, 0});
      label = name;
    }
  } else {
    if (label) label->removeFromParent();
    label = treasureTag() ? treasureTag()(std::atoi(content.c_str())) : nullptr;
  }
  if (label) label->setName("link");
}

// Fingers are wider than a line of text.
bool SuperLink::isContainPoint(Point point) const {
  auto area = getNodeSize(label);
  if (!area) return false;
  area->y += (type == "pvp" ? 10 : 0) - area->height / 2;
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
      fetch()(extraData["channel"].text(), static_cast<std::int64_t>(extraData["chatId"].number()));
    });
  }
  return true;
}

}  // namespace qv::ui
