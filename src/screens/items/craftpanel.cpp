/*
 * Shows one item with a button whose meaning follows from the slot, the player's stock and whether
 * the recipe side is open. chooseButton() makes that decision from the present state and is asked
 * both when the button is drawn and when it is tapped. Whatever changes the state therefore calls
 * createInfoButton() afterwards. Wearing goes to the server, and its answer closes the panel. The
 * result reaches info.callback through destroyCallback, or straight from the answer if the panel
 * has gone before it.
 */
#include "screens/items/craftpanel.h"

#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "screens/items/recipeside.h"
#include "tables/items.h"
#include "ui/guide.h"
#include "ui/report.h"
#include "ui/textbutton.h"
#include "ui/toast.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Point craftBoardPlace{398, 242}, boardAside{252, 242};
constexpr Point craftButtonPlace{142, 40}, remarkPlace{142, 78};
constexpr Size craftButtonSize{150, 46};
constexpr Color3 tooLow{255, 80, 60}, highEnough{150, 220, 110};
constexpr const char* wearing = "wear";

}  // namespace

// The board gets a level only for an item that is worn, and 0 if the slot knows none. The button
// is made on entering, not here.
CraftPanel::CraftPanel(CraftPanelInfo given)
    : PopWindow("equipcraft"),
      info(std::move(given)),
      board(info.item,
            {.level = info.slot && info.slot->isEquiped ? std::optional(info.slot->level.value_or(0))
                                                        : std::nullopt}) {
  board.frame->setPosition(craftBoardPlace);
  container->addChild(board.frame, 2);
  registerOnEnterHandler("createInfoButton", [this] { createInfoButton(); });
  // The board, and with the recipe side open both together.
  leaveBeside({.clickHandler = [this] { close(); },
               .rectArea = Rect{255, 55, 285, 375},
               .extraCheckHandler =
                   [this](Point point) {
                     // With the recipe side open a tap must miss the wider rectangle as well. A
                     // tap at x = 200 beside the board closes the panel while the board is alone,
                     // but falls between 105 and 680 when both are open.
                     return !recipe || !Rect{105, 55, 575, 375}.contains(point);
                   }},
              10);
  destroyCallback = [this] {
    if (info.callback) info.callback(worn);
  };
}

// Defined here because the header only declares RecipeSide, and unique_ptr needs the whole type to
// delete it.
CraftPanel::~CraftPanel() = default;

std::shared_ptr<CraftPanel> openCraftPanel(CraftPanelInfo info) {
  report("equipcraft", "createWindow");
  return openWindow<CraftPanel>(std::move(info));
}

void CraftPanel::close() {
  report("equipcraft", "closeWindow");
  destroy();
}

// --- the button under the board ---

int CraftPanel::requiredLevel() const {
  auto profile = itemProfile(info.item);
  return profile ? profile->levelRequirement : 0;
}

bool CraftPanel::isLevelEnough() const {
  return info.slot && info.slot->hero->level() >= requiredLevel();
}

// Without a slot the button first opens the recipe side and then confirms. With one, a worn item
// is confirmed and an owned one can be put on, whatever the hero's level, which wear() checks. An
// item not owned leads to the recipe side, and once that is open the button is grey and does
// nothing.
CraftPanel::Button CraftPanel::chooseButton() const {
  const bool hasRecipe = recipeOf(info.item) && !recipeOf(info.item)->components.empty();
  const Button ways{hasRecipe ? "EQUIPCRAFT.SYNTHESIS_FORMULA" : "EQUIPCRAFT.WAY_TO_GET", Action::openRecipe};
  if (!info.slot) return recipe ? Button{"CHATCONFIG.CONFIRM", Action::confirm} : ways;
  if (info.slot->isEquiped) return {"CHATCONFIG.CONFIRM", Action::confirm};
  if (player.getEquipAmount(info.item) > 0) return {"EQUIPCRAFT.EQUIPMENT", Action::wear};
  return recipe ? Button{"EQUIPCRAFT.EQUIPMENT", Action::none} : ways;
}

