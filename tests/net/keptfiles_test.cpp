// Players from before find everything as they left it, whatever has changed since. What they have stands in
// kept/players.json. What is stored in a new place is written there, too, and then the files are made anew:
//
//   KEEP_PLAYERS=1 build/test_net --gtest_filter='KeptFiles*'
//
// The present ones must open before that: no new file hides what a change does to those that players have.
#include <cstdlib>
#include <fstream>
#include <map>
#include <sstream>

#include "core/literal.h"
#include "game.h"
#include "practice/accountbook.h"

namespace qv {
namespace {

// Relative, so the tests have to be run from the root of the project.
const std::filesystem::path kept = "tests/net/kept";
const std::string address = "anna@example.org", password = "umbrella", device = "anna's device";
const std::string guestSecret(40, 's');

// Holds the same players twice: as readable text in told and as the files of the server. found()
// reads the files back through the present code, and differences() compares the two. makeAnew()
// goes the other way and writes the files from the text.
class KeptFiles : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    told = readJson(host::readFile(kept / "players.json").value());
    open();
  }

  std::filesystem::path players() { return folder / "players"; }

  // The server works on a copy, so no test changes the kept files. It is closed first, since its
  // files are removed under it.
  void open() {
    server.reset();
    std::filesystem::remove_all(players());
    std::filesystem::copy(kept, players());
    startServer();
  }

  // A book on the same folder as the server's, with the clock of the test, so that pass() counts
  // for it, too.
  practice::AccountBook accountBook() {
    return practice::AccountBook({players(), [this] { return static_cast<std::int64_t>(time); }, 4});
  }

  // What lies somewhere as the bytes of a message stands under its type: {"down.user": {...}}.
  static bool isPacked(const Value& value) {
    // A table with one entry whose key has a dot. An ordinary table of that shape would be taken
    // for a message.
    return value.size() == 1 && value.entries()[0].key.text().find('.') != std::string::npos;
  }
  static Message parse(const std::string& type, const std::string& bytes) {
    const size_t dot = type.find('.');
    return Message::parse(type.substr(0, dot), type.substr(dot + 1), bytes).value();
  }
  // Makes the message from the inside out: pack() first turns the messages within its fields into
  // bytes. Each one is also kept in made, where fieldsWithoutTrace() looks for its fields.
  Message make(const Value& packed) {
    const auto& [type, fields] = packed.entries()[0];
    Message message = parse(type.text(), "");
    message.set(pack(fields));
    made.push_back(message);
    return message;
  }
  Value pack(const Value& value) {
    if (isPacked(value)) return make(value).serialize();
    if (!value.isTable()) return value;
    Value packed = Value::table();
    for (const auto& [key, content] : value.entries()) packed.set(key, pack(content));
    return packed;
  }

  void makeAnew() {
    server.reset();
    std::filesystem::remove_all(players());
    startServer();
    practice::Accounts& accounts = server->accounts;
    for (const auto& [number, line] : told["chat"].entries()) {
      accounts.chat.add(line["channel"].text(),
                        {make(line["message"]), make(line["accessory"]), line["guild"].integer()});
    }
    for (const auto& [number, player] : told["players"].entries()) {
      const Message account = make(player);
      // The account is made under its name first, and then all it holds is replaced by what is
      // told.
      practice::Account& created = accounts.create(account["_puid"].text());
      created.restore(account.serialize());
      accounts.save(created);
    }
    host::writeFile(kept / "payment", make(told["payment"]).serialize());
    host::writeFile(kept / "chance.txt", makeAccounts());
    // The server is closed before its files are read, so that they are complete and nobody writes
    // to them.
    server.reset();
    for (const char* file : {"players.db", "accounts.db"})
      host::writeFile(kept / file, host::readFile(players() / file).value());
  }

  // Gives what chance has made of them: the number of the account, a token, and the password of a letter.
  std::string makeAccounts() {
    practice::AccountBook book = accountBook();
    book.guest("otto", guestSecret);
    // Anna starts as a guest and is then bound to an address and a password, while otto stays a
    // guest. That gives an account of each sort.
    const auto guest = book.guest("anna", guestSecret);
    const auto anna = book.bind(guest.uin, guest.token, address, password, device);
    // Writes a letter with a new password. Her own one goes on working, which the last test
    // checks.
    book.resetPassword(address);
    std::ifstream letter(players() / "letters" / (std::to_string(anna.uin) + ".txt"));
    // The password is the word that follows "with" in the letter, so this depends on how the
    // letter is worded.
    std::string word;
    while (word != "with" && letter >> word) continue;
    letter >> word;
    // Read back with >>, in this order. None of the three may hold a space.
    return std::to_string(anna.uin) + " " + anna.token + " " + word + "\n";
  }

  Value found() {
    practice::Accounts& accounts = server->accounts;
    Value all = Value::list(), chat = Value::list();
    // Each account is looked up by its name and packed again, so its content goes through the
    // present reading and writing.
    for (const practice::Account* account : accounts.all())
      all.append(accounts.find(account->puid())->pack());
    for (const auto& [number, line] : told["chat"].entries()) {
      // Adds all lines that this channel holds. Two told lines of the same channel and owner would
      // each bring all of them, so each told line needs a place of its own.
      for (const auto& one : accounts.chat.linesOf(line["channel"].text(), line["whose"].integer())) {
        chat.append(Value::record({{"channel", line["channel"]},
                                   {"whose", line["whose"]},
                                   {"guild", one.guild},
                                   {"message", one.message.serialize()},
                                   {"accessory", one.accessory.serialize()}}));
      }
    }
    return Value::record(
        {{"players", all}, {"chat", chat}, {"payment", host::readFile(kept / "payment").value()}});
  }

