/*
 * Holds the text keys of the attributes and turns them into what stands before and after a value.
 * The table of keys is built once and looked up by attribute; the label and the suffix are
 * translated at each call, and no translated text is kept. Names of enchant levels come from a
 * small list of their own.
 */
#include "tables/attributetexts.h"

#include "core/localstring.h"
#include "core/writing.h"

namespace qv::baseres {

const AttributeText& attributeText(Attribute attribute) {
  using enum Attribute;
  // Built at the first call and indexed by the value of the enum. What is not added below, such as
  // MP or HAST, keeps the empty texts of the struct, so the lookup needs no check.
  static const std::array<AttributeText, attributeCount> texts = [] {
    std::array<AttributeText, attributeCount> all;
    const auto add = [&](Attribute which, const char* name, const char* pre, const char* suffix = "",
                         bool percent = false) {
      all[static_cast<size_t>(which)] = {name, name, pre, suffix, percent};
    };
    add(STR, "HERO_EQUIP.STRENGTH", "BASERES.STRENGTH_");
    add(INT, "HERO_EQUIP.INTELLIGENCE", "BASERES.INTELLIGENCE_");
    add(AGI, "HERO_EQUIP.AGILITY", "BASERES.AGILITY_");
    add(HP, "BASERES.MAXIMUM_HP", "BASERES.MAXIMUM_HP_");
    add(AD, "BASERES.PHYSICAL_ATTACK", "BASERES.PHYSICAL_ATTACK_");
    add(AP, "BASERES.MAGIC_STRENGTH", "BASERES.MAGIC_STRENGTH_");
    add(ARM, "BASERES.PHYSICAL_ARMOR", "BASERES.PHYSICAL_ARMOR_");
    add(MR, "BASERES.MAGIC_RESISTANCE", "BASERES.MAGIC_RESISTANCE_");
    add(CRIT, "BASERES.PHYSICAL_CRIT", "BASERES.PHYSICAL_CRIT_");
    add(MCRIT, "BASERES.MAGIC_CRIT", "BASERES.MAGIC_CRIT_");
    add(HPS, "BASERES.HP_RECOVERY", "BASERES.HP_REPLIES_");
    add(MPS, "BASERES.ENERGY_RECOVERY", "BASERES.ENERGY_RECOVERY_");
    add(DODG, "BASERES.DODGE", "BASERES.DODGE_");
    add(ARMP, "BASERES.PHYSICAL_ARMOR_PENETRATION", "BASERES.PHYSICAL_ARMOR_PENETRATION");
    add(MRI, "BASERES.IGNORE_MAGIC_RESISTANCE", "BASERES.IGNORE_MAGIC_RESISTANCE");
    add(LFS, "EQUIPCRAFT.VAMPIRE", "BASERES.VAMPIRE_LEVEL_");
    add(CDR, "BASERES.REDUCE_ENERGY_CONSUMPTION", "BASERES.REDUCE_ENERGY_CONSUMPTION", "", true);
    add(HEAL, "BASERES.IMPROVE_THERAPEUTIC_SKILL_EFFECT", "BASERES.IMPROVE_THERAPEUTIC_SKILL_EFFECT", "",
        true);
    add(HIT, "baseres.1.10.1.001", "baseres.1.10.1.004");
    add(SKL, "baseres.1.10.1.002", "baseres.1.10.1.005", " ");
    // Written out because `add` gives both names the same key and this one has just the first. Its
    // text follows the value instead of leading it.
    all[static_cast<size_t>(SILR)] = {"baseres.1.10.1.003", "", "", "baseres.1.10.1.006", true};
    add(HPR, "BASERES.RECOVER_HP_AFTER_EACH_BATTLE", "BASERES.HEAL_AFTER_EACH_BATTLE");
    add(MPR, "BASERES.REPLENISH_ENERGY_AFTER_EACH_BATTLE", "BASERES.REPLENISH_ENERGY_AFTER_EACH_BATTLE");
    return all;
  }();
  return texts[static_cast<size_t>(attribute)];
}

std::string attributeLabel(Attribute attribute) {
  // Some texts serve in sentences, too, and come without the colon.
  const std::string name = LSTR(attributeText(attribute).pre);
  // An attribute without a text stays without a label, rather than showing a lone colon.
  return name.empty() || name.ends_with(':') ? name : name + ":";
}

std::string beforeValue(Attribute attribute) {
  return attributeText(attribute).percent ? percentSign().before : "";
}

std::string afterValue(Attribute attribute) {
  const AttributeText& texts = attributeText(attribute);
  // The percent sign stands next to the value and the suffix behind it. An attribute without a
  // suffix is not looked up at all.
  return (texts.percent ? percentSign().after : "") + (*texts.suffix ? LSTR(texts.suffix) : "");
}

std::string enhanceLevelName(int level) {
  static constexpr std::array<const char*, 5> enhance_level_res = {
      "BASERES.COMMON_ENCHANT", "BASERES.SENIOR_ENCHANTING", "BASERES.EXPERT_ENCHANTING",
      "BASERES.GRAND_MASTER_ENCHANTING", "BASERES.LEGENDARY_ENCHANTING"};
  // Levels count from 1 and places from 0: level 5 reads place 4, while 0 and 6 give an empty
  // name.
  if (level < 1 || level > static_cast<int>(enhance_level_res.size())) return "";
  return LSTR(enhance_level_res[level - 1]);
}

}  // namespace qv::baseres
