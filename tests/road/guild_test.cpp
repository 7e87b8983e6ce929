// The guild from the hub.
#include "player/account.h"
#include "player/guilds.h"
#include "road.h"

namespace qv {
namespace {

class GuildRoad : public Road {
 protected:
  void enterGuild() {
    enterHub();
    theirs().record()["_level"] = 60;
    theirs().setrmb(1000);
    setName(theirs(), "Ludmilla");
    enterHub();
    tap("handbook");
    arrive("guild");
  }
};

TEST_F(GuildRoad, FoundsAGuildAndHandsItOver) {
  enterGuild();
  tap("createGuild");
  play(0.5);
  tap("change");
  play(3);
  look("icons");
  tap(engine::Point{400, 240});
  play(0.5);
  tap("createInput");
  type("Kettles");
  look("founding");
  tap("create");
  tap("create");  // a hasty player
  ASSERT_TRUE(until([] { return getGuildId(player) != 0; }));
  play(2);
  look("guild");
  EXPECT_EQ(getGuildName(theirs()), "Kettles");
  EXPECT_EQ(theirs().rmb(), player.rmb());
  EXPECT_EQ(guilds::own(player).members.size(), 1u);

  // Take somebody in.
  tap("managerGuild");
  play(0.5);
  look("menu");
  tap("join");
  play(0.5);
  look("applications");
  tap("agree");
  ASSERT_TRUE(until([] { return guilds::own(player).members.size() == 2; }));
  tap("refuse");
  play(1);
  look("decided");
  tap("closeApplyPage");
  play(0.5);
  look("two members");

  // Raise him.
  const std::int64_t friendId = guilds::own(player).members.back().uid;
  const auto friendsPost = [&] { return guilds::own(player).member(friendId)->post; };
  const auto openCard = [this] {
    tap("managerGuild");
    play(0.5);
    tap("member");
    play(0.5);
    look("members");
    tap("icon");
    play(0.5);
    look("card");
  };
  openCard();
  tap("elder");
  play(0.5);
  tap("dialog_right");
  ASSERT_TRUE(until([&] { return friendsPost() == guilds::Post::elder; }));
  play(0.5);
  look("elder");
}

}  // namespace
}  // namespace qv
