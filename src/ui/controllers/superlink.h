#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/value.h"
#include "ui/controllers/control.h"

namespace qv::ui {

// A piece of a chat message that can be tapped: an arena battle ("pvp", shown by its name) or a treasure
// whose owner looks for defenders ("excavate", shown by its name tag). A tap asks the server for what it
// stands for.
class SuperLink : public Control {
 public:
  // nullptr for any other type.
  static std::shared_ptr<SuperLink> create(const std::string& type, const std::string& content,
                                           const Value& extraData = {});

  // The message that the link belongs to: `channel` and `chatId`.
  void setExtraData(const Value& extra) { extraData = extra; }
  void setString(const std::string& content);
  Size getSize() const { return label ? label->contentSize() : Size{}; }

  bool touch(const Touch& touch) override;
  bool isContainPoint(Point point) const override;
  NodePtr node() const override { return label; }
  void cancelTouch() override { pressed = false; }

  // What a tap does: asks for the record behind the message. Filled in by the chat, which knows the request.
  static std::function<void(const std::string& channel, std::int64_t chatId)>& fetch();
  // Makes the name tag of a treasure; filled in by the excavation.
  static std::function<NodePtr(int typeId)>& treasureTag();

 private:
  std::string type;
  Value extraData;
  NodePtr label;
  bool pressed = false;
};

}  // namespace qv::ui
