/*
 * Builds the large hero card in two stages. The constructor places what depends on the id alone:
 * art, attribute sign and skill icons. `refresh` then draws what depends on rank and stars, and
 * the texts that hang on the frame. `getHeroCard` joins both by giving `followPlayer` a reading of
 * rank and stars and a callback that redraws. The nodes that a redraw replaces are found again
 * through the `ui` table.
 */
#include "ui/widget/herocard.h"

#include <utility>

#include "core/localstring.h"
#include "player/player.h"
#include "tables/units.h"
#include "ui/followplayer.h"
#include "ui/widget/heroicon.h"
#include "view/placement.h"

namespace qv::readhero {

namespace {

const std::string folder = "UI/alpha/HVGA/card/";
constexpr Size cardSize{242, 420};
constexpr int skillCount = 4;

// Each colour covers a range of ranks: 3 is still green, 4 is blue, 11 is purple and from 12 on it
// is orange. Ranks below 1 count as white.
std::string framePath(int rank) {
  return folder + "card_bg_" +
         (rank <= 1    ? "white"
          : rank <= 3  ? "green"
          : rank <= 6  ? "blue"
          : rank <= 11 ? "purple"
                       : "orange") +
         ".png";
}

std::string typePath(std::optional<Attribute> main) {
  return folder + "card_att_" +
         (main == Attribute::AGI   ? "agi"
          : main == Attribute::INT ? "int"
                                   : "str") +
         "_big.png";
}

int initialStars(int id) {
  auto profile = unitProfile(id);
  return profile ? profile->initialStars : 0;
}

// `fresh` beats even a rank given in the options, whereas `starsOf` still lets given stars win
// over it.
int rankOf(int id, const HeroCardOptions& options) {
  if (options.fresh) return 1;
  HeroPtr own = player.getHero(id);
  return options.rank.value_or(own ? own->rank() : 1);
}

int starsOf(int id, const HeroCardOptions& options) {
  HeroPtr own = options.fresh ? nullptr : player.getHero(id);
  return options.stars.value_or(own ? own->stars() : initialStars(id));
}

}  // namespace

HeroCard::HeroCard(int id) : id(id) {
  setContentSize(cardSize);
  setCascadeOpacity(true);
  addArt();
  auto type = createSprite(typePath(unitProfile(id) ? unitProfile(id)->mainAttrib : std::nullopt));
  type->setPosition(32, 67);
  fixNodeSize(type, {47, 42});
  addChild(type, 3);
  ui.set("type", type);
  addSkills();
}

void HeroCard::refresh(const HeroCardOptions& options) {
  // The name labels are children of the frame and go with it. The stars and the line hang on the
  // card itself and are handled apart.
  if (NodePtr old = ui["frame"]) old->removeFromParent();
  auto frame = createSprite(framePath(rankOf(id, options)));
  frame->setCascadeOpacity(true);
  frame->setPosition(frame->contentSize().width / 2, frame->contentSize().height / 2);
  addChild(frame, 1);
  // Must be set before `addNames`, which looks the frame up in the table to hang its labels there.
  ui.set("frame", frame);
  addNames();
  addStars(starsOf(id, options));
}

void HeroCard::addNames() {
  auto profile = unitProfile(id);
  const auto add = [&](const char* name, const std::string& key, double size, double width, double y) {
    auto label = createLabelWithFontInfo(LSTR(key), "ui_normal_stroke", size);
    shrinkNodeToWidth(label, width);
    label->setAnchor(0, 0.5);
    label->setPosition(55, y);
    setLabelColor(label, {233, 232, 213});
    ui["frame"]->addChild(label, 1);
    ui.set(name, label);
    return label;
  };
  auto name = add("name", profile ? profile->displayName : "", 24, 175, 72);
  add("artname", profile ? profile->artName : "", 14, 180, 53);

  // The wider name takes the shorter line.
  const bool wide = name->contentSize().width * name->scaleX() > 120;
  // The line is a child of the card, so removing the frame does not take it away.
  if (NodePtr old = ui["line"]) old->removeFromParent();
  auto line = createSprite(folder + (wide ? "card_name_bg_short.png" : "card_name_bg_long.png"));
  line->setAnchor(1, 0.5);
  line->setPosition(cardSize.width, 60);
  addChild(line);
  ui.set("line", line);
}

void HeroCard::addSkills() {
  for (int slot = 1; slot <= skillCount; ++slot) {
    auto icon = createSkillIcon(id, slot);
    icon->setPosition(130.5 + 27.2 * (slot - 1), 28);
    scaleNodeByWidth(icon, 22);
    addChild(icon, 3);
    skillIcon[slot - 1] = icon;
  }
}

void HeroCard::addArt() {
  auto profile = unitProfile(id);
  std::string path = profile ? profile->art : "";
  ClippedPicture card = createClippingNode(path.empty() ? folder + "card_bg_big_45.png" : path,
                                           "UI/alpha/HVGA/art_mask.png", 0.5, {-20, -8});
  // An empty picture has no height to divide by and keeps its scale. Art 840 high is scaled by 420
  // / 840 = 0.5.
  if (double height = card.picture->contentSize().height; height > 0) {
    card.node->setScale(cardSize.height / height);
  }
  card.node->setPosition(cardSize.width / 2, cardSize.height / 2);
  addChild(card.node, -1);
  ui.set("card", card.node);
}

void HeroCard::addStars(int count) {
  // Starts behind the stars already there: with 2 drawn and a count of 4 it adds the third and the
  // fourth, and with a lower count none.
  for (int i = static_cast<int>(stars.size()) + 1; i <= count; ++i) {
    auto star = createSprite(folder + "card_star_big.png");
    star->setScale(0.5);
    star->setPosition(25 + 14 * (i - 1), 27);
    // Each lies over the next.
    addChild(star, 3 + (6 - i) * 0.1);
    stars.push_back(star);
  }
}

std::shared_ptr<HeroCard> getHeroCard(int id, const HeroCardOptions& options) {
  if (id <= 0) return nullptr;
  auto card = make<HeroCard>(id);
  // The callback holds a plain pointer, so it does not own the card that it redraws.
  ui::followPlayer(
      card, [id, options] { return std::pair(rankOf(id, options), starsOf(id, options)); },
      [card = card.get(), options] { card->refresh(options); });
  return card;
}

}  // namespace qv::readhero
