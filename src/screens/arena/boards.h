#pragma once

#include <vector>

#include "core/message.h"
#include "ui/draglist.h"
#include "ui/popwindow.h"

namespace qv::ui {

// A titled board with a list, over the arena.
class ArenaBoard : public PopWindow {
 public:
  ArenaBoard(const std::string& identity, const std::string& title);

 protected:
  // The next row stands below the last one.
  void addRow(const NodePtr& row, double height, double gap);

  std::shared_ptr<DragList> draglist;

 private:
  double height = 0;
};

// What the ranks earn, and how fights go.
class RulesBoard : public ArenaBoard {
 public:
  explicit RulesBoard(int rank);
};

// The best of the ladder. A tap on one shows who he is.
class RankBoard : public ArenaBoard {
 public:
  // Messages `ladder_rank`, the first of the ladder first.
  explicit RankBoard(const std::vector<Message>& ranks);

 private:
  void addRank(int rank, const Message& summary);
  void askForOpponent(int rank);

  std::vector<NodePtr> rows;
  std::vector<std::int64_t> users;
};

// The player's latest fights. Each can be watched again.
class RecordBoard : public ArenaBoard {
 public:
  // Messages `ladder_record`, the latest first.
  explicit RecordBoard(const std::vector<Message>& records);

 private:
  struct Row {
    NodePtr replay, press, share, sharePress;
    std::int64_t id = 0;
    std::string opponent;
  };
  void addRecord(const Message& record);
  void watch(std::int64_t id);

  std::vector<Row> rows;
};

}  // namespace qv::ui
