/*
 * Puts a line into the order in which it is drawn: ICU first gives Arabic letters their joined
 * shapes while the text is still in reading order, then the bidirectional algorithm turns the runs
 * around. Lines without right-to-left letters come back unchanged.
 */
#include "engine/readingorder.h"

#include <unicode/ubidi.h>
#include <unicode/unistr.h>
#include <unicode/ushape.h>

#include <algorithm>
#include <memory>

namespace engine {

std::u32string fromLeftToRight(const std::u32string& line) {
  const bool runsLeft = std::ranges::any_of(line, [](char32_t character) {
    const UCharDirection direction = u_charDirection(UChar32(character));
    return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
  });
  if (!runsLeft) return line;
  const auto text =
      icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(line.data()), int32_t(line.size()));
  UErrorCode status = U_ZERO_ERROR;
  // One unit more than the text, for the null that ICU writes at the end.
  const int32_t room = text.length() + 1;
  icu::UnicodeString joined, turned;
  joined.releaseBuffer(u_shapeArabic(text.getBuffer(), text.length(), joined.getBuffer(room), room,
                                     U_SHAPE_LETTERS_SHAPE | U_SHAPE_TEXT_DIRECTION_LOGICAL, &status));
  const std::unique_ptr<UBiDi, decltype(&ubidi_close)> order(ubidi_open(), ubidi_close);
  // The order keeps pointing into joined, which must not change until the reordered text is
  // written.
  ubidi_setPara(order.get(), joined.getBuffer(), joined.length(), UBIDI_DEFAULT_LTR, nullptr, &status);
  turned.releaseBuffer(ubidi_writeReordered(order.get(), turned.getBuffer(room), room,
                                            UBIDI_DO_MIRRORING | UBIDI_KEEP_BASE_COMBINING, &status));
  // ICU calls do nothing once the status has failed, so one check covers them all.
  if (U_FAILURE(status)) return line;
  std::u32string shown(size_t(turned.countChar32()), U' ');
  turned.toUTF32(reinterpret_cast<UChar32*>(shown.data()), int32_t(shown.size()), status);
  return shown;
}

}  // namespace engine
