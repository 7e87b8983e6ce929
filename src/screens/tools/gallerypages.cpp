/*
 * Fills gallery pages with the widgets of the game itself: icons, cards, chooser windows and
 * announcements. Most pages first see to it that there is a player, since the widgets and
 * announcements draw on that one global record. Some pages then change the player, and what they
 * change stays for the pages visited later. Announcements are given the page as their container,
 * so that they appear within the gallery.
 */
#include "screens/tools/gallerypages.h"

#include "engine/menu.h"
#include "net/request.h"
#include "screens/announce/announce.h"
#include "screens/choosers/avatarchooser.h"
#include "screens/choosers/herochooser.h"
#include "screens/heroes/herocell.h"
#include "ui/handydialog.h"
#include "ui/widget/herocard.h"
#include "ui/widget/heroicon.h"
#include "ui/widget/itemicon.h"
#include "view/placement.h"

namespace qv::ui::tools {

namespace {

// A player who has a little of everything, for the life of the gallery.
void meetPlayer() {
  // A player who is already set up is left alone, so the values below hold only where this
  // function made him.
  if (player.initialized) return;
  Message user = downmsg("user");
  user["_level"] = 30;
  user["_money"] = 5000;
  user["_vitality"]["_current"] = 90;
  player.setup(user);
  for (int tid : {1, 4, 5}) {
    player.addHero(tid);
    HeroPtr hero = player.getHero(tid);
    // The values follow from the number: hero 1 gets level 12, rank 2 and one star, hero 4 gets
    // 48, 8 and three, hero 5 gets 60, 10 and three, as the halving drops the remainder.
    hero->data["_level"] = 12 * tid;
    hero->data["_rank"] = 2 * tid;
    hero->data["_stars"] = 1 + tid / 2;
  }
  player.addEquip(126, 12);
  player.addEquip(266, 7);
}

void add(const NodePtr& page, const NodePtr& node, double x, double y) {
  node->setPosition(x, y);
  page->addChild(node);
}

}  // namespace

void heroIconsPage(const NodePtr& page) {
  meetPlayer();
  using readhero::createIcon;
  using readhero::IconInfo;
  // Each entry sets only the fields that it is to show and leaves the rest at their defaults; the
  // first one sets none at all.
  const std::vector<IconInfo> icons = {
      {},
      {.id = 3, .rank = 1, .level = 1, .stars = 1},
      {.id = 4, .rank = 3, .level = 18, .stars = 2},
      {.id = 5, .rank = 6, .level = 35, .stars = 3},
      {.id = 6, .rank = 10, .level = 68, .stars = 4},
      {.id = 7, .rank = 12, .level = 80, .stars = 5},
      {.id = 8, .withShade = true},
      {.id = 9, .rank = 2, .level = 20, .stars = 3, .state = "hire"},
      {.id = 10, .rank = 4, .level = 20, .stars = 3, .state = "mining", .hp = 5000},
      {.id = 11, .rank = 4, .level = 20, .stars = 3, .state = "splited"},
      {.id = 12, .rank = 7, .level = 55, .stars = 3, .hp = 6000, .mp = 3000},
      {.id = 13, .rank = 7, .level = 55, .stars = 3, .hp = 0},
      {.id = 14, .rank = 8, .text = "+1", .textColor = Color3{255, 128, 255}},
      {.id = 101, .rank = 1, .length = 60},
  };
  for (size_t i = 0; i < icons.size(); ++i) {
    // Seven to a row, so the fourteen icons take the heights 370 and 270. The single ones below
    // begin at 170, and a fifteenth icon here would land on the first of them.
    add(page, createIcon(icons[i]), 60 + double(i % 7) * 105, 370 - double(i / 7) * 100);
  }
  auto selected = createIcon({.id = 15, .rank = 5, .level = 40, .stars = 2});
  selected->showSelectTag();
  add(page, selected, 60, 170);
  auto raid = createIcon({.id = 16, .rank = 5});
  raid->addMonsterHpInfo(4567);
  add(page, raid, 165, 170);
  double x = 290;
  // The three marks differ in the length of the name, the amount and the last field, so that each
  // form is seen once.
  for (const readhero::MercenaryMark& mark : {readhero::MercenaryMark{"Moss", 12000, 7, "cHired"},
                                              {"A very long name of someone", 0, 7, "cHired"},
                                              {"Fern", 800, 7, "bLevel"}}) {
    add(page, createIcon({.id = 17, .rank = 3, .level = 20, .stars = 2, .mercenary = mark}), x, 150);
    x += 165;
  }
  add(page, readhero::createIconByID(4), 60, 60);
  add(page, readhero::createIconByID(4, {.len = 50, .addStar = 1}), 140, 60);
  auto flash = readhero::getLevelupEffect();
  add(page, flash, 200, 60);
  x = 400;
  for (int hero : {4, 30}) {
    // The cell object itself ends with this line; only its node is kept, first here and then by
    // the page. Hero 4 is among those that meetPlayer adds, hero 30 is not.
    auto cell = SkillHeroCell(hero).node;
    cell->setScale(0.75);
    add(page, cell, x, 34);
    x += 215;
  }
}

void itemIconsPage(const NodePtr& page) {
  meetPlayer();
  using namespace readequip;
  std::vector<NodePtr> icons = {createIcon("Gold"),
                                createIcon("Diamond"),
                                createIcon("Vitality"),
                                createIcon(101),
                                createIcon(202),
                                createIcon(250),
                                createIcon(251),
                                createIcon(115),
                                createIcon(3),
                                createIcon(266),
                                createIcon(126),
                                createIconWithAmount(368, 0, 123),
                                createIconWithAmount(368, 0, 1),
                                createIconWithTag(229),
                                createUnitIcon(101, 0, 4),
                                getUnknownIcon(2),
                                getUnknownIconYellow(3),
                                getUnknownHeroStone(),
                                createIconWithLevel(250, 3, true),
                                createIconWithLevel(202, 2),
                                createStagedoneLootIcon(101),
                                createStagedoneLootIcon(101, 50),
                                createIcon(126, smallLength),
                                createIcon(101, smallLength)};
  // The index must point to getUnknownIcon(2), the sixteenth entry. The cast is unchecked, so
  // whoever inserts an icon before it has to move the index along.
  auto lit = std::static_pointer_cast<ItemIcon>(icons[15]);
  lit->light->setVisible(true);
  for (size_t i = 0; i < icons.size(); ++i) {
    // Eight to a row: the 24 icons fill the heights 370, 275 and 180, which leaves the bottom to
    // the name cards.
    add(page, icons[i], 60 + double(i % 8) * 95, 370 - double(i / 8) * 95);
  }
  add(page, getNameCard("Ring"), 150, 40);
  add(page, getNameCard("A name that is wider than its card"), 500, 40);
}

void cardsPage(const NodePtr& page) {
  meetPlayer();
  auto card = readhero::getHeroCard(3, {.rank = 8, .stars = 3});
  card->setScale(0.9);
  add(page, card, 114, 215);
  struct Detail {
    Value id;
    readequip::DetailInfo info;
    double x, y;
  };
  // The id is a Value because some things go by number and others, like "Gold", by name. The
  // positions are set by hand, as the cards differ in height with what they tell.
  for (const Detail& each : {Detail{202, {}, 370, 10},
                             {126, {}, 370, 290},
                             {101, {.level = 25, .isUnit = true, .isBoss = true}, 655, 10},
                             {"Gold", {}, 655, 350},
                             {368, {.ps = "Today only"}, 655, 190}}) {
    add(page, readequip::getDetailCard(each.id, each.info), each.x, each.y);
  }
}

void choosersPage(const NodePtr& page) {
  meetPlayer();
  struct Choice {
    const char* title;
    void (*open)();
  };
  // Lambdas without captures turn into plain function pointers, which lets the table be constant
  // and static. The tap handler below can therefore use it without capturing anything.
  static constexpr Choice choices[] = {
      {"A hero", [] { openWindow<HeroChooser>(HeroChoice{.explain = "Who shall go?"}); }},
      {"One to split",
       [] {
         // The times are taken when the window opens and not when the page is built. One lies far
         // ahead, one 7300 ahead and one exactly at the present; only hero 1 passes canSplit.
         const std::int64_t now = player.now();
         openWindow<HeroChooser>(HeroChoice{.heroList = {{{1, now + 200000}, {4, now + 7300, 1}, {9, now}}},
                                            .canSplit = [](int hero) { return hero == 1; }});
       }},
      {"An item",
       [] {
         openWindow<ItemChooser>(
             ItemChoice{.itemList = {{101, 3}, {202, 1}, {126, 12}, {266, 7}, {368, 99}, {250, 1}}});
       }},
      {"An avatar", [] { openWindow<AvatarChooser>(); }},
      {"Vitality", [] { showHandyDialog(HandyDialog::buyVitality); }},
      {"VIP", [] { showHandyDialog(HandyDialog::needHighervip, {.name = "Sweeps", .number = 3}); }},
  };
  auto open = make<engine::MenuItem>(createSprite("UI/alpha/HVGA/tavern_button_1.png"));
  open->setPosition(400, 240);
  open->setHandler([] {
    // A scene of its own is made at each tap, because the windows need one to open over. Its six
    // buttons stand 130 apart, from 70 to 720.
    auto scene = std::make_shared<BaseScene>("choosers");
    double x = 70;
    for (const Choice& choice : choices) {
      auto button = createLabelTTF(choice.title, 20);
      button->setPosition(x, 455);
      scene->scene->addChild(button);
      scene->onTap(choice.title, choice.open, {.button = button});
      x += 130;
    }
    pushScene(scene);
  });
  page->addChild(make<engine::Menu>(std::vector{open}));
  add(page, createLabelTTF("Open", 18), 400, 241);
}

void newHeroPage(const NodePtr& page) {
  announce(announcement::GetNewHero{.id = 4}, {.container = page});
}

void rankUpPage(const NodePtr& page) {
  meetPlayer();
  HeroPtr hero = player.getHero(1);
  // Taken before the rank is changed, because the announcement gets this earlier state to set
  // against the hero as he is afterwards.
  readhero::UpgradeInfo before = readhero::getHeroUpgradeInfo(*hero);
  hero->data["_rank"] = 4;
  announce(announcement::HeroUpgrade{.id = 1, .preHero = before}, {.container = page});
}

void newStarPage(const NodePtr& page) {
  meetPlayer();
  HeroPtr hero = player.getHero(4);
  // Set back to two stars at each visit, so that evolve starts from the same point every time. The
  // attributes have to be read between this line and evolve, or the comparison would lack its
  // earlier side.
  hero->data["_stars"] = 2;
  readhero::AttributeInfo before = readhero::getHeroAttByHero(*hero);
  hero->evolve();
  announce(announcement::HeroEvolve{.id = 4, .preAtt = before}, {.container = page});
}

void levelUpPage(const NodePtr& page) {
  meetPlayer();
  announce(announcement::PlayerLevelup{.preLevel = 9, .level = 10}, {.container = page});
}

void rewardsPage(const NodePtr& page) {
  meetPlayer();
  // The entries cover the different shapes of a reward: by id alone, by type with a name, a line
  // of explanation without a thing, and a hero whose displayed amount differs from the real one.
  announce(
      announcement::GetProp{.items = {{.id = 101, .amount = 3},
                                      {.type = "Gold", .amount = 5000, .name = "Gold"},
                                      {.explain = "And because you came back every day this week:"},
                                      {.type = "Hero", .id = 3, .amount = 30, .displayAmount = 1},
                                      {.type = "Diamond", .amount = 50, .name = "Diamonds", .title = "VIP"},
                                      {.type = "PlayerEXP", .amount = 60, .name = "Experience"}},
                            .hasCloseButton = true},
      {.container = page});
}

void heroCardPage(const NodePtr& page) {
  announce(announcement::PopHeroCard{.id = 5, .amount = 30}, {.container = page});
}

void vipPage(const NodePtr& page) {
  meetPlayer();
  // The announcement is passed no figures, so the sum is put into the player's record before it is
  // made.
  player.record()["_recharge_sum"] = 2000;
  announce(announcement::VipPrivilege{}, {.container = page});
}

}  // namespace qv::ui::tools
