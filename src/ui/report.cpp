/*
 * Plays the sound that the table ReportSound lists for a screen and key, if there is such a row,
 * and then hands the same report to the one listener, if one is set.
 */
#include "ui/report.h"

#include "core/datatable.h"
#include "core/memory.h"
#include "view/sound.h"

namespace qv::ui {

namespace {
struct ReportListener {
  std::function<void(std::string_view, std::string_view, const Value&)> hears;
};
}  // namespace

std::function<void(std::string_view, std::string_view, const Value&)>& reportListener() {
  return duringGame<ReportListener>().hears;
}

void report(std::string_view screen, std::string_view key, const Value& parameter) {
  const auto sounds = getDataTable("ReportSound");
  if (const DataRow* row = sounds->row(screen, key))
    playEffect(sound(row->text("Group"), row->text("Entry")));
  if (reportListener()) reportListener()(screen, key, parameter);
}

}  // namespace qv::ui
