#pragma once

#include "screens/announce/announcewindow.h"
#include "screens/announce/leveluplines.h"

namespace qv::ui {

// The team has reached a higher level: what rose, and what is open now.
class LevelupWindow : public NoticeWindow {
 public:
  // nullptr when the level did not rise.
  static std::shared_ptr<LevelupWindow> create(const announcement::PlayerLevelup& param,
                                               const AnnounceOptions& options);
  LevelupWindow(const std::vector<LevelupLine>& lines, const AnnounceOptions& options);

 private:
  void addChange(const LevelupLine& line, double y);
};

}  // namespace qv::ui