// Runs again when the player comes back from the map, where he may have won the item.
void CraftPanel::createInfoButton() {
  board.refreshAmount();
  if (actions) actions->removeFromParent();
  actions = make<Node>();
  board.frame->addChild(actions, 3);
  // The hint was a child of the old actions. If the pointer stayed, showWearHint() would take it
  // for still shown.
  hint = nullptr;
  const Button button = chooseButton();
  const TextButton action =
      addTextButton(actions, T(LSTR(button.caption)), craftButtonPlace, craftButtonSize);
  if (button.action == Action::none) {
    // The grey words need something darker behind them.
    setSpriteGray(action.normal);
    action.normal->setColor({90, 90, 90});
    setLabelColor(action.caption, grey);
  }
  ui.set("action", action.normal);
  addRemark();
  onTap("action", [this] { clickInfoButton(); }, {.button = action.normal, .press = action.press});
  if (button.action == Action::wear && isLevelEnough()) {
    teach("equipProp", {.node = action.normal, .container = shared_from_this()});
  }
}

void CraftPanel::addRemark() {
  const bool isLow = info.slot && !isLevelEnough();
  const bool tellsLevel = !info.slot || info.slot->isEquiped || isLow;
  auto remark = createLabelTTF(tellsLevel ? T(LSTR("EQUIPCRAFT.REQUIRED_HERO_LEVEL___D"), requiredLevel())
                                          : T(LSTR("EQUIPCRAFT.BINDS_WHEN_EQUIPPED_WITH_THE_HERO")),
                               18);
  setLabelColor(remark, isLow ? tooLow : highEnough);
  remark->setPosition(remarkPlace);
  shrinkNodeToWidth(remark, ItemBoard::size.width - 40);
  actions->addChild(remark);
}

void CraftPanel::clickInfoButton() {
  switch (chooseButton().action) {
    case Action::confirm:
      report("equipcraft", info.slot ? "clickWearEquip" : "clickOpenCraftLayer");
      return close();
    case Action::wear:
      return wear();
    case Action::openRecipe:
      report("equipcraft", "clickOpenCraftLayer");
      return openCraftPanel();
    case Action::none:
      return;
  }
}

void CraftPanel::wear() {
  // A second tap while the first request is under way would ask for the same item twice.
  if (isAsking(wearing)) return;
  report("equipcraft", "clickWearEquip");
  if (!isLevelEnough()) {
    return showToast(T(LSTR("EQUIPCRAFT.REQUIRED_HERO_LEVEL___D"), requiredLevel()));
  }
  const int hero = info.slot->hero->tid();
  Message message = upmsg("wear_equip");
  message["_hero_id"] = hero;
  message["_item_pos"] = info.slot->slot;
  // The hero's page hears of the item also when the panel was closed meanwhile.
  send(std::move(message), "wear_equip",
       {.data = PutOn{hero, info.slot->slot, info.item},
        .handler =
            [life = lifetime.watch(), this, callback = info.callback](const Reply& reply) {
              if (reply.success) endLesson("equipProp");
              if (life.expired()) {
                if (callback) callback(reply.success);
                return;
              }
              // Set before close(), since destroyCallback hands worn to the callback. A failed
              // wear closes the panel too and reports false.
              worn = reply.success;
              close();
            },
        .purpose = wearing});
  reportTeach("equipProp");
}

// --- the recipe side ---

void CraftPanel::openCraftPanel() {
  // The recipe must exist before createInfoButton(), because chooseButton() looks at it;
  // closeCraftPanel() clears it first for the same reason.
  recipe = std::make_unique<RecipeSide>(*this);
  board.frame->run(engine::easeElasticOut(engine::moveTo(slideTime, boardAside), 5));
  createInfoButton();
}

void CraftPanel::closeCraftPanel() {
  if (!recipe) return;
  recipe->slideBack();
  recipe = nullptr;
  board.frame->run(engine::easeElasticOut(engine::moveTo(slideTime, craftBoardPlace), 5));
  createInfoButton();
}

void CraftPanel::refreshReplyData() {
  createInfoButton();
}

void CraftPanel::showWearHint() {
  if (hint || !isLevelEnough()) return;
  hint = createSprite(art + "shine.png");
  fixNodeSize(hint, {craftButtonSize.width + 30, craftButtonSize.height + 20});
  hint->setPosition(craftButtonPlace);
  hint->run(engine::repeatForever(engine::sequence({engine::fadeOut(1), engine::fadeIn(1)})));
  // Drawn behind the button, and 30 wider and 20 higher, so that only its rim shines out.
  actions->addChild(hint, -1);
}

}  // namespace qv::ui
