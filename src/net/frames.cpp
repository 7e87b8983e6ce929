/*
 * Writes and reads the frames of the connection. `pack` and `packPlain` put content behind a head
 * through `frame`, and the read functions take the same fields off again in the same order.
 * `FrameBuffer` comes before them on the receiving side: bytes are appended to what `bytes`
 * returns, and `next` cuts whole frames out of them. Writer and reader must change together,
 * because nothing in a frame names its fields.
 */
#include "net/frames.h"

#include <utility>

namespace qv::frames {

namespace {

constexpr size_t headSize = 8;

template <typename Number>
void append(std::string& bytes, Number number) {
  // The lowest byte goes first: 0x0102 as a 16-bit number becomes 02 01.
  for (size_t i = 0; i < sizeof(Number); ++i) {
    bytes.push_back(static_cast<char>(static_cast<std::uint64_t>(number) >> (8 * i)));
  }
}

// Takes a number off the front of the bytes; false when there are too few.
template <typename Number>
bool take(std::string_view& bytes, Number& number) {
  if (bytes.size() < sizeof(Number)) return false;
  std::uint64_t value = 0;
  for (size_t i = 0; i < sizeof(Number); ++i) {
    // Without the step through `unsigned char`, a byte of 0x80 or more could be negative and would
    // fill all higher bits with ones.
    value |= static_cast<std::uint64_t>(static_cast<unsigned char>(bytes[i])) << (8 * i);
  }
  number = static_cast<Number>(value);
  bytes.remove_prefix(sizeof(Number));
  return true;
}

std::string frame(host::ProxyCommand command, std::string_view content) {
  std::string bytes;
  bytes.reserve(headSize + content.size());
  // The length counts the head too, so 5 bytes of content give 13.
  append(bytes, static_cast<std::uint32_t>(headSize + content.size()));
  append(bytes, static_cast<std::uint32_t>(command));
  bytes += content;
  return bytes;
}

}  // namespace

std::string pack(const ClientData& data) {
  std::string content;
  // The 3 stands for the mode byte and the two bytes of the name's length; the size field does not
  // count itself. A name of 4 bytes and a body of 10 give 17.
  append(content, static_cast<std::uint32_t>(3 + data.puid.size() + data.body.size()));
  append(content, static_cast<std::uint8_t>(data.login ? 1 : 0));
  append(content, static_cast<std::uint16_t>(data.puid.size()));
  return frame(host::ClientData, content + data.puid + data.body);
}

std::string pack(const ServerData& data) {
  std::string content;
  append(content, static_cast<std::uint32_t>(data.error));
  append(content, static_cast<std::uint32_t>(data.body.size()));
  return frame(host::ServerData, content + data.body);
}

std::string packPlain(host::ProxyCommand command) {
  return frame(command, "");
}

std::optional<ClientData> readClientData(std::string_view content) {
  std::uint32_t size = 0;
  std::uint8_t mode = 0;
  std::uint16_t nameLength = 0;
  // `take` has already removed the size field when the comparison runs, so the size is held
  // against the rest alone.
  if (!take(content, size) || size != content.size()) return std::nullopt;
  if (!take(content, mode) || !take(content, nameLength) || nameLength > content.size()) return std::nullopt;
  return ClientData{mode == 1, std::string(content.substr(0, nameLength)),
                    std::string(content.substr(nameLength))};
}

std::optional<ServerData> readServerData(std::string_view content) {
  std::uint32_t error = 0;
  std::uint32_t length = 0;
  if (!take(content, error)) return std::nullopt;
  // Only the lowest byte says what is wrong, and then no body need follow.
  if ((error & 0xff) != 0) return ServerData{static_cast<int>(error & 0xff), ""};
  if (!take(content, length) || length != content.size()) return std::nullopt;
  return ServerData{0, std::string(content)};
}

std::string_view FrameBuffer::Frame::content() const {
  // `substr` throws when the packet is shorter than a head; `next` yields no such frame.
  return std::string_view(packet).substr(headSize);
}

std::string& FrameBuffer::bytes() {
  // Taken frames are dropped only here, in one go. Until this call `putBack` can still return to
  // the last one; afterwards its bytes are gone.
  arrived.erase(0, std::exchange(taken, 0));
  return arrived;
}

std::optional<FrameBuffer::Frame> FrameBuffer::next(std::uint32_t longest) {
  const std::string_view waiting = std::string_view(arrived).substr(taken);
  std::string_view bytes = waiting;
  std::uint32_t length = 0;
  std::uint32_t command = 0;
  if (isBroken || !take(bytes, length)) return std::nullopt;
  if (length < headSize || length > longest) {
    // `clear` also resets `isBroken`, so the flag has to be set after it.
    clear();
    isBroken = true;
    return std::nullopt;
  }
  // `taken` has not moved yet, so an incomplete frame is read again from its head once more bytes
  // are there.
  if (waiting.size() < length) return std::nullopt;
  take(bytes, command);
  taken += length;
  return Frame{static_cast<std::uint8_t>(command), std::string(waiting.substr(0, length))};
}

void FrameBuffer::clear() {
  arrived.clear();
  taken = 0;
  isBroken = false;
}

}  // namespace qv::frames
