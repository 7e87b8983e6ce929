// The developers' console and its item browser, without a server.
#include "core/datatable.h"
#include "roomforwords.h"
#include "screens/tools/gmcommands.h"
#include "screens/tools/itembrowser.h"

namespace qv::ui {
namespace {

TEST(GmNumber, IsTypedOnThePad) {
  struct Case {
    const char* text;
    const char* key;
    const char* after;
  };
  // The pad works on the text typed so far. A number holds at most seven digits, so an eighth is
  // ignored, M gives the largest number, C empties the text and <- takes the last digit away. Text
  // that is no number, such as "some", is replaced by the first digit typed.
  for (const Case& each : {Case{"", "7", "7"},
                           {"", "0", "0"},
                           {"123456", "7", "1234567"},
                           {"1234567", "8", "1234567"},
                           {"12", "M", "9999999"},
                           {"9999999", "1", "9999999"},
                           {"12", "C", ""},
                           {"12", "<-", "1"},
                           {"0", "<-", ""},
                           {"some", "3", "3"}}) {
    EXPECT_EQ(gm::afterKey(each.text, each.key), each.after) << each.text << " " << each.key;
  }
  EXPECT_EQ(gm::numberIn("0"), 0);
  // Empty text, trailing letters and a number that is too large all give no number, which differs
  // from a typed 0.
  for (const char* none : {"", "12x", "99999999999"}) EXPECT_EQ(gm::numberIn(none), std::nullopt) << none;
}

TEST(ItemBrowserList, IsNarrowedByKindAndLengthOfName) {
  const auto lengthsOf = [](int filter) {
    std::set<int> lengths;
    for (const BrowsedItem& item : browsedItems({.length = filter}))
      lengths.insert(lookupDataTable("equip", "length", item.id).integer(7));
    return lengths;
  };
  EXPECT_EQ(lengthsOf(2), std::set<int>{2});
  EXPECT_EQ(lengthsOf(3), std::set<int>{3});
  // For filter 4 just the shortest name is compared, so longer names may be in the list too.
  EXPECT_EQ(*lengthsOf(4).begin(), 4);
  size_t sorted = 0;
  for (ItemCategory kind : {ItemCategory::PARTS, ItemCategory::SYNTHETICS, ItemCategory::CONSUMABLES,
                            ItemCategory::REEL, ItemCategory::FRAGMENT}) {
    const size_t amount = browsedItems({.category = kind}).size();
    EXPECT_GT(amount, 0u);
    // The kinds are added up one by one to be compared with the unfiltered list.
    sorted += amount;
  }
  // Soul stones stand among all items alone.
  EXPECT_GT(browsedItems({}).size(), sorted);
}

TEST_F(RoomForWords, ItemBrowser) {
  check([] { pushScene(std::make_shared<ItemBrowser>()); });
}

}  // namespace
}  // namespace qv::ui
