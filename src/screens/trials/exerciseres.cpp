/*
 * Holds the layout of two trial maps and hands one out by its type. Each entry ties a group's
 * number to its figures, their scale and the circle that takes its taps. The circles on a map do
 * not overlap: at a radius of 85 two centres need 170 between them, and the nearest pair, agi at
 * (390, 285) and int at (180, 180), is about 235 apart.
 */
#include "screens/trials/exerciseres.h"

#include <map>

namespace qv::ui::exerciseres {

// The table is built on the first call and lives until the program ends. Its keys can be views
// because they look at string literals.
const TrialMap* trialMap(std::string_view type) {
  static const std::map<std::string_view, TrialMap> maps = {
      {"em",
       {.map = "UI/alpha/HVGA/act/act_map_bg_purple.png",
        .title = "UI/alpha/HVGA/act/act_title_2.png",
        .entry = {{.key = "exp",
                   .group = 20001,
                   .figures = {{"Gorilla", {180, 165}}, {"Treant", {250, 150}}},
                   .scale = 1,
                   .center = {212, 210},
                   .descres = "UI/alpha/HVGA/act/act_popup_title_4_1.png"},
                  {.key = "money",
                   .group = 20002,
                   .figures = {{"GoldenDragon", {575, 135}}},
                   .scale = 1,
                   .center = {575, 185},
                   .descres = "UI/alpha/HVGA/act/act_popup_title_1_1.png"}}}},
      {"equip",
       {.map = "UI/alpha/HVGA/act/act_map_bg_brown.png",
        .title = "UI/alpha/HVGA/act/act_title_1.png",
        .entry = {{.key = "str",
                   .group = 20005,
                   .figures = {{"Luna", {620, 160}}, {"WR", {575, 130}}, {"CM", {665, 130}}},
                   .scale = 0.9,
                   .center = {620, 185},
                   .descres = "UI/alpha/HVGA/act/act_popup_title_5_1.png"},
                  {.key = "agi",
                   .group = 20004,
                   .figures = {{"SpellBreaker", {390, 240}}},
                   .scale = 0.8,
                   .center = {390, 285},
                   .descres = "UI/alpha/HVGA/act/act_popup_title_3_1.png"},
                  {.key = "int",
                   .group = 20003,
                   .figures = {{"GraniteGolem", {180, 135}}},
                   .scale = 0.8,
                   .center = {180, 180},
                   .descres = "UI/alpha/HVGA/act/act_popup_title_2_1.png"}}}}};
  const auto found = maps.find(type);
  // This points into the table itself, so the caller may keep it but must not free it.
  return found == maps.end() ? nullptr : &found->second;
}

}  // namespace qv::ui::exerciseres
