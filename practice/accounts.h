#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "core/message.h"
#include "player/battlerecords.h"
#include "player/player.h"
#include "player/record.h"
#include "practice/keptdatabase.h"

// The players of the local game server, who live in one database.
namespace practice {

// One player: the record that the client mirrors, kept by the same rules, and what only a server knows.
class Account {
 public:
  Account(qv::Message stored, std::function<std::int64_t()> clock);

  std::int64_t userId() const { return player.record()["_userid"].integer(); }
  const std::string& puid() const { return name; }

  // Whether he has won or paid anything.
  bool hasBegun() const;

  qv::Player player;
  qv::Record record{player};
  qv::Message stored;  // `account` of the package "practice"

  // The request that was answered last, and its `down_msg`, for when it is repeated.
  struct Answer {
    std::int64_t serial = 0;
    std::string reply;
  };
  Answer answered;

  // Counts how long he plays: he asks for something every few minutes at the least.
  void playOn();

  // How much of the server's time he has taken, as the server counts it.
  double taken = 0;

  // The whole as the database holds it.
  std::string pack();
  // Takes back everything that happened since.
  void restore(const std::string& packed);

  // Once the device's clock was ahead and is right again, what happened meanwhile happened just now. The
  // player would wait for all that time otherwise.
  void returnFromFuture();

  // For developers: the player becomes what he was when he was packed, or a newcomer, and stays signed in.
  void become(const std::string& packed);
  void startAnew();

 private:
  std::string name;
  std::int64_t lastAsked = 0;
};

// What was said last: to the world, in each guild, and to or by each player alone.
class Chat {
 public:
  struct Line {
    qv::Message message;       // a `chat_message`
    qv::Message accessory;     // a `chat_accessory`
    std::int64_t guild;        // of the speaker
    std::int64_t speaker = 0;  // set by `add`
    std::int64_t level = 0;    // of the speaker; robots have none

    std::int64_t id() const { return message["_chat_id"].integer(); }
  };
  using Lines = std::deque<Line>;
  // Gives the line its number, unless it has one.
  void add(const std::string& channel, Line line);
  // The lines of a channel, the last one last: those of a guild for "guild_channel", and of a player, by his
  // user id, for "personal_channel".
  const Lines& linesOf(const std::string& channel, std::int64_t whose = 0) const;
  // The number of the last one.
  std::int64_t lastLine() const { return lines; }

  // What the disk does not know yet: what was said, and old lines that are there and need not be.
  struct Changes {
    std::vector<std::pair<std::string, Line>> said;  // by channel
    std::vector<std::int64_t> dropped;
  };
  const Changes& changes() const { return unkept; }
  // Now it knows. Lets go of the oldest lines of whoever has many, so that nobody's vanish because others
  // talk, and nobody fills the disk.
  void settle();
  // What the disk does not know was never said.
  void takeBack();

 private:
  static std::set<std::int64_t> ownersOf(const std::string& channel, const Line& line);
  std::vector<Lines*> placesOf(const std::string& channel, const Line& line);
  static Lines::iterator firstToGo(Lines& place);
  void drop(const std::string& channel, const Line& line);

  std::map<std::pair<std::string, std::int64_t>, Lines> places;  // by channel, and whose it is
  std::map<std::int64_t, Lines> privateLines;                    // by speaker
  size_t countOfPrivate = 0;
  std::int64_t lines = 0;  // ever said
  Changes unkept;
};

// Says which process has the players that another server wants.
struct PlayersTaken : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Accounts {
 public:
  // Reads every player of the folder, and keeps other servers away from them as long as this one lives.
  // Without a folder nothing outlives it. Throws PlayersTaken when another server was faster.
  Accounts(std::filesystem::path folder, std::function<std::int64_t()> clock);
  ~Accounts();

  // The player of that platform name, or nullptr.
  Account* find(const std::string& puid);
  Account* find(std::int64_t userId);
  const Account* find(std::int64_t userId) const { return const_cast<Accounts*>(this)->find(userId); }
  std::vector<const Account*> all() const;
  // A new player, who starts with what the first guidance expects.
  Account& create(const std::string& puid);
  // When there are too many beginners, forgets some, except for whoever is here: a program that makes players
  // without end fills neither the memory nor the disk. Those go first who have played the shortest time, and
  // of equals whoever has won least. Nobody is a beginner who has come to the third level, or has paid.
  void forgetBeginners(const std::function<bool(const Account&)>& isHere);
  // Together they take less than 100 MB of the memory and of the disk, their last answers included.
  size_t mostBeginners = 4000;
  // Keeps a player as he was packed, and what was said: all of it, or nothing when it throws.
  void save(const Account& account, const std::string& packed);
  void save(Account& account) { save(account, account.pack()); }

  Chat chat;

  // Hears of every battle that a player claims to have won, as the record of a check. Nobody needs to.
  std::function<void(qv::CheckMode mode, const qv::Message& record)> fought;

 private:
  void readPlayers();
  Account& know(std::unique_ptr<Account> account);
  void readChat();
  void saveChat();

  std::filesystem::path folder;
  std::function<std::int64_t()> clock;
  std::optional<KeptDatabase> database;
  std::map<std::string, std::unique_ptr<Account>> players;
  std::map<std::int64_t, Account*> byNumber;
  size_t playersBefore = 0;  // when beginners were last looked for
};

// Longer names are refused.
inline constexpr size_t longestName = 100;

}  // namespace practice
