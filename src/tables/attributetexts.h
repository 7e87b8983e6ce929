#pragma once

#include <array>
#include <string>

#include "tables/attributes.h"

// How attributes are called where players read of them. Everything here is a text key or a plain sign; show
// it through `LSTR`.
namespace qv::baseres {

struct AttributeText {
  const char* anim_name = "";  // in a gain that floats up: "Strength +5"
  const char* cn_name = "";    // in a line of an item
  const char* pre = "";        // in front of a value in a list
  const char* suffix = "";     // what follows a value
  bool percent = false;        // the value is a share
};

// The attributes that players see, in the order of every list.
inline constexpr std::array<Attribute, 21> att_name = {
    Attribute::STR,  Attribute::INT,  Attribute::AGI,  Attribute::HP,    Attribute::AD,  Attribute::AP,
    Attribute::ARM,  Attribute::MR,   Attribute::CRIT, Attribute::MCRIT, Attribute::HPS, Attribute::MPS,
    Attribute::DODG, Attribute::ARMP, Attribute::MRI,  Attribute::LFS,   Attribute::CDR, Attribute::HEAL,
    Attribute::HIT,  Attribute::SKL,  Attribute::SILR};

// Empty texts for attributes that no player sees.
const AttributeText& attributeText(Attribute attribute);
// What stands in front of a value in a list, "Strength:".
std::string attributeLabel(Attribute attribute);
// What stands close to a value on either side, as the language writes a share: 5%, or %5.
std::string beforeValue(Attribute attribute);
std::string afterValue(Attribute attribute);

// Strength, intelligence and agility together.
inline constexpr const char* ALL_ATT = "BASERES.STRENGTH_INTELLIGENCE_AGILITY";

// The name of an enchant level from 1 to 5, or nothing.
std::string enhanceLevelName(int level);

}  // namespace qv::baseres
