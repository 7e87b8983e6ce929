#pragma once

#include <string>
#include <vector>

#include "ui/basescene.h"

namespace qv::ui {

// For developers: signs in to the local server at once and opens screens by name, the hub below all others.
// A name may have arguments: "stagedetail:stage=7".
class DeveloperStart : public BaseScene {
 public:
  explicit DeveloperStart(std::vector<std::string> screens);

 private:
  void open() const;

  const std::vector<std::string> screens;
};

}  // namespace qv::ui
