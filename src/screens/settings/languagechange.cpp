#include "screens/settings/languagechange.h"

#include "core/language.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/texture.h"
#include "screens/settings/languagereport.h"
#include "ui/dialog.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

namespace {

// As they stand in the window, in two languageRows.
const std::vector<std::vector<std::string>> languageRows = {{"en-US", "de-DE", "ko-KR", "zh-CN", "ru-RU"},
                                                            {"tr-TR", "pt-BR"}};

constexpr double flagScale = 1.4;

std::string languageName(std::string code) {
  for (char& letter : code) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
  return T(LSTR("CONFIGURE.LANGUAGE." + code));
}

}  // namespace

LanguageChange::LanguageChange() : PopWindow("languagechange") {
  editorui(nodeList("settings", "languagechange"), ui, container);
  Point place = {87, 300};
  for (const auto& row : languageRows) {
    for (const std::string& code : row) {
      createLanguageButton(code, place);
      place.x += 114;
    }
    place = {87, 130};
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
