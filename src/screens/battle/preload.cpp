/*
 * Creates the sprites and animations a battle will need and drops the results, counting on the
 * caches behind the create functions to keep them.
 */
#include "screens/battle/preload.h"

#include "core/datatable.h"
#include "view/resources.h"

namespace qv::ui {

void preload(const battle::Unit& unit) {
  for (const battle::Skill* skill : unit.skill_list) {
    const SkillInfo& info = *skill->info;
    for (std::string_view effect :
         {info.launchEffect, info.pointEffect, info.impactEffect, info.chainEffect}) {
      preloadEffect(effect);
    }
    // Tile art is either a picture or an animation. An empty name goes to preloadEffect, which
    // skips it.
    if (info.tileArt.ends_with(".png")) {
      getSpriteFrame(std::string(info.tileArt));
    } else {
      preloadEffect(info.tileArt);
    }
  }
}

// Whoever was made once stays in the cache of animations for a while.
void PreloadPuppetRcs(std::string_view resource) {
  createAnimation(std::string(resource));
}

void PreloadPuppetRcsByUnitId(int unitId) {
  // Two steps: the unit names its puppet, and the puppet names its resource.
  const std::string puppet = lookupDataTable("Unit", "Puppet", unitId).text();
  const std::string resource = lookupDataTable("Puppet", "Resource", puppet).text();
  if (!resource.empty()) PreloadPuppetRcs(resource);
}

void preloadEffect(std::string_view name) {
  if (name.ends_with(".cha")) createFcaNode(std::string(name.substr(0, name.size() - 4)));
}

}  // namespace qv::ui
