#include "practice/names.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/uscript.h>
#include <unicode/uspoof.h>

#include <stdexcept>

namespace practice {

namespace {

// Whether the letter can be seen, and written: keyboards have the vowels of Arabic, but no other accent
// alone.
bool isWritten(UChar32 letter) {
  constexpr UChar32 emptyBraille = 0x2800, brokenBytes = 0xFFFD;
  UErrorCode ignored = U_ZERO_ERROR;
  const bool isAccent = uscript_getScript(letter, &ignored) == USCRIPT_INHERITED;
  return u_isprint(letter) && !u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT) &&
         (!isAccent || uscript_hasScript(letter, USCRIPT_ARABIC)) && letter != emptyBraille &&
         letter != brokenBytes;
}

// The letters of Asian keyboards that are as wide as a syllable.
UChar32 withoutWidth(UChar32 letter) {
  constexpr UChar32 first = 0xFF01, last = 0xFF5E;
  return letter >= first && letter <= last ? letter - first + '!' : letter;
}

// The same for all texts that look alike, in whatever scripts.
std::string skeletonOf(const icu::UnicodeString& text) {
  UErrorCode error = U_ZERO_ERROR;
  static const USpoofChecker* checker = uspoof_open(&error);
  icu::UnicodeString skeleton;
  uspoof_getSkeletonUnicodeString(checker, 0, text, skeleton, &error);
  if (U_FAILURE(error)) throw std::runtime_error(std::string("no skeletons of names: ") + u_errorName(error));
  std::string bytes;
  return skeleton.toUTF8String(bytes);
}

}  // namespace

std::string looksOf(std::string_view name) {
  const auto text = icu::UnicodeString::fromUTF8({name.data(), static_cast<std::int32_t>(name.size())});
  icu::UnicodeString seen;
  for (std::int32_t place = 0; place < text.length(); place = text.moveIndex32(place, 1)) {
    const UChar32 letter = text.char32At(place);
    if (!u_isUWhiteSpace(letter)) {
      if (!isWritten(letter)) return "";
      seen.append(withoutWidth(letter));
    } else if (!seen.endsWith(u' ')) {
      seen.append(u' ');  // nobody counts blanks
    }
  }
  return skeletonOf(seen.trim());
}

}  // namespace practice
