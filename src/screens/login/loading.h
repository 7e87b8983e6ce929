#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ui/basescene.h"

namespace qv::ui {

// Loads a list of pictures under a progress bar and leaves when it is through. Nothing opens it yet.
class Loading : public BaseScene {
 public:
  explicit Loading(std::vector<std::string> resources);

 private:
  void load();

  const std::vector<std::string> resources;
  size_t loaded = 0;
  std::shared_ptr<Sprite> bar;
};

}  // namespace qv::ui
