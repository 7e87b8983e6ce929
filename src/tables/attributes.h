#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string_view>

namespace qv {

// The 30 attributes of a fighter, in the order in which every table and every battle walks them.
enum class Attribute {
  STR,    // strength
  INT,    // intelligence
  AGI,    // agility
  HP,     // most health
  MP,     // most energy
  AD,     // power of physical skills
  AP,     // power of magic skills
  ARM,    // armor against physical damage
  MR,     // resistance to magic damage
  CRIT,   // critical rating of physical damage
  MCRIT,  // of magic damage
  HPS,    // health that comes back between waves
  MPS,    // energy that does
  HIT,    // takes from the dodge rating of the target
  DODG,   // dodge rating against physical skills
  ARMP,   // takes from the armor of the target
  MRI,    // takes from its resistance
  LFS,    // rating of life steal
  CDR,    // energy saved by skills, in percent
  HEAL,   // more healing by skills, in percent
  HPR,    // health each second; below 0 it drains
  MPR,    // energy each second
  HAST,   // how much sooner skills are ready, in percent
  MSPD,   // how much faster it walks and acts, in percent
  PDM,    // factor of all damage and healing it deals
  TDM,    // always 1
  PIMU,   // physical damage kept off, in percent
  MIMU,   // magic damage kept off
  SKL,    // levels added to each skill
  SILR    // chance to resist the buffs that ask for it, in percent
};

inline constexpr size_t attributeCount = 30;

// The names that the data tables use for them as columns.
inline constexpr std::array<std::string_view, attributeCount> attrib_names = {
    "STR",   "INT", "AGI",  "HP",   "MP",   "AD",   "AP",   "ARM",  "MR",  "CRIT",
    "MCRIT", "HPS", "MPS",  "HIT",  "DODG", "ARMP", "MRI",  "LFS",  "CDR", "HEAL",
    "HPR",   "MPR", "HAST", "MSPD", "PDM",  "TDM",  "PIMU", "MIMU", "SKL", "SILR"};

// The attribute of that name, or none.
constexpr std::optional<Attribute> attributeOf(std::string_view name) {
  for (size_t i = 0; i < attributeCount; ++i) {
    if (attrib_names[i] == name) return static_cast<Attribute>(i);
  }
  return std::nullopt;
}

}  // namespace qv
