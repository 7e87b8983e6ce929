#pragma once

#include "view/resources.h"

namespace qv {
class Value;
}

namespace qv::readequip {

// The card that tells about a reward while its icon is pressed. Under gear stand the heroes who have an empty
// place for it. nullptr when there is nothing to tell.
std::shared_ptr<NineSlice> createRewardCard(const Value& id);

// Puts a card above the icon that is pressed, or below it where the screen ends.
void showCardAbove(const NodePtr& card, const NodePtr& icon, const NodePtr& container, double z);

// Opens a card in the middle of the window to which the node belongs. Any touch closes it.
void popCard(const NodePtr& card, const NodePtr& node);

}  // namespace qv::readequip
