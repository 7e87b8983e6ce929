#pragma once

#include <string>
#include <string_view>

namespace host {

// The MD5 digest as 32 lower-case hexadecimal digits. It tells whether two texts are equal, and keeps no
// secret.
std::string md5(std::string_view bytes);

// The bytes as a gzip file.
std::string gzip(std::string_view bytes);

// The bytes as a QuickLZ packet, merely stored: what one level of its compression packs, readers of the
// others cannot unpack, while a stored packet is read by all.
std::string quickLz(std::string_view bytes);

// The bytes in base64, in lines of 76 characters that end with "\r\n"; `lineLength` 0 gives one line without
// an end.
std::string base64(std::string_view bytes, size_t lineLength = 76);

}  // namespace host
