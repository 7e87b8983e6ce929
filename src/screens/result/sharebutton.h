#pragma once

#include "screens/result/stageaccount.h"
#include "ui/basescene.h"

namespace qv::ui {

// A fight of the crusade or the mines may be shown to others: puts a button for it below that of the figures.
void addShareButton(BaseScene& screen, const stageaccount::Account& account);

}  // namespace qv::ui
