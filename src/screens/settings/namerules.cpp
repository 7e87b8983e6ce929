/*
 * Checks a name for emptiness, forbidden words and length, in that order, and picks ready-made
 * names from a table.
 */
#include "screens/settings/namerules.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/dirtyword.h"
#include "core/localstring.h"
#include "core/random.h"

namespace qv::ui {

int nameCharacters(std::string_view name) {
  return static_cast<int>(std::count_if(name.begin(), name.end(), [](unsigned char byte) {
    // In UTF-8 the bytes from 128 to 191 continue a character and do not count: "né" has three
    // bytes but two characters.
    return byte != '\r' && byte != '\n' && (byte < 128 || byte > 193);
  }));
}

std::optional<std::string> nameFault(const std::string& name) {
  if (name.empty()) return "BENAME.PLEASE_ENTER_A_NAME";
  if (dirtyword_check(name)) return "BENAME.THIS_NAME_IS_NOT_AVAILABLE_PLEASE_REENTER";
  if (nameCharacters(name) > longestName) return "BENAME.NAME_CAN_NOT_EXCEED_SEVEN_WORDS";
  return std::nullopt;
}

std::string suggestName() {
  const auto names = getDataTable("affixcount");
  const int count = static_cast<int>(names->rows().size());
  // The row is used unchecked, so the ids must run from 1 to the row count without gaps.
  const DataRow* row = names->row(generalRandom().between(1, count));
  return row->optional(currentLanguage()).text(row->text("Name"));
}

}  // namespace qv::ui
