/*
 * Measures whole requests between a client and a practice server that live in the same thread of
 * one process. The local ask sends a message and then drives both sides by turns until the answer
 * is in. After a login the player is filled directly on the server, then 2000 sales are timed, and
 * at last rankings over a crowd of 5000 accounts.
 */
#include <unistd.h>

#include <optional>

#include "bench.h"
#include "core/datatable.h"
#include "core/packing.h"
#include "host/files.h"
#include "host/log.h"
#include "net/connection.h"
#include "net/load.h"
#include "net/request.h"
#include "practice/gameserver.h"
#include "tables/items.h"

namespace bench {

// A request that changes a player who has everything: from the client to the server, onto the disk, and back.
// And one that looks at all players, of whom there may be many.
void practice() {
  constexpr int requests = 2000;
  // The process id keeps runs at the same time out of each other's files.
  const auto folder = std::filesystem::temp_directory_path() / ("qv-bench-" + std::to_string(getpid()));
  host::setWritableFolder(folder);
  host::setLogSink([](std::string_view) {});
  ::practice::GameServer server({folder / "players", 0, "0", {}, 7});
  server.isProven = [](const std::string&, const std::string&) { return true; };
  server.start();
  qv::endSession();
  qv::network::load();
  qv::gameServer() = {"127.0.0.1", server.port()};
  qv::setPuid("collector");
  auto ask = [&](qv::Message message, const char* type) {
    std::optional<bool> granted;
    qv::send(std::move(message), type, qv::Request{.ended = [&](bool answered) { granted = answered; }});
    // Nobody else moves the server or the connection, so both are polled here. The callback holds
    // references to locals, which live on because the loop waits for it; a refusal also ends the
    // loop, but fails the check below.
    while (!granted) {
      server.poll();
      qv::proc_net(0);
    }
    expectReached(*granted, std::string("the answer to ") + type);
  };
  ask(qv::upmsg("login"), "login");
  // The account is looked up only after the login has been answered.
  qv::Player& player = server.accounts.find("collector")->player;
  for (const qv::DataRow* unit : qv::getDataTable("Unit")->rows()) {
    const int id = unit->integer("ID");
    if (id > 0 && id < 100 && unit->flag("Enable") && !player.getHero(id)) player.addHero(id);
  }
  for (int item = 101; item < 500; ++item) {
    if (qv::itemProfile(item)) player.addEquip(item, 900);
  }
  const double seconds = secondsOf([&] {
    for (int i = 0; i < requests; ++i) {
      qv::Message sale = qv::upmsg("sell_item");
      // The sales go round items 101 to 120, so each is sold 100 times, well within the 900 in
      // stock.
      sale["_item"].add(qv::packItem(101 + i % 20, 1));
      ask(std::move(sale), "sell_item");
    }
  });
  report("practice.request", seconds * 1000 / requests, "ms");

  constexpr int crowd = 5000, looks = 20;
  for (int number = 0; number < crowd; ++number) server.accounts.create("crowd" + std::to_string(number));
  const double looking = secondsOf([&] {
    for (int i = 0; i < looks; ++i) {
      qv::Message ranking = qv::upmsg("query_ranklist");
      ranking["_rank_type"] = "hero_team_gs";
      ask(std::move(ranking), "query_ranklist");
    }
  });
  report("practice.ranking_of_5000", looking * 1000 / looks, "ms");
  qv::endSession();
  std::filesystem::remove_all(folder);
}

}  // namespace bench
