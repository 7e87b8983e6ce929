/*
 * Turns a tap on a hub building into the screen, server mode or purchase behind it. clickBuilding
 * looks the key up in a table of functions, and each of them reports the tap where needed and
 * opens its target through the hub. isPushScene is the shared guard: it is set when another scene
 * has taken the hub's place, and while it is set further taps are dropped. A special shop that is
 * not open leads to askToSummon and from there to summonShop.
 */
#include <map>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/shops.h"
#include "screens/frame/openmode.h"
#include "screens/hub/hubrules.h"
#include "screens/hub/mainscene.h"
#include "screens/mines/minerequests.h"
#include "ui/closedarea.h"
#include "ui/guide.h"
#include "ui/openscreen.h"
#include "ui/payment.h"
#include "ui/report.h"
#include "ui/toast.h"

namespace qv::ui {

// What a tap on a building does, by its key.
struct BuildingActions {
  using Action = void (*)(MainScene&);

  // The table is built on the first call and shared afterwards. Its values are plain function
  // pointers, so a lambda put here must not capture anything; what it needs comes in through the
  // hub.
  static const std::map<std::string, Action>& all() {
    static const std::map<std::string, Action> actions = {
        {"defence", defence},
        {"pve", campaign},
        {"pvp", arena},
        {"shop", shop},
        {"sshop", [](MainScene& hub) { specialShop(hub, "sshop", "clicksshop"); }},
        {"ssshop", [](MainScene& hub) { specialShop(hub, "ssshop", "clickssshop"); }},
        {"starshop", starshop},
        {"handbook", guild},
        {"estren", enchanting},
        {"tavern", tavern},
        {"exercise", exercise},
        {"mailbox", mailbox},
        {"volcano", crusade},
        {"excavate", mines},
        {"ranklist",
         [](MainScene& hub) {
           hub.openMode("ranklist", Value::record({{"index", 2}}));
         }},
    };
    return actions;
  }

  static void defence(MainScene& hub) {
    report("main", "clickcot");
    hub.openMode("exercise", Value::record({{"type", "em"}}));
  }
  static void campaign(MainScene& hub) {
    reportTeach("gotoSelectStage");
    endTeach("gotoSelectStage");
    report("main", "clickpve");
    hub.openMode("stageselect");
  }
  static void shop(MainScene& hub) {
    // Without data for the common shop the tap ends here, before it is reported as a visit.
    if (!getShopData(player, commonShop)) return;
    report("main", "clickshop");
    hub.openMode("shop");
  }
  static void specialShop(MainScene& hub, const std::string& key, const char* reported) {
    // In any state but into the player is asked to pay for the merchant, and the visit is not
    // reported.
    if (specialShopState(player, key) != SpecialShopState::into) return hub.askToSummon(key);
    report("main", reported);
    hub.openMode("shop", Value::record({{"id", shopIdOf(key)}}));
  }
  static void starshop(MainScene& hub) {
    report("main", "clickstarshop");
    hub.openMode("shop", Value::record({{"id", "starshop"}}));
  }
  static void enchanting(MainScene& hub) {
    report("main", "clickestren");
    hub.openMode("equipstrengthen");
  }
  static void tavern(MainScene& hub) {
    report("main", "clicktavern");
    endTeach("gotoTavernEnch");
    reportTeach("FTintoMain");
    hub.openMode("tavern");
  }
  static void exercise(MainScene& hub) {
    report("main", "clickexercise");
    hub.openMode("exercise", Value::record({{"type", "equip"}}));
  }
  // Goes to openScreen directly, so isPushScene is left as it was.
  static void mailbox(MainScene&) {
    report("main", "clickMailbox");
    openScreen("mailbox");
  }

  static void arena(MainScene& hub) {
    openMode(hub, ServerMode::arena);
    report("main", "clickpvp");
  }
  static void guild(MainScene& hub) { openMode(hub, ServerMode::guild); }
  static void crusade(MainScene& hub) { openMode(hub, ServerMode::crusade); }
  static void mines(MainScene& hub) {
    // The scene is compared when the callback runs, not when the tap is made, so isPushScene
    // becomes true only if the hub has really been replaced by then.
    openMines(hub.lifetime, 0, [&hub] { hub.isPushScene = getCurrentScene().get() != &hub; });
  }
  // Shared by the modes that go through openServerMode. Unlike MainScene::openMode, it leaves
  // setting isPushScene to a callback.
  static void openMode(MainScene& hub, ServerMode mode) {
    openServerMode(mode, Owner(hub.lifetime), [&hub] { hub.isPushScene = getCurrentScene().get() != &hub; });
  }
};

// The tap is reported before any check, so taps that lead nowhere are counted too. A building
// without an area has no lock to test; for the others tellWhyClosed returns true when it has
// stopped the player.
void MainScene::clickBuilding(const std::string& key) {
  report("main", "clickMainButton", Value::record({{"key", key}}));
  auto action = BuildingActions::all().find(key);
  if (isPushScene || action == BuildingActions::all().end()) return;
  if (const char* area = areaOf(key)) {
    if (tellWhyClosed(area)) return;
  }
  action->second(*this);
}

void MainScene::openMode(const std::string& screen, const Value& arguments) {
  openScreen(screen, arguments);
  // A screen that opens on top of the hub without replacing the scene leaves this false, and the
  // buildings keep answering.
  isPushScene = getCurrentScene().get() != this;
}

void MainScene::askToSummon(const std::string& key) {
  const char* merchant =
      key == "sshop" ? "MERCHANTTALK.GOBLIN_BUSINESSMAN" : "MERCHANTTALK.BLACK_MARKET_MERCHANT";
  // A function rather than a number, so each call looks at the shop's state again. Once the shop
  // is open there is no price any more.
  const auto price = [key]() -> std::optional<int> {
    if (specialShopState(player, key) == SpecialShopState::into) return std::nullopt;
    return summonPrice(key);
  };
  askToPay(
      {.price = price,
       .question =
           [merchant](int cost) { return T(LSTR("MAIN.SPEND__D_DIAMONDS_ON__S"), cost, T(LSTR(merchant))); },
       .pay = lifetime.guard([this, key](int cost) { summonShop(key, cost); })});
}

// The message carries only the shop's id; the cost travels beside it in the request's data. On
// success both special shops are refreshed, whichever was summoned, and on failure neither is.
void MainScene::summonShop(const std::string& key, int cost) {
  auto message = upmsg("open_shop");
  message["_shopid"] = shopIdOf(key);
  send(std::move(message), "open_shop",
       {.owner = lifetime,
        .data = OpenShop{cost},
        .handler =
            [this](const Reply& reply) {
              if (!reply.success) return showToast(T(LSTR("MAIN.SUMMON_MYSTERIOUS_STORE_FAILED")));
              refreshShop("sshop");
              refreshShop("ssshop");
            },
        .pays = true});
}

}  // namespace qv::ui
