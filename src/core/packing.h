#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Several small fields in one 32-bit word, as the server sends and stores them. The last field of a word lies
// in its lowest bits, and a word whose highest bit is set is negative.
namespace qv {

// The field of `count` bits (at most 31) that starts at bit `low`.
int bits(std::int64_t word, int low, int count);

std::int32_t packFields(std::span<const std::int64_t> widthsAndValues);

// Packs pairs of width and value: makebits(11, amount, 10, id). A value wider than its field is reported and
// spills into the fields above it.
template <typename... Numbers>
requires(sizeof...(Numbers) % 2 == 0) std::int32_t makebits(Numbers... widthsAndValues) {
  std::array<std::int64_t, sizeof...(Numbers)> fields{static_cast<std::int64_t>(widthsAndValues)...};
  return packFields(fields);
}

// Undoes makebits with the same widths: auto [amount, id] = splitbits(word, 11, 10).
template <typename... Widths>
std::array<int, sizeof...(Widths)> splitbits(std::int64_t word, Widths... widths) {
  std::array<int, sizeof...(Widths)> sizes{static_cast<int>(widths)...};
  std::array<int, sizeof...(Widths)> fields{};
  int position = 0;
  for (size_t i = sizes.size(); i-- > 0; position += sizes[i]) fields[i] = bits(word, position, sizes[i]);
  return fields;
}

// An item and how many of it.
struct ItemAmount {
  int id = 0;
  int amount = 0;
};

// The item word of lists and messages: id up to 1023, amount up to 2047.
std::int32_t packItem(int id, int amount);
ItemAmount analyzeItem(std::int64_t word);

// The four bytes of a whole number, the lowest first, or the highest first when `endian` is "big". A negative
// number without `isSigned` loses its sign. Throws when the number has no place in 32 bits. Dormant: the wire
// has its own way.
std::string int_to_bytes(std::int64_t number, std::string_view endian = "", bool isSigned = false);

}  // namespace qv
