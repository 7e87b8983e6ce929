#pragma once

#include "view/resources.h"

// Pages of the gallery with everything that the shared widgets draw.
namespace qv::ui::tools {

void heroIconsPage(const NodePtr& page);
void itemIconsPage(const NodePtr& page);
void cardsPage(const NodePtr& page);
// Opens windows that ask for a choice, and the usual dialogs.
void choosersPage(const NodePtr& page);

// Announcements, one a page; closed, they give way to the next page.
void newHeroPage(const NodePtr& page);
void rankUpPage(const NodePtr& page);
void newStarPage(const NodePtr& page);
void levelUpPage(const NodePtr& page);
void rewardsPage(const NodePtr& page);
void heroCardPage(const NodePtr& page);
void soundsPage(const NodePtr& page);
void vipPage(const NodePtr& page);

}  // namespace qv::ui::tools
