/*
 * Appends values to one growing buffer, in the encoding that `NetworkReader` decodes. A message is
 * framed by `StartMessage`, which reserves the header, then the body's writes, then
 * `FinishMessage`, which fills in the length.
 */
#include "network/wire/network_writer.h"

#include "network/wire/network_message.h"
#include "platform/system/exception.h"
#include "platform/text/format.h"
#include "platform/text/text.h"

namespace Vantor {

void NetworkWriter::WritePackedUInt32(uint32_t value) { WritePackedUInt64(value); }

void NetworkWriter::WritePackedUInt64(uint64_t value) {
  if (value <= 240) {
    bytes_.push_back(static_cast<uint8_t>(value));
  } else if (value <= 2287) {
    // The first byte holds the high part and the second the low eight bits: 2287 leaves 2047,
    // which gives 248 and 255.
    bytes_.push_back(static_cast<uint8_t>((value - 240) / 256 + 241));
    bytes_.push_back(static_cast<uint8_t>(value - 240));
  } else if (value <= 67823) {
    bytes_.push_back(249);
    bytes_.push_back(static_cast<uint8_t>((value - 2288) / 256));
    bytes_.push_back(static_cast<uint8_t>(value - 2288));
  } else {
    // Values from 67824 on need at least 17 bits, so counting starts at three bytes, announced by
    // 250.
    int count = 3;
    while (count < 8 && value >> (8 * count) != 0) count++;
    bytes_.push_back(static_cast<uint8_t>(247 + count));
    for (int i = 0; i < count; i++) bytes_.push_back(static_cast<uint8_t>(value >> (8 * i)));
  }
}

void NetworkWriter::WriteString(std::string_view text) {
  // The limit also keeps the length within its two-byte prefix.
  if (text.size() >= MAX_STRING_LENGTH) {
    throw ArgumentException(Format("Serialize(string) too long: {0}", Text::Utf16Length(text)));
  }
  Write(std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
}

void NetworkWriter::Write(std::span<const uint8_t> bytes) {
  Write(static_cast<uint16_t>(bytes.size()));
  WriteRaw(bytes);
}

void NetworkWriter::WriteRaw(std::span<const uint8_t> bytes) {
  bytes_.insert(bytes_.end(), bytes.begin(), bytes.end());
}

void NetworkWriter::FinishMessage() {
  // The length excludes the header, and replaces the zero that `StartMessage` wrote.
  const auto size = static_cast<uint16_t>(bytes_.size() - MessageHeader::SIZE);
  std::memcpy(bytes_.data(), &size, sizeof size);
}

}  // namespace Vantor
