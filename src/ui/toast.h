#pragma once

#include <string>
#include <string_view>

#include "view/resources.h"

// A short message over the running screen that fades by itself and takes no touch. A new one replaces the
// last.
namespace qv {

struct ToastOptions {
  double constant = 1;  // seconds before the fade, which takes one more
  bool keepOn = false;  // stays until another toast or another screen comes
};

void showToast(const std::string& text, const ToastOptions& options = {});
void showToast(const std::string& text, Point position, const ToastOptions& options = {});
// The text of that key as a toast.
void tell(std::string_view textKey);
void showToastForever(const std::string& text, Point position);  // dormant

}  // namespace qv
