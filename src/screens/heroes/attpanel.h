#pragma once

#include <array>
#include <map>

#include "player/readhero.h"
#include "screens/heroes/sidepanel.h"

namespace qv::ui {

class DragList;

// What a hero is: a few words about him, how much each level adds, and his attributes with what equipment and
// skills add to them.
class AttPanel : public SidePanel {
 public:
  explicit AttPanel(HeroPtr hero);

 private:
  struct Row {
    NodePtr node;
    std::shared_ptr<Label> base, plus, add, suffix;
    readhero::AttributeShare shown;
  };

  // Below what stands in the list already.
  void addTitle(const char* text);
  void addParagraph(const std::string& text, double size);
  void addGrowth();
  void createAttributes();
  void refresh();
  void placeAttributes();

  const HeroPtr hero;
  std::shared_ptr<DragList> list;
  double used = 0;  // of the list, from its top
  std::array<std::shared_ptr<Label>, 3> growth;
  std::map<Attribute, Row> rows;
};

}  // namespace qv::ui
