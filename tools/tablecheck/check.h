#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/datatable.h"

// Holds the data tables to the rules that reach beyond a column; those of single columns stand in
// tools/columns.txt. Each family of tables has a file of its own with one function, named in the list in
// main.cpp; it reads the tables and tells the report about every row that breaks a rule.
class Report {
 public:
  // One mistake: where it stands, and what is wrong. It is told once.
  void mistake(const std::string& sentence);
  void expect(bool condition, const std::string& sentence) {
    if (!condition) mistake(sentence);
  }
  // In a table or another file, at a place such as "ID 28".
  void mistake(const std::string& table, const std::string& place, const std::string& what);
  void expect(bool condition, const std::string& table, const std::string& place, const std::string& what) {
    if (!condition) mistake(table, place, what);
  }
  // In a row, or in one of its cells.
  void expect(bool condition, const qv::DataRow& row, const std::string& what);
  void expect(bool condition, const qv::DataRow& row, qv::ColumnName column, const std::string& what);

  // A number lies between two others.
  void range(const qv::DataRow& row, qv::ColumnName column, double lowest, double highest);
  // A cell says the only thing that it can say here.
  void equal(const qv::DataRow& row, qv::ColumnName column, const qv::Value& wanted,
             const std::string& reason);
  // A cell holds one of these words.
  void choice(const qv::DataRow& row, qv::ColumnName column, const std::vector<std::string>& words);
  // A cell, or every part of a list, is a key of the other table; 0 and nothing are free.
  void reference(const qv::DataRow& row, qv::ColumnName column, qv::TableName other);
  // A cell names an item that is there, and not only to be sold again; 0 and nothing are free.
  void usable(const qv::DataRow& row, qv::ColumnName column);

  size_t count() const { return told.size(); }
  const std::set<std::string>& faultyTables() const { return tables; }
  bool isFaulty(const qv::DataRow& row) const { return rows.contains(&row); }

 private:
  std::set<std::string> told;
  std::set<std::string> tables;
  std::set<const qv::DataRow*> rows;
  std::set<std::string> cells;
};

// Of equip.csv; heroes wear it.
bool isGear(const qv::DataRow& item);
// Names a row: "data/tables/Unit.csv, ID 28".
std::string rowOf(const qv::DataRow& row);
// All words of a list in data/, but for remarks.
std::set<std::string> wordsIn(const char* path);
// All texts that stand in quotes in the code of a folder, and what stands between them.
std::set<std::string> textsInCode(const std::string& folder);

// The families, each in a file of its own.
void checkArt(Report& report);
void checkBattle(Report& report);
void checkCampaign(Report& report);
void checkCatalogues(Report& report);
void checkEvents(Report& report);
void checkItems(Report& report);
void checkLanguages(Report& report);
void checkLayouts(Report& report);
void checkPlayerTables(Report& report);
void checkPuppets(Report& report);
void checkRankPlans(Report& report);
void checkSchema(Report& report);
void checkSettled(Report& report);
void checkShops(Report& report);
void checkSound(Report& report);

// Keeps the settled tables as they are now.
bool settle();
