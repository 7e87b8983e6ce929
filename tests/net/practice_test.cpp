// The local servers as a program: who plays with the same players meets there, and nobody else does.
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <iterator>
#include <set>
#include <sstream>

#include "support/testdevice.h"

// The first play runs a shell that starts two more plays inside it, one with the same folder and
// one with another. Each prints its addresses as one line, so servers[0] and servers[1] come from
// folder "one" and servers[2] from folder "two".
TEST(PracticeProgram, ServesWhoeverHasTheSamePlayers) {
  const TestDevice device;
  setenv("HERE", device.folder.c_str(), 1);
  setenv("PRACTICE", (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "practice").c_str(), 1);
  // The inner plays inherit the environment of the outer one, so its addresses are removed before
  // each start.
  const std::string play = "env -u QV_SERVERS -u QV_ACCOUNT_SERVER_PORT QV_FOLDER=\"$HERE\"/";
  const std::string run = " \"$PRACTICE\" --run ",
                    tell =
                        "sh -c \"printenv QV_SERVERS QV_ACCOUNT_SERVER_PORT; cat \\$QV_FOLDER/worker.port\" "
                        "| xargs";
  // Both others play while the first one does.
  const std::string others = play + "one" + run + tell + "; " + play + "two" + run + tell;
  FILE* output = popen((play + "one" + run + "sh -c '" + tell + "; " + others + "'").c_str(), "r");
  ASSERT_TRUE(output);
  std::vector<std::string> servers;
  char line[200];
  while (std::fgets(line, sizeof line, output)) servers.emplace_back(line);
  EXPECT_EQ(pclose(output), 0);
  ASSERT_EQ(servers.size(), 3u);
  EXPECT_EQ(servers[0], servers[1]);
  // Each line keeps its newline, which parts the words of the two plays. One shared address would
  // leave five in the set.
  std::istringstream words(servers[0] + servers[2]);
  const std::set<std::string> doors{std::istream_iterator<std::string>(words), {}};
  EXPECT_EQ(doors.size(), 6u) << "each has its own for players, accounts and workers";
}
