/*
 * Turns bytes into forms that other programs read: a digest in text, a gzip file, a stored packet
 * and base64. The functions do not depend on each other, and each builds its whole result in
 * memory.
 */
#include "host/codecs.h"

#include <openssl/evp.h>
#include <zlib.h>

#include <stdexcept>

namespace host {

std::string md5(std::string_view bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned int size = 0;
  if (EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr) != 1) {
    throw std::runtime_error("no MD5 digest on this machine");
  }
  std::string text;
  for (unsigned int i = 0; i < size; ++i) {
    // The upper four bits come first, so the byte 0x3f becomes "3f".
    text += "0123456789abcdef"[digest[i] >> 4];
    text += "0123456789abcdef"[digest[i] & 15];
  }
  return text;
}

std::string gzip(std::string_view bytes) {
  // Adding 16 to the window size makes zlib write the head and tail of a gzip file instead of its
  // own.
  constexpr int gzipFormat = 16 + MAX_WBITS;
  z_stream stream{};
  deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipFormat, 8, Z_DEFAULT_STRATEGY);
  // Room for the worst case lets one call with Z_FINISH do all the work; the surplus is cut off
  // afterwards.
  std::string file(deflateBound(&stream, bytes.size()), '\0');
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = static_cast<uInt>(bytes.size());
  stream.next_out = reinterpret_cast<Bytef*>(file.data());
  stream.avail_out = static_cast<uInt>(file.size());
  deflate(&stream, Z_FINISH);
  file.resize(stream.total_out);
  deflateEnd(&stream);
  return file;
}

std::string quickLz(std::string_view bytes) {
  // Sizes of four bytes, level 1, version 1.5; the lowest bit would say that the bytes are compressed.
  constexpr char storedPacket = 0x02 | 1 << 2 | 0x40;
  constexpr size_t headSize = 9;
  std::string packet(1, storedPacket);
  // The head is one flag byte and two sizes, lowest byte first: the whole packet, then the
  // content. Three bytes of content give 12 and 3.
  for (size_t size : {headSize + bytes.size(), bytes.size()}) {
    for (int shift = 0; shift < 32; shift += 8) packet += static_cast<char>(size >> shift & 0xff);
  }
  return packet.append(bytes);
}

std::string base64(std::string_view bytes, size_t lineLength) {
  // Every three bytes, or a rest of them, become four characters, and EVP_EncodeBlock adds a zero
  // byte that is removed below. Four bytes need 4 * 2 + 1 = 9.
  std::string text(4 * ((bytes.size() + 2) / 3) + 1, '\0');
  EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                  reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
  text.pop_back();
  if (lineLength == 0) return text;
  std::string lines;
  // A shorter last line gets its "\r\n" too, and empty input gives no line.
  for (size_t at = 0; at < text.size(); at += lineLength) lines += text.substr(at, lineLength) + "\r\n";
  return lines;
}

}  // namespace host
