#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/sound/room.h"

namespace engine::sound {

// A piece of music as the list sound/music.txt gives it. It goes round without a seam.
struct Piece {
  std::string name;
  bool fight = false;
  int root = 62;  // the key on a piano
  std::vector<int> scale;
  double tempo = 80;  // beats a minute
  // Four beats a bar. Phrases of the same letter share their tune; small letters are played without one.
  struct Phrase {
    char letter;
    std::vector<int> chords;  // steps of the scale, one a bar
  };
  std::vector<Phrase> phrases;
};

// By name.
std::map<std::string, Piece> readMusic();

Clip play(const Piece& piece, double loudness);

}  // namespace engine::sound
