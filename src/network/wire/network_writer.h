#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

#include "core/vantor.h"
#include "entities/instance_id.h"
#include "network/wire/wire_fields.h"

namespace Vantor {

/// Serialises messages between the peers of a battle, for a `NetworkReader`. Fixed-size numbers are
/// little-endian. Reuse a writer for several messages, since it keeps its memory.
class NetworkWriter {
 public:
  /// Texts must be shorter than this many bytes.
  static constexpr size_t MAX_STRING_LENGTH = 32768;

  /// Writes a number, bool, text, enumeration (as one byte), record (field by field), or an object
  /// with a function `WriteTo(NetworkWriter&)`.
  template <class T>
  void Write(const T& value) {
    if constexpr (std::same_as<T, PackedUInt32>) {
      WritePackedUInt32(value);
    } else if constexpr (std::same_as<T, InstanceId>) {
      WritePackedUInt32(value.Value);
    } else if constexpr (std::same_as<T, bool>) {
      bytes_.push_back(value ? 1 : 0);
    } else if constexpr (std::is_enum_v<T>) {
      bytes_.push_back(static_cast<uint8_t>(value));
    } else if constexpr (std::is_arithmetic_v<T>) {
      static_assert(std::endian::native == std::endian::little);
      const size_t place = bytes_.size();
      bytes_.resize(place + sizeof value);
      std::memcpy(&bytes_[place], &value, sizeof value);
    } else if constexpr (std::convertible_to<T, std::string_view>) {
      WriteString(value);
    } else if constexpr (WireRecord<T>) {
      std::apply([&](auto... field) { (Write(value.*field), ...); }, WireFields<T>::VALUE);
    } else {
      value.WriteTo(*this);
    }
  }
  /// Writes the number of elements in four bytes, then the elements.
  template <class T>
  void Write(const std::vector<T>& values) {
    Write(static_cast<int32_t>(values.size()));
    for (const T& value : values) Write(value);
  }
  /// Writes the number of bytes in two bytes, then the bytes.
  void Write(std::span<const uint8_t> bytes);
  void WritePackedUInt32(uint32_t value);
  void WritePackedUInt64(uint64_t value);
  void WriteRaw(std::span<const uint8_t> bytes);

  /// Clears the buffer, and begins a message. `FinishMessage` then writes the body's length.
  template <class Type>
  void StartMessage(Type type) {
    Clear();
    Write(uint16_t{0});
    Write(static_cast<int16_t>(type));
  }
  void FinishMessage();

  void Clear() { bytes_.clear(); }
  size_t GetPosition() const { return bytes_.size(); }
  /// Valid until the next write.
  std::span<const uint8_t> GetBytes() const { return bytes_; }

 private:
  void WriteString(std::string_view text);

  std::vector<uint8_t> bytes_;
};

}  // namespace Vantor
