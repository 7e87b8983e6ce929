/*
 * Keeps accounts, tokens and known devices in a database and decides who may sign in as whom. The
 * public methods take the lock and call private helpers that expect it to be held. Signing in with
 * a password or as a guest ends in signIn(), which stores the digest of a new token and hands the
 * token itself to the caller. Slow password hashing happens without the lock, so checkPassword()
 * looks the account up again afterwards. The queue of names mirrors the account table and must
 * gain every new account.
 */
#include "practice/accountbook.h"

#include <algorithm>
#include <random>

#include "core/time.h"
#include "host/device.h"
#include "host/files.h"
#include "practice/accounts.h"

namespace practice {

using qv::AccountError;

namespace {

constexpr std::int64_t tokenLife = 30 * qv::oneDay;  // since its last use
// The text in sendLetter() promises this same hour, so the two must change together.
constexpr std::int64_t letterLife = 3600;
// The fifth wrong password in a row is the first to bring a pause.
constexpr int freeGuesses = 4;
constexpr std::int64_t longestPause = 300;
constexpr size_t longestText = 240;

// find() reads these by position and keep() binds them in this order. Note that letter_sent comes
// before guest_secret, while Entry has its time last.
constexpr const char* columns = "uin, name, email, password, letter_password, letter_sent, guest_secret";

// Addresses that differ in their case alone are the same.
std::string normal(std::string email) {
  // Only the letters A to Z change. Bytes of other alphabets pass through untouched, whatever the
  // locale.
  std::transform(email.begin(), email.end(), email.begin(),
                 [](unsigned char letter) { return letter >= 'A' && letter <= 'Z' ? letter + 32 : letter; });
  return email;
}

// The names of those who registered.
bool isAccountNumber(const std::string& name) {
  // Nine digits is just what unusedNumber() draws. guest() refuses such names, so no guest can sit
  // on the name of an account yet to be registered.
  return name.size() == 9 &&
         std::all_of(name.begin(), name.end(), [](char letter) { return letter >= '0' && letter <= '9'; });
}

// A token that was given back must not return.
KeptFile accountsIn(const std::filesystem::path& folder) {
  // An empty folder gives an empty path, for accounts in memory. SQLite works out each seal from
  // the other columns of its row, so the INSERT statements leave it out. A column added to a table
  // must also go into its digest, or the seal does not cover it.
  return {.path = folder.empty() ? folder : folder / "accounts.db",
          .schema =
              "CREATE TABLE IF NOT EXISTS account (uin INTEGER PRIMARY KEY, name BLOB UNIQUE, email BLOB, "
              "password BLOB, letter_password BLOB, letter_sent INTEGER, guest_secret BLOB, seal BLOB AS "
              "(digestOf(uin, name, email, password, letter_password, letter_sent, guest_secret)) STORED);"
              "CREATE TABLE IF NOT EXISTS token (digest BLOB PRIMARY KEY, uin INTEGER, expires INTEGER, "
              "seal BLOB AS (digestOf(digest, uin, expires)) STORED);"
              "CREATE TABLE IF NOT EXISTS device (uin INTEGER, digest BLOB, "
              "seal BLOB AS (digestOf(uin, digest)) STORED, PRIMARY KEY (uin, digest));"
              "CREATE INDEX IF NOT EXISTS account_email ON account (email);"
              "CREATE INDEX IF NOT EXISTS token_end ON token (expires);"
              "CREATE INDEX IF NOT EXISTS token_account ON token (uin, expires)",
          .tables = {
              {.name = "account", .label = "name"}, {.name = "token", .returns = false}, {.name = "device"}}};
}

}  // namespace

AccountBook::AccountBook(Options wanted) : options(std::move(wanted)) {
  if (!options.clock) options.clock = [] { return host::KorvaxTime().time; };
  database.emplace(accountsIn(options.folder));
  auto accounts = database->prepare("SELECT name FROM account");
  while (accounts.step()) names.push_back(accounts.text(0));
}

// Whether the password of a letter holds. One from when the clock was ahead does not.
bool AccountBook::hasLetter(const Entry& entry) const {
  const std::int64_t passed = options.clock() - entry.letterSent;
  // A letter sent at 1000 holds up to 4599. At 4600 the hour has passed.
  return !entry.letterPassword.empty() && passed >= 0 && passed < letterLife;
}

// The column becomes part of the SQL text, so it must be a literal from the code and never
// something a caller sent. The value is bound.
std::optional<AccountBook::Entry> AccountBook::find(const char* column, std::string_view value) {
  auto rows = database->prepare(std::string("SELECT ") + columns + " FROM account WHERE " + column + " = ?");
  rows.bind(value);
  if (!rows.step()) return std::nullopt;
  return Entry{rows.integer(0), rows.text(1), rows.text(2),   rows.text(3),
               rows.text(4),    rows.text(6), rows.integer(5)};
}

std::optional<AccountBook::Entry> AccountBook::find(std::int64_t uin) {
  // Goes by way of the name, so that only the other find() has to know how a row becomes an Entry.
  auto rows = database->prepare("SELECT name FROM account WHERE uin = ?");
  return rows.bind(uin).step() ? find("name", rows.text(0)) : std::nullopt;
}

// Writes the whole row, so an entry has to be read in full before it is changed and kept; a field
// left empty is emptied in the table. Names are unique, and a new entry with the name of another
// account would replace that account.
void AccountBook::keep(const Entry& entry) {
  database
      ->prepare(std::string("INSERT OR REPLACE INTO account (") + columns + ") VALUES (?, ?, ?, ?, ?, ?, ?)")
      .bind(entry.uin)
      .bind(entry.name)
      .bind(entry.email)
      .bind(entry.password)
      .bind(entry.letterPassword)
      .bind(entry.letterSent)
      .bind(entry.guestSecret)
      .step();
}

// Not counted up: should the accounts ever be lost, nobody gets the number, and with it the heroes, of
// another.
std::int64_t AccountBook::unusedNumber() {
  // The lock must be held from here until the entry is kept, or two callers could draw the same
  // number.
  std::random_device dice;
  std::uniform_int_distribution<std::int64_t> numbers(100'000'000, 999'999'999);
  std::int64_t uin = numbers(dice);
  while (find(uin)) uin = numbers(dice);
  return uin;
}

// Proves nothing itself: whoever calls it has already checked a password or a secret.
AccountBook::SignIn AccountBook::signIn(const Entry& entry, const std::string& device) {
  if (!device.empty()) {
    database->prepare("INSERT OR REPLACE INTO device VALUES (?, ?)")
        .bind(entry.uin)
        .bind(host::digestOf(device))
        .step();
    // Replacing a row gives it a new rowid above the others. Ordering by rowid therefore puts the
    // devices used last in front, even those known for long.
    keepLatest("device", "rowid", entry.uin);
  }
  const std::string token = host::randomSecret();
  // Clears the expired tokens of all accounts, not just this one, with the same limit that
  // holder() applies.
  database->prepare("DELETE FROM token WHERE expires <= ?").bind(options.clock()).step();
  database->prepare("INSERT INTO token VALUES (?, ?, ?)")
      .bind(host::digestOf(token))
      .bind(entry.uin)
      .bind(options.clock() + tokenLife)
      .step();
  keepLatest("token", "expires", entry.uin);
  return {AccountError::none, entry.uin, token, entry.name};
}

// Nobody plays on more devices, and whoever signs in without end fills no disk.
void AccountBook::keepLatest(const std::string& table, const std::string& order, std::int64_t uin) {
  constexpr std::int64_t most = 50;
  // LIMIT -1 means no limit, so the inner query names everything behind the latest fifty: of 53
  // rows three go, of 50 none. When two tokens expire at the same moment, the higher rowid stays,
  // which is the newer one.
  database
      ->prepare("DELETE FROM " + table + " WHERE rowid IN (SELECT rowid FROM " + table +
                " WHERE uin = ? ORDER BY " + order + " DESC, rowid DESC LIMIT -1 OFFSET ?)")
      .bind(uin)
      .bind(most)
      .step();
}

std::optional<AccountBook::Entry> AccountBook::holder(std::int64_t uin, const std::string& token,
                                                      AccountError& error) {
  auto rows = database->prepare("SELECT uin, expires FROM token WHERE digest = ?");
  // A token that belongs to another account gets the same answer as one that does not exist.
  if (!rows.bind(host::digestOf(token)).step() || rows.integer(0) != uin) {
    error = AccountError::tokenUnknown;
    return std::nullopt;
  }
  if (rows.integer(1) <= options.clock()) {
    error = AccountError::tokenExpired;
    return std::nullopt;
  }
  error = AccountError::none;
  // Every successful check counts as use and starts the thirty days anew. Calls that seem only to
  // ask, such as isProven(), therefore write as well.
  database->prepare("UPDATE token SET expires = ? WHERE digest = ?")
      .bind(options.clock() + tokenLife)
      .bind(host::digestOf(token))
      .step();
  return find(uin);
}

std::string AccountBook::guesserOn(const Entry& entry, const std::string& device) {
  auto known = database->prepare("SELECT digest FROM device WHERE uin = ? AND digest = ?");
  // An empty device is never stored by signIn(), so it lands in the common count "" with all
  // strangers. A known device has its own count, and strangers who guess cannot lock it out.
  return known.bind(entry.uin).bind(host::digestOf(device)).step() ? known.text(0) : "";
}

// Expects the lock to be held and returns with it held, but lets go of it in between. What the
// caller read before may be out of date afterwards.
AccountError AccountBook::checkPassword(std::unique_lock<std::mutex>& mine, const Entry& entry,
                                        const std::string& password, const std::string& who) {
  const std::int64_t now = options.clock();
  // This reference is used only until the lock is released, since another thread may erase the
  // element after that.
  Guesses& made = guesses[{entry.uin, who}];
  // The clock may have been ahead.
  made.nextTry = std::min(made.nextTry, now + longestPause);
  if (now < made.nextTry) return AccountError::tooManyTries;
  // Counts before the answer is known: others may guess meanwhile.
  if (++made.wrong > freeGuesses) {
    // Pauses double from 2 seconds at the fifth try to 256 at the twelfth, and from the thirteenth
    // on they stay at 300. Limiting the exponent to 16 keeps the shift within range however long
    // somebody goes on.
    made.nextTry = now + std::min(longestPause, std::int64_t(1) << std::min(made.wrong - freeGuesses, 16));
  }
  // Settled before the slow part, so a letter that was valid when the password came in does not
  // lapse during the hashing.
  const bool hasSecond = hasLetter(entry);
  mine.unlock();
  const bool isRight = host::isPassword(password, entry.password) ||
                       (hasSecond && host::isPassword(password, entry.letterPassword));
  mine.lock();
  // Meanwhile it may have been changed, or forgotten with an account that nobody uses.
  const auto current = find(entry.uin);
  if (!isRight || !current || current->password != entry.password) return AccountError::wrongPassword;
  // Only a right password ends the row. It also lifts the pause that counting this very try may
  // have set.
  guesses.erase({entry.uin, who});
  return AccountError::none;
}

// The table does not force addresses to be unique, so this check alone does. The caller must keep
// the lock from here until the entry is kept.
AccountError AccountBook::checkNew(const std::string& email, const std::string& password) {
  // A line break would write lines of its own at the head of a letter.
  const bool breaksLines = email.find_first_of("\r\n") != std::string::npos;
  if (!qv::canGetMail(email) || breaksLines || password.size() < qv::shortestPassword ||
      email.size() > longestText || password.size() > longestText) {
    return AccountError::unfit;
  }
  return find("email", normal(email)) ? AccountError::taken : AccountError::none;
}

AccountBook::SignIn AccountBook::login(const std::string& email, const std::string& password,
                                       const std::string& device) {
  std::unique_lock mine(turn);
  const auto entry = qv::isRightEmail(email) ? find("email", normal(email)) : std::nullopt;
  if (!entry) return {AccountError::unknownAddress};
  // The device is looked up while the lock is still held; checkPassword() then releases it for the
  // hashing.
  const AccountError error = checkPassword(mine, *entry, password, guesserOn(*entry, device));
  if (error != AccountError::none) return {error};
  forgetGuest(*entry);
  return signIn(*entry, device);
}

// The device that gave its guest an address has heard of it, and needs no other way in.
void AccountBook::forgetGuest(Entry entry) {
  // A guest without an address keeps the secret, which is the only way back in once the tokens are
  // gone.
  if (entry.email.empty() || entry.guestSecret.empty()) return;
  // This is a copy. The caller's entry still has the secret and must not be kept again, or the
  // secret would return.
  entry.guestSecret.clear();
  keep(entry);
}

AccountBook::SignIn AccountBook::login(std::int64_t uin, const std::string& token) {
  const std::lock_guard mine(turn);
  AccountError error;
  const auto entry = holder(uin, token, error);
  if (!entry) return {error};
  forgetGuest(*entry);
  // Hands back the same token, whose life holder() has just renewed, instead of making a new one.
  return {error, uin, token, entry->name};
}

AccountBook::SignIn AccountBook::guest(const std::string& name, const std::string& secret) {
  if (name.empty() || name.size() > longestName || isAccountNumber(name) || secret.size() < 32) {
    return {AccountError::unfit};
  }
  const std::lock_guard mine(turn);
  auto entry = find("name", name);
  if (!entry) {
    entry = Entry{.uin = unusedNumber(), .name = name, .guestSecret = host::digestOf(secret)};
    keep(*entry);
    names.push_back(name);
  }
  // A new guest passes with the secret just stored. Once forgetGuest() or changePassword() has
  // cleared it, no secret fits any more and the name counts as taken.
  return entry->guestSecret == host::digestOf(secret) ? signIn(*entry) : SignIn{AccountError::taken};
}

std::string AccountBook::nameOf(std::int64_t uin) {
  const std::lock_guard mine(turn);
  const auto entry = find(uin);
  return entry ? entry->name : "";
}

std::int64_t AccountBook::numberOf(const std::string& email) {
  const std::lock_guard mine(turn);
  const auto entry = qv::isRightEmail(email) ? find("email", normal(email)) : std::nullopt;
  return entry ? entry->uin : 0;
}

AccountBook::SignIn AccountBook::create(const std::string& email, const std::string& password,
                                        const std::string& device) {
  // Hashed before taking the lock, so that others need not wait, even though checkNew() may still
  // refuse.
  const std::string kept = host::hashPassword(password, options.passwordCost);
  const std::lock_guard mine(turn);
  if (AccountError error = checkNew(email, password); error != AccountError::none) return {error};
  const std::int64_t uin = unusedNumber();
  // The number also serves as the player's name, which marks the account as a registered one.
  const Entry entry{.uin = uin, .name = std::to_string(uin), .email = normal(email), .password = kept};
  keep(entry);
  names.push_back(entry.name);
  return signIn(entry, device);
}

AccountBook::SignIn AccountBook::bind(std::int64_t uin, const std::string& token, const std::string& email,
                                      const std::string& password, const std::string& device) {
  const std::string kept = host::hashPassword(password, options.passwordCost);
  std::unique_lock mine(turn);
  AccountError error;
  auto entry = holder(uin, token, error);
  if (!entry) return {error};
  if (!entry->email.empty()) {
    // Whoever never heard the answer asks again.
    const bool isSame =
        entry->email == normal(email) &&
        checkPassword(mine, *entry, password, guesserOn(*entry, device)) == AccountError::none;
    return isSame ? signIn(*entry, device) : SignIn{AccountError::taken};
  }
  error = checkNew(email, password);
  if (error != AccountError::none) return {error};
  entry->email = normal(email);
  entry->password = kept;
  // Number and name stay, and with them what the player has on the game servers. The guest's
  // secret stays too, until a later login shows that the answer arrived.
  keep(*entry);
  return signIn(*entry, device);
}

AccountError AccountBook::resetPassword(const std::string& email) {
  const std::string password = host::randomPassword();
  const std::string kept = host::hashPassword(password, options.passwordCost);
  const std::lock_guard mine(turn);
  auto entry = qv::isRightEmail(email) ? find("email", normal(email)) : std::nullopt;
  if (!entry) return AccountError::unknownAddress;
  std::error_code ignored;
  // Asking again changes nothing while the letter is valid and its file still lies there. If the
  // owner has deleted the file, a new letter is written before the hour is over.
  if (hasLetter(*entry) && std::filesystem::exists(letterTo(*entry), ignored)) return AccountError::none;
  // The letter goes out before the entry changes. If it cannot be written, an earlier password
  // from a letter stays as it was.
  if (!sendLetter(*entry, password)) return AccountError::unavailable;
  entry->letterPassword = kept;
  entry->letterSent = options.clock();
  keep(*entry);
  return AccountError::none;
}

// This machine has no post office: letters lie beside the accounts, for their owner alone.
std::filesystem::path AccountBook::letterTo(const Entry& entry) const {
  // One file for each account, so a new letter takes the place of the last.
  return options.folder / "letters" / (std::to_string(entry.uin) + ".txt");
}

bool AccountBook::sendLetter(const Entry& entry, const std::string& password) {
  // Accounts in memory have no place for letters, so this passes as sent.
  if (options.folder.empty()) return true;
  return host::writeFile(letterTo(entry),
                         "To: " + entry.email +
                             "\nSubject: A new password\n\nFor one hour you can sign in with " + password +
                             " and choose a password of your own.\nYour old password works as before.\n");
}

AccountError AccountBook::changePassword(std::int64_t uin, const std::string& token, const std::string& old,
                                         const std::string& password) {
  if (password.size() < qv::shortestPassword || password.size() > longestText)
    return AccountError::weakPassword;
  const std::string kept = host::hashPassword(password, options.passwordCost);
  std::unique_lock mine(turn);
  AccountError error;
  auto entry = holder(uin, token, error);
  if (!entry) return error;
  // The old password may also be the one from a letter, which is how somebody who forgot his own
  // gets to choose again. Wrong tries count by token, apart from those made at login.
  error = checkPassword(mine, *entry, old, host::digestOf(token));
  if (error != AccountError::none) return error;
  entry->password = kept;
  // Ends the other ways in along with the old password: the letter, the guest's secret and, below,
  // every token but this one.
  entry->letterPassword.clear();
  entry->guestSecret.clear();
  keep(*entry);
  database->prepare("DELETE FROM token WHERE uin = ? AND digest != ?")
      .bind(uin)
      .bind(host::digestOf(token))
      .step();
  return AccountError::none;
}

AccountError AccountBook::logout(std::int64_t uin, const std::string& token) {
  const std::lock_guard mine(turn);
  AccountError error;
  if (!holder(uin, token, error)) return error;
  database->prepare("DELETE FROM token WHERE digest = ?").bind(host::digestOf(token)).step();
  return AccountError::none;
}

void AccountBook::forgetUnused(const std::function<bool(const std::string& name)>& isPlaying) {
  const std::lock_guard mine(turn);
  // Looks at three names at most, so a call stays short. Up to three can go for each new account,
  // which lets the book shrink back when it has grown too large.
  for (int looks = 3; looks > 0 && names.size() > options.mostAccounts; --looks) {
    const std::string name = std::move(names.front());
    names.pop_front();
    if (isPlaying(name)) {
      // Goes to the back, so that the next call looks at others first.
      names.push_back(name);
      continue;
    }
    Transaction whole(*database);
    // The account goes last, because the other two deletions find its number through its name. The
    // transaction keeps a failure halfway from leaving tokens or devices without their account.
    for (const char* table : {"token", "device", "account"}) {
      database
          ->prepare(std::string("DELETE FROM ") + table +
                    " WHERE uin = (SELECT uin FROM account WHERE name = ?)")
          .bind(name)
          .step();
    }
    whole.commit();
  }
}

bool AccountBook::isProven(const std::string& name, const std::string& token) {
  const std::lock_guard mine(turn);
  AccountError error;
  const auto entry = find("name", name);
  // holder() gets the number that belongs to the name, so a valid token of another player does not
  // pass.
  return entry && holder(entry->uin, token, error);
}

}  // namespace practice