  // A line for each place where something else lies than is told.
  std::string differences(const std::string& place, const Value& meant, const Value& found) {
    // While new things are told but not yet in the files, what is missing there is no difference.
    // A wrong value still is.
    if (isNewTold && found.isNil()) return "";
    // Bytes are read as the message they are told to be, so that a difference names the field and
    // not just the bytes.
    if (isPacked(meant) && found.isText()) {
      const auto& [type, fields] = meant.entries()[0];
      return differences(place, fields, parse(type.text(), found.text()).value());
    }
    if (!meant.isTable() || !found.isTable())
      return meant == found ? "" : place + " is " + textOf(found) + ", not " + textOf(meant) + "\n";
    std::string lines;
    for (const auto& [key, value] : meant.entries())
      lines += differences(place + " " + textOf(key), value, found[key]);
    // The loop above goes by what is told. This one finds what nobody told of, and skips the rest
    // so that nothing is named twice.
    for (const auto& [key, value] : found.entries()) {
      if (!meant.has(key)) lines += differences(place + " " + textOf(key), {}, value);
    }
    return lines;
  }

  // A line for each field that could get lost, or take the number of another one, without a difference.
  std::string fieldsWithoutTrace() {
    // Only done to fill made; the packed value itself is not needed.
    pack(told);
    // For each field, its values in all records of that type, one after the other. An absent one
    // leaves a space, so a field with 5, nothing and 7 differs from one with 5, 7 and nothing.
    std::map<std::string, std::map<std::string, std::string>> values;  // by type and field
    for (Message& message : made) {
      message.eachRecord([&](Message& record) {
        for (const std::string& name : record.knownNames())
          values[record.type()][name] += record.at(name).present() ? serialize(record.at(name).value()) : " ";
      });
    }
    std::string lines;
    for (const auto& [type, fields] : values) {
      std::map<std::string, std::string> known;
      for (const auto& [name, all] : fields) {
        // Finds the first field with exactly the same values. If those two changed places in the
        // files, no comparison would notice.
        const auto [same, isNew] = known.emplace(all, name);
        // Asked first, because fields that are empty everywhere would also be equal to one
        // another.
        if (all.find_first_not_of(' ') == std::string::npos) {
          lines += type + " " + name + " is nowhere\n";
        } else if (!isNew) {
          lines += type + " " + name + " is always as " + same->second + "\n";
        }
      }
    }
    return lines;
  }

  // What kept/players.json says, the measure for all the rest.
  Value told;
  bool isNewTold = false;  // and not yet in the files
  // Each message that make() has built, including those inside others.
  std::vector<Message> made;
};

TEST_F(KeptFiles, OpenWithAllTheyHold) {
  if (std::getenv("KEEP_PLAYERS")) {
    isNewTold = true;
    // Stops here if the old files do not open as told, before makeAnew() could write over them.
    ASSERT_EQ(differences("", told, found()), "");
    isNewTold = false;
    makeAnew();
    open();
  }
  EXPECT_EQ(differences("", told, found()), "") << "Players would have this after the change.";
  // The comparison above only proves something for fields that have a value of their own, so each
  // known field needs one.
  EXPECT_EQ(fieldsWithoutTrace(), "") << "Write it into kept/players.json, and make the files anew.";
}

TEST_F(KeptFiles, LetTheirPlayersIn) {
  practice::AccountBook book = accountBook();
  std::ifstream chance(kept / "chance.txt");
  std::int64_t uin = 0;
  std::string token, letterPassword;
  chance >> uin >> token >> letterPassword;
  // Lets the book decide on the session key, so the sign-in works only if the token from the kept
  // files is still good.
  server->isProven = [&](const auto& name, const auto& key) { return book.isProven(name, key); };
  setPuid("anna");
  setSessionKey(token);
  signIn();
  // These values are those of anna in kept/players.json and have to change along with it.
  EXPECT_EQ(player.getEquipAmount(390), 10);
  EXPECT_EQ(player.stage_stars[21], 3);
  EXPECT_EQ(player.stage_stars[10002], 2);
  EXPECT_EQ(ask("guild", "_open_pannel")["_info"]["_summary"]["_slogan"].text(), "Boots on");
  EXPECT_EQ(ask("excavate", "_query_excavate_data")["_excavate"].size(), 2u);
  ask(upmsg("get_maillist"));
  EXPECT_EQ(player.mail_list->size(), 2u);

  EXPECT_EQ(book.guest("otto", guestSecret).error, AccountError::none);
  // Both passwords open the same account: the one from the letter and the one she chose.
  EXPECT_EQ(book.login(address, letterPassword).uin, uin);
  EXPECT_EQ(book.login(address, password).uin, uin);
  // Comes after the logins above, which would be refused once there have been too many guesses.
  for (int guesses = 0; guesses < 9; ++guesses) book.login(address, "guess");
  EXPECT_EQ(book.login(address, password).error, AccountError::tooManyTries);
  // The device she used when she bound the account still gets in with the right password while
  // others are kept out.
  EXPECT_EQ(book.login(address, password, device).error, AccountError::none);
}

}  // namespace
}  // namespace qv
