// The texts of every language: what the game fills in, and what it tells items apart by. Where one language
// differs from the others, it is the one to look at.

#include <algorithm>
#include <filesystem>
#include <regex>

#include "core/languagetexts.h"
#include "core/localstring.h"
#include "core/writing.h"
#include "host/files.h"
#include "player/hero.h"
#include "texts.h"

namespace {

const std::string english = "en-US";

using Pieces = std::vector<std::string>;

Pieces piecesOf(const std::string& text, const std::regex& pattern) {
  Pieces pieces;
  for (std::sregex_iterator piece(text.begin(), text.end(), pattern), end; piece != end; ++piece)
    pieces.push_back(piece->str());
  return pieces;
}

// What the first have and the second lack.
Pieces without(Pieces pieces, const Pieces& others) {
  // Each of the others takes away one equal piece at most, so repeats count: "#" "#" without "#"
  // leaves one "#".
  for (const std::string& other : others) {
    const auto same = std::ranges::find(pieces, other);
    if (same != pieces.end()) pieces.erase(same);
  }
  return pieces;
}

std::string quoted(const Pieces& pieces) {
  std::string list;
  for (const std::string& piece : pieces) list += (list.empty() ? "\"" : " \"") + piece + "\"";
  return list;
}

// What most of them have; English, which comes first, where there is no most.
template <typename View>
auto usual(const std::vector<const WrittenText*>& translations, View view) {
  // The value that the view gives is the key, so it needs an order. The list may not be empty, as
  // its first text is read.
  std::map<decltype(view(*translations[0])), int> counts;
  for (const WrittenText* text : translations) ++counts[view(*text)];
  // The first text leads, and another value must be strictly more frequent to replace it: with
  // counts 2 and 2 the first stays. Of two others that beat it equally, the one that sorts first
  // wins.
  auto most = counts.find(view(*translations[0]));
  for (auto other = counts.begin(); other != counts.end(); ++other) {
    if (other->second > most->second) most = other;
  }
  return most->first;
}

std::string difference(const Pieces& own, const Pieces& others) {
  const Pieces lacks = without(others, own), more = without(own, others);
  // Both are empty when the same pieces stand in another order. checkFrame can meet this, as it
  // compares frames with their order; checkNumbers comes here only when a number is lacking.
  if (lacks.empty() && more.empty())
    return "has " + quoted(own) + " where the other languages have " + quoted(others) +
           "; write \"%2$s\" for the second value";
  if (more.empty()) return "lacks " + quoted(lacks) + ", which the other languages have";
  if (lacks.empty()) return "has " + quoted(more) + ", which the other languages lack";
  return "has " + quoted(more) + " where the other languages have " + quoted(lacks);
}

// The patterns in the order of their values: a sentence may turn them round and say so, "%2$s ... %1$d".
std::string inOrder(const std::string& text) {
  static const std::regex pattern("%(([1-9])\\$)?([0-9.]*[ds])");
  const std::sregex_iterator first(text.begin(), text.end(), pattern), last;
  std::map<int, std::string> byValue;
  // Patterns without a place take 1, 2, 3 in turn, whatever numbered ones stand between: in "%2$s
  // %d" the "%d" gets 1.
  int count = 0, next = 0;
  for (auto found = first; found != last; ++found, ++count)
    byValue[(*found)[2].matched ? std::stoi((*found)[2]) : ++next] = "%" + (*found)[3].str();
  // Where a value is left out or stands twice, they stay as they are.
  if (count == 0 || byValue.size() != size_t(count) || byValue.rbegin()->first != count) return text;
  // Here the keys are exactly 1 to count, one for each pattern found. "%2$s of %1$d" becomes "%d
  // of %s": the words between stay in place, and the patterns go in by value.
  std::string ordered;
  auto value = byValue.begin();
  std::string rest = text;
  for (auto found = first; found != last; ++found, ++value) {
    ordered += found->prefix().str() + value->second;
    rest = found->suffix();
  }
  return ordered + rest;
}

// What is left of a text without its words: patterns, line breaks and markup, in order.
Pieces frameOf(const WrittenText& text) {
  // The first alternative that fits wins, so whole markup must stand before its parts: "#br#"
  // before "#+", and "<...>" before a lone "<". The last one is a backslash and an "n" as two
  // characters, not a real line break.
  static const std::regex pieces(
      "#\\d+#v_\\w+#|#br#|<text\\|\\w+\\||<[^<>]*>|(\\|\\d+)?>|<|%([1-9]\\$)?[0-9.]*[ds]|#+|\\\\n");
  // inOrder comes first, so a language that turns its values round and says so has the same
  // patterns as one that doesn't.
  Pieces frame = piecesOf(inOrder(text.words), pieces);
  // Some languages write percent signs before the number.
  static const std::regex percentSign("%%|%(?![0-9.$]*[A-Za-z])");
  // They go to the end of the frame, so their place in the sentence makes no difference: "50%" and
  // "%50" both add one "%".
  for (const std::string& sign : piecesOf(text.words, percentSign)) frame.push_back(sign);
  return frame;
}

// What another language says, as an example.
std::string example(const std::vector<const WrittenText*>& translations, const WrittenText& text) {
  constexpr size_t longest = 100;
  for (const WrittenText* other : translations) {
    // A text is told from the others by its address, so callers must pass the very object from the
    // list and not a copy.
    if (other != &text && !other->words.empty() && other->words.size() <= longest)
      return "; " + other->language + " says \"" + other->words + "\"";
  }
  return "";
}

void checkFrame(TextReport& report, const std::vector<const WrittenText*>& translations) {
  const Pieces expected = usual(translations, frameOf);
  for (const WrittenText* text : translations) {
    const Pieces frame = frameOf(*text);
    if (frame != expected) report.mistake(*text, difference(frame, expected) + example(translations, *text));
  }
}

void checkFile(TextReport& report, const std::vector<const WrittenText*>& translations) {
  const std::string file = usual(translations, [](const WrittenText& text) { return text.file; });
  for (const WrittenText* text : translations) {
    if (text->file == file) continue;
    const auto hasFile = [&](const std::string& code) {
      return std::filesystem::exists(host::packagedFolder() / "language" / code / text->file);
    };
    // If at least two languages have a file of this name, only the text stands in the wrong place.
    // If not, the name of the file itself is the odd one, and the report gets a record with just
    // the language and the file filled in.
    if (std::ranges::count_if(qv::languagesWithTexts(), hasFile) > 1) {
      report.mistake(*text, "stands in " + file + " in the other languages");
    } else {
      report.mistake({"", "", text->language, text->file, 0},
                     "is called " + file + " in the other languages");
    }
  }
}

// Numbers in figures. A language may write a small one as a word, or have one more.
Pieces numbersOf(const WrittenText& text) {
  // Digits of markup are no figures, and a blank in their place keeps the neighbours apart. Group
  // and decimal signs vanish alike: "1,234.5" and "1.234,5" both give "12345". The no-break space
  // can't go into the bracket, which matches one byte, while UTF-8 needs two for it. Numbers start
  // at a digit from 1 to 9, so "0" is not listed.
  static const std::regex markup("%[1-9]\\$|#\\d+#|<text\\|\\w+\\||\\|\\d+>"),
      groups("(\\d)([.,]|\u00A0)(?=\\d)"), number("[1-9]\\d*");
  Pieces numbers =
      piecesOf(std::regex_replace(std::regex_replace(text.words, markup, " "), groups, "$1"), number);
  // Languages order their sentences differently; sorted, the lists are equal whenever the numbers
  // are.
  std::ranges::sort(numbers);
  return numbers;
}

void checkNumbers(TextReport& report, const std::vector<const WrittenText*>& translations) {
  const Pieces expected = usual(translations, numbersOf);
  for (const WrittenText* text : translations) {
    const Pieces numbers = numbersOf(*text), lacks = without(expected, numbers);
    const bool isLarge = std::ranges::any_of(lacks, [](const auto& number) { return number.size() > 1; });
    // With "10" and "3" expected, a text with only "10" passes, as the "3" may be a word there.
    // Only "3" is reported for the missing "10", and "10" with "4" because an equal count with
    // another number means a changed value.
    if (isLarge || (!lacks.empty() && numbers.size() == expected.size()))
      report.mistake(*text, difference(numbers, expected) + example(translations, *text));
  }
}

// A piece of a sentence begins or ends with a blank, but for a sign there, and for particles of Korean.
void checkBlanks(TextReport& report, const std::vector<const WrittenText*>& translations) {
  const auto isDouble = [](const WrittenText& text) { return text.words.find("  ") != std::string::npos; };
  const auto begins = [](const WrittenText* text) { return text->words.starts_with(' '); };
  const auto ends = [](const WrittenText* text) { return text->words.ends_with(' '); };
  // Where char is signed, the bytes of letters beyond ASCII are below zero; they count as letters
  // here.
  const auto isLetter = [](char letter) {
    return std::isalpha(static_cast<unsigned char>(letter)) || letter < 0;
  };
  // A blank in one language alone is taken for a slip there. From two on it is the rule, and the
  // languages without it are asked for it.
  const auto beginning = std::ranges::count_if(translations, begins),
             ending = std::ranges::count_if(translations, ends);
  const bool usuallyDouble = usual(translations, isDouble);
  for (const WrittenText* text : translations) {
    // front and back, further down, may not be called on an empty text.
    if (text->words.empty()) continue;
    if (isDouble(*text) && !usuallyDouble) report.mistake(*text, "has two blanks in a row");
    if (begins(text) && beginning == 1) report.mistake(*text, "has one blank too many behind \" = \"");
    if (ends(text) && ending == 1) report.mistake(*text, "has a blank too many at its end");
    if (!begins(text) && beginning > 1 && isLetter(text->words.front()) && text->language != "ko-KR")
      report.mistake(*text, "needs one more blank behind \" = \", as in the other languages");
    if (!ends(text) && ending > 1 && isLetter(text->words.back()))
      report.mistake(*text, "needs a blank at its end, as in the other languages");
  }
}

// Whole sentences, or some of their words. Heroes keep their names.
void checkTranslated(TextReport& report, const std::vector<const WrittenText*>& translations) {
  // The bracket shuts out everything from the blank to "@", digits included. Equal texts count
  // only if they have two such words in a row, so "HP 100" may be the same in every language.
  static const std::regex words("[^ -@]{2,} [^ -@]{2,}"), markup("<text\\|\\w+\\|"),
      englishWords("(^| )(the|you|your|and|with|this) ", std::regex::icase);
  std::map<std::string, std::string> languages;  // by sentence
  for (const WrittenText* text : translations) {
    // The whole list shares one key, so the first text settles it for all.
    if (text->key.starts_with("NUMBERS.") || text->key.starts_with("Unit.hero.alias.")) return;
    const std::string sentence = std::regex_replace(text->words, markup, " ");
    // emplace keeps the first language that has a sentence, and later ones are reported against
    // it. The markup is gone by now, so a different name inside it doesn't make two texts differ.
    const auto [other, isNew] = languages.emplace(sentence, text->language);
    if (!isNew && std::regex_search(sentence, words))
      report.mistake(*text,
                     "has the same words as " + other->second + "; one of the two waits for its translation");
    std::smatch word;
    if (text->language != english && std::regex_search(sentence, word, englishWords))
      report.mistake(*text, "has the English word \"" + word[2].str() + "\" and waits for a translation");
  }
}

void checkFilled(TextReport& report, const std::vector<const WrittenText*>& translations) {
  // Emptiness is put to the vote, and the first language decides where as many texts are empty as
  // have words.
  const bool expected = usual(translations, [](const WrittenText& text) { return text.words.empty(); });
  for (const WrittenText* text : translations) {
    if (text->words.empty() != expected)
      report.mistake(*text, expected ? "has words, and in the other languages none"
                                     : "has no words" + example(translations, *text));
  }
}

// A word beside a number has as many forms as the language tells apart.
void checkForms(TextReport& report, const WrittenText& text) {
  const int most = qv::formsIn(text.language);
  if (most == 0) return;  // checkWriting tells why
  static const std::regex braces("\\{([^{}]*)\\}");
  // There is one form more than there are bars: for a language with 2, "{day|days}" passes and
  // "{day}" doesn't.
  for (const std::string& forms : piecesOf(text.words, braces)) {
    if (1 + std::ranges::count(forms, '|') != most)
      report.mistake(text, "needs " + std::to_string(most) + " forms, parted by \"|\", in " + forms);
  }
  // Whole pairs are taken out first, so a brace that is left has no partner or had another pair
  // inside.
  if (std::regex_replace(text.words, braces, "").find_first_of("{}") != std::string::npos)
    report.mistake(text, "needs \"{\" before and \"}\" behind the forms of a word");
}

// Numbers within a text have the groups of those that the game fills in: "1,500", not "1500".
void checkGroups(TextReport& report, const WrittenText& text) {
  // The digits must follow the beginning, a blank or "_", so those in "#1500#" don't count. Only
  // the first such number of a text is reported.
  static const std::regex ungrouped("(^|[ _])([0-9]{4,})");
  std::smatch number;
  if (std::regex_search(text.words, number, ungrouped))
    report.mistake(text, "writes " + number[2].str() + " without groups of digits");
}

// How the languages write numbers.
void checkWriting(TextReport& report, const TextsByKey& texts) {
  // The pattern must fit the whole text. A key that no language has is passed over.
  const auto check = [&](const std::string& key, const std::string& pattern, const std::string& wanted) {
    const auto found = texts.find(key);
    if (found == texts.end()) return;
    for (const WrittenText* text : found->second) {
      if (!std::regex_match(text->words, std::regex(pattern)))
        report.mistake(*text, "says \"" + text->words + "\" and not " + wanted);
    }
  };
  // The group sign may take several bytes, hence the "+", while the decimal sign is a single one.
  // "1.234,5" fits; "1 234,5" with a plain blank doesn't.
  check("NUMBERS.SAMPLE", "1[^0-9 ]+234[^0-9 ]5", "1,234.5 with the signs of the language (no plain blank)");
  check("NUMBERS.PERCENT", "%[^0-9 ]*12|12[^0-9 ]*%", "12% as the language writes it (no plain blank)");
  check("NUMBERS.FORMS", "all alike|(none or )?one, more|one, few, many",
        "\"all alike\", \"one, more\", \"none or one, more\" or \"one, few, many\"");
}

// The English of the game is American.
void checkSpelling(TextReport& report, const WrittenText& text) {
  // The words are open at their end: "colour" finds "colourful" too, and for "travelled" the
  // message quotes only "travell".
  static const std::regex british(
      "\\b(armour|behaviour|colour|favour|harbour|honour|humour|labour|neighbour|rumour|vapour)|"
      "\\b(defence|offence|centre|grey|jeweller|sceptre|theatre|travell)|"
      "\\b(apolog|organ|real|recogn)is(e|ing)",
      std::regex::icase);
  std::smatch found;
  if (std::regex_search(text.words, found, british))
    report.mistake(text, "writes \"" + found.str() + "\" as in Britain");
}

// The families of items and the uses of consumables.
void checkItemFamilies(TextReport& report, const Language& language) {
  std::map<std::string, std::string> keys;  // by words
  for (const char* key :
       {"EQUIP.PARTS", "EQUIP.SYNTHETICS", "EQUIP.REEL", "EQUIP.FRAGMENT", "EQUIP.SOUL_STONE",
        "EQUIP.CONSUMABLES", "equip.2.0.0.108", "equip.2.0.0.155", "EQUIP.EXPERIENCE_PILL",
        "EQUIP.TONIC_PILLS", "EQUIP.ENCHANTING", "EQUIP.GARBAGE", "EQUIP.SWEEP_TICKET"}) {
    const auto text = language.texts.find(key);
    if (text == language.texts.end()) continue;
    // The first key in the list keeps the words, and a later one with the same words is reported
    // as its double.
    const auto [other, isNew] = keys.emplace(text->second.words, key);
    if (!isNew) report.mistake(text->second, "calls its items as " + other->second + " does");
  }
}

// A task that asks for a rank calls it as the hero's window does. Every hero has the first one.
void checkRankOfTask(TextReport& report, const Language& language, const WrittenText& text, int rank) {
  if (rank <= 1) return;
  const auto [color, step] = qv::Hero::getRankName(rank);
  const std::string name = qv::textIn(language.code, color) + step;
  const size_t place = text.words.find(name);
  // A plus sign straight behind the name makes it another rank: where the task asks for "Blue", a
  // text with "Blue+2" doesn't name it.
  if (place == std::string::npos || text.words.find('+', place + name.size()) == place + name.size())
    report.mistake(text, "does not name the rank of its task, \"" + name + "\"");
}

// A task that asks for a stage calls it by its name.
void checkTaskTexts(TextReport& report, const Language& language) {
  auto stages = qv::getDataTable("Stage");
  for (const qv::DataRow* task : qv::getDataTable("Task")->rows()) {
    const std::string& type = task->text("Task Progress Type");
    const auto text = language.texts.find(task->text("Task Detail"));
    if (type == "MultiHeroRank" && text != language.texts.end())
      checkRankOfTask(report, language, text->second, task->integers("Task Progress ID").front());
    if ((type != "FarmStage" && type != "CompleteStage") || text == language.texts.end()) continue;
    const qv::DataRow* stage = stages->row(task->integers("Task Progress ID").front());
    const std::string name = stage ? qv::textIn(language.code, stage->text("Stage Name")) : "";
    // An unknown stage has an empty name and is reported too. That needs its own test, because
    // find meets an empty string in every text.
    if (name.empty() || text->second.words.find(name) == std::string::npos)
      report.mistake(text->second, "does not name the stage of its task, \"" + name + "\"");
  }
}

// A cell with a list gives each of its numbers. All columns count, so any cell of the row can
// answer for a figure in the text.
Pieces numbersOf(const qv::DataRow& row) {
  Pieces numbers;
  for (const std::string& column : row.columns().names) {
    const qv::Value& cell = row[column];
    for (int number : cell.isTable() ? row.integers(column) : std::vector<int>{cell.integer()})
      numbers.push_back(std::to_string(number));
  }
  return numbers;
}

// What a text says in figures stands in the row that it belongs to. Of pieces it says how many are needed.
void checkNumbersOfRows(TextReport& report, const Language& language) {
  std::map<int, std::string> needed;  // by piece
  for (const qv::DataRow* row : qv::getDataTable("fragment")->rows())
    needed[row->integer("Fragment ID")] = std::to_string(row->integer("Fragment Count"));
  const std::pair<std::string, std::string> columns[] = {
      {"Task", "Task Detail"}, {"Todolist", "Task Detail"}, {"equip", "Description"}};
  for (const auto& [table, column] : columns) {
    for (const qv::DataRow* row : qv::getDataTable(table)->rows()) {
      const auto found = language.texts.find(row->text(column));
      if (found == language.texts.end()) continue;
      static const std::regex clockOrRank("\\d+:\\d+|[^ ]\\+\\d");
      // A copy, so that the text in the language stays whole. Times such as "12:30" and ranks such
      // as "Blue+2" are cut out and not looked for in the row; "+5" behind a blank stays.
      WrittenText text = found->second;
      text.words = std::regex_replace(text.words, clockOrRank, "");
      Pieces numbers = numbersOf(*row);
      // For an item that is no piece the map gives an empty string, which matches nothing, as
      // numbers from a text have at least one digit.
      if (table == "equip") numbers.push_back(needed[row->integer("Item_ID")]);
      // Each number of the row answers for one in the text, so a figure said twice must stand
      // there twice. "1,500" has lost its comma by now and is looked for as 1500.
      const Pieces wrong = without(numbersOf(text), numbers);
      if (!wrong.empty())
        report.mistake(
            text, "says " + quoted(wrong) + ", and its row in data/tables/" + table + ".csv another number");
    }
  }
}

// Forbidden words count within others, too. One that is too short forbids what everybody says.
void checkForbidden(Report& report, const Language& language) {
  // The report goes to the row of the word and not to the text. The search tells upper and lower
  // case apart.
  for (const qv::DataRow* row : qv::getDataTable("dirtywords")->rows()) {
    const std::string& word = row->text("Word");
    for (const auto& [key, text] : language.texts) {
      report.expect(text.words.find(word) == std::string::npos, *row, "Word",
                    "would forbid what the game says itself, such as \"" + text.words + "\"");
    }
  }
}

}  // namespace

