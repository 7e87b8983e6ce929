/*
 * Seals and opens messages with ChaCha20-Poly1305. encrypt writes nonce, body and proof in that
 * order and decrypt cuts them apart by the same sizes, so the two must change together. Both
 * stretch the key through longKey. A failing library call throws, while a message that is too
 * short or does not match its proof gives nothing.
 */
#include "host/cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

#include "host/bytes.h"

namespace host::mycrypto {

namespace {

constexpr int nonceSize = 12;
constexpr int proofSize = 16;

// Frees the context on every way out, also when require throws.
struct ContextDeleter {
  void operator()(EVP_CIPHER_CTX* context) const { EVP_CIPHER_CTX_free(context); }
};
using Context = std::unique_ptr<EVP_CIPHER_CTX, ContextDeleter>;

// OpenSSL reports failure as 0 or as a negative number, so both are caught.
void require(int result) {
  if (result <= 0) throw std::runtime_error("the message cipher failed");
}

// The keys of the game are short texts; the cipher wants 32 bytes.
std::string longKey(std::string_view key) {
  // The prefix makes the result differ from a plain SHA-256 of the key. Changing it would make
  // existing messages unreadable.
  std::string named = "message cipher:" + std::string(key);
  std::string digest(32, '\0');
  require(EVP_Digest(named.data(), named.size(), bytesOf(digest), nullptr, EVP_sha256(), nullptr));
  return digest;
}

}  // namespace

std::string encrypt(std::string_view bytes, std::string_view key) {
  std::string nonce(nonceSize, '\0');
  // A nonce must not repeat under the same key, so each message draws a new one.
  require(RAND_bytes(bytesOf(nonce), nonceSize));
  Context context(EVP_CIPHER_CTX_new());
  std::string secret = longKey(key);
  require(
      EVP_EncryptInit_ex(context.get(), EVP_chacha20_poly1305(), nullptr, bytesOf(secret), bytesOf(nonce)));
  std::string body(bytes.size(), '\0');
  std::string proof(proofSize, '\0');
  int length = 0;
  // An empty text has nothing to encipher, but the final step still makes its proof, and the
  // message is 28 bytes long.
  if (!bytes.empty()) {
    require(EVP_EncryptUpdate(context.get(), bytesOf(body), &length, bytesOf(bytes),
                              static_cast<int>(bytes.size())));
  }
  require(EVP_EncryptFinal_ex(context.get(), bytesOf(proof), &length));
  require(EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_AEAD_GET_TAG, proofSize, proof.data()));
  return nonce + body + proof;
}

std::optional<std::string> decrypt(std::string_view message, std::string_view key) {
  // Below 28 bytes the subtraction for the body's length would wrap around.
  if (message.size() < nonceSize + proofSize) return std::nullopt;
  std::string_view nonce = message.substr(0, nonceSize);
  std::string_view body = message.substr(nonceSize, message.size() - nonceSize - proofSize);
  std::string proof(message.substr(message.size() - proofSize));
  Context context(EVP_CIPHER_CTX_new());
  std::string secret = longKey(key);
  require(
      EVP_DecryptInit_ex(context.get(), EVP_chacha20_poly1305(), nullptr, bytesOf(secret), bytesOf(nonce)));
  // The expected proof has to be in place before the final step, which compares it.
  require(EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_AEAD_SET_TAG, proofSize, proof.data()));
  std::string bytes(body.size(), '\0');
  int length = 0;
  if (!body.empty()) {
    require(EVP_DecryptUpdate(context.get(), bytesOf(bytes), &length, bytesOf(body),
                              static_cast<int>(body.size())));
  }
  unsigned char rest[proofSize];
  // The text is already deciphered here but not yet proved; only this step decides whether it may
  // be handed out.
  if (EVP_DecryptFinal_ex(context.get(), rest, &length) <= 0) return std::nullopt;
  return bytes;
}

}  // namespace host::mycrypto
