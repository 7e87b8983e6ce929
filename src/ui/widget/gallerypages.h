#pragma once

#include "view/resources.h"

// Pages of the gallery with everything that the shared widgets draw.
namespace qv::ui::widget {

void heroIconsPage(const NodePtr& page);
void itemIconsPage(const NodePtr& page);
void cardsPage(const NodePtr& page);

}  // namespace qv::ui::widget
