// What other people write and call themselves is shown as text, within its place, wherever it turns up.
#include "engine/director.h"
#include "player/account.h"
#include "player/excavation.h"
#include "player/guilds.h"
#include "screens/arena/arena.h"
#include "screens/arena/boards.h"
#include "screens/arena/opponentcard.h"
#include "screens/chat/chatpanel.h"
#include "screens/chat/chatrow.h"
#include "screens/chat/links.h"
#include "screens/chat/membershare.h"
#include "screens/crusade/crusade.h"
#include "screens/guild/guildscene.h"
#include "screens/mail/letters.h"
#include "screens/mail/mailbox.h"
#include "screens/mail/mailcontent.h"
#include "screens/mines/history.h"
#include "screens/mines/report.h"
#include "screens/mines/team.h"
#include "screens/rankings/rows.h"
#include "screens/rankings/summaries.h"
#include "screens/roomforwords.h"
#include "screens/settings/announcementboard.h"

namespace qv::ui {
namespace {

std::string repeated(const std::string& text, int times) {
  std::string all;
  while (times-- > 0) all += text;
  return all;
}

// Texts that tempt a screen to do something other than show them: markup, format signs, very long
// words, line breaks, right-to-left script and bytes that are not valid UTF-8. The list is built
// once and shared by the tests.
const std::vector<std::string>& strangeTexts() {
  static const std::vector<std::string> texts = {
      "<sprite|UI/alpha/HVGA/bg.jpg|9><text|main_name|x|inf>",
      "<text|main_name|wide|1e300>",
      "#1#v_icon##br#",
      "%s%n%d",
      std::string(100000, 'W'),
      repeated("🏳️‍🌈", 300),
      repeated("a\n\r\xE2\x80\xA8", 300),
      "Maximilian the Uncommonly Late of Harbor",
      "שלום עולם مرحبا بالعالم \xE2\x80\xAE evil",
      "\xFF\xFE broken \xC3",
      "",
  };
  return texts;
}

// The text stands for both the player's and the guild's name, so one card tries both.
Message cardOf(const std::string& text) {
  Message summary = downmsg("user_summary");
  summary.set(Value::record({{"_name", text}, {"_guild_name", text}, {"_level", 90}, {"_avatar", 1}}));
  return summary;
}

// Each test hands tryAll() functions that open one place with a given text. The words on the
// running scene are then examined here, so a test needs no expectations of its own; it must just
// leave what it opened standing when the function returns.
class ForeignTexts : public RoomForWords {
 protected:
  // Opens the place with each of the texts. Some places cut what is too long at their edge.
  static void tryAll(const std::function<void(const std::string& text)>& open, bool cuts = false) {
    for (const std::string& text : strangeTexts()) {
      // Each text starts on a newly pushed hub scene. The chat and the ranking row are built on it
      // through getCurrentScene(), so it has to be there before open().
      pushScene(std::make_shared<BaseScene>("main", ScreenOptions{.place = StackPlace::hub}));
      settle(0.2);
      open(text);
      settle(0.5);
      // A fault comes as a sentence, and the filters below go by its wording. If crampedWords()
      // phrases it otherwise, they stop matching and allowed faults fail the tests.
      for (const std::string& fault : crampedWords(engine::director().runningScene())) {
        // A name may be as long as it likes; then its end is missing.
        if (fault.ends_with("lacks its end")) continue;
        if (cuts && (fault.find("\" is cut by ") != fault.npos || fault.find("\" leaves ") != fault.npos))
          continue;
        // The text may have 100000 letters and the fault may quote it, so both are shortened for
        // the report.
        ADD_FAILURE() << text.substr(0, 30) << ": " << fault.substr(0, 200);
      }
      while (getSceneCount() > 1) popScene();
      settle(0.1);
    }
  }
};

TEST_F(ForeignTexts, InChat) {
  tryAll([](const std::string& text) {
    const auto scene = std::dynamic_pointer_cast<BaseScene>(getCurrentScene());
    // The panel has to outlive this function, because the words are looked at after it returns. It
    // stays until the next text puts a new one in its place.
    static std::unique_ptr<Panel> panel;
    panel = std::make_unique<Panel>(*scene, layerList("chat", "chat"), PanelLogic());
    for (int type : {1, 2}) {
      Message message = downmsg("chat_message");
      message["_speaker_uid"] = 7;
      message["_speaker_summary"] = cardOf(text);
      message["_content"] = text;
      message["_content_type"] = type;
      chat::addChatRow(*panel->control<ListView>("listviewWorld"), worldChannel, message);
    }
  });
}

TEST_F(ForeignTexts, InASharedBattle) {
  tryAll([](const std::string& text) {
    Message carried = downmsg("chat_accessory");
    carried["_type"] = "pvp_replay";
    for (const FieldName name : FieldNames{"_username", "_oppo_name"}) carried["_replay"][name] = text;
    chat::showLink(carried);
  });
}

TEST_F(ForeignTexts, InMail) {
  // Makes one of two kinds of mail: a filled one names a configured mail and passes the text as
  // its parameters 1 and 2, a plain one carries the text itself as sender, title and content.
  const auto write = [](const std::string& text, bool filled) {
    Message mail = downmsg("sys_mail");
    // The two kinds get different ids because both lie in the same mailbox at the end of this
    // test.
    mail["_id"] = filled ? 1 : 2;
    // There are still 1000 seconds to go, so the mail has not expired when it is shown.
    mail["_expire_time"] = player.now() + 1000;
    if (filled) {
      mail["_content"]["_format_mail"]["_mail_cfg_id"] = 14;
      for (int index : {1, 2}) {
        Message param = mail["_content"]["_format_mail"]["_params"].add();
        param["_idx"] = index;
        param["_value"] = text;
      }
    } else {
      for (const FieldName part : FieldNames{"_from", "_title", "_content"})
        mail["_content"]["_plain_mail"][part] = text;
    }
    return mail;
  };
  for (bool filled : {false, true}) {
    tryAll([&](const std::string& text) {
      openWindow<mail::MailContent>(mail::formatMailData(player, write(text, filled)).value(), nullptr,
                                    nullptr);
    });
  }
  tryAll([&](const std::string& text) {
    refreshMailData(player, {write(text, false), write(text, true)});
    openWindow<mail::Mailbox>();
  });
}

TEST_F(ForeignTexts, AsNames) {
  tryAll([](const std::string& text) {
    Message opponent = downmsg("ladder_opponent");
    opponent["_summary"] = cardOf(text);
    showHeroInfo(opponent);
  });
  tryAll([](const std::string& text) {
    Message panel = downmsg("ladder_panel");
    panel["_rank"] = 9;
    for (int i = 0; i < 3; ++i) panel["_oppos"].add()["_summary"] = cardOf(text);
    pushScene(std::make_shared<Arena>(panel));
  });
  // Static because the reply comes through receive() after shareToMembers() has returned, and
  // because the words are checked after the function below has ended.
  static chat::MemberShare share;
  tryAll([](const std::string& text) {
    share.shareToMembers([](const NodePtr&) {});
    receive([&](Message& message) {
      Message members = message["_guild_reply"]["_guild_members"].makeRecord();
      members["_guild_member"].add()["_summary"] = cardOf(text);
    });
  });
}

TEST_F(ForeignTexts, InTheGuild) {
  const auto guildOf = [](const std::string& text) {
    Message summary = downmsg("guild_summary");
    summary.set(Value::record({{"_id", 2001}, {"_name", text}, {"_slogan", text}, {"_avatar", 7}}));
    return summary;
  };
  tryAll([&](const std::string& text) {
    const auto scene = std::make_shared<guild::GuildScene>();
    pushScene(scene);
    Message query = downmsg("guild_query");
    query["_info"]["_summary"] = guildOf(text);
    for (int uid : {1, 2}) {
      Message member = query["_info"]["_members"].add();
      member["_uid"] = uid;
      member["_summary"] = cardOf(text);
    }
    // The player enters the guild before it is shown. Both calls take their data from the same
    // query, so they speak of the same guild 2001.
    guilds::enter(player, query["_info"].record());
    scene->showGuild(query);
  });
  tryAll([&](const std::string& text) {
    const auto scene = std::make_shared<guild::GuildScene>();
    pushScene(scene);
    Message list = downmsg("guild_list");
    list["_guilds"].add(guildOf(text));
    scene->showList(list);
  });
}

TEST_F(ForeignTexts, InTheMines) {
  tryAll([](const std::string& text) {
    Message known = downmsg("query_excavate_data_reply");
    Message treasure = known["_excavate"].add();
    // The ids 7 and 4711 are the ones that openTeam() asks for below. initData() must have stored
    // them before that call, or there is no such team to show.
    treasure.set(Value::record({{"_id", 7}, {"_type_id", 3}, {"_owner", "others"}, {"_state", "occupy"}}));
    Message team = treasure["_team"].add();
    team.set(Value::record({{"_team_id", 4711}, {"_display_svr_id", 1234}, {"_svr_name", text}}));
    team["_player"] = cardOf(text);
    team["_hero_bases"].add()["_tid"] = 1;
    excavation::initData(player, known);
    openTeam(7, 4711);
  });
  tryAll([](const std::string& text) {
    Message attack = downmsg("excavate_history");
    attack.set(Value::record({{"_id", 9}, {"_enemy_name", text}, {"_enemy_svrname", text}}));
    openWindow<ExcavateHistory>(std::vector<Message>{attack});
  });
  tryAll([](const std::string& text) {
    Message battle = downmsg("excavate_battle");
    for (const FieldName side : FieldNames{"_oppo_team", "_self_team"})
      battle[side]["_player"] = cardOf(text);
    openWindow<ExcavateBattleReport>(std::vector<Message>{battle});
  });
}

TEST_F(ForeignTexts, OnBoards) {
  tryAll([](const std::string& text) {
    Message rank = downmsg("ladder_rank");
    rank["_summary"] = cardOf(text);
    // The same rank twelve times over, so that the board holds a list and not a single row.
    openWindow<RankBoard>(std::vector<Message>(12, rank));
  });
  tryAll([](const std::string& text) {
    Message record = downmsg("ladder_record");
    record["_summary"] = cardOf(text);
    openWindow<RecordBoard>(std::vector<Message>(3, record));
  });
  tryAll([](const std::string& text) {
    // A row by itself has no window, so it is hung straight into the current scene, where
    // crampedWords() looks.
    const auto row = make<Node>();
    rankings::drawRow(row, rankings::Kind::arena, 4, {cardOf(text)});
    getCurrentScene()->ccScene()->addChild(row);
  });
  tryAll([](const std::string& text) { openWindow<rankings::PlayerSummary>(cardOf(text)); });
  tryAll([](const std::string& text) {
    Message guild = downmsg("guild_summary");
    guild["_name"] = text;
    guild["_slogan"] = text;
    guild["_president"] = cardOf(text);
    openWindow<rankings::GuildSummary>(4, guild);
  });
  // The announcement board is the one place here that may cut long words at its edge, hence the
  // true at the end.
  tryAll(
      [](const std::string& text) {
        const Value news = Value::record({{"Title", text}, {"Msg", text}});
        openWindow<AnnouncementBoard>(Value::record({{"announcementConfig", Value::list({news})}}));
      },
      true);
}

}  // namespace
}  // namespace qv::ui
