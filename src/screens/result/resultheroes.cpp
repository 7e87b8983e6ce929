/*
 * Lays the heroes out in a centred row and animates their experience. The constructor creates
 * hidden icons, each with a bar at its share from before the battle. play() queues all the actions
 * at once and adds up their times as it goes, which gives the end time that it returns. Level-ups
 * and full bars come later, from calls inside those actions, and are passed on through the
 * reports. The rows are filled only in the constructor, and must stay so, because the queued calls
 * hold references into them.
 */
#include "screens/result/resultheroes.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"

namespace qv::ui {

namespace {

constexpr Point resultMiddle{379, 243};
constexpr double resultGap = 92;
constexpr double iconGap = 0.1, iconFade = 0.2;  // seconds
constexpr double levelTime = 0.5, restTime = 0.2;
constexpr Point barPlace{40, -8};

// A level that needs no experience counts as full, which also keeps the division away from zero.
double shareOf(int exp, int maxExp) {
  return maxExp > 0 ? std::clamp(double(exp) / maxExp, 0.0, 1.0) : 1;
}

}  // namespace

ResultHeroes::ResultHeroes(const std::vector<stageaccount::HeroInfo>& heroes, const NodePtr& parent,
                           Reports reports)
    : reports(std::move(reports)) {
  // Three heroes begin at 379 - 92 * 2 / 2 = 287 and stand at 287, 379 and 471.
  const double firstX = resultMiddle.x - resultGap * (double(heroes.size()) - 1) / 2;
  for (const stageaccount::HeroInfo& info : heroes) {
    readhero::IconInfo look{.id = info.id, .rank = info.rank, .level = info.level, .stars = info.stars};
    look.hp = info.hp;
    look.mp = info.mp;
    if (info.bMercenary) look.mercenary.emplace();
    Row row{info, readhero::createIcon(look), nullptr};
    row.icon->setPosition(firstX + resultGap * double(rows.size()), resultMiddle.y);
    row.icon->setVisible(false);
    parent->addChild(row.icon, 10);
    addBar(row);
    rows.push_back(std::move(row));
  }
}

void ResultHeroes::addBar(Row& row) {
  auto background = createSprite("UI/alpha/HVGA/heroxp-progress-bg.png");
  background->setPosition(barPlace);
  row.icon->addChild(background);
  row.bar = createSprite("UI/alpha/HVGA/heroxp-progress.png");
  row.bar->setAnchor(0, 0.5);
  // The bar is anchored at its left edge and moved left by half its width: full, it lies centred
  // on the background, and scaling makes it grow to the right.
  row.bar->setPosition(barPlace - Point{row.bar->contentSize().width / 2, 0});
  row.bar->setScale(shareOf(row.info.exp, row.info.maxExp), 1);
  row.icon->addChild(row.bar);
  if (row.info.addHeroExp == 0) return;
  auto gain =
      createLabelTTF(T(LSTR("SHORT.EXPERIENCE")) + " +" + formatNumWithComma(row.info.addHeroExp), 15);
  setLabelShadow(gain, {0, 0, 0}, {0, 2});
  gain->setPosition(barPlace - Point{0, 18});
  row.icon->addChild(gain);
}

double ResultHeroes::fadeTime() const {
  return iconFade + iconGap * std::max(0.0, double(rows.size()) - 1);
}

double ResultHeroes::play(double wait, bool iconsShown) {
  using namespace engine;
  for (size_t i = 0; i < rows.size(); ++i) {
    rows[i].icon->setOpacity(0);
    rows[i].icon->run(sequence({delay(wait + iconGap * double(i)), fadeIn(iconFade)}));
  }
  // The first bar starts halfway through the staggered fading: with five heroes and a wait of 1.5
  // it starts at 1.7. From here on start grows by each hero's time, so that the next bar waits for
  // the one before.
  double start = wait + iconGap / 2 * std::max(0.0, double(rows.size()) - 1);
  for (Row& row : rows) {
    std::vector<ActionPtr> steps{delay(start), call(lifetime.guard([this, &row, iconsShown] {
                                   row.icon->setVisible(iconsShown);
                                   reports.barStarted();
                                 }))};
    // From level 10 to 12 the bar fills twice in 0.5 seconds each and then settles in 0.2, so the
    // next hero starts 1.2 seconds later. Without a new level the loop is skipped and the bar only
    // settles.
    for (int level = row.info.level + 1; level <= row.info.tLevel; ++level) {
      steps.push_back(scaleTo(levelTime, 1, 1));
      steps.push_back(call(lifetime.guard([this, &row, level] { levelUp(row, level); })));
      start += levelTime;
    }
    steps.push_back(scaleTo(restTime, shareOf(row.info.tExp, row.info.tMaxExp), 1));
    start += restTime;
    if (row.info.isMaxLevel) steps.push_back(call(lifetime.guard([this, &row] { showFull(row); })));
    row.bar->run(sequence(std::move(steps)));
  }
  return start;
}

void ResultHeroes::levelUp(Row& row, int level) {
  reports.levelUp();
  // Emptied at once, so that the next scaling grows from nothing, as the new level does.
  row.bar->setScale(0, 1);
  row.icon->refreshLevel(level);
  auto light = createFcaNode("eff_UI_levelup");
  light->setPosition(row.icon->contentSize().width / 2, row.icon->contentSize().height / 2);
  row.icon->addChild(light, 5);
  reports.addAnimation(light);
}

void ResultHeroes::showFull(Row& row) {
  initSpriteWithFrame(row.bar, "UI/alpha/HVGA/heroxp-progress-full.png");
  row.bar->setScale(1);
  auto full = createLabelTTF(LSTR("EATEXPLIST.EXPERIENCE_FULL"), 12);
  setLabelStroke(full, {60, 30, 0}, 1.5);
  full->setPosition(barPlace);
  row.icon->addChild(full, 10);  // above the tips of his stars
  reports.full();
}

}  // namespace qv::ui
