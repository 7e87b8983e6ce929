// The build that players get, whatever they set.
#include "game/developers.h"
#include "game/game.h"
#include "host/development.h"
#include "host/settings.h"
#include "net/game.h"
#include "player/digest.h"
#include "support/program.h"
#include "ui/openscreen.h"

namespace qv {
namespace {

class ForPlayers : public GameTest {
 protected:
  // Asks for the tools that this build must refuse; the destructor withdraws the setting so that
  // it does not reach other tests.
  ForPlayers() { host::provideSetting("development", "1"); }
  ~ForPlayers() override { host::provideSetting("development", std::nullopt); }
};

TEST_F(ForPlayers, HoldsNoTools) {
  EXPECT_FALSE(host::isDevelopment());
  // The text is given in two parts so that the test does not itself put the whole of it into the
  // program.
  EXPECT_FALSE(programHolds("GM.DELETE_YOUR_", "ACCOUNT_AND_RESET"));
  chooseLoadFiles();
  loadAllFiles();
  EXPECT_TRUE(ui::hasScreen("tavern"));
  EXPECT_FALSE(ui::hasScreen("gm"));
  EXPECT_THROW(developers::openGallery(0), std::invalid_argument);
}

TEST_F(ForPlayers, TheServerRefusesDevelopersCommands) {
  signIn();
  const std::string before = tomd5(theirs());
  Message command = upmsg("gm_cmd");
  command["_set_money"]["_type"] = "diamond";
  command["_set_money"]["_amount"] = 9999999;
  send(command.copy(), "gm_cmd");
  // The refusal has to arrive before the digests are compared; otherwise they could match merely
  // because the command was still on its way.
  EXPECT_TRUE(until([&] { return !errors.empty(); }));
  EXPECT_EQ(tomd5(theirs()), before);
}

}  // namespace
}  // namespace qv
