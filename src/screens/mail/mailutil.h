#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/message.h"
#include "ui/textbutton.h"
#include "view/resources.h"

// Letters whose text the client knows: a row of `Maillist` holds sender, title and body, and the server names
// the row and fills the gaps. A body is cut at every "#":
//
//     You held #2#v_string##br#until it was captured by#br##3#v_string#
//
// "br" begins a new line. A widget's name shows the parameter whose index stands before it.
namespace qv::ui::mailutil {

struct MailText {
  std::string title, sender;
};
// Nothing, and a log line, when there is no such letter.
std::optional<MailText> getMailText(int id);

// A piece of text, or a widget with the index of its parameter.
struct Item {
  std::string text;
  std::string widget;
};
using Line = std::vector<Item>;
std::vector<Line> split(const std::string& body);

// A body as it is drawn, with the buttons in it that lead to the history of the mines.
struct Body {
  NodePtr node;
  std::vector<TextButton> buttons;
};
// Lines that are wider than the letter have smaller words.
Body getBody(const std::string& text, const std::vector<Message>& params, double width);
// Without a node when there is no such letter.
Body create(int id, const std::vector<Message>& params, double width);

}  // namespace qv::ui::mailutil
