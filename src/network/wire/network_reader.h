#pragma once

#include <concepts>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <tuple>
#include <type_traits>
#include <vector>

#include "core/vantor.h"
#include "entities/instance_id.h"
#include "network/wire/wire_fields.h"
#include "platform/system/exception.h"

namespace Vantor {

/// Thrown for malformed data from a peer. The rest of the packet must be ignored.
class MalformedPacketException : public Exception {
 public:
  using Exception::Exception;
};

/// Reads what a `NetworkWriter` has written. The bytes must outlive the reader. Throws a
/// `MalformedPacketException` if they end too early.
class NetworkReader {
 public:
  explicit NetworkReader(std::span<const uint8_t> bytes) : bytes_(bytes) {}

  template <class T>
  T Read() {
    T value{};
    Read(value);
    return value;
  }
  /// Reads into an existing object, whose memory is reused. The caller must check enumerations for
  /// invalid values.
  template <class T>
  void Read(T& value) {
    if constexpr (std::same_as<T, PackedUInt32>) {
      value = ReadPackedUInt32();
    } else if constexpr (std::same_as<T, InstanceId>) {
      value = {ReadPackedUInt32()};
    } else if constexpr (std::same_as<T, bool>) {
      value = Take(1)[0] == 1;
    } else if constexpr (std::is_enum_v<T>) {
      value = static_cast<T>(Take(1)[0]);
    } else if constexpr (std::is_arithmetic_v<T>) {
      std::memcpy(&value, Take(sizeof value).data(), sizeof value);
    } else if constexpr (std::same_as<T, std::string>) {
      ReadString(value);
    } else if constexpr (std::same_as<T, std::span<const uint8_t>>) {
      value = Take(Read<uint16_t>());
    } else if constexpr (WireRecord<T>) {
      std::apply([&](auto... field) { (Read(value.*field), ...); }, WireFields<T>::VALUE);
    } else {
      value.ReadFrom(*this);
    }
  }
  template <class T>
  void Read(std::vector<T>& values) {
    values.clear();
    values.resize(CheckCount(Read<int32_t>()));
    for (T& value : values) Read(value);
  }
  uint32_t ReadPackedUInt32() { return static_cast<uint32_t>(ReadPacked(4)); }
  uint64_t ReadPackedUInt64() { return ReadPacked(8); }

  /// Returns the next bytes without copying them. They are valid as long as the bytes given to the
  /// constructor.
  std::span<const uint8_t> Take(size_t count);
  /// Checks the received number of a list's elements, and returns it. Throws if it is negative, or
  /// greater than the number of bytes that are left.
  size_t CheckCount(int64_t count) const;
  size_t GetPosition() const { return position_; }
  bool IsAtEnd() const { return position_ == bytes_.size(); }

 private:
  uint64_t ReadPacked(int max_size);
  void ReadString(std::string& text);

  std::span<const uint8_t> bytes_;
  size_t position_ = 0;
};

}  // namespace Vantor
