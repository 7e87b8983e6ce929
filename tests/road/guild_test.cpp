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

TEST_F(GuildRoad, FoundsAGuild) {
  enterGuild();
  tap("createGuild");
  play(0.5);
  look("founding");
  tap("createInput");
  type("Kettles");
  tap("create");
  ASSERT_TRUE(until([] { return getGuildId(player) != 0; }));
  play(1);
  look("guild");
  EXPECT_EQ(getGuildName(theirs()), "Kettles");
  EXPECT_EQ(theirs().rmb(), player.rmb());
}

}  // namespace
}  // namespace qv
