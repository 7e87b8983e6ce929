#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "core/value.h"
#include "ui/controllers/control.h"

namespace qv::ui {

// A piece of a message that can be tapped. A tap asks the server for what it stands for.
class SuperLink : public Control {
 public:
  // nullptr for a type that has no label. The data tell the message that the link belongs to: `channel` and
  // `chatId`.
  static std::shared_ptr<SuperLink> create(const std::string& type, const std::string& content,
                                           const Value& extraData = {});

  Size getSize() const { return label ? label->contentSize() : Size{}; }

  bool touch(const Touch& touch) override;
  bool isContainPoint(Point point) const override;
  NodePtr node() const override { return label; }
  void cancelTouch() override { pressed = false; }

  // What a tap does: asks for the record behind the message. Filled in by the chat, which knows the request.
  static std::function<void(const std::string& channel, std::int64_t chatId)>& fetch();
  // Make what a link of each type looks like, from its content. Filled in by those who write such links.
  static std::map<std::string, std::function<NodePtr(const std::string& content)>>& labels();

 private:
  Value extraData;
  NodePtr label;
  bool pressed = false;
};

}  // namespace qv::ui
