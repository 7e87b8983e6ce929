#pragma once

#include <functional>
#include <memory>

#include "ui/controllers/editbox.h"
#include "ui/popwindow.h"

namespace qv::ui {

struct Naming {
  bool ispvp = false;                         // the keyboard opens at once, without a suggestion
  std::function<void()> callback = {};        // when the window has closed
  std::function<void()> destroyHandler = {};  // before that, when the player did not want a name
};

// The player names the team, with a suggestion from the dice. The window stays open until the server has
// taken the name.
class BeName : public PopWindow {
 public:
  explicit BeName(const Naming& naming);

  void rollName();
  std::string getName() const { return edit->getString(); }
  void setName(const std::string& name) { edit->suggest(name); }

 private:
  void createBox();
  void doSetName();
  void sendName(int cost);
  void doClickCancel();
  void close(bool cancelled);

  const Naming naming;
  std::shared_ptr<EditBox> edit;
};

// Opens it on the current screen, or above another window there.
std::shared_ptr<BeName> openNaming(const Naming& naming = {});

}  // namespace qv::ui
