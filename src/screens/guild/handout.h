#pragma once

#include <map>
#include <vector>

#include "player/guilds.h"
#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// The officers give what the raids have brought to whom they choose.
class HandOut : public GuildTheme {
 public:
  explicit HandOut(GuildScene& scene);

  // The button in the management menu, which waits to be shown: asks what there is.
  void open();

 private:
  // A piece of one raid, with what the choice of a member needs.
  struct Piece {
    int item = 0, raid = 0;
    std::int64_t timeOut = 0;
    std::vector<std::int64_t> wantedBy;
  };
  using Damages = std::map<std::int64_t, std::int64_t>;

  PanelLogic logic();
  void showPieces(const Message& info);
  void addPiece(const Piece& piece);
  void distributeItem(int row);
  void addMembers(const char* caption, const std::vector<guilds::Member>& group, const Damages& damages);
  void selectMember(int row);
  void give(std::int64_t uid);

  std::vector<guilds::Member> members;
  std::map<int, Damages> damages;  // by raid
  std::map<int, Piece> pieces;     // by the number that a row remembers
  int chosen = 0;                  // the number of the piece that is given away
};

}  // namespace qv::ui::guild
