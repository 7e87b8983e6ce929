#pragma once

#include <array>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "screens/prepare/lineup.h"
#include "ui/draglist.h"
#include "ui/emptyplaces.h"
#include "ui/widget/heroicon.h"

namespace qv::ui {

// The heroes to choose from: one list a tab, all of them over the same icons. Icons are made a few a frame,
// so that the screen opens at once however many heroes there are.
class HeroGrid {
 public:
  using MakeIcon = std::function<readhero::HeroIconPtr(const HeroPtr& hero)>;
  HeroGrid(const NodePtr& parent, std::array<std::vector<HeroPtr>, heroLists> lists, MakeIcon makeIcon,
           std::function<void(const HeroPtr& hero)> pick);
  ~HeroGrid() { hideCard(); }

  // Makes the next icons. True when every hero has his.
  bool makeMore();
  void setList(HeroList list, std::vector<HeroPtr> heroes);
  void show(HeroList list, const std::string& title);
  void setTitle(const std::string& title);
  void touch(const engine::Touch& touch) { list->doListLayerTouch(touch); }

  HeroList shown() const { return current; }
  const std::vector<HeroPtr>& heroes(HeroList list) const { return lists[static_cast<size_t>(list)]; }
  // nullptr as long as it is not made, and for heroes who are in no list.
  readhero::HeroIconPtr iconOf(const HeroPtr& hero) const;
  // The icon's centre in the space of a node.
  Point placeOf(const HeroPtr& hero, const NodePtr& space) const;

  // What a hero can do, for as long as a finger rests on his icon; such a touch picks nobody.
  static constexpr double holdTime = 0.45;
  void showCard(const HeroPtr& hero, const NodePtr& icon);
  void hideCard();
  bool showsCard() const { return card != nullptr; }

  // Lays the shown list out anew, from its beginning or where it stands.
  void refresh(bool toTop = false);

 private:
  HeroPtr heroAt(Point screen) const;
  void press(const HeroPtr& hero, bool pressed) const;

  std::array<std::vector<HeroPtr>, heroLists> lists;
  const MakeIcon makeIcon;
  std::shared_ptr<DragList> list;
  EmptyPlaces emptyPlaces;
  std::map<HeroPtr, readhero::HeroIconPtr> icons;
  std::shared_ptr<Label> title;
  HeroList current = HeroList::all;
  HeroPtr pressed;
  const NodePtr parent;
  NodePtr card;
};

}  // namespace qv::ui
