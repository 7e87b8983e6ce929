#pragma once

#include "ui/controllers/editbox.h"
#include "ui/layout/panel.h"

namespace qv::ui {

// The worked example of a screen, kept in the gallery: travellers sign a book. It has a list with buttons in
// its rows, a text field, a window that tells more about an entry, a question before one is erased, and a
// toast.
class GuestBook : public BaseScene {
 public:
  GuestBook();

  template <typename Kind>
  std::shared_ptr<Kind> control(std::string_view name) const {
    return panel->control<Kind>(name);
  }
  void write(const std::string& guest, const std::string& face, const std::string& words);

 private:
  void sign();
  void askErase(int index);

  std::unique_ptr<Panel> panel;
  std::shared_ptr<ListView> entries;
  std::shared_ptr<EditBox> input;
};

}  // namespace qv::ui
