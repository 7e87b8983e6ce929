/*
 * Shows demonstration pages one at a time and lets two arrows turn between them. A page is a title
 * with a function that fills a layer with sprites, labels and figures, and other code can append
 * more to the same list. Turning works out the new index, drops the old layer and builds the next
 * one from nothing. Pages do not drive their figures: they name them "mover" or "puppet", and one
 * scheduled callback walks the current layer and advances whatever carries these names.
 */
#include "screens/tools/gallery.h"

#include <cmath>

#include "core/datatable.h"
#include "core/memory.h"
#include "engine/animation.h"
#include "engine/director.h"
#include "engine/htmllabel.h"
#include "engine/menu.h"
#include "engine/shader.h"
#include "engine/textinput.h"
#include "host/protect.h"
#include "screens/tools/guestbook.h"
#include "view/look.h"
#include "view/placement.h"
#include "view/puppet.h"
#include "view/resources.h"

namespace qv::ui {
namespace {

std::shared_ptr<Sprite> picture(const NodePtr& parent, const std::string& path, double x, double y,
                                double longestSide = 0) {
  auto sprite = createSprite(path);
  const Size size = sprite->contentSize();
  // Only ever shrinks: a picture of 200 by 100 with a longest side of 50 gets the scale 0.25, one
  // of 30 by 20 stays at 1. Without a longest side the picture keeps its own size.
  if (longestSide > 0) sprite->setScale(std::min(1.0, longestSide / std::max(size.width, size.height)));
  sprite->setPosition(x, y);
  parent->addChild(sprite);
  return sprite;
}

std::shared_ptr<NineSlice> stretched(const NodePtr& parent, const std::string& path, Rect area) {
  auto slice = createScale9Sprite(path);
  slice->setContentSize(area.size());
  // The area is given by its corner with the smallest x and y, while the slice is placed by its
  // middle: {20, 190, 300, 210} puts it at 170, 295.
  slice->setPosition(area.x + area.width / 2, area.y + area.height / 2);
  parent->addChild(slice);
  return slice;
}

std::shared_ptr<Label> text(const NodePtr& parent, const std::string& words, double x, double y,
                            double size = 14) {
  auto label = make<Label>(words, "", size);
  label->setPosition(x, y);
  parent->addChild(label);
  return label;
}

// Pictures in rows, each in a cell with room for the largest side.
void cells(const NodePtr& parent, const std::vector<std::string>& paths, double top, double side) {
  constexpr double gap = 8;
  // Positions are the middles of the cells, hence half a side in from the left margin of 24 and
  // down from the top.
  double x = 24 + side / 2;
  double y = top - side / 2;
  for (const std::string& path : paths) {
    // Wraps before a cell whose right edge would pass 790. With a side of 62 the middles stand at
    // 55, 125 and so on up to 755, which makes eleven cells to a row.
    if (x + side / 2 > 790) {
      x = 24 + side / 2;
      y -= side + gap;
    }
    picture(parent, path, x, y, side);
    x += side + gap;
  }
}

// Makes full paths from short names. A name with a dot anywhere in it counts as having its ending,
// so "bg.jpg" stays as it is and "tick" becomes "tick.png".
std::vector<std::string> under(const std::string& folder, const std::vector<std::string>& names) {
  std::vector<std::string> paths;
  for (const std::string& name : names)
    paths.push_back(folder + name + (name.find('.') == std::string::npos ? ".png" : ""));
  return paths;
}

// Later pieces are laid over earlier ones, so the order counts: the task board lies within the
// dialog background, and the product background within that of the hero list.
void panels(const NodePtr& page) {
  stretched(page, art + "dialog_bg.png", {20, 190, 300, 210});
  stretched(page, art + "main_vit_tips.png", {335, 290, 180, 110});
  stretched(page, art + "package_herolist_bg.png", {530, 190, 250, 210});
  stretched(page, art + "task_board.png", {40, 300, 260, 70});
  stretched(page, art + "toast_bg.png", {335, 230, 180, 46});
  stretched(page, art + "main_shortcut_board.png", {345, 100, 62, 120});
  stretched(page, art + "main_status_number_bg.png", {420, 180, 100, 34});
  stretched(page, art + "shop_product_bg.png", {560, 215, 90, 150});
  stretched(page, art + "activity/activity_list_bg_2.png", {660, 300, 100, 60});
  picture(page, art + "map-title-bg.png", 170, 398);
  struct Button {
    const char* picture;
    const char* pressed;
    double x;  // beside the column of the shortcuts
  };
  // Each x is the middle of a button 110 wide, so 80 gives a button from 25 to 135 with its word
  // at 80. The pressed picture stands 56 below the normal one, and the words sit at half the
  // height of 46 in both.
  for (const auto& [name, pressed, x] : {Button{"tavern_button_1", "tavern_button_2", 80},
                                         Button{"tavern_button_normal_1", "tavern_button_normal_2", 200},
                                         Button{"sell_number_button", "sell_number_button_down", 318},
                                         Button{"refuse_button", "refuse_button_down", 453},
                                         Button{"cancel_button", "cancel_button_down", 588}}) {
    stretched(page, art + name + ".png", {x - 55, 120, 110, 46});
    text(page, "Button", x, 143, 17);
    stretched(page, art + pressed + ".png", {x - 55, 64, 110, 46});
    text(page, "Pressed", x, 87, 17);
  }
  cells(page,
        under(art, {"backbtn", "pausebtn", "startbtn", "nextstagebtn", "shop_refresh_button",
                    "common/common_tips_button_close_1"}),
        58, 46);
}

void icons(const NodePtr& page) {
  std::vector<std::string> paths;
  // Numbers that divide by seven take the path with a plus, which here are 105, 112 and 119.
  for (int item = 101; item < 121; ++item)
    paths.push_back("UI/ITEM/" + std::to_string(item) + (item % 7 ? ".jpg" : "+.jpg"));
  for (int skill = 10; skill < 20; ++skill) paths.push_back("UI/ITEM/s" + std::to_string(skill) + ".jpg");
  // Thirty pictures at eleven to a row fill three rows, whose middles lie at 379, 309 and 239.
  // That leaves the height of 150 free for the framed ones below.
  cells(page, paths, 410, 62);
  for (int rank = 0; rank < 5; ++rank) {
    static const char* const colors[] = {"white", "green", "blue", "purple", "orange"};
    picture(page, "UI/ITEM/" + std::to_string(130 + rank) + ".jpg", 60 + rank * 80, 150);
    // The frame goes to the same place as the item and must be added after it to lie on top.
    picture(page, art + "equip_frame_" + colors[rank] + ".png", 60 + rank * 80, 150);
  }
  // Sixteen cells with a side of 40 just fill one row, the last ending at 784. One more would wrap
  // to a middle of 38 and land on the strip that follows.
  cells(page,
        under(art, {"goldicon", "rmbicon", "vitalityicon", "xpicon", "money_arenatoken_big",
                    "money_dragonscale_big", "money_guildtoken_big", "icon_str", "icon_agi", "icon_int",
                    "tick", "detail_star", "detail_star_grey", "stagedetail_boss_tag",
                    "stagedetail_raidticket_icon", "mailbox/mailbox_maillist_letter_icon"}),
        106, 40);
  cells(page,
        under(art, {"main_hero_button", "main_package_button", "main_fragment_button", "main_task_button",
                    "main_menu_todolist_1", "chest1", "chestopen1", "tavern_bg_chest_3"}),
        60, 54);
  // The digits run from 480 to 615, to the right of the five framed items, which end around 380.
  for (int digit = 0; digit < 10; ++digit)
    picture(page, art + "digits/yellow/" + std::to_string(digit) + ".png", 480 + digit * 15, 150);
}

void heroes(const NodePtr& page) {
  static const std::vector<std::string> names{
      "Vare",         "DR",           "Lina",  "Zeus",        "Razor",     "Lion",  "QOP",
      "Sniper",       "CM",           "Naga",  "Bone",        "Ursa",      "Tiny",  "Luna",
      "Lich",         "Viper",        "Panda", "Kael",        "Treant",    "Golem", "Spider",
      "DragonTurtle", "SilverDragon", "Tank",  "FireElement", "TitanHead", "Ghoul"};
  for (size_t index = 0; index < names.size(); ++index) {
    // Nine to a row. The division is done in whole numbers before the conversion, so index 26
    // falls in column 8 and row 2, at 734, 194.
    const Point place{70 + double(index % 9) * 83, 370 - double(index / 9) * 88};
    picture(page, "UI/HERO/" + names[index] + ".jpg", place.x, place.y, 76);
    // The frames are numbered from 1 to 12 and start again, so the thirteenth hero has frame 1.
    // Their longest side of 81 against 76 lets the border stand out around the portrait.
    picture(page, art + "hero_icon_frame_" + std::to_string(index % 12 + 1) + ".png", place.x, place.y, 81);
  }
  double x = 60;
  for (int id : {3, 12, 28, 44, 31, 37}) {
    picture(page, "UI/art/card_bg_big_" + std::to_string(id) + ".jpg", x, 78, 140);
    x += 90;
  }
  picture(page, "UI/portrait/dialogue_portrait_8.png", 630, 78, 140);
  picture(page, art + "shop_head_panda.png", 735, 60);
}

// Figures that go on with an action each, over and over.
std::shared_ptr<AnimationPlayer> mover(const NodePtr& page, std::shared_ptr<AnimationPlayer> player,
                                       const std::string& action, double x, double y) {
  player->setAction(action);
  player->setLoop(true);
  player->setPosition(x, y);
  // This name is what updateMovers looks for. A figure without it would be drawn but not advanced
  // by the gallery.
  player->setName("mover");
  page->addChild(player);
  return player;
}

void figures(const NodePtr& page) {
  picture(page, art + "battle_bg_wood_day.jpg", 400, 240)->setScale(0.937, 1);
  static const char* const actions[] = {"Idle", "Move", "atk", "ult", "Damaged", "Cheer", "Death"};
  static const char* const people[3][7] = {
      {"Vare", "Lina", "Sniper", "Zeus", "Panda", "Luna", "Axe"},
      {"Archer", "Golem", "Footman", "CM", "Ghoul", "Ursa", "Bone"},
      {"DragonTurtle", "Spider", "Viper", "FireElement", "Tank", "Treant", "SilverDragon"}};
  for (int row = 0; row < 3; ++row) {
    // A column stands for one action and a row for seven figures, so every action is seen on three
    // different bodies. The heading of a column is written once, with the first row.
    for (int column = 0; column < 7; ++column) {
      mover(page, createAnimation(std::string(people[row][column]) + ".cha"), actions[column],
            70 + column * 110, 285 - row * 112);
      if (row == 0) text(page, actions[column], 70 + column * 110, 400, 16)->setOutline({40, 24, 16}, 1.5);
    }
  }
}

void puppets(const NodePtr& page) {
  picture(page, art + "battle_bg_wood_day.jpg", 400, 240)->setScale(0.937, 1);
  double x = 250;
  for (const char* action : {"Idle", "Strike"}) {
    // A puppet is no AnimationPlayer and so does not go through mover; its own name tells
    // updateMovers which type to cast to.
    auto puppet = make<Puppet>(PuppetInfoGet("puppets/Squire"));
    puppet->setScale(1.5);
    puppet->setPosition(x, 200);
    puppet->setLoop(true);
    puppet->setAnim(action);
    puppet->setName("puppet");
    page->addChild(puppet);
    text(page, action, x, 330, 16)->setOutline({40, 24, 16}, 1.5);
    x += 300;
  }
}

void effects(const NodePtr& page) {
  static const char* const names[] = {"eff_impact_slash",
                                      "eff_impact_heal",
                                      "eff_battle_drop_money",
                                      "eff_point_Luna_moon",
                                      "eff_point_burst",
                                      "eff_tile_Phoenix_atk2",
                                      "eff_point_buff_boss",
                                      "eff_point_spike",
                                      "eff_flame",
                                      "eff_ice",
                                      "eff_lightning",
                                      "eff_poison"};
  for (int index = 0; index < 12; ++index) {
    const Point place{75 + (index % 6) * 130.0, index < 6 ? 350.0 : 240.0};
    // The sixth and the seventh effect are played with "Loop", the others with "Start". These
    // indices belong to the order of the names above, so an insertion there has to move them too.
    mover(page, createAnimation(names[index]), index == 5 || index == 6 ? "Loop" : "Start", place.x, place.y);
    // Cuts off the leading "eff_", so that "eff_flame" is labelled "flame".
    text(page, std::string(names[index]).substr(4), place.x, place.y - 52, 12);
  }
  // The factor is a setting of the engine and not an argument of createAnimation. It is changed
  // just for the interface effects below and set to cha_scale again after the loop, so that it
  // does not carry over to the figures of other pages.
  engine::KorvaxSetAniScaleFactor(cha_ui_scale);
  int index = 0;
  for (const char* name : {"eff_UI_levelup", "eff_UI_box_gold", "eff_UI_ice", "eff_UI_craft_above",
                           "eff_UI_hero_task_shine", "eff_UI_box_silver"}) {
    const bool box = std::string(name).find("box") != std::string::npos;
    // The gold box at index 1 is shown opening, the silver one shaking. The test for "box" alone
    // would not tell them apart, so the index is asked first.
    mover(page, createAnimation("effect/" + std::string(name)),
          index == 1 ? "Opening"
          : box      ? "Shake"
                     : "Start",
          75 + index * 130, 95);
    ++index;
  }
  engine::KorvaxSetAniScaleFactor(cha_scale);
}

// The signs of all ultimates, to be told apart at a glance.
void ultimates(const NodePtr& page) {
  constexpr int columns = 9;
  constexpr int firstMonster = 100;
  picture(page, art + "battle_bg_wood_day.jpg", 400, 240)->setScale(0.937, 1);
  int index = 0;
  for (const DataRow* skill : getDataTable("SkillGroup")->rows()) {
    // Keeps the rows of slot 1 whose caster has a number below 100. The index grows only for rows
    // that are kept, so the grid has no holes.
    if (skill->integer("Slot") != 1 || skill->integer("Caster ID") >= firstMonster) continue;
    // Nine to a row, 88 apart, with 68 between the rows: index 10 is column 1 of row 1, at 133,
    // 310. The whole-number division has to come before the multiplication by 68.0.
    const Point place{45 + (index % columns) * 88.0, 378 - (index / columns) * 68.0};
    const std::string& name = skill->text("Skill Name");
    mover(page, createAnimation("eff_point_" + name), "Start", place.x, place.y)->setScale(0.25);
    // The label is the name up to its first underscore. Without one, find returns npos and substr
    // gives the whole name.
    text(page, name.substr(0, name.find('_')), place.x, place.y - 22, 12)->setOutline({40, 24, 16}, 1.5);
    ++index;
  }
}

void places(const NodePtr& page) {
  int index = 0;
  // Names that end in .jpg pass through under unchanged; the last one has no ending and gets .png.
  for (const std::string& path : under(
           art, {"bg.jpg", "battle_bg_wood_shade.jpg", "battle_bg_gate_storm.jpg", "battle_bg_coast_dusk.jpg",
                 "battle_bg_roost_night.jpg", "battle_bg_temple_green.jpg", "stageselect_map_bg_1.jpg",
                 "stageselect_map_bg_5.jpg", "tavern_get_hero_bg_blue.jpg", "excavate/excavate_gold_l.jpg",
                 "excavate/excavate_diamond_m.jpg", "act/act_map_bg_purple"})) {
    // Four to a row, 195 apart for pictures at most 188 long, which leaves a gap of 7. The twelve
    // fill rows at 350, 225 and 100.
    picture(page, path, 108 + (index % 4) * 195, 350 - double(index / 4) * 125, 188);
    ++index;
  }
}

void hub(const NodePtr& page) {
  mover(page, createAnimation("main_bg_mountain", 1, AnimationKind::Spine), "BG", 0, 0);
  // Grass, island and buildings are children of this one node, so their positions are in its own
  // larger measure. The mailbox at 1000, 70 appears on the page at 91 + 430 and 90 + 30, that is
  // about 521, 120.
  auto ground = make<Node>();
  ground->setScale(0.43);
  ground->setPosition(91, 90);
  page->addChild(ground);
  for (const auto& [name, x] :
       {std::pair{"main_bg_grass_left.png", -212.0}, {"main_bg_grass_right.png", 716.0}}) {
    auto half = createSprite(art + name);
    // Anchored at the corner, so that the position is where the picture begins and not its middle.
    half->setAnchor(0, 0);
    half->setPosition(x, 0);
    ground->addChild(half);
  }
  // Added after both halves of the grass and before the buildings, and so drawn between them.
  auto island = createSprite(art + "main_bg_Up.png");
  island->setAnchor(0, 0);
  island->setPosition(530, -30);
  ground->addChild(island);
  struct Building {
    const char* name;
    double x, y;
  };
  for (const Building& each : {Building{"Mailbox", 1000, 70},
                               {"Guard", 1270, 280},
                               {"Pve", 625, 135},
                               {"Pvp", 355, 150},
                               {"Shop", 1000, 225},
                               {"Shop2", 195, 200},
                               {"Shop3", 10, 220},
                               {"Guild", 115, 90},
                               {"Skill", 475, 275},
                               {"Tarven", 1290, 90},
                               {"Exercise", 1150, 185},
                               {"Rank", 860, 150}}) {
    // These figures sit one level deeper than on other pages. They still move, because
    // updateMovers goes down into nodes that bear neither of its two names.
    mover(ground, createFcaNode("eff_UI_Main_" + std::string(each.name), AnimationKind::Spine), "Loop",
          each.x, each.y);
  }
}

void texts(const NodePtr& page) {
  stretched(page, art + "dialog_bg.png", {20, 30, 370, 380});
  stretched(page, art + "task_board.png", {410, 230, 370, 180});
  double y = 385;
  for (double size : {12.0, 14.0, 16.0, 18.0, 22.0, 28.0}) {
    // Spacing follows the size of the letters: each line stands 0.6 of its size below the running
    // height, which then drops by 1.5 of it. The sizes add up to 110, so the height goes from 385
    // to 220 and stays clear of the outlined line at 200.
    text(page, "Size " + std::to_string(int(size)) + ": Heroes gather", 205, y - size * 0.6, size);
    y -= size * 1.5;
  }
  auto outlined = text(page, "Outline, two points", 205, 200, 20);
  outlined->setOutline({60, 20, 10}, 2);
  outlined->setColor({255, 214, 100});
  auto shadowed = text(page, "Shadow below", 205, 170, 20);
  shadowed->setShadow({0, 0, 0}, {0, 2});
  text(page, "【Chat】 Герои собираются 영웅들이 모인다 英雄集结", 205, 140, 14);
  text(page, "ฮีโร่ · Größe · señal · ışık · tiếng Việt", 205, 115, 15);
  auto wrapped = text(page,
                      "A text that is wider than its box wraps at blanks, and grows downwards with its "
                      "lines; it may stand left, centred or right.",
                      205, 70, 14);
  // The width of 320 makes the text wrap; the height of 0 sets no limit for the lines.
  wrapped->setDimensions({320, 0});
  wrapped->setAlignment(HorizontalAlignment::Left);
  auto dark = text(page, "Dark text on parchment stays readable.", 595, 370, 16);
  dark->setColor({66, 40, 24});
  // Adjoining literals are joined into one string, so the markup runs on across the line breaks of
  // the source. The tags are nested to show a colour within a colour and a link around coloured
  // words.
  auto html = make<engine::HtmlLabel>(
      "<p><font color=\"#4A2E1E\">Dear hero,<br>a <font color=\"#A01810\">letter</font> may hold <font "
      "color=\"#2050A0\">coloured "
      "words</font> and "
      "<a id=\"2000\" href=\"https://example.org\"><font color=\"#206010\">links</font></a>, wrapped like "
      "any other text.</p>",
      Size{340, 120});
  html->setPosition(425, 250);
  page->addChild(html);
  int index = 0;
  for (const std::string& path :
       under(art,
             {"stagedone_win_tag", "failed_title", "player_levelup_title", "battletext/battletext_miss_red",
              "battletext/battletext_haste_blue", "pvp/pvp_win", "shop_hot", "lang/ko-KR"})) {
    // Two rows of four, at heights 170 and 90, with each picture held to 84 so that it fits the
    // step of 92.
    picture(page, path, 457 + (index % 4) * 92, 170 - double(index / 4) * 80, 84);
    ++index;
  }
}

void looks(const NodePtr& page) {
  static const char* const shaders[] = {"",
                                        "GrayScalingShader",
                                        "StoneShader",
                                        "FrozenShader",
                                        "IceShader",
                                        "PoisonShader",
                                        "BanishShader",
                                        "InvisibleShader",
                                        "MirrorShader",
                                        "Blur"};
  for (int index = 0; index < 10; ++index) {
    const double x = 75 + (index % 5) * 162;
    const double y = index < 5 ? 330 : 140;
    // An entry without a name has no shader of its own to load, so Blur is loaded in its place.
    engine::KorvaxLoadShader(*shaders[index] ? shaders[index] : "Blur");
    auto portrait = picture(page, "UI/HERO/Lina.jpg", x, y + 20);
    // The last entry, Blur, is the one that is given 1 as its second argument; the others get 0.
    // The index is tied to the order of the names.
    portrait->setShader(shaders[index], index == 9 ? 1 : 0);
    // The same shader is set twice, on a plain sprite with setShader and on an animated figure
    // with useShader, so both paths can be compared side by side.
    auto figure = mover(page, createAnimation("Vare.cha"), "Idle", x + 78, y - 22);
    figure->useShader(shaders[index]);
    text(page, index ? shaders[index] : "default", x + 30, y - 42, 13);
  }
}

void nodes(const NodePtr& page) {
  // A stencil, a clip rectangle, a menu, an edit box.
  auto round = createClippingNode("UI/HERO/Zeus.jpg", art + "main_head_mask.png");
  round.node->setPosition(70, 350);
  page->addChild(round.node);
  picture(page, art + "main_head_frame_gold.png", 70, 350);
  text(page, "stencil", 70, 290);

  auto clip = make<engine::ClipLayer>();
  // The rectangle is in the layer's own coordinates, so on the page it spans 130 to 240 and 305 to
  // 385. The picture within is placed by the same coordinates, and its caption at 185 stands under
  // the middle.
  clip->setPosition(130, 305);
  clip->setClipRect({0, 0, 110, 80});
  picture(clip, art + "battle_bg_wood_day.jpg", 60, 40);
  page->addChild(clip);
  text(page, "clip rectangle", 185, 290);

  // The handler runs long after this function has returned, so the count is shared with it and not
  // a local variable.
  auto count = std::make_shared<int>(0);
  auto counter = text(page, "Tap the button", 580, 300, 16);
  auto item = make<engine::MenuItem>(createSprite(art + "tavern_button_1.png"),
                                     createSprite(art + "tavern_button_2.png"));
  item->setPosition(580, 350);
  // The label is held weakly, so that the handler does not keep it alive. If it is gone, a tap
  // only raises the count.
  item->setHandler([count, label = std::weak_ptr(counter)] {
    ++*count;
    if (auto shown = label.lock()) shown->setText("Tapped " + std::to_string(*count));
  });
  page->addChild(make<engine::Menu>(std::vector{item}));

  auto edit = make<engine::EditBox>(Size{200, 36}, createScale9Sprite(art + "activate_input.png"));
  edit->setPosition(600, 240);
  edit->setPlaceholder("An edit box");
  page->addChild(edit);

  // Actions, each with its ease, over and over.
  struct Named {
    const char* name;
    ActionPtr way;
  };
  // A function and not a single action, so that each ease wraps a movement of its own instead of
  // all of them sharing one.
  const auto way = [] { return engine::moveBy(1.2, {0, 90}); };
  const Named eases[] = {{"linear", way()},
                         {"back out", engine::easeBackOut(way())},
                         {"back in", engine::easeBackIn(way())},
                         {"sine", engine::easeSineInOut(way())},
                         {"exponential", engine::easeExponentialOut(way())},
                         {"elastic", engine::easeElasticOut(way())},
                         {"ease in", engine::easeIn(way(), 3)},
                         {"ease out", engine::easeOut(way(), 3)}};
  double x = 60;
  for (const Named& ease : eases) {
    auto coin = picture(page, art + "goldicon.png", x, 55);
    // The eased movement is relative, 90 upwards, but the way back goes to a fixed point. Whatever
    // is left over from one round is thereby taken out, and the coin does not drift as it repeats.
    coin->run(engine::repeatForever(
        engine::sequence({ease.way, engine::delay(0.4), engine::moveTo(0.3, {x, 55})})));
    text(page, ease.name, x, 24, 12);
    x += 84;
  }
  auto star = picture(page, art + "detail_star.png", 745, 110);
  // Each of the four strands lasts two seconds, as one turn or as two steps of one second, so they
  // end together and no strand waits for another. Changing one duration alone would leave a pause
  // in the others.
  star->run(engine::repeatForever(engine::spawn(
      {engine::rotateBy(2, 360), engine::sequence({engine::scaleTo(1, 1.5), engine::scaleTo(1, 0.7)}),
       engine::sequence({engine::tintTo(1, {255, 90, 90}), engine::tintTo(1, {255, 255, 255})}),
       engine::sequence({engine::fadeTo(1, 90), engine::fadeTo(1, 255)})})));
}

// The worked example of a whole screen, with a few guests.
void screens(const NodePtr& page) {
  text(page, "A screen with a list, a text field, a window and a dialog", 400, 300, 20);
  auto open = make<engine::MenuItem>(createSprite(art + "tavern_button_1.png"),
                                     createSprite(art + "tavern_button_2.png"));
  open->setPosition(400, 230);
  // Nothing is captured, and each tap makes a new book. What was written into an earlier one is
  // therefore not seen in the next.
  open->setHandler([] {
    auto book = std::make_shared<GuestBook>();
    const std::pair<const char*, const char*> guests[] = {{"Lina", "The soup is too cold. I mended it."},
                                                          {"Tiny", "Sorry about the door."},
                                                          {"Panda", "A <fine> house."}};
    // Three guests taken in turn give twelve entries, four from each. The name of the guest also
    // gives the path of the portrait.
    for (int i = 0; i < 12; ++i) {
      const auto& [guest, words] = guests[i % 3];
      book->write(guest, "UI/HERO/" + std::string(guest) + ".jpg", words);
    }
    pushScene(book);
  });
  page->addChild(make<engine::Menu>(std::vector{open}));
  // Added after the menu, so that the word lies on the button.
  text(page, "Open", 400, 231, 18);
}

// The title is kept as a bare pointer and not copied, so its text must live as long as the list,
// as a literal does. The function is a plain pointer as well and can carry no captures.
struct Page {
  const char* title;
  void (*fill)(const NodePtr&);
};
struct Pages {
  std::vector<Page> all = {{"Panels and buttons", panels},
                           {"Icons", icons},
                           {"Heroes", heroes},
                           {"Figures", figures},
                           {"Puppets", puppets},
                           {"Effects", effects},
                           {"Ultimates", ultimates},
                           {"Places", places},
                           {"Hub", hub},
                           {"Texts", texts},
                           {"Shaders", looks},
                           {"Nodes and actions", nodes},
                           {"Screens", screens}};
};
// Returns a reference to the one list, so what addPage appends is seen by the next pageCount and
// the next build.
std::vector<Page>& pages() {
  return duringGame<Pages>().all;
}

// The casts are unchecked and rest on the name alone: "mover" may only be given to an
// AnimationPlayer and "puppet" only to a Puppet. The walk does not go into the children of either,
// and searches all other nodes to any depth.
void updateMovers(const NodePtr& node, double dt) {
  for (const NodePtr& child : node->children()) {
    if (child->name() == "mover") {
      static_cast<AnimationPlayer&>(*child).update(dt);
    } else if (child->name() == "puppet") {
      static_cast<Puppet&>(*child).update(dt);
    } else {
      updateMovers(child, dt);
    }
  }
}

}  // namespace

Gallery::Gallery(int page) : SceneObject("gallery"), scene(std::make_shared<engine::Scene>()), page(0) {
  // The parameter hides the member here, which starts at 0. The wanted page is thus a step from
  // the first one, and any number, even a negative one, wraps to a page that exists. The scene
  // must exist by now, since turn also builds.
  turn(page);
  timer = engine::director().scheduler().schedule([this](double dt) {
    if (content) updateMovers(content, dt);
  });
}

void Gallery::OnPopScene() {
  // The callback holds a bare pointer to this gallery, so it has to be gone before the gallery is.
  engine::director().scheduler().unschedule(timer);
}

int Gallery::pageCount() {
  return int(pages().size());
}

void Gallery::addPage(const char* title, void (*fill)(const NodePtr& page)) {
  pages().push_back({title, fill});
}

void Gallery::turn(int by) {
  // The inner remainder brings the step below one full round, and adding the count keeps the sum
  // from going negative. With 13 pages, -1 from page 0 gives 12, and 27 from page 0 gives 1.
  page = (page + by % pageCount() + pageCount()) % pageCount();
  build();
}

void Gallery::build() {
  // The old layer goes with all its nodes. As content then points to the new one, the scheduled
  // callback advances only what is now on show.
  if (content) content->removeFromParent();
  content = make<Layer>();
  scene->addChild(content);
  content->addChild(make<engine::ColorLayer>(Color4{74, 62, 58, 255}));
  // A page that fails is shown as far as it came.
  host::protect([&] { pages()[page].fill(content); });

  auto title = make<Node>();
  // The high order keeps the title and the arrows above whatever the page has put into the same
  // layer.
  content->addChild(title, 100);
  picture(title, art + "map-title-bg.png", 400, 452);
  const auto caption = text(title, std::to_string(page + 1) + ". " + pages()[page].title, 400, 457, 19);
  caption->setShadow({40, 10, 0}, {0, 2});
  // Long titles are narrowed to 190, to stay on the signboard and between the arrows at 230 and
  // 570.
  shrinkNodeToWidth(caption, 190);
  std::vector<std::shared_ptr<engine::MenuItem>> arrows;
  for (const auto& [name, x, by] :
       {std::tuple{"herodetail_arrow_left.png", 230.0, -1}, {"herodetail_arrow_right.png", 570.0, 1}}) {
    auto arrow = make<engine::MenuItem>(createSprite(art + name));
    arrow->setScale(0.6);
    arrow->setPosition(x, 454);
    // The step is copied into the handler, as the loop variable ends with the loop. The arrow
    // belongs to the layer that turn removes, so the call should stay the last thing in its
    // handler.
    arrow->setHandler([this, by = by] { turn(by); });
    arrows.push_back(arrow);
  }
  title->addChild(make<engine::Menu>(arrows));
}

}  // namespace qv::ui
