/*
 * Makes random secrets, passwords and numbers, hashes and checks passwords, and seals texts under
 * the device's name. Bytes come from OpenSSL and travel as hex text, so that they fit into text
 * files and between colons. Where OpenSSL fails to deliver random bytes or a hash, the functions
 * throw instead of going on with zeros.
 */
#include "host/secrets.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <charconv>
#include <stdexcept>
#include <vector>

#include "host/bytes.h"
#include "host/cipher.h"
#include "host/device.h"
#include "host/files.h"

namespace host {

namespace {

constexpr size_t secretSize = 32;
constexpr size_t saltSize = 16;
constexpr std::string_view method = "scrypt";

std::string randomBytes(size_t count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(bytesOf(bytes), static_cast<int>(count)) != 1) throw std::runtime_error("no random bytes");
  return bytes;
}

std::string toHex(std::string_view bytes) {
  constexpr const char* digits = "0123456789abcdef";
  std::string text;
  for (unsigned char byte : bytes) text += {digits[byte >> 4], digits[byte & 15]};
  return text;
}

// Refuses an odd length and anything but hex digits; capitals are accepted, though toHex writes
// small letters.
std::optional<std::string> fromHex(std::string_view text) {
  if (text.size() % 2 != 0) return std::nullopt;
  std::string bytes;
  for (size_t place = 0; place < text.size(); place += 2) {
    unsigned char byte = 0;
    const char* end = text.data() + place + 2;
    // Reading must use up both digits: "4g" stops after the 4 and is refused.
    if (std::from_chars(text.data() + place, end, byte, 16).ptr != end) return std::nullopt;
    bytes += static_cast<char>(byte);
  }
  return bytes;
}

// The cost is a power of two: 14 gives 16384 rounds. The memory limit is then 256 * 8 * 16384
// bytes, 32 MiB, twice the 128 bytes per block and round that scrypt's main table takes, which
// leaves room for its smaller buffers.
std::string stretch(std::string_view password, std::string_view salt, int cost) {
  constexpr std::uint64_t blocks = 8;
  const std::uint64_t rounds = std::uint64_t(1) << cost;
  const std::uint64_t memory = 256 * blocks * rounds;
  std::string key(secretSize, '\0');
  if (EVP_PBE_scrypt(password.data(), password.size(), bytesOf(salt), salt.size(), rounds, blocks, 1, memory,
                     bytesOf(key), key.size()) != 1) {
    throw std::runtime_error("a password cannot be hashed");
  }
  return key;
}

}  // namespace

std::string randomSecret() {
  return toHex(randomBytes(secretSize));
}

std::string randomPassword() {
  // Letters and digits that look alike, such as l and 1 or o and 0, are left out.
  constexpr std::string_view letters = "abcdefghijkmnpqrstuvwxyz23456789";
  static_assert(letters.size() == 32);
  std::string password;
  // 256 is a multiple of 32, so the remainder favours no letter. Another count of letters would
  // need another way to choose.
  for (unsigned char byte : randomBytes(10)) password += letters[byte % letters.size()];
  return password;
}

std::int64_t randomNumber() {
  constexpr int bits = 52;
  std::uint64_t number = 0;
  for (unsigned char byte : randomBytes(sizeof number)) number = number << 8 | byte;
  // Keeps the top 52 of 64 bits and adds one, so the number runs from 1 to 2^52: never 0, and
  // exact in a double as well.
  return static_cast<std::int64_t>(number >> (64 - bits)) + 1;
}

std::string sharedSecret(std::string_view file) {
  const auto path = writableFolder() / file;
  // A missing file and one of blanks alone both end up as empty text here, and a new secret takes
  // their place.
  std::string known = readFile(path).value_or("");
  // An editor ends the line.
  known.erase(known.find_last_not_of(" \r\n") + 1);
  // A file that was cut off would let in everybody who says nothing.
  if (!known.empty()) return known;
  const std::string fresh = randomSecret();
  writeFile(path, fresh);
  return fresh;
}

bool isSameSecret(std::string_view one, std::string_view other) {
  // The sizes must agree before the bytes are compared, since CRYPTO_memcmp reads the same count
  // from both. Its time does not depend on where the first difference lies.
  return one.size() == other.size() && CRYPTO_memcmp(one.data(), other.data(), one.size()) == 0;
}

std::string digestOf(std::string_view secret) {
  std::string digest(secretSize, '\0');
  if (EVP_Digest(secret.data(), secret.size(), bytesOf(digest), nullptr, EVP_sha256(), nullptr) != 1) {
    throw std::runtime_error("no digest");
  }
  return toHex(digest);
}

// The result looks like "scrypt:14:salt:key", with 32 hex digits of salt and 64 of key. Keeping
// the cost and the salt in it lets isPassword repeat the same calculation, also after new hashes
// use another cost.
std::string hashPassword(std::string_view password, int cost) {
  const std::string salt = randomBytes(saltSize);
  return std::string(method) + ":" + std::to_string(cost) + ":" + toHex(salt) + ":" +
         toHex(stretch(password, salt, cost));
}

bool isPassword(std::string_view password, std::string_view kept) {
  std::vector<std::string_view> parts;
  for (size_t end = 0; end != std::string_view::npos; kept.remove_prefix(end + 1)) {
    end = kept.find(':');
    parts.push_back(kept.substr(0, end));
    // The last part has no colon behind it; leaving here keeps the loop from cutting once more.
    if (end == std::string_view::npos) break;
  }
  int cost = 0;
  if (parts.size() != 4 || parts[0] != method) return false;
  // A cost that is no number leaves 0, which the check below refuses before any hashing.
  std::from_chars(parts[1].data(), parts[1].data() + parts[1].size(), cost);
  const auto salt = fromHex(parts[2]), key = fromHex(parts[3]);
  return cost > 0 && salt && key && isSameSecret(stretch(password, *salt, cost), *key);
}

// The device's name is the key, so unsealForDevice has to run under the same name to get the
// secret back.
std::string sealForDevice(std::string_view secret) {
  return toHex(mycrypto::encrypt(secret, KorvaxGetDeviceID()));
}

std::optional<std::string> unsealForDevice(std::string_view sealed) {
  const auto bytes = fromHex(sealed);
  return bytes ? mycrypto::decrypt(*bytes, KorvaxGetDeviceID()) : std::nullopt;
}

}  // namespace host
