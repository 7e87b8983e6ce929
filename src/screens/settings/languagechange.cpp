/*
 * Lays out a flag and a name for each language that has texts, and changes the language after a
 * confirmation. The answer to the question runs changeLanguage, empties the picture caches and
 * then calls sendLanguage. That order matters, because sendLanguage reports whatever language is
 * current when it runs.
 */
#include "screens/settings/languagechange.h"

#include "core/language.h"
#include "core/languagetexts.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/texture.h"
#include "screens/settings/languagereport.h"
#include "ui/dialog.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

namespace {

constexpr double flagScale = 1.4;
constexpr int flagsInARow = 5;

// As it calls itself.
std::string languageName(const std::string& code) {
  std::string key = "CONFIGURE.LANGUAGE." + code;
  // The keys are in capitals, so "de" leads to CONFIGURE.LANGUAGE.DE. The cast to unsigned is
  // needed because toupper is undefined for most negative values.
  for (char& letter : key) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
  return textIn(code, key);
}

}  // namespace

LanguageChange::LanguageChange() : PopWindow("languagechange") {
  editorui(nodeList("settings", "languagechange"), ui, container);
  int number = 0;
  for (const std::string& code : languagesWithTexts()) {
    // Five flags fill a row from the left: number 7 falls in column 2 of row 1, at 315, 130.
    const int column = number % flagsInARow, row = number / flagsInARow;
    createLanguageButton(code, {87.0 + 114 * column, 300.0 - 170 * row});
    ++number;
  }
  leaveBy("close");
  leaveBeside(ui["frame"]);
}

void LanguageChange::createLanguageButton(const std::string& code, Point position) {
  auto flag = createSprite(getLanguagePng(code));
  flag->setScale(flagScale);
  flag->setPosition(position);
  ui["frame"]->addChild(flag);
  auto name = createLabelWithFontInfo(languageName(code), "normal_button");
  name->setPosition(position + Point{0, 50});
  ui["frame"]->addChild(name);
  // The flag rests at 1.4 and not at 1, so the button is told both scales; pressed, it grows to
  // 1.54.
  onTap(code + "language_button", [this, code] { doClickChangeLanguage(code); },
        {.button = flag, .pressScale = flagScale * 1.1, .normalScale = flagScale});
}

void LanguageChange::doClickChangeLanguage(const std::string& code) {
  if (code == currentLanguage()) return;
  ConfirmInfo question;
  question.text = T(LSTR("CONFIGURE.LANGUAGE.CHANGE"), languageName(code));
  question.rightHandler = [code] {
    changeLanguage(code);
    // Pictures with words on them are painted anew.
    engine::spriteFrameCache().removeAll();
    engine::textureCache().removeAll();
    sendLanguage();
  };
  showConfirmDialog(question);
}

}  // namespace qv::ui
