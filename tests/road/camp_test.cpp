// What members of a guild do for each other: worship, and heroes for hire.
#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "player/account.h"
#include "player/guilds.h"
#include "player/worship.h"
#include "road.h"
#include "ui/popwindow.h"

namespace qv {
namespace {

// Plays a member of a guild whose other members are robots. Time moves when a test changes
// `device.now`, and `guild()` reads what the server has stored.
class CampRoad : public Road {
 protected:
  // A member of a guild in which robots above and below him are already.
  void enterGuild() {
    enterHub();
    theirs().record()["_level"] = 60;
    theirs().record()["_money"] = 100000;
    setName(theirs(), "Ludmilla");
    setGuild(theirs(), 2, "Old Road Company");
    for (int hero : {2, 3, 4, 5}) theirs().addHero(hero);
    openGuild();
  }
  // Goes through the hub again, which is how changes made on the server reach the player before
  // the guild page is drawn.
  void openGuild() {
    enterHub();
    tap("handbook");
    arrive("guild");
  }
  // Fetches the record anew at each call, so waiting on it sees progress. It also refers to the
  // stored data itself: what a test writes into it changes the server.
  Message guild() { return server->accounts.find("newcomer")->stored["_guild"].record(); }
  void expectSameGold() { EXPECT_EQ(player.money(), theirs().money()); }
};

TEST_F(CampRoad, WorshipsAMemberAndClaimsWhatOthersGave) {
  enterGuild();
  const int vitality = player.getVitality();
  const auto bow = [this] {
    tap(engine::Point{678, 341});  // beside the first one, the strongest
    play(0.5);
  };
  bow();
  look("kinds");
  const auto card = find("goldType");
  ASSERT_TRUE(card);
  // Both taps go to the place remembered from before, even if the first has already closed the
  // window. The vitality below must have grown by one offer, not by two.
  for (int hasty = 0; hasty < 2; ++hasty) tap(engine::Point{card->x + 20, card->y + 20});
  ASSERT_TRUE(until([&] { return player.getVitality() > vitality; }));
  play(0.5);
  look("gained");
  const auto offer = guilds::worshipOffer(guilds::WorshipKind::gold);
  EXPECT_EQ(player.getVitality(), vitality + offer.vitality);
  EXPECT_EQ(theirs().getVitality(), player.getVitality());
  expectSameGold();

  // Once a day, and the page may stay open overnight.
  engine::director().backKey();
  play(0.5);
  bow();
  EXPECT_FALSE(find("goldType"));
  // Eight hours carry the clock into the next day. The guild page is deliberately not opened
  // again, so it has to notice the change by itself.
  device.now += 8 * 3600;
  play(1);
  bow();
  EXPECT_TRUE(find("goldType"));
  engine::director().backKey();
  play(0.5);

  // The level that opens the dearest kind has come meanwhile.
  const int level = guilds::diamondWorshipLevel();
  // The table tells how much recharge the level takes, so the player lands on just that level, as
  // the assertion after reopening confirms.
  theirs().setRechargeSum(lookupDataTable("VIP", "Recharge", level).integer());
  theirs().setrmb(1000);
  openGuild();
  ASSERT_EQ(player.vipLevel(), level);
  bow();
  tap("rmbType");
  play(0.5);
  tap("dialog_right");
  const auto dearest = guilds::worshipOffer(guilds::WorshipKind::diamonds);
  // Starting from a round 1000, the price is the whole difference: an offer of 50 would leave 950.
  EXPECT_TRUE(until([&] { return player.rmb() == 1000 - dearest.price; }, 3));
  EXPECT_EQ(theirs().rmb(), player.rmb());
  play(0.5);
  engine::director().backKey();
  play(0.5);

  // Hours later somebody has worshipped the player.
  for (int visit = 0; visit < 5 && guild()["_worship_gold"].integer() == 0; ++visit) {
    device.now += 3600;
    openGuild();
  }
  // Both amounts are noted before the claim, so 300 waiting beside 1000 owned must end as 1300.
  const std::int64_t waiting = guild()["_worship_gold"].integer(), gold = player.money();
  ASSERT_GT(waiting, 0);
  look("mark");
  tap("worshipTag");
  play(0.5);
  look("waiting");
  tap("getRewardTag");
  ASSERT_TRUE(until([&] { return player.money() > gold; }));
  play(1);
  look("claimed");
  EXPECT_EQ(player.money(), gold + waiting);
  expectSameGold();
}

// The free kind comes where "Bow" was on the card of the member.
TEST_F(CampRoad, AsksWhoeverClicksOnToWhomHeBows) {
  enterGuild();
  tap(engine::Point{500, 341});
  play(0.5);
  // The place of the button is kept, because the second click must land there after the first has
  // opened something else.
  const engine::Rect button = *find("worship");
  const engine::Point place{button.x + 20, button.y + button.height / 2};
  for (int click = 0; click < 2; ++click) {
    // A drag that ends where it starts and takes no time is a click on the bare point, whatever
    // lies there by then.
    drag(place, place, 0);
    play(0.6);
  }
  look("question");
  // Which member has the card is not known here, so the question may name any of them.
  EXPECT_TRUE(std::ranges::any_of(guilds::own(player).members, [](const guilds::Member& member) {
    return shows("Bow to " + member.name + "?");
  })) << whatIsThere();
}

TEST_F(CampRoad, MembersAtTheTopWorshipOneAnother) {
  enterGuild();
  // Raised above the 60 of enterGuild, and the guild is opened again so that the player knows of
  // it.
  theirs().record()["_level"] = 80;
  openGuild();
  tap(engine::Point{678, 341});
  play(0.5);
  EXPECT_TRUE(find("goldType"));
}

TEST_F(CampRoad, WhoeverLeadsTheGuildFromThisMorningOnReadsIt) {
  enterGuild();
  // These writes reach the server's record directly. The player took part as an elder four days
  // ago, 345600 seconds before now, and the open page must tell of the change once the night has
  // passed.
  Message state = guild();
  state["_job"] = "elder";
  state["_since"] = static_cast<std::int64_t>(device.now) - 4 * 86400;
  device.now += 8 * 3600;
  EXPECT_TRUE(until([] { return shows(T(LSTR("guild.1.10.054"))); }, 3));
  EXPECT_TRUE(find("managerGuild"));
}

TEST_F(CampRoad, AStationedHeroIsHiredAndComesHomeWithHisPay) {
  enterGuild();
  tap("herosCamp");
  play(1);
  look("empty camp");
  tap("page2");
  play(0.5);
  look("all heroes");
  tap("icon");
  play(1.5);
  look("somebody's hero");
  EXPECT_TRUE(ui::getPopWindow("herodetail"));
  tap(engine::Point{20, 20});  // beside the window
  play(1);
  tap("page1");
  play(0.5);
  tap("addHero");
  play(1);
  look("choice");
  tap(engine::Point{200, 370});
  play(1);
  tap("dialog_right");
  ASSERT_TRUE(until([this] { return guild()["_camp"].size() == 1; }));
  play(1);
  look("stationed");
  // The hero was chosen by a point on the screen, so the server is asked which one it was.
  const int tid = guild()["_camp"].records().front()["_tid"].int32();
  EXPECT_EQ(player.getHero(tid)->state(), "hire");
  EXPECT_EQ(theirs().getHero(tid)->state(), "hire");
  // The hero has only just arrived, so he must stay in the camp.
  tap("returnHero");  // too early
  play(1);
  look("too early");
  EXPECT_EQ(guild()["_camp"].size(), 1u);

  const auto fees = [this] { return guild()["_camp"].records().front()["_fees"].integer(); };
  // Hiring takes its time as well: the clock goes on by an hour a visit, at most eight times,
  // until a fee has been earned.
  for (int visit = 0; visit < 8 && fees() == 0; ++visit) {
    device.now += 3600;
    openGuild();
  }
  const std::int64_t hired = fees(), gold = player.money();
  ASSERT_GT(hired, 0);
  tap("herosCamp");
  play(1);
  look("earned");
  tap("returnHero");
  // The second tap comes while the first is still under way. The camp must end empty and the gold
  // equal on both sides.
  tap("returnHero");  // a hasty player
  ASSERT_TRUE(until([&] { return player.money() > gold; }));
  play(1);
  look("pay");
  EXPECT_GT(player.money(), gold + hired) << "and the wage for guard duty";
  EXPECT_EQ(player.getHero(tid)->state(), "idle");
  EXPECT_EQ(theirs().getHero(tid)->state(), "idle");
  EXPECT_EQ(guild()["_camp"].size(), 0u);
  expectSameGold();
}

}  // namespace
}  // namespace qv
