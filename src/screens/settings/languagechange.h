#pragma once

#include <string>

#include "ui/popwindow.h"

namespace qv::ui {

// The player chooses the language of the game. The texts change at once; when the server has heard of it, the
// client starts anew.
class LanguageChange : public PopWindow {
 public:
  LanguageChange();

 private:
  void createLanguageButton(const std::string& code, Point position);
  void doClickChangeLanguage(const std::string& code);
};

}  // namespace qv::ui
