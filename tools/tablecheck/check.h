#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/datatable.h"

// Holds the data tables to their rules. Each family of tables has a file of its own with one function, named
// in the list in main.cpp; it reads the tables and tells the report about every row that breaks a rule.
class Report {
 public:
  // One mistake: where it stands, and what is wrong. It is told once.
  void mistake(const std::string& sentence);
  // Tells a mistake unless the condition holds.
  void expect(bool condition, const std::string& sentence) {
    if (!condition) mistake(sentence);
  }
  // In a table: the row or column, and what is wrong.
  void mistake(const std::string& table, const std::string& place, const std::string& what);
  // Tells a mistake unless the condition holds.
  void expect(bool condition, const std::string& table, const std::string& place, const std::string& what) {
    if (!condition) mistake(table, place, what);
  }
  // Every value of the column, 0 aside, is a key of the other table.
  void references(qv::TableName table, qv::ColumnName column, qv::TableName other);

  size_t count() const { return told.size(); }
  const std::set<std::string>& faultyTables() const { return tables; }

 private:
  std::set<std::string> told;
  std::set<std::string> tables;
};

// The item is there, and not only to be sold again.
bool isOfUse(int item);

// Names a row: "data/tables/Unit.csv, ID 28".
std::string rowOf(const qv::DataRow& row);
// All words of a list in data/, but for remarks.
std::set<std::string> wordsIn(const char* path);
// All code of a folder and of those in it, to look for names that it speaks of.
std::string codeOf(const std::string& folder);

// The keys of a row as text, such as "28, 3", for the place of a mistake.
std::string keyOf(const qv::DataRow& row, const std::vector<std::string>& keyColumns);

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
// The words of one language.
void checkWords(Report& report, const std::string& code);

// Keeps the settled tables as they are now.
bool settle();
