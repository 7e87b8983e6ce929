/*
 * Turns a hero's main attribute, or the state of an equipment slot, into the path of its picture.
 */
#include "screens/heroes/herodetailres.h"

#include "tables/units.h"

namespace qv::ui::herodetailres {

std::string typeIcon(int tid) {
  auto profile = unitProfile(tid);
  // A hero without a profile, or whose profile names no main attribute, gets the strength sign.
  const Attribute type = profile ? profile->mainAttrib.value_or(Attribute::STR) : Attribute::STR;
  const char* name = type == Attribute::AGI ? "agi" : type == Attribute::INT ? "int" : "str";
  return std::string("UI/alpha/HVGA/icon_") + name + ".png";
}

std::string plusIcon(bool levelEnough) {
  return std::string("UI/alpha/HVGA/") +
         (levelEnough ? "herodetail-equipadd.png" : "herodetail_icon_plus_yellow.png");
}

}  // namespace qv::ui::herodetailres
