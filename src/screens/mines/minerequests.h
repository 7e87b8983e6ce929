#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "net/request.h"

// What the player asks of the server about treasures. The player model has taken each reply when the
// functions here are called; they run only while the owner lives.
namespace qv::ui {

// Asks for the treasures and opens "excavatemap", or without any "excavatesearch", unless the player has gone
// elsewhere by then. With an id, it is for that treasure alone, which may be gone. The function runs in any
// case.
void openMines(const Owner& owner, std::int64_t treasure = 0, std::function<void()> ended = {});

// Asks for them again, for a screen that shows them already.
void refreshMines(const Owner& owner, std::function<void()> refreshed);

// Opens the treasure that somebody has asked the player to defend, while it can still be defended.
void openDefence(const Owner& owner, std::int64_t treasure, std::int64_t applicant);

// Pays for a search. The function hears in any case: whether it took place, as far as the server has
// answered, and what was found, if anything.
struct SearchResult {
  bool answered = false;
  bool searched = false;
  std::string searchOwner = "";
  int searchTypeid = 0;
};
void searchTreasure(const Owner& owner, std::function<void(const SearchResult&)> ended);

// Gives up the attack under way.
void doClearExcavateBattle(const Owner& owner, std::function<void(bool success)> callback);

// Others' attacks on the player's treasures, an `excavate_history` each, and the battles of one of them, an
// `excavate_battle` each. A hasty player gets each once.
using RecordsHandler = std::function<void(const std::vector<Message>& records)>;
void queryHistory(const Owner& owner, RecordsHandler callback);
void queryBattles(const Owner& owner, std::int64_t history, RecordsHandler callback);
// Claims the vitality for a defence that held.
void drawDefReward(const Owner& owner, std::int64_t history,
                   std::function<void(bool success, int vitality)> callback);

// Gives up a treasure, and shows what the player keeps of its yield. The function runs on success alone.
void doGiveup(const Owner& owner, std::int64_t treasure, std::function<void()> callback);

}  // namespace qv::ui
