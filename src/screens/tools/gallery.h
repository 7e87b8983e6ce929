#pragma once

#include "view/app.h"

namespace qv::ui {

// A screen for developers: pages that show every painted family, label style, node, shader, action and
// figure, to look at after a change. `./play --gallery PAGE` opens it.
class Gallery : public SceneObject {
 public:
  explicit Gallery(int page = 0);

  std::shared_ptr<engine::Scene> ccScene() const override { return scene; }
  void OnPopScene() override;
  static int pageCount();
  // Adds a page at the end; modules do it when they load.
  static void addPage(const char* title, void (*fill)(const engine::NodePtr& page));

 private:
  void turn(int pages);
  void build();

  std::shared_ptr<engine::Scene> scene;
  std::shared_ptr<engine::Layer> content;
  int page;
  long timer;
};

}  // namespace qv::ui
