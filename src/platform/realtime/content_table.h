#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

struct ContentEntry;
struct ContentValue;

/// An event's payload: a few values with numbers as keys.
class ContentTable {
 public:
  /// Null if the key is missing.
  const ContentValue* Find(uint8_t key) const;
  /// Adds an empty value if the key is missing. Assigning a value of the same type reuses its
  /// memory, so that one table can serve many events.
  ContentValue& operator[](uint8_t key);
  /// Null if the key is missing or its value has another type.
  template <class T>
  const T* Get(uint8_t key) const;
  bool operator==(const ContentTable& other) const;

  std::vector<ContentEntry> Entries;
};

struct ContentValue : std::variant<std::monostate, bool, uint8_t, int32_t, int64_t, float, double,
                                   std::string, Bytes, ContentTable> {
  using variant::variant;
  using variant::operator=;
};

struct ContentEntry {
  bool operator==(const ContentEntry&) const = default;

  uint8_t Key = 0;
  ContentValue Value;
};

/// Values by name, such as the properties of a room or a player.
using Properties = std::map<std::string, ContentValue, std::less<>>;

template <class T>
const T* ContentTable::Get(uint8_t key) const {
  const ContentValue* value = Find(key);
  return value ? std::get_if<T>(value) : nullptr;
}

/// Null if no property has this name and type.
template <class T>
const T* GetProperty(const Properties& properties, std::string_view name) {
  const auto found = properties.find(name);
  return found == properties.end() ? nullptr : std::get_if<T>(&found->second);
}

/// Writes a message into the given bytes, which it clears first.
class WireWriter {
 public:
  explicit WireWriter(Bytes& bytes) : bytes_(bytes) { bytes.clear(); }

  template <class T>
  requires std::is_arithmetic_v<T> || std::is_enum_v<T>
  void Write(T value) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(&value);
    bytes_.insert(bytes_.end(), bytes, bytes + sizeof value);
  }
  void Write(ByteView bytes);
  void Write(std::string_view text) { Write(AsBytes(text)); }
  void Write(const ContentTable& table);
  void Write(const Properties& properties);
  void WriteValue(const ContentValue& value);
  /// Writes the bytes without their length, for the end of a message.
  void WriteRest(ByteView bytes) { bytes_.insert(bytes_.end(), bytes.begin(), bytes.end()); }

 private:
  void WriteCount(size_t count);

  Bytes& bytes_;
};

/// Reads an untrusted message. After an invalid field, all later ones read as 0 or empty.
class WireReader {
 public:
  explicit WireReader(ByteView bytes) : rest_(bytes) {}

  /// Whether everything that was read so far is valid.
  bool IsSound() const { return is_sound_; }
  ByteView GetRest() const { return rest_; }

  template <class T>
  requires std::is_arithmetic_v<T> T Read() {
    T value = {};
    const ByteView bytes = Take(sizeof value);
    if (bytes.empty()) return value;
    if constexpr (std::is_same_v<T, bool>) return bytes[0] != 0;
    std::copy(bytes.begin(), bytes.end(), reinterpret_cast<uint8_t*>(&value));
    return value;
  }
  ByteView ReadBytes() { return Take(Read<uint16_t>()); }
  std::string ReadText() { return std::string(AsText(ReadBytes())); }
  ContentValue ReadValue() { return ReadValue(0); }
  ContentTable ReadTable() { return ReadTable(0); }
  Properties ReadProperties();

 private:
  ByteView Take(size_t size);
  ContentValue ReadValue(int depth);
  ContentTable ReadTable(int depth);

  ByteView rest_;
  bool is_sound_ = true;
};

}  // namespace Pellix::inline Platform
