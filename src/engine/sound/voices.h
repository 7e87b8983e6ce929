#pragma once

#include <string_view>

#include "engine/art/person.h"
#include "engine/sound/room.h"

namespace engine::sound {

// How somebody sounds, as his looks say: large ones are deep, beasts growl, spirits breathe.
struct Voice {
  double pitch = 120;   // vibrations a second, when he is calm
  double throat = 1;    // the size of the mouth: higher is smaller
  double growl = 0;     // 0 is clear
  double breath = 0.1;  // of the whole
  int vowel = 0;        // which ones his calls begin with
};
Voice voiceOf(const art::Person& person);

// A call in one of the moods that the units' sounds end with: atk, atk2, atk3, ult, Walk, Ready, Cheer.
Clip makeCall(const Voice& voice, std::string_view mood, double loudness);

}  // namespace engine::sound
