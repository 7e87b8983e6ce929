#pragma once

#include "screens/choosers/avatarlist.h"
#include "screens/choosers/selectwindow.h"

namespace qv::ui {

// The player chooses a new head. The server is asked first; when it refuses, the window stays open.
class AvatarChooser : public SelectWindow {
 public:
  AvatarChooser();

 private:
  // An avatar with the group that it belongs to and its place there.
  struct Place {
    const AvatarGroup* group;
    int index;
  };
  void createAvatar(const Place& place);
  void addTitle(const AvatarGroup& group);
  void addUnlockPrompt(const AvatarGroup& group);
  int avatarAt(Point point) const;
  void sendChoice(int avatar);

  const std::vector<AvatarGroup> groups;
  std::vector<Place> places;
  std::vector<std::shared_ptr<Sprite>> frames;  // by place
  int asked = 0;                                // choices that the server has not answered yet
  bool taken = false;                           // it took the last one that it answered
};

}  // namespace qv::ui
