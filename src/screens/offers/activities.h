#pragma once

#include "core/message.h"
#include "view/resources.h"

// The rewards that the server offers for a while, such as for draws in the tavern or for recharges. Once it
// has announced some, a button appears on the hub; it asks for their list, and a tap on one opens it. The
// events that come with the game have a window of their own, in `screens/events`.
namespace qv::ui::activities {

// Listens to the server.
void load();

// Puts the button upon a node of the hub once there is something to see, and shows its mark when there is
// news. Without a node only the mark.
void refesh(const NodePtr& parent = nullptr);

// A reward can be taken. Exactly reaching a threshold does not count yet.
bool hasClaimableTier(const Message& activity);

// Where an activity leads by its kind, or nothing.
const char* screenOf(const std::string& type);

// Asks the server what it offers, and opens the list.
void createlist();

// Takes the list off the screen; whoever leads to another screen does so first.
void close();

// Asks for the list anew, as after a claim. One that is closed stays closed.
void refill();

}  // namespace qv::ui::activities
