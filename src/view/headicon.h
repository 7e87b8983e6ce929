#pragma once

#include <optional>
#include <string>

#include "view/resources.h"

// The heads of players and heroes: a masked picture, with a frame, a level and a name where they are wanted.
namespace qv {

// Which picture a head shows, and how wide. Without an avatar and a picture it is the player's own.
struct HeadIcon {
  std::optional<int> id = std::nullopt;  // an avatar
  std::string res = "";                  // a picture
  double length = 0;                     // 0 for the usual width
};

// A masked picture; both are nullptr for an unknown avatar.
ClippedPicture getHeadIcon(const HeadIcon& description = {});
// The same in a golden frame.
std::shared_ptr<Sprite> getTeamHead(const HeadIcon& description = {});

struct LevelIcon {
  std::shared_ptr<Sprite> node;
  std::shared_ptr<Label> label;
};
LevelIcon getLevelIcon(int level, bool vip = false);

// A hero by `hid`, else an avatar.
struct HeroOrAvatar {
  std::optional<int> hid;
  int id = 1;
  bool vip = false;  // in gold
  double length = 0;
};
struct FramedHead {
  std::shared_ptr<Sprite> node;
  std::shared_ptr<Sprite> frame;
};
// A head of 80 by 80 in a frame; nullptr for an unknown hero or avatar.
FramedHead getHeroIconByID(const HeroOrAvatar& description);

// A framed head with the name and the level that are given.
struct WholeHeadIcon : HeroOrAvatar {
  double scale = 1;
  std::optional<std::string> name;
  double nameWidth = 0;  // a wider name shrinks to it
  std::optional<int> level;

  // Where the name and the badge stand from the edge of the head, and the style of the name.
  double nameposition = 28;
  std::string namefont = "guild_join_list_guildname";
  double levelposition = 8;
};
NodePtr getWholeHeadIcon(const WholeHeadIcon& description);

// What a treasure yields; nullptr for an unknown kind.
std::shared_ptr<Sprite> getProduceIcon(int typeId);
// The name of a treasure in brackets, with a picture of what it yields and how many players it takes; nullptr
// for an unknown kind.
std::shared_ptr<Sprite> getExcavateNameTag(int typeId);

}  // namespace qv