void checkLanguages(Report& tables) {
  TextReport report(tables);
  const std::vector<Language> languages = readLanguages(report);
  // The map points into languages, which must outlive it and stay unchanged. Each list keeps the
  // order of the languages, and usual relies on that order when it settles a tie.
  TextsByKey texts;
  for (const Language& language : languages) {
    for (const auto& [key, text] : language.texts) texts[key].push_back(&text);
  }
  checkKeys(report, languages, texts);
  checkWriting(report, texts);
  for (const auto& [key, translations] : texts) {
    checkFile(report, translations);
    checkFilled(report, translations);
    checkTranslated(report, translations);
    for (const WrittenText* text : translations) checkForms(report, *text);
    checkFrame(report, translations);
    checkBlanks(report, translations);
    checkNumbers(report, translations);
    for (const WrittenText* text : translations) checkGroups(report, *text);
    // Where English lacks the key, another language stands first in the list.
    if (translations.front()->language == english) checkSpelling(report, *translations.front());
  }
  for (const Language& language : languages) {
    checkWords(tables, report, language, languages.front());
    checkItemFamilies(report, language);
    checkTaskTexts(report, language);
    checkForbidden(tables, language);
  }
  // Only the first language is compared with the rows; checkNumbers compares the figures of the
  // languages with each other.
  checkNumbersOfRows(report, languages.front());
}
