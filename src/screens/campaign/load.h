#pragma once

// The campaign: its map, the details of a stage, and the preparation of a team.
namespace qv::ui::campaign {

// Files the screens under "stageselect", "stagedetail" and "battleprepare".
void load();

}  // namespace qv::ui::campaign
