#pragma once

#include <vector>

#include "battle/unit.h"

// Where figures are drawn beside the place that the fight gives them. The fight lines everybody up right
// before his target, and lets archers shoot from the very edge of the field; on the screen they would hide
// each other and stand half outside.
namespace qv::ui {

// How far each of one side steps back, in the order given: by turns where they stand in one column.
std::vector<double> stepsBack(const std::vector<battle::Point>& places);

// An x of the field, drawn so that whoever stands at an edge can be seen whole. Far from the edges, and far
// outside, nothing changes.
double keepInView(double x);

}  // namespace qv::ui
