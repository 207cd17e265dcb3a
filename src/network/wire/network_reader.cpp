/*
 * Decodes packed integers, byte ranges and texts from a packet. `Take` checks the bounds before it
 * moves the position, so a read that would pass the end throws and consumes nothing.
 */
#include "network/wire/network_reader.h"

#include <algorithm>

#include "platform/text/format.h"
#include "platform/text/text.h"

namespace Vantor {

uint64_t NetworkReader::ReadPacked(int max_size) {
  const uint8_t first = Take(1)[0];
  if (first <= 240) return first;
  if (first <= 248) return (first - 241) * 256 + Take(1)[0] + 240;
  // A first byte of 250 announces three bytes, 251 four; a 32-bit read takes at most four.
  const auto rest = Take(first == 249 ? 2 : std::min(first - 247, max_size));
  if (first == 249) return rest[0] * 256 + rest[1] + 2288;
  uint64_t value = 0;
  for (size_t i = 0; i < rest.size(); i++) value |= uint64_t{rest[i]} << (8 * i);
  return value;
}

std::span<const uint8_t> NetworkReader::Take(size_t count) {
  // The position never exceeds the size, so this subtraction can't wrap, whereas adding a huge
  // `count` to the position could.
  if (count > bytes_.size() - position_) {
    throw MalformedPacketException(
        Format("NetworkReader:ReadBytes out of range: ({0}) NetBuf sz:{1} pos:{2}", count,
               bytes_.size(), position_));
  }
  position_ += count;
  return bytes_.subspan(position_ - count, count);
}

size_t NetworkReader::CheckCount(int64_t count) const {
  // Keeps a bogus count from causing a huge allocation when `Read` resizes a vector.
  if (count < 0 || static_cast<size_t>(count) > bytes_.size() - position_) {
    throw MalformedPacketException(Format("There cannot be {0} more", count));
  }
  return static_cast<size_t>(count);
}

void NetworkReader::ReadString(std::string& text) {
  const auto bytes = Take(Read<uint16_t>());
  text.assign(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  if (!Text::IsSound(text)) text = Text::Repair(text);
}

}  // namespace Vantor
