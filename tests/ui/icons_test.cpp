/*
 * Checks what item icons, hero icons and cards show for the state of the player. The icons read
 * the tables and the one shared player, so the setup provides both afresh and the tests then add
 * items and heroes. Icons are built anew to see a change, except for stars, which are refreshed in
 * place.
 */
#include <gtest/gtest.h>

#include "support/tables.h"
#include "ui/widget/herocard.h"
#include "ui/widget/heroicon.h"
#include "ui/widget/itemicon.h"

namespace qv {
namespace {

class IconsTest : public testing::Test {
 protected:
  // 110 is made of 5 pieces 111 and hero 3 of 10 stones 120, while no row makes 101. Its quality 5
  // allows three stars, at prices of 10, 20 and 30.
  void SetUp() override {
    provideTable(
        "equip",
        "KN,T,T,N,S,N\nItem_ID,Name,Category,Quality,Icon,Buy "
        "Price\n101,Ring,EQUIP.PARTS,5,UI/ITEM/101.jpg,9\n"
        "111,Piece,EQUIP.FRAGMENT,3,UI/ITEM/110+.jpg,9\n120,Soul,EQUIP.SOUL_STONE,3,UI/HERO/Lina.jpg,9\n");
    provideTable("fragment", "KN,N,N\nProduct ID,Fragment ID,Fragment Count\n3,120,10\n110,111,5\n");
    provideTable("enhancement", "KN,N,N,N,N\nQuality,Max Level,Price 1,Price 2,Price 3\n5,3,10,20,30\n");
    provideTable("hero_equip", "KN,KN,N\nHero_ID,Quality,Equip1 ID\n");
    player.announce = nullptr;
    player.setup(downmsg("user"));
  }
  void TearDown() override { clearDataTable(); }
};

TEST_F(IconsTest, AmountsAndTicksShowOnlyWhatCounts) {
  using namespace readequip;
  // An amount of one goes without saying; the number appears from two on.
  EXPECT_FALSE(createIconWithAmount(101, 0, 1)->amount);
  EXPECT_FALSE(createIconWithAmount(101)->amount);
  EXPECT_TRUE(createIconWithAmount(101, 0, 2)->amount);
  EXPECT_FALSE(createIconWithTag(110)->tag);
  EXPECT_FALSE(createIconWithTag(101)->tag) << "nothing makes it";
  player.addEquip(111, 5);
  player.addEquip(120, 99);
  // The 5 pieces are just enough for 110, and the 99 stones more than enough for the hero.
  EXPECT_TRUE(createIconWithTag(110)->tag);
  EXPECT_TRUE(createIconWithTag(3)->tag);
  player.addHero(3);
  EXPECT_FALSE(createIconWithTag(3)->tag) << "the hero is there already";
  // The size asked for is the width after scaling, not the content size alone.
  EXPECT_DOUBLE_EQ(createIcon(101, 36)->contentSize().width * createIcon(101, 36)->scale(), 36);
}

TEST_F(IconsTest, StarsLightUpOnce) {
  player.addHero(3);
  HeroPtr hero = player.getHero(3);
  hero->setItem(1, 101, 10);
  auto icon = readequip::createHeroItem(hero, 1, true);
  ASSERT_EQ(icon->stars.size(), 3u);
  EXPECT_TRUE(icon->stars[0].lit && !icon->stars[1].lit);
  // The prices add up: 10 + 20 = 30 lights the second star, and the third would need 60.
  hero->setItem(1, 101, 30);
  readequip::refreshHeroItemStar(hero, 1, *icon);
  const size_t nodes = icon->children().size();
  readequip::refreshHeroItemStar(hero, 1, *icon);
  // A second refresh with nothing changed must not lay new stars over the old ones.
  EXPECT_EQ(icon->children().size(), nodes);
  EXPECT_TRUE(icon->stars[1].lit && !icon->stars[2].lit);
}

TEST_F(IconsTest, HeroIconsFollowTheHero) {
  using readhero::createIconByID;
  EXPECT_FALSE(createIconByID(3)->levelLabel) << "a hero that the player lacks";
  player.addHero(3);
  HeroPtr hero = player.getHero(3);
  hero->crusadeData = battle::CarriedState{4000, 100, {}};
  // The bars show the state carried over from the crusade. In the excavate mode that state does
  // not count, so there is no hp.
  EXPECT_EQ(createIconByID(3)->info.hp, 4000);
  EXPECT_EQ(createIconByID(3, {.hmMode = CarryMode::excavate})->info.hp, std::nullopt);
  hero->setState("mining");
  EXPECT_EQ(createIconByID(3)->info.hp, std::nullopt) << "the mark takes the place of the bars";
  EXPECT_EQ(createIconByID(3, {.stateIgnoreList = {3}})->info.hp, 4000);
  EXPECT_FALSE(readhero::createIconByHero(nullptr));
}

TEST_F(IconsTest, ACardOnlyGainsStars) {
  auto card = readhero::getHeroCard(3, {.rank = 12, .stars = 3});
  card->refresh({.rank = 12, .stars = 4});
  EXPECT_EQ(card->stars.size(), 4u);
  card->refresh({.rank = 1, .stars = 2});
  // Fewer stars in a refresh take none away from a card that has shown more.
  EXPECT_EQ(card->stars.size(), 4u);
}

TEST_F(IconsTest, DetailCardsGrowWithWhatTheyTell) {
  const double plain = readequip::getDetailCard(101)->contentSize().height;
  EXPECT_GT(readequip::getDetailCard(101, {.ps = "One more line"})->contentSize().height, plain);
  // The options widen the card to 300 and add 40 to the height that its text needs.
  EXPECT_EQ(readequip::getDetailCard(101, {}, {.ow = 300, .oh = 40})->contentSize(), (Size{300, plain + 40}));
  EXPECT_TRUE(readequip::getDetailCard("rand_soul"));
}

}  // namespace
}  // namespace qv
