// The rules of the shops: what merchants say, when their goods change, and what chests cost.

#include <algorithm>
#include <array>

#include "check.h"
#include "core/localstring.h"
#include "player/shops.h"

using qv::DataRow;
using qv::getDataTable;

namespace {

constexpr std::array events = {"Welcome", "Purchase", "Expire", "Refresh", "Touch", "Soldout"};
// Merchants whom the player can invite; to a host they speak the later lines.
constexpr std::array invited = {qv::specialShop, qv::soSpecialShop};
constexpr int ordinaryLines = 6, lines = 12;
// A line stands in its bubble without a break.
constexpr size_t longestLine = 64;

size_t letters(const std::string& text) {
  return std::count_if(text.begin(), text.end(), [](unsigned char byte) { return (byte & 0xC0) != 0x80; });
}

void checkTalk(Report& report, int shop) {
  auto table = getDataTable("MerchantTalk");
  bool guest = std::find(invited.begin(), invited.end(), shop) != invited.end();
  for (const char* event : events) {
    const DataRow* row = table->row(shop, event);
    report.expect(row, "MerchantTalk", "Shop ID " + std::to_string(shop),
                  std::string("needs a row for the event ") + event);
    if (!row) continue;
    report.expect(row->has("Shop Name"), *row, "Shop Name", "is empty");
    bool greets = false, greetsHost = false;
    for (int line = 1; line <= lines; ++line) {
      const std::string column = "Talk " + std::to_string(line);
      const std::string& key = row->text(column);
      if (key.empty()) continue;
      (line <= ordinaryLines ? greets : greetsHost) = true;
      const size_t length = letters(qv::LSTR(key));
      report.expect(length <= longestLine, *row, column,
                    "the text " + key + " has " + std::to_string(length) +
                        " letters; its bubble has room for " + std::to_string(longestLine));
    }
    report.expect(
        greetsHost == (guest && greets), *row, "Talk 7",
        greetsHost
            ? "should be empty, as should those after it: only merchants who can be invited speak to a host"
            : "is empty, but this merchant can be invited, and needs words for his host");
  }
}

// The hours at which new goods come, in their order.
void checkHours(Report& report, const DataRow& shop) {
  int before = -1;
  for (const std::string& time : shop.texts("Refresh Times")) {
    int hour = 0, minute = 0;
    bool read = std::sscanf(time.c_str(), "%d:%d", &hour, &minute) == 2;
    int now = hour * 60 + minute;
    report.expect(read && now > before && now < 24 * 60, shop, "Refresh Times",
                  "\"" + time + "\" is no hour such as 21:00, or not later than the one before it");
    before = now;
  }
  report.expect(before >= 0, shop, "Refresh Times", "is empty; new goods come at least once a day");
}

// Ten chests cost more than one, and at most ten times as much. Magic ones come by ten alone.
void checkChests(Report& report) {
  for (const char* box : {"Bronze", "Silver", "Gold", "MagicSoul"}) {
    const DataRow* one = getDataTable("TavernType")->row(box, "false", "false", 0);
    const DataRow* ten = getDataTable("TavernType")->row(box, "true", "false", 0);
    report.expect(ten && (one || box == std::string("MagicSoul")), "TavernType", box,
                  "needs a row for one chest and a row for ten");
    if (!one || !ten) continue;
    const int price = one->integer("Cost"), priceOfTen = ten->integer("Cost");
    report.expect(priceOfTen > price && priceOfTen <= 10 * price, "TavernType", box,
                  "one chest costs " + std::to_string(price) + ", but ten cost " + std::to_string(priceOfTen));
  }
}

}  // namespace

void checkShops(Report& report) {
  checkChests(report);
  // He talks like the others, but has no goods in the table of shops.
  checkTalk(report, qv::starShop);
  for (const DataRow* shop : getDataTable("Shop")->rows()) {
    checkTalk(report, shop->integer("Shop ID"));
    checkHours(report, *shop);
  }
}
