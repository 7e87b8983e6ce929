#pragma once

#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <utility>

#include "host/secrets.h"
#include "net/accountrules.h"
#include "practice/keptdatabase.h"

namespace practice {

// Who may play as whom. An account has an address and a password, or it is a guest's and belongs to the
// device that made it. Whoever proves to own one gets a token, which the game server asks about.
//
// Passwords and tokens are kept as digests alone. Whoever calls with a password waits long; others may call
// from their threads meanwhile, and wait for nothing.
class AccountBook {
 public:
  struct Options {
    std::filesystem::path folder;         // of the accounts and the letters; none for accounts in memory
    std::function<std::int64_t()> clock;  // empty for the device's
    int passwordCost = host::passwordCost;
    // With more, unused ones are forgotten. 50,000 take 25 MB of the disk.
    size_t mostAccounts = 50'000;
  };
  explicit AccountBook(Options options);

  struct SignIn {
    qv::AccountError error = qv::AccountError::none;
    std::int64_t uin = 0;
    std::string token;
    std::string name;  // of the player on the game servers
  };
  // Guessing gets slower with every wrong password. Whoever guesses holds nobody up on the devices where the
  // account was signed in before; a device shows the secret that it keeps.
  SignIn login(const std::string& email, const std::string& password, const std::string& device = "");
  SignIn login(std::int64_t uin, const std::string& token);
  // Players from before there were accounts become guests: their name belongs to the first who asks for it.
  SignIn guest(const std::string& name, const std::string& secret);
  // The player's name on the game servers; "" for nobody.
  std::string nameOf(std::int64_t uin);
  // The account of that address; 0 for none.
  std::int64_t numberOf(const std::string& email);
  SignIn create(const std::string& email, const std::string& password, const std::string& device = "");
  // Gives the account of a guest an address and a password.
  SignIn bind(std::int64_t uin, const std::string& token, const std::string& email,
              const std::string& password, const std::string& device = "");
  // Sends a second password that holds for an hour. The first one stays, and so does the letter for as long
  // as it lies there, whoever asks for another one meanwhile.
  qv::AccountError resetPassword(const std::string& email);
  // Signs out every other device.
  qv::AccountError changePassword(std::int64_t uin, const std::string& token, const std::string& old,
                                  const std::string& password);
  qv::AccountError logout(std::int64_t uin, const std::string& token);

  // Whether the token was given to the player of that name, and still holds.
  bool isProven(const std::string& name, const std::string& token);

  // Whoever registers without end fills no disk: when there are too many accounts, those with which nobody
  // plays go, the first ones first. To be called after each registration.
  void forgetUnused(const std::function<bool(const std::string& name)>& isPlaying);

 private:
  struct Entry {
    std::int64_t uin = 0;
    std::string name, email, password, letterPassword, guestSecret;
    std::int64_t letterSent = 0;
  };
  bool hasLetter(const Entry& entry) const;
  std::optional<Entry> find(const char* column, std::string_view value);
  std::optional<Entry> find(std::int64_t uin);
  void keep(const Entry& entry);
  std::int64_t unusedNumber();
  SignIn signIn(const Entry& entry, const std::string& device = "");
  void keepLatest(const std::string& table, const std::string& order, std::int64_t uin);
  void forgetGuest(Entry entry);
  // Whose wrong passwords count together: those of a device that the account knows, and of all others.
  std::string guesserOn(const Entry& entry, const std::string& device);
  // The account to which the token was given, or why it does not hold.
  std::optional<Entry> holder(std::int64_t uin, const std::string& token, qv::AccountError& error);
  // Wrong passwords count for whoever tries. Others have their turn while it looks.
  qv::AccountError checkPassword(std::unique_lock<std::mutex>& mine, const Entry& entry,
                                 const std::string& password, const std::string& who);
  qv::AccountError checkNew(const std::string& email, const std::string& password);
  std::filesystem::path letterTo(const Entry& entry) const;
  bool sendLetter(const Entry& entry, const std::string& password);

  Options options;
  std::mutex turn;  // to use what follows
  std::optional<KeptDatabase> database;
  std::deque<std::string> names;  // of all accounts; the first one is looked at next

  // In a row.
  struct Guesses {
    int wrong = 0;
    std::int64_t nextTry = 0;
  };
  std::map<std::pair<std::int64_t, std::string>, Guesses> guesses;  // at an account, by somebody
};

}  // namespace practice
