/*
 * Asks the player to confirm giving up a treasure and passes a yes on to the server. The entry
 * point takes the kind and the amount produced from the player's data, and a helper stacks either
 * two lines of amounts or one sentence above the question. The request leaves from the dialog's
 * right button, together with the function to run afterwards.
 */
#include "screens/mines/giveup.h"

#include <cmath>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/excavation.h"
#include "screens/mines/minerequests.h"
#include "screens/mines/yieldicon.h"
#include "ui/confirmdialog.h"
#include "view/app.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double giveUpTextSize = 20;
constexpr double bodyWidth = 400;
constexpr Color3 captionColor{240, 192, 112}, amountColor{255, 242, 205};

NodePtr paragraph(const char* key) {
  auto label = createLabelTTF(T(LSTR(key)), giveUpTextSize);
  if (label->contentSize().width > bodyWidth) label->setDimensions({bodyWidth, 0});
  label->setAlignment(HorizontalAlignment::Left);
  setLabelColor(label, captionColor);
  return label;
}

NodePtr amountLine(const char* key, const TreasureProfile& kind, int amount) {
  constexpr double gap = 6;
  constexpr Size iconSize{25, 25};
  auto caption = createLabelTTF(T(LSTR(key)), giveUpTextSize);
  setLabelColor(caption, captionColor);
  auto icon = createSprite(yieldIcon(kind));
  fixNodeSize(icon, iconSize);
  auto number = createLabelTTF(formatNumWithComma(amount), giveUpTextSize);
  setLabelColor(number, amountColor);
  return horizontalArrange({{caption}, {icon, gap}, {number, gap}},
                           {.height = iconSize.height, .max_width = bodyWidth});
}

NodePtr body(const TreasureProfile& kind, double produced, GiveUpReason reason) {
  constexpr double gap = 6;
  // The share is worked out from the unrounded amount; rounding happens below, for display alone.
  const int kept = excavation::ownersShare(kind, produced);
  const NodePtr question = paragraph("giveup.1.10.1.005");
  // With nothing to keep there are no amounts to show, so one sentence chosen by the reason takes
  // their place.
  if (kept <= 0) {
    const bool asked = reason == GiveUpReason::asked;
    return verticalArrange(
        {{paragraph(asked ? "giveup.1.10.1.003" : "giveup.1.10.1.004")}, {question, gap * 2}});
  }
  // Rounded down, so that a unit still being dug doesn't count: 1234.9 shows as 1,234.
  const int dugUp = static_cast<int>(std::floor(produced));
  return verticalArrange({{amountLine("giveup.1.10.1.001", kind, dugUp)},
                          {amountLine("giveup.1.10.1.002", kind, kept), gap},
                          {question, gap * 2}});
}

}  // namespace

void openGiveUp(std::int64_t treasure, GiveUpReason reason, std::function<void()> done) {
  const auto kind = excavation::getKind(player, treasure);
  // A kind without an id has nothing to describe: no dialog opens and the function never runs.
  if (!kind->id) return;
  const double produced = excavation::getProduced(player, treasure, getUserid());
  // The asking screen is noted now, before the dialog is answered, and held weakly so that the
  // dialog doesn't keep it alive.
  popConfirmDialog(
      {.node = body(*kind, produced, reason),
       .rightHandler = [treasure, done = std::move(done), asker = std::weak_ptr(getCurrentScene())] {
         doGiveup(asker, treasure, done);
       }});
}

}  // namespace qv::ui
