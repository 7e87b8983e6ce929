#include "practice/accounts.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/message.h"
#include "host/files.h"
#include "host/log.h"
#include "player/tavern.h"

namespace practice {

using qv::Field;
using qv::Message;

namespace {

// Platform names are what somebody typed, so a file is named after their bytes.
std::string hexadecimal(const std::string& text) {
  std::string result;
  for (unsigned char letter : text) {
    result += "0123456789abcdef"[letter >> 4];
    result += "0123456789abcdef"[letter & 15];
  }
  return result;
}

// A team that wins the first stages.
constexpr int firstHeroes[] = {1, 2, 3};

// What a player starts with beside these: a full store of vitality, and the free draws of the tavern, which
// bring two more heroes.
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
      {"_facebook_follow", 1},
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
  for (const qv::DataRow* job : qv::getDataTable("Todolist")->rows()) {
    if (job->text("Task Progress Type") == "MonthlyCardPeriod") continue;
    Message record = user["_dailyjob"].add();
    record["_id"] = job->integer("Task ID");
    record["_last_rewards_time"] = 0;
  }
  return user;
}

}  // namespace

Account::Account(Message stored, std::function<std::int64_t()> clock) : stored(std::move(stored)) {
  player.announce = nullptr;
  player.clock = std::move(clock);
  restore(this->stored.serialize());
}

std::string Account::pack() {
  if (player.dailyJobClock) stored["_job_clock"] = *player.dailyJobClock;
  stored["_user"] = player.record().serialize();
  return stored.serialize();
}

void Account::restore(const std::string& packed) {
  stored = Message::parse("practice", "account", packed).value();
  name = stored["_puid"].text();
  player.dailyJobClock.reset();
  if (stored.has("_job_clock")) player.dailyJobClock = stored["_job_clock"].integer();
  player.heroes.clear();
  player.setup(Message::parse("down", "user", stored["_user"].text()).value());
}

Accounts::Accounts(std::filesystem::path folder, std::function<std::int64_t()> clock)
    : folder(std::move(folder)), clock(std::move(clock)) {
  std::error_code ignored;
  for (const auto& entry : std::filesystem::directory_iterator(this->folder, ignored)) {
    if (entry.path().extension() != ".player") continue;
    std::optional<std::string> content = host::readFile(entry.path());
    std::optional<Message> stored = content ? Message::parse("practice", "account", *content) : std::nullopt;
    if (!stored || !Message::parse("down", "user", (*stored)["_user"].text())) {
      // Put aside, so that a new player of that name does not take its place.
      host::KorvaxLog("no player in " + entry.path().string());
      std::filesystem::rename(entry.path(), entry.path().string() + ".unreadable", ignored);
      continue;
    }
    auto account = std::make_unique<Account>(*stored, this->clock);
    players[account->puid()] = std::move(account);
  }
}

std::filesystem::path Accounts::fileOf(const std::string& puid) const {
  return folder / (hexadecimal(puid) + ".player");
}

Account* Accounts::find(const std::string& puid) {
  auto found = players.find(puid);
  return found == players.end() ? nullptr : found->second.get();
}

Account* Accounts::find(std::int64_t userId) {
  for (const auto& [name, account] : players) {
    if (account->userId() == userId) return account.get();
  }
  return nullptr;
}

Account& Accounts::create(const std::string& puid) {
  std::int64_t userId = 1000;
  for (const auto& [name, account] : players) userId = std::max(userId, account->userId());
  Message stored("practice", "account");
  stored["_puid"] = puid;
  stored["_user"] = newUser(userId + 1, clock()).serialize();
  std::unique_ptr<Account>& account = players[puid];
  account = std::make_unique<Account>(stored, clock);
  for (int hero : firstHeroes) account->player.addHero(hero);
  save(*account);
  return *account;
}

void Accounts::save(Account& account) {
  if (!host::writeFile(fileOf(account.puid()), account.pack())) {
    throw std::runtime_error("the player " + account.puid() + " cannot be saved");
  }
}

}  // namespace practice
