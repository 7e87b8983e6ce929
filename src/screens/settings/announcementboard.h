#pragma once

#include "core/value.h"
#include "ui/popwindow.h"

namespace qv::ui {

class DragList;

// The publisher's news: a board for each entry of `announcementConfig`, with its `Title` and `Msg`.
class AnnouncementBoard : public PopWindow {
 public:
  explicit AnnouncementBoard(const Value& document);

 private:
  void addBoard(const Value& entry, int place);

  std::shared_ptr<DragList> draglist;
};

}  // namespace qv::ui
