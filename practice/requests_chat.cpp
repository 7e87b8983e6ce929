#include <algorithm>
#include <numeric>

#include "core/message.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "practice/robots.h"
#include "practice/visit.h"

namespace practice {

namespace {

constexpr size_t keptLines = 100;
constexpr int linePrice = 5;
constexpr size_t longestLine = 2000;
constexpr int rankedPlayers = 50;

bool mayRead(const Visit& visit, const std::string& channel, const Message& line) {
  if (channel == "guild_channel") {
    const std::string guild = qv::getGuildName(visit.player);
    return !guild.empty() && line["_speaker_summary"]["_guild_name"] == guild;
  }
  if (channel != "personal_channel") return true;
  std::int64_t own = visit.account.userId();
  return line["_speaker_uid"].integer() == own || line["_target_uid"].integer() == own;
}

// What was said since the player last looked.
void fresh(Visit& visit, const Request& request) {
  std::string channel = request.text("_channel");
  Message reply = visit.reply["_chat_reply"]["_fresh"].makeRecord();
  reply["_channel"] = channel;
  Chat& chat = visit.chat;
  std::int64_t& read = chat.read[{visit.account.userId(), channel}];
  for (const Chat::Line& line : chat.channels[channel]) {
    std::int64_t id = line.message["_chat_id"].integer();
    if (id <= read || !mayRead(visit, channel, line.message)) continue;
    reply["_contents"].add(line.message);
  }
  read = chat.lines;
}

// Puts a line into its channel and gives it back as everybody will see it.
Message speak(Visit& visit, const Request& request, std::int64_t target) {
  std::string channel = request.text("_channel");
  visit.need(channel == "world_channel" || channel == "guild_channel" || channel == "personal_channel",
             "no_such_channel");
  visit.need(channel != "guild_channel" || qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  Chat& chat = visit.chat;
  Message line = qv::downmsg("chat_message");
  line["_chat_id"] = ++chat.lines;
  line["_speaker_uid"] = visit.account.userId();
  line["_speaker_summary"] = summaryOf(visit.player);
  line["_content"] = request.text("_content", longestLine);
  line["_content_type"] = std::max<std::int64_t>(request.id("_content_type"), 1);
  line["_speak_time"] = visit.now();
  if (target != 0) {
    line["_target_uid"] = target;
    const Account* other = visit.accounts.find(target);
    if (other) line["_target_summary"] = summaryOf(other->player);
  }
  std::string accessory;
  if (request.has("_accessory")) {
    Message attached = qv::downmsg("chat_accessory");
    const Request told = request.part("_accessory");
    if (told.has("_type")) attached["_type"] = told.text("_type");
    if (told.has("_record_id")) attached["_record_id"] = told.id("_record_id");
    if (told.has("_binary")) attached["_binary"] = told.text("_binary", longestLine);
    for (const std::string& packed : visit.account.stored["_arena"]["_replays"].texts()) {
      Message replay = Message::parse("down", "battle_record", packed).value();
      if (replay["_checkid"].integer() == attached["_record_id"].integer()) attached["_replay"] = replay;
    }
    accessory = attached.serialize();
  }
  std::vector<Chat::Line>& lines = chat.channels[channel];
  lines.push_back({line, accessory});
  if (lines.size() > keptLines) lines.erase(lines.begin());
  return line;
}

void say(Visit& visit, const Request& request) {
  if (request.text("_channel") == "world_channel") {
    visit.needArea("WorldChannel");
    if (qv::getChatFreeTime(visit.player) > 0) {
      qv::subChatFreeTime(visit.player);
    } else {
      visit.need(visit.player.rmb() >= linePrice, "chat_not_enough_money");
      visit.payDiamonds(linePrice);
    }
  }
  Message line = speak(visit, request, request.id("_target_id"));
  Message reply = visit.reply["_chat_reply"]["_say"].makeRecord();
  reply["_result"] = "success";
  reply["_channel"] = request.text("_channel");
  reply["_contents"].add(line);
  visit.chat.read[{visit.account.userId(), request.text("_channel")}] = visit.chat.lines;
}

void sayToSeveral(Visit& visit, const Request& request) {
  visit.need(request.text("_channel") == "personal_channel", "no_such_channel");
  Message reply = visit.reply["_chat_reply"]["_chat_borad_say"].makeRecord();
  reply["_result"] = "success";
  reply["_channel"] = request.text("_channel");
  for (std::int64_t target : request.ids("_target_ids"))
    reply["_contents"].add(speak(visit, request, target));
}

void fetch(Visit& visit, const Request& request) {
  std::string channel = request.text("_channel");
  for (const Chat::Line& line : visit.chat.channels[channel]) {
    if (line.message["_chat_id"].integer() != request.id("_chat_id")) continue;
    if (!mayRead(visit, channel, line.message)) continue;
    Message reply = visit.reply["_chat_reply"]["_fetch"].makeRecord();
    reply.assign(line.message);
    reply["_accessory"] = Message::parse("down", "chat_accessory", line.accessory).value();
  }
  visit.need(visit.reply.has("_chat_reply"));
}

// Blocked players

void blocked(Visit& visit, const Request&) {
  Message reply = visit.reply["_chat_reply"]["_chat_blacklist"].makeRecord();
  for (std::int64_t uid : visit.player.record()["_chat"]["_black_list"].integers()) {
    Message user = reply["_chat_blacklist_user"].add();
    user["_userid"] = uid;
    const Account* other = visit.accounts.find(uid);
    user["_user_summary"] =
        other ? summaryOf(other->player) : makeRobot(static_cast<std::uint64_t>(uid), 1, 0).summary();
  }
}

void block(Visit& visit, const Request& request) {
  std::int64_t uid = request.id("_uid");
  Field list = visit.player.record()["_chat"]["_black_list"];
  std::vector<std::int64_t> uids = list.integers();
  if (std::find(uids.begin(), uids.end(), uid) == uids.end()) list.add(uid);
  visit.reply["_chat_reply"]["_chat_add_bl"]["_ret"] = "success";
}

void unblock(Visit& visit, const Request& request) {
  Field list = visit.player.record()["_chat"]["_black_list"];
  std::vector<std::int64_t> uids = list.integers();
  std::erase(uids, request.id("_uid"));
  list = uids;
  visit.reply["_chat_reply"]["_chat_del_bl"]["_ret"] = "success";
}

// Rankings

// What a kind of ranking counts.
std::int64_t scoreOf(const qv::Player& player, std::string_view kind) {
  std::vector<int> powers;
  int stars = 0;
  for (const qv::HeroPtr& hero : player.ownHeroes()) {
    powers.push_back(hero->gs());
    stars += hero->stars();
  }
  std::sort(powers.rbegin(), powers.rend());
  if (kind == "hero_evo_star") return stars;
  if (kind == "hero_team_gs" || kind == "top_gs") powers.resize(std::min<size_t>(powers.size(), 5));
  if (kind != "full_hero_gs" && kind != "hero_team_gs" && kind != "top_gs") return 0;
  return std::accumulate(powers.begin(), powers.end(), std::int64_t{0});
}

// Robots hold the places that no player has won.
void rankList(Visit& visit, const Request& request) {
  std::string kind = request.text("_rank_type");
  struct Row {
    Message summary;
    std::int64_t score;
    bool own;
  };
  std::vector<Row> rows;
  for (const Account* account : visit.accounts.all()) {
    rows.push_back({summaryOf(account->player), scoreOf(account->player, kind), account == &visit.account});
  }
  for (int place = 0; place < rankedPlayers; ++place) {
    Robot robot = makeRobot(static_cast<std::uint64_t>(5000 + place), std::max(70 - place, 5));
    std::int64_t stars = 5 * 3 + (rankedPlayers - place) / 4;
    rows.push_back({robot.summary(), kind == "hero_evo_star" ? stars : robot.power(), false});
  }
  std::stable_sort(rows.begin(), rows.end(), [](const Row& a, const Row& b) { return a.score > b.score; });
  Message reply = visit.reply["_query_ranklist_reply"].makeRecord();
  reply["_rank_type"] = kind;
  for (size_t place = 0; place < rows.size(); ++place) {
    Message item = qv::downmsg("ranklist_item");
    item["_user_summary"] = rows[place].summary;
    item["_param1"] = rows[place].score;
    if (place < rankedPlayers) reply["_ranklist_item"].add(item);
    if (!rows[place].own) continue;
    reply["_self_item"] = item;
    reply["_self_ranking"] = place + 1;
    reply["_self_prev_pos"] = place + 1;
  }
}

constexpr RequestKind requests[] = {
    {"chat._fresh", fresh, everywhere},
    {"chat._say", say, everywhere},
    {"chat._chat_broad_say", sayToSeveral, everywhere},
    {"chat._fetch", fetch, everywhere},
    {"chat._chat_fetch_bl", blocked, everywhere},
    {"chat._chat_add_bl", block, everywhere},
    {"chat._chat_del_bl", unblock, everywhere},
    {"query_ranklist", rankList, everywhere},
};

}  // namespace

std::span<const RequestKind> chatRequests() {
  return requests;
}

}  // namespace practice
