/*
 * Checks which names the server grants, which it reports as taken and which it turns down as
 * unfit. A wish goes through ask(), which hands a set_name request straight to the server and
 * returns the word of its reply. Names granted earlier in a test stay taken for the later wishes,
 * so the order of the loops matters.
 */
#include "practice/names.h"

#include "core/language.h"
#include "game.h"

// What players may call themselves.
namespace qv {
namespace {

class NamesTest : public GameTest {
 protected:
  // The answer to somebody who wants that name.
  std::string ask(const std::string& puid, const std::string& name) {
    practice::Account* known = server->accounts.find(puid);
    Message wish = upmsg("set_name");
    wish["_name"] = name;
    const Message answer = server->answer(known ? *known : server->accounts.create(puid), wish);
    return answer["_set_name_reply"]["_result"].text();
  }
};

TEST_F(NamesTest, NobodyLooksLikeAnother) {
  for (const char* name : {"Honest", "Ilse Koch", "김민준", "Ёжик", "O'Neil-Şen"})
    ASSERT_EQ(ask(name, name), "success") << name;
  // These differ from a granted name only in spaces, in letters of other scripts or in how a
  // letter is composed. "llse  Koch", for one, begins with a small L and has two spaces.
  for (const char* name : {"Honest", " Honest", "Honest \u3000", "H\u03BFnest", "\u041Dоnеst", "H\u0585nest",
                           "\u13BBonest", "\U0001D407onest", "Hones\uFF54", "llse  Koch", "Ilse\u00A0Koch",
                           "\u1100\u1175\u11B7민준", "Ëжик", "O\u2019Neil\u2013Șen"})
    EXPECT_EQ(ask("thief", name), "exists") << name;
  // Strings instead of char pointers, since the last name ends in a zero byte that only the
  // explicit length 7 keeps.
  for (const std::string& name : std::vector<std::string>{
           "", "   ", "\u00A0\u2003", "Honest\u200B", "Hon\u00ADest", "Honest\u3164", "\u202Etseno\u202C",
           "Ho\u0301nest", "\u2800", "\xC3onest", "Hon\001est", std::string("Honest\0", 7)})
    EXPECT_EQ(ask("thief", name), "dirty_word") << name;
  EXPECT_EQ(ask("thief", "Honesty"), "success");
}

TEST_F(NamesTest, HonestNamesOfAllLanguagesStay) {
  for (const char* name :
       {"Jürgen Groß", "João Conceição", "Çağrı Işık", "İpek",   "Пётр Щукин", "이서연", "Anna-Lena 2",
        "Łukasz",      "王小明",         "さくら",     "サクラ", "D'Artagnan", "x_X_x",  "DJ Вася",
        "مُحَمَّد",        "كريم",           "דוד",        "प्रिया",  "สมชาย",      "Նարեկ",  "★Lena★"})
    EXPECT_EQ(ask(name, name), "success") << name;
  // Those that the game suggests.
  for (const DataRow* row : getDataTable("affixcount")->rows()) {
    for (const std::string& language : languageCodes()) {
      // Name is the default for a language without a text of its own.
      const std::string name = row->optional(language).text(row->text("Name"));
      EXPECT_NE(practice::looksOf(name), "") << name;
    }
  }
}

}  // namespace
}  // namespace qv
