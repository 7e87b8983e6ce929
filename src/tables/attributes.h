#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string_view>

namespace qv {

// The 30 attributes of a fighter, in the order in which every table and every battle walks them.
enum class Attribute {
  STR,
  INT,
  AGI,
  HP,
  MP,
  AD,
  AP,
  ARM,
  MR,
  CRIT,
  MCRIT,
  HPS,
  MPS,
  HIT,
  DODG,
  ARMP,
  MRI,
  LFS,
  CDR,
  HEAL,
  HPR,
  MPR,
  HAST,
  MSPD,
  PDM,
  TDM,
  PIMU,
  MIMU,
  SKL,
  SILR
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
