/*
 * Shows a list of signed entries and lets the user add, read and erase them. The panel ties
 * control names to handlers, and those for rows receive the row's index. Each row carries a record
 * of guest and words, from which the entry window and the erase question take their text.
 */
#include "screens/tools/guestbook.h"

#include "core/localstring.h"
#include "core/text.h"
#include "ui/dialog.h"
#include "ui/explainwindow.h"
#include "ui/toast.h"
#include "ui/widget/richtext.h"

namespace qv::ui {

namespace {

// Tells the whole entry.
class EntryWindow : public ExplainWindow {
 public:
  explicit EntryWindow(const Value& entry) {
    addLine(T(LSTR("GUESTBOOK.ABOUT"), entry["guest"].text()), {251, 206, 16}, 20);
    addLine(entry["words"].text());
  }
};

}  // namespace

GuestBook::GuestBook() : BaseScene("guestbook") {
  // Handlers must be registered before the panel is built from them. They may use entries, which
  // is set only afterwards, because they run on later input.
  PanelLogic logic;
  logic.leaveBy("onBack", [this] { leaveScene(*this); });
  logic.on("onSign", [this](int) { sign(); });
  logic.on("onErase", [this](int index) { askErase(index); });
  logic.on("onEntry", [this](int index) { openWindow<EntryWindow>(entries->getListData(index)->extraData); });
  panel = std::make_unique<Panel>(*this, layerList("guestbook", "guestbook"), logic);
  entries = panel->control<ListView>("entries");
  input = panel->control<EditBox>("input");
  input->confirmBy(panel->control("sign")->node());
  input->setPlaceHolder(T(LSTR("GUESTBOOK.PLACEHOLDER")));
}

void GuestBook::write(const std::string& guest, const std::string& face, const std::string& words) {
  // What guests write must not become markup.
  entries->addItem({face, guest, "<text|guild_join_list_description|" + escapeMarkup(words) + "|390>"},
                   Value::record({{"guest", guest}, {"words", words}}));
}

void GuestBook::sign() {
  std::string words = input->getString();
  if (words.empty()) {
    showToast(T(LSTR("GUESTBOOK.NOTHING_WRITTEN")));
    return;
  }
  write("You", "UI/HERO/CM.jpg", words);
  input->setString("");
  // The end is asked for after write, so that it takes the new row into account.
  entries->dragList->setListPos(entries->dragList->endPosition());
}

void GuestBook::askErase(int index) {
  ConfirmInfo question;
  question.text = T(LSTR("GUESTBOOK.ASK_ERASE"), entries->getListData(index)->extraData["guest"].text());
  // The answer comes later, so the handler is bound to the screen's lifetime. The index is the one
  // from the time of asking; rows must not shift in between.
  question.rightHandler = lifetime.guard([this, index] { entries->removeItem(index); });
  showConfirmDialog(question);
}

}  // namespace qv::ui
