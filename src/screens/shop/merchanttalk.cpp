/*
 * Picks a random line for a shop and an event from a table and avoids giving the same one twice in
 * a row. getTalkContent gathers the candidates through linesOf, draws an index, shifts it if it
 * repeats the last one, and remembers event and index for the next call.
 */
#include "screens/shop/merchanttalk.h"

#include <vector>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/random.h"
#include "core/text.h"
#include "host/device.h"
#include "player/player.h"
#include "player/shops.h"

namespace qv::ui {

namespace {

constexpr int linesOfAGuest = 1, linesOfALodger = 7, lineCount = 6;

// The special merchants speak otherwise when the player has paid for their stay.
int firstLine(int shop) {
  const bool stays = isSpecialMerchant(shop) && checkShopTimeType(player, shop) == ShopTimeType::refresh;
  return stays ? linesOfALodger : linesOfAGuest;
}

std::vector<std::string> linesOf(int shop, const std::string& event) {
  std::vector<std::string> lines;
  const DataRow* row = getDataTable("MerchantTalk")->row(shop, event);
  // A guest hears Talk 1 to Talk 6 and a lodger Talk 7 to Talk 12. A missing row ends the loop at
  // once, and empty columns are passed over.
  for (int line = firstLine(shop), end = line + lineCount; row && line < end; ++line) {
    const std::string& key = row->text("Talk " + std::to_string(line));
    if (!key.empty()) lines.push_back(key);
  }
  const host::Device& device = host::device();
  constexpr int securedStore = 104;
  if (device.KorvaxPlatformFLAG == PlatformCode::PLATFORM_ANDROID && device.KorvaxSDKType == securedStore) {
    lines.push_back("SHOP.TRANSACTION_SECURED_GUARANTEED");
  }
  return lines;
}

struct LastTalk {
  std::string event;
  int line = 0;
};

}  // namespace

std::string getTalkContent(int shop, const std::string& event) {
  LastTalk& last = player.remembered<LastTalk>();
  const std::vector<std::string> lines = linesOf(shop, event);
  if (lines.empty()) return "";
  const int count = static_cast<int>(lines.size());
  generalRandom().initSeed();
  int line = generalRandom().between(0, count - 1);
  // A repeated line gives way to the next, and the last one to the one before it: of three lines,
  // index 1 becomes 2 and index 2 becomes 1.
  if (event == last.event && line == last.line && count > 1) line += line == count - 1 ? -1 : 1;
  last = {event, line};
  return T(LSTR(lines[static_cast<size_t>(line)]));
}

}  // namespace qv::ui
