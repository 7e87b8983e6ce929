/*
 * Lays out a grid of small buttons, one for each name in the sound book and one for each mood of
 * each caller, and plays what is tapped.
 */
#include "engine/menu.h"
#include "engine/sound/soundbook.h"
#include "screens/tools/gallerypages.h"
#include "view/resources.h"
#include "view/sound.h"

namespace qv::ui::tools {
namespace {

// Tells apart people by build and mood.
const std::vector<std::string> callers{"Vare", "DR", "Zeus", "Sniper", "Ursa", "Viper", "Bone", "Tiny"};

}  // namespace

// A tap on a name plays it; music goes on until the next piece.
void soundsPage(const NodePtr& page) {
  struct Entry {
    std::string label;
    std::string sound;
  };
  std::vector<Entry> entries;
  // A name from the book is label and sound at once, while a voice needs a path, such as
  // voice_Zeus_ult.mp3 in its folder.
  for (const std::string& name : engine::sound::soundNames()) entries.push_back({name, name});
  for (const std::string& name : callers) {
    for (const char* mood : {"atk", "ult", "Cheer"}) {
      entries.push_back({name + " " + mood, "sound_menu/heroes_voice/voice_" + name + "_" + mood + ".mp3"});
    }
  }
  std::vector<std::shared_ptr<engine::MenuItem>> items;
  constexpr int columns = 6;
  for (size_t i = 0; i < entries.size(); ++i) {
    auto board = createScale9Sprite("UI/alpha/HVGA/main_status_number_bg.png");
    board->setContentSize({120, 28});
    auto label = make<Label>(entries[i].label, "", 13);
    label->setPosition(60, 14);
    board->addChild(label);
    auto item = make<engine::MenuItem>(board);
    // Six columns, filled row by row downwards: entry 8 is column 2 of row 1, at x 336 and y 383.
    item->setPosition(76 + double(i % columns) * 130, 412 - double(i / columns) * 29);
    // The sound is copied, as entries is gone when a tap comes. The cast drops the result of
    // playEffect, so that both branches are void.
    item->setHandler(
        [name = entries[i].sound] { name.starts_with("music") ? playMusic(name) : void(playEffect(name)); });
    items.push_back(item);
  }
  page->addChild(make<engine::Menu>(items));
}

}  // namespace qv::ui::tools
