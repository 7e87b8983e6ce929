#pragma once

namespace campaign {

// Fights the stages of that range of ids, each at least so often, with the teams that people own when it is
// time for it, and prints what came of them: a line for each kind of stage in each chapter and, if wanted,
// for each stage.
void measureStages(int first, int last, int seeds, bool eachStage);

}  // namespace campaign
