#pragma once

#include <array>
#include <optional>

#include "ui/nodetable.h"
#include "view/resources.h"

namespace qv::readhero {

// The rank and the stars that a card shows. What is absent comes from the player's own hero, else from the
// kind. `fresh` shows a hero that was just summoned.
struct HeroCardOptions {
  std::optional<int> rank = std::nullopt;
  std::optional<int> stars = std::nullopt;
  bool fresh = false;
};

// The large card of a hero: the art in the frame of the rank, with names, skills and stars. It is 242 by 420
// and stands by its centre.
class HeroCard : public Sprite {
 public:
  // Without frame, names and stars, which `getHeroCard` draws, and again when the hero has changed.
  explicit HeroCard(int id);

  // Shows a new rank and further stars; stars never go.
  void refresh(const HeroCardOptions& options);

  const int id;
  // "frame", "type", "name", "artname", "card" and "line".
  ui::NodeTable ui;
  std::array<std::shared_ptr<Sprite>, 4> skillIcon;
  std::vector<std::shared_ptr<Sprite>> stars;

 private:
  void addNames();
  void addSkills();
  void addArt();
  void addStars(int count);
};

// nullptr without an id.
std::shared_ptr<HeroCard> getHeroCard(int id, const HeroCardOptions& options = {});

}  // namespace qv::readhero
