#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/texture.h"

// Stand-ins for pictures that have no file yet. A list (art/pictures.txt) says for each path how large it is
// and what it shows; paths that it does not know are guessed from the words in their names. The same path
// gives the same picture every time.
namespace engine {

// In points.
Size paintedSize(const std::string& path);
Image paint(const std::string& path, double pixelsAPoint);
// The words on pictures as the player reads them; as the list has them until somebody translates. What is
// painted already keeps its words.
std::function<std::string(const std::string& words)>& pictureWords();
// True when the list names the path; others are guessed.
bool isListedPicture(const std::string& path);
// Those that have a line of their own.
std::vector<std::string> listedPictures();
// Tells the log which lines of the list say something that means nothing to their painters, who paint it all for
// that. The function tells whether players can read the words.
void checkPictureList(const std::function<bool(const std::string& words)>& isText);

}  // namespace engine
