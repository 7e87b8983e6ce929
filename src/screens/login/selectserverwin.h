#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/message.h"
#include "screens/login/serverrows.h"
#include "ui/basescene.h"

namespace qv::ui {

// The switch to another server during play. It shows every server with the player's character on it; a move
// restarts the client, which then begins with the chosen server.
class SelectServerWin : public BaseScene {
 public:
  SelectServerWin();

  // Takes the reply with the list. The screen that is open draws it.
  static void updateServerList(const Message& reply);

  struct Server {
    std::string id;
    std::string name;
    std::optional<std::string> playerName;  // absent without a character there
    std::optional<int> playerLevel;
  };
  static std::vector<Server> readServers(const Message& reply);

 private:
  void createList();
  void draw(std::vector<Server> list);
  void fillCurrent();
  void confirmChoice();
  void move(const Server& server);
  void back();

  std::shared_ptr<Layer> container;
  std::unique_ptr<ServerRows> rows;
  std::vector<Server> servers;  // as the rows show them
  std::optional<Server> choice;
  std::string currentName;
  bool open = true;  // until the player leaves or moves
};

}  // namespace qv::ui
