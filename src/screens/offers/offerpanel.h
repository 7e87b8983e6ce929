#pragma once

#include <vector>

#include "core/lifetime.h"
#include "core/message.h"
#include "ui/openpanel.h"

namespace qv::ui {

// An offer of the server, opened over their list: until when it runs, how far the player has come, what that
// brings, and the way to claim it.
class OfferPanel : public OpenPanel {
 protected:
  explicit OfferPanel(const Value& activity);

  // Title, period and description, into the panel or into the row of its list that shows them.
  void showTitle();
  std::string period() const;

  // Tells about a reward while its icon is pressed.
  void showCard(const Message& reward, const NodePtr& icon);
  // Answers whether there was one.
  bool hideCard();

  Message tierOf(int tier) const { return offer["_rewards"].records()[static_cast<size_t>(tier)]; }
  // Asks for what a tier owes, counted from 0. `claimed` follows when the server has given it.
  void claim(int tier);
  virtual void claimed(int tier) = 0;

  // Leaves for the screen where the player can do something for the offer, unless it is over.
  void leaveFor(const char* screen);

  const Message offer;

 private:
  std::weak_ptr<Node> card;
  Lifetime lifetime;
};

// A reward as the offers show it, with its amount; its name stands apart.
NodePtr offerIcon(const Message& reward, double length);
std::string offerName(const Message& reward);

// A sentence with a number in a colour of its own, on one line that ends at the origin.
struct CountLine {
  const char* sentence;  // its text key
  std::string style;
  std::int64_t number = 0;
  std::string numberStyle;
  NodePtr unit;      // a picture behind it, where it has one
  double width = 0;  // the line becomes smaller when it is longer
};
NodePtr makeCountLine(const CountLine& line);

}  // namespace qv::ui
