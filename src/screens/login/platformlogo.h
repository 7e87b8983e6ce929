#pragma once

#include <string>
#include <vector>

#include "ui/basescene.h"

namespace qv::ui {

// The splash: the logos of the house and of some platforms, each faded in and out, then the sign-in screen.
// It cannot be skipped.
class PlatformLogo : public BaseScene {
 public:
  PlatformLogo();

  // The pictures for a kind of store, in order.
  static std::vector<std::string> logosFor(int sdkType);

 private:
  void showNext();

  const std::vector<std::string> logos;
  size_t next = 0;
};

}  // namespace qv::ui
