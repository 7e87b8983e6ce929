/*
 * Accounts owns each player on the heap in a map by puid and keeps a second map by number pointing
 * to the same objects. The constructor takes hold of the database, loads the players, thins out
 * beginners and then reads the chat. An Account joins a live player to a stored message: pack()
 * writes the live record into the message, restore() rebuilds the player from it. Chat collects
 * new lines as pending changes, save() writes them in one transaction with the packed player, and
 * only after the commit does settle() forget them and trim what is too much.
 */
#include "practice/accounts.h"

#include <unistd.h>

#include <algorithm>
#include <array>
#include <tuple>

#include "core/datatable.h"
#include "core/message.h"
#include "host/files.h"
#include "host/log.h"
#include "player/chat.h"
#include "player/stages.h"
#include "player/tasks.h"
#include "practice/robots.h"

namespace practice {

using qv::Message;

namespace {

constexpr const char* holderName =
    "players.holder";  // tells whoever comes later which process has the database

// The label column must equal the puid inside the blob, and the user record nested in it must
// parse as well. readPlayers() and Account::restore() unwrap these same two parses with value(),
// which throws on a row that fails here.
bool isWholePlayer(const Database::Statement& row) {
  const std::optional<Message> stored = Message::parse("practice", "account", row.text(1));
  return stored && (*stored)["_puid"].text() == row.text(0) &&
         Message::parse("down", "user", (*stored)["_user"].text());
}

KeptFile playersIn(const std::filesystem::path& folder) {
  // An empty folder must give an empty path: joined with the file name it would give a relative
  // "players.db" in the working directory. The seal columns are generated from the others, so the
  // inserts below bind four values for a player and five for a line, and never a seal.
  return {.path = folder.empty() ? folder : folder / "players.db",
          .schema =
              "CREATE TABLE IF NOT EXISTS player (puid BLOB PRIMARY KEY, account BLOB, serial INTEGER, "
              "reply BLOB, seal BLOB AS (digestOf(puid, account, serial, reply)) STORED);"
              "CREATE TABLE IF NOT EXISTS chat (id INTEGER PRIMARY KEY, channel BLOB, message BLOB, "
              "accessory BLOB, guild INTEGER, "
              "seal BLOB AS (digestOf(id, channel, message, accessory, guild)) STORED)",
          .tables = {{.name = "player", .label = "puid", .isWhole = isWholePlayer}, {.name = "chat"}}};
}

// What a player starts with: a full store of vitality, and the free draws of the tavern.
Message newUser(std::int64_t userId, std::int64_t now) {
  Message user = qv::downmsg("user");
  user.set(qv::Value::record({
      {"_userid", userId},
      {"_money", 5000},
      {"_rmb", 100},
      {"_level", 1},
      {"_exp", 0},
      {"_recharge_sum", 0},
      {"_praise", ""},
      {"_facebook_follow", 0},
  }));
  user["_name_card"]["_name"] = "NickName";
  user["_vitality"]["_current"] = 60;
  user["_vitality"]["_lastchange"] = now;
  user["_skill_level_up"]["_skill_levelup_chance"] = 10;
  user["_skill_level_up"]["_skill_levelup_cd"] = now;
  user["_chat"]["_world_chat_times"] = 0;
  user["_daily_login"]["_frequency"] = 0;
  user["_daily_login"]["_status"] = "nothing";
  user["_usermidas"]["_today_times"] = 0;
  for (const char* type : {"crusadepoint", "arenapoint", "guildpoint"}) {
    Message point = user["_points"].add();
    point["_type"] = type;
    point["_value"] = 0;
  }
  // Each row of the task table gives one daily record, never rewarded so far, except those that
  // progress by MonthlyCardPeriod.
  for (const qv::DataRow* job : qv::getDataTable("Todolist")->rows()) {
    if (job->text("Task Progress Type") == "MonthlyCardPeriod") continue;
    Message record = user["_dailyjob"].add();
    record["_id"] = job->integer("Task ID");
    record["_last_rewards_time"] = 0;
  }
  return user;
}

Message newAccount(const std::string& puid, std::int64_t userId, std::int64_t now) {
  Message stored("practice", "account");
  stored["_puid"] = puid;
  // The user goes in as serialized bytes, not as a nested record, because restore() and
  // isWholePlayer() parse it from text. Walking over the stored message therefore does not reach
  // the fields of the user.
  stored["_user"] = newUser(userId, now).serialize();
  return stored;
}

// Works on the live player, so an Account has to be built or restored first, and what it adds
// reaches the database only with the next pack().
void welcome(qv::Player& player) {
  // He wins the first stage alone. Two more come with the first free draws in the tavern.
  player.addHero(1);
  // The campaign pays for every few stages. The first reward leads a newcomer to all the other tasks.
  constexpr int campaignTasks = 40;
  qv::addTask(player, campaignTasks, 1);
}

// Where there are too many private lines, the oldest one of whoever has said most goes. A few are not many,
// and among equals the newest player makes room, who has won least: neither one who writes without end nor a
// crowd drives out what others have not read yet.
std::tuple<size_t, std::int64_t, std::int64_t> loudness(size_t lines, const Chat::Line* last) {
  // Tuples compare from left to right and the greatest one loses a line. Twelve lines at level 30
  // give {12, -30, id} and beat four lines at level 1, {10, -1, id}. Four lines at level 1 and
  // nine at level 5 both count as 10, so -1 beats -5 and the lower level gives way. With equal
  // levels the higher user id does.
  constexpr size_t few = 10;
  return {std::max(lines, few), -last->level, last->speaker};
}

}  // namespace

// The parameter hides the member of the same name, hence this->stored. A new account takes the
// same path through restore() as a loaded one, with the clock already in place when setup() runs.
Account::Account(Message stored, std::function<std::int64_t()> clock) : stored(std::move(stored)) {
  player.announce = nullptr;
  player.clock = std::move(clock);
  restore(this->stored.serialize());
  // Whoever has come far without lessons needs none.
  constexpr int lessons = 96, often = 10;
  // Has to follow restore(), since both conditions read the restored record. A list that already
  // has entries is left alone.
  if (player.record()["_tutorial"].size() == 0 && qv::getStageProgress(player) > 1)
    player.record()["_tutorial"] = std::vector<std::int64_t>(lessons, often);
}

// The limits are the starting values that newUser() writes: level 1, no experience, nothing paid.
bool Account::hasBegun() const {
  const Message& user = player.record();
  return user["_level"].integer() > 1 || user["_exp"].integer() > 0 || user["_recharge_sum"].integer() > 0;
}

// Adds the time since the last request, but at most 120 for one gap. Requests at 1000, 1030 and
// 1500 add nothing, 30 and 120. The first request after loading only sets the mark, and a clock
// that went back adds nothing but moves the mark. forgetBeginners() sorts by this sum first.
void Account::playOn() {
  constexpr std::int64_t longestFight = 120;
  const std::int64_t now = player.now(), since = std::exchange(lastAsked, now);
  if (since > 0 && now > since)
    stored["_played"] = stored["_played"].integer() + std::min(now - since, longestFight);
}

// The user bytes in the stored message are out of date between calls, so whoever wants the present
// state has to go through here.
std::string Account::pack() {
  if (player.dailyJobClock) stored["_job_clock"] = *player.dailyJobClock;
  stored["_user"] = player.record().serialize();
  return stored.serialize();
}

// Throws if either the account or the user inside it does not parse. The last answer, the time of
// the last request and the server time taken are not part of the packed text and stay as they are.
void Account::restore(const std::string& packed) {
  stored = Message::parse("practice", "account", packed).value();
  name = stored["_puid"].text();
  // An account packed without a job clock must not inherit the one from before, so the value is
  // cleared before the stored one is looked for.
  player.dailyJobClock.reset();
  if (stored.has("_job_clock")) player.dailyJobClock = stored["_job_clock"].integer();
  player.heroes.clear();
  player.setup(Message::parse("down", "user", stored["_user"].text()).value());
}

void Account::returnFromFuture() {
  const std::int64_t now = player.now();
  // The last login serves as the sign: if it is not ahead of the clock, no other field is looked
  // at.
  if (player.record()["_last_login"].integer() <= now) return;
  // Those on which somebody waits.
  static const std::set<std::string_view> moments = {
      "_last_login",         "_lastchange",  "_last_change", "_last_get_time", "_last_auto_refresh_time",
      "_last_set_name_time", "_time",        "_since",       "_changed",       "_attack_time",
      "_last_fight",         "_next_attack", "_prize_time",  "_lived",         "_raided",
      "_fight_time",         "_week_start",  "_lotto_end",   "_saving_end"};
  // Only the listed fields are touched, and only when they lie ahead. With now at 1000, a listed
  // 4000 becomes 1000 and a listed 900 stays.
  const auto correct = [now](Message& record) {
    for (const std::string& name : record.fieldNames()) {
      if (moments.contains(name) && record.at(name).integer() > now) record.at(name) = now;
    }
  };
  // Two walks are needed, because the stored message holds the user only as bytes and the live
  // record is separate from it.
  player.record().eachRecord(correct);
  stored.eachRecord(correct);
}

void Account::become(const std::string& packed) {
  // Both must be read before restore() replaces the record and the stored message. The session
  // keeps the player signed in, and the archives are appended to the new state.
  const std::int64_t session = player.record()["_sessionid"].integer();
  const std::vector<Message> archives = stored["_archives"].records();
  restore(packed);
  player.record()["_sessionid"] = session;
  for (const Message& kept : archives) stored["_archives"].add(kept);
}

void Account::startAnew() {
  // Name and user id are read for the new account before become() overwrites anything, so the
  // newcomer keeps both. The welcome has to come after it, as restore() clears the heroes.
  become(newAccount(name, userId(), player.now()).serialize());
  welcome(player);
}

// A line without a number gets the next one, while a line that brings its own sets the counter to
// it. Lines must arrive in ascending order, since settle() and drop() search the queues by number.
// A robot's level stays 0. The line is copied to each owner's queue, and a private one also to its
// speaker's, before it waits among the changes.
void Chat::add(const std::string& channel, Line line) {
  if (line.id() == 0) line.message["_chat_id"] = lines + 1;
  lines = line.id();
  line.speaker = line.message["_speaker_uid"].integer();
  if (!isRobot(line.speaker)) line.level = line.message["_speaker_summary"]["_level"].integer();
  for (Lines* place : placesOf(channel, line)) place->push_back(line);
  if (channel == qv::personalChannel) {
    privateLines[line.speaker].push_back(line);
    ++countOfPrivate;
  }
  unkept.said.emplace_back(channel, std::move(line));
}

// A private line is among those of both players. Robots remember nothing.
std::set<std::int64_t> Chat::ownersOf(const std::string& channel, const Line& line) {
  if (channel == qv::guildChannel) return {line.guild};
  if (channel != qv::personalChannel) return {0};
  // A set, so that a line to oneself has one owner and is stored once.
  std::set<std::int64_t> owners = {line.message["_speaker_uid"].integer(),
                                   line.message["_target_uid"].integer()};
  std::erase_if(owners, isRobot);
  return owners;
}

std::vector<Chat::Lines*> Chat::placesOf(const std::string& channel, const Line& line) {
  std::vector<Lines*> found;
  // Creates a missing queue. The pointers stay good while others are added, because a map does not
  // move its elements.
  for (const std::int64_t owner : ownersOf(channel, line)) found.push_back(&places[{channel, owner}]);
  return found;
}

const Chat::Lines& Chat::linesOf(const std::string& channel, std::int64_t whose) const {
  // Reading must not create empty queues, so an unknown owner gets this shared empty one.
  static const Lines none;
  const auto found = places.find({channel, whose});
  return found == places.end() ? none : found->second;
}

Chat::Lines::iterator Chat::firstToGo(Lines& place) {
  // The pointer ends at the newest line of each speaker, so his latest level counts. The search
  // below then finds his oldest line here. The queue must not be empty.
  std::map<std::int64_t, std::pair<size_t, const Line*>> speakers;
  for (const Line& line : place) {
    auto& [lines, last] = speakers[line.speaker];
    ++lines;
    last = &line;
  }
  const auto loudest = std::ranges::max_element(
      speakers, {}, [](const auto& speaker) { return std::apply(loudness, speaker.second); });
  return std::ranges::find(place, loudest->first, &Line::speaker);
}

void Chat::settle() {
  constexpr size_t most = 100, mostPrivate = 300, mostPrivateOfAll = 5000;
  // Empties both lists of changes, so this may only run once they are written. What is dropped
  // below goes into the fresh list and is deleted from the database by the next save.
  const auto said = std::exchange(unkept, {}).said;
  for (const auto& [channel, line] : said) {
    const bool isPrivate = channel == qv::personalChannel;
    for (Lines* place : placesOf(channel, line)) {
      // At most one line leaves a queue for each line that was added to it. After loading 103
      // lines of the world, the first three rounds remove one each and the others pass.
      if (place->size() <= (isPrivate ? mostPrivate : most)) continue;
      const auto gone = isPrivate ? firstToGo(*place) : place->begin();
      // A copy, because erasing destroys the original and its number and owners are still needed.
      const Line dropped = *gone;
      place->erase(gone);
      const auto holds = [&](const Lines* other) {
        return std::ranges::binary_search(*other, dropped.id(), {}, &Line::id);
      };
      // A private line that one player lost may still be in the other's queue. Only when no owner
      // has it does it leave the database.
      if (std::ranges::none_of(placesOf(channel, dropped), holds)) drop(channel, dropped);
    }
  }
  while (countOfPrivate > mostPrivateOfAll) {
    // Taking back() of each queue is sound because drop() and takeBack() remove the empty ones.
    // The oldest line is copied before the call, since drop() erases it from this very queue.
    const auto loudest = std::ranges::max_element(privateLines, {}, [](const auto& speaker) {
      return loudness(speaker.second.size(), &speaker.second.back());
    });
    drop(qv::personalChannel, Line(loudest->second.front()));
  }
}

// Nobody has it any longer.
void Chat::drop(const std::string& channel, const Line& line) {
  const auto removeFrom = [&](auto& all, const auto& key) {
    Lines& some = all[key];
    // The line may already be gone from a queue, as settle() erases it there first, so the number
    // found is compared before erasing.
    const auto place = std::ranges::lower_bound(some, line.id(), {}, &Line::id);
    if (place != some.end() && place->id() == line.id()) some.erase(place);
    if (some.empty()) all.erase(key);
  };
  for (const std::int64_t owner : ownersOf(channel, line)) removeFrom(places, std::pair(channel, owner));
  if (channel == qv::personalChannel) {
    removeFrom(privateLines, line.speaker);
    --countOfPrivate;
  }
  unkept.dropped.push_back(line.id());
}

// Must run before settle(), while the pending lines are still the last in their queues: one is
// popped for each that was pushed. The counter goes back by as many, so their numbers are given
// out again. The dropped numbers stay listed, because those rows are still to be deleted.
void Chat::takeBack() {
  for (const auto& [channel, line] : unkept.said) {
    for (Lines* place : placesOf(channel, line)) place->pop_back();
    if (channel != qv::personalChannel) continue;
    Lines& own = privateLines[line.speaker];
    own.pop_back();
    if (own.empty()) privateLines.erase(line.speaker);
    --countOfPrivate;
  }
  lines -= static_cast<std::int64_t>(unkept.said.size());
  unkept.said.clear();
}

Accounts::Accounts(std::filesystem::path wanted, std::function<std::int64_t()> clock)
    : folder(std::move(wanted)), clock(std::move(clock)) {
  try {
    database.emplace(playersIn(folder));
  } catch (const DatabaseError& error) {
    // Only a database in use by another process becomes PlayersTaken. Any other failure goes on
    // unchanged.
    if (!error.taken()) throw;
    std::string holder = host::readFile(folder / holderName).value_or("another process");
    throw PlayersTaken(holder + " holds the players in " + folder.string());
  }
  readPlayers();
  forgetBeginners([](const Account&) { return false; });
  readChat();
  // Written last, when the database is already held, so that a process which was refused never
  // overwrites the name of the holder.
  if (!folder.empty()) host::writeFile(folder / holderName, "process " + std::to_string(getpid()));
}

Accounts::~Accounts() {
  std::error_code ignored;
  // The database member is destroyed only after this body, so the name goes while the players are
  // still held. The error code keeps a failed removal from throwing out of the destructor.
  if (!folder.empty()) std::filesystem::remove(folder / holderName, ignored);
}

void Accounts::readPlayers() {
  Database::Statement rows = database->prepare("SELECT puid, account, serial, reply FROM player");
  while (rows.step()) {
    auto account =
        std::make_unique<Account>(Message::parse("practice", "account", rows.text(1)).value(), clock);
    account->answered = {rows.integer(2), rows.text(3)};
    know(std::move(account));
  }
}

void Accounts::readChat() {
  // The order matters: add() appends and takes the number of the latest line as its counter.
  Database::Statement rows =
      database->prepare("SELECT id, channel, message, accessory, guild FROM chat ORDER BY id");
  while (rows.step()) {
    std::optional<Message> message = Message::parse("down", "chat_message", rows.text(2));
    std::optional<Message> accessory = Message::parse("down", "chat_accessory", rows.text(3));
    if (!message || !accessory) continue;
    (*message)["_chat_id"] = rows.integer(0);
    (*message)["_speak_time"] = std::min((*message)["_speak_time"].integer(), clock());
    chat.add(rows.text(1), {*message, *accessory, rows.integer(4)});
  }
  // Loaded lines count as newly said until this call, which keeps them from being written again
  // and trims queues over their limits.
  chat.settle();
}

// Opens no transaction and clears nothing: save() does the first, and settle() the second after
// the commit. If a statement throws, the changes are still listed.
void Accounts::saveChat() {
  for (const auto& [channel, line] : chat.changes().said) {
    database->prepare("INSERT OR REPLACE INTO chat VALUES (?, ?, ?, ?, ?)")
        .bind(line.id())
        .bind(channel)
        .bind(line.message.serialize())
        .bind(line.accessory.serialize())
        .bind(line.guild)
        .step();
  }
  for (const std::int64_t id : chat.changes().dropped)
    database->prepare("DELETE FROM chat WHERE id = ?").bind(id).step();
}

Account* Accounts::find(const std::string& puid) {
  auto found = players.find(puid);
  return found == players.end() ? nullptr : found->second.get();
}

Account* Accounts::find(std::int64_t userId) {
  auto found = byNumber.find(userId);
  return found == byNumber.end() ? nullptr : found->second;
}

std::vector<const Account*> Accounts::all() const {
  std::vector<const Account*> all;
  for (const auto& [name, account] : players) all.push_back(account.get());
  return all;
}

Account& Accounts::create(const std::string& puid) {
  // The map is sorted, so its last key is the highest number in use. The first player gets 1001.
  const std::int64_t last = byNumber.empty() ? 1000 : byNumber.rbegin()->first;
  auto account = std::make_unique<Account>(newAccount(puid, last + 1, clock()), clock);
  welcome(account->player);
  // Saved before it is entered in the maps, so a failure here leaves no player in memory that the
  // disk lacks. The puid must be new, because the insert replaces a row of the same name.
  save(*account);
  return know(std::move(account));
}

// Runs only when the players have grown by more than a tenth of mostBeginners since the last look:
// with 4000 allowed and 5000 left last time, at 5401.
void Accounts::forgetBeginners(const std::function<bool(const Account&)>& isHere) {
  // To look at all of them for each newcomer would take too long.
  if (players.size() <= playersBefore + mostBeginners / 10) return;
  constexpr int settled = 3;
  using Merits = std::array<std::int64_t, 5>;
  std::vector<std::pair<Merits, const Account*>> beginners;
  for (const auto& [number, account] : byNumber) {
    const Message& user = account->player.record();
    const std::int64_t level = user["_level"].integer();
    if (level < settled && user["_recharge_sum"].integer() == 0)
      beginners.push_back({{account->stored["_played"].integer(), level, user["_exp"].integer(),
                            user["_last_login"].integer(), number},
                           account});
  }
  std::ranges::sort(beginners);
  // Keeps the surplus at the low end of the order: of 4300 beginners the 300 with least merit, of
  // 3000 none. Those who are here are taken out afterwards and nobody replaces them, so fewer may
  // go.
  beginners.resize(beginners.size() - std::min(beginners.size(), mostBeginners));
  std::erase_if(beginners, [&](const auto& beginner) { return isHere(*beginner.second); });
  // The disk comes first. If a delete throws, the maps still hold what the database holds.
  Transaction transaction(*database);
  for (const auto& [merits, beginner] : beginners)
    database->prepare("DELETE FROM player WHERE puid = ?").bind(beginner->puid()).step();
  transaction.commit();
  for (const auto& [merits, beginner] : beginners) {
    // The pointer goes before its owner. The puid is copied for the second erase, because the
    // reference lies inside the account which that erase destroys.
    byNumber.erase(beginner->userId());
    players.erase(std::string(beginner->puid()));
  }
  playersBefore = players.size();
}

Account& Accounts::know(std::unique_ptr<Account> account) {
  Account& known = *account;
  // Both maps lead to one heap object, which stays where it is when the pointer moves, so the
  // reference and the entry by number remain good.
  byNumber[known.userId()] = &known;
  players[known.puid()] = std::move(account);
  return known;
}

// Writes the packed text it is given, not the live player. The last answer goes into the same row,
// so a repeated request can be matched to the state it left behind.
void Accounts::save(const Account& account, const std::string& packed) {
  Transaction transaction(*database);
  database->prepare("INSERT OR REPLACE INTO player VALUES (?, ?, ?, ?)")
      .bind(account.puid())
      .bind(packed)
      .bind(account.answered.serial)
      .bind(account.answered.reply)
      .step();
  saveChat();
  transaction.commit();
  chat.settle();
}

}  // namespace practice
