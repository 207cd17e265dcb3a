/*
 * Writes values as bytes and reads them back. A value starts with a byte that holds its type's
 * index in the variant, so reordering the variant's types changes the format. Counts take one
 * byte, lengths of texts and byte strings two, and numbers are copied in the machine's own byte
 * order. The reader gets all its bytes through `Take`, which discards the rest after the first
 * failure; counts then read as 0, which ends the loops.
 */
#include "platform/realtime/content_table.h"

#include <algorithm>
#include <cassert>
#include <limits>
#include <utility>

namespace Pellix::inline Platform {

/// How deeply tables may be nested.
static constexpr int kMaxDepth = 4;

const ContentValue* ContentTable::Find(uint8_t key) const {
  const auto found = std::find_if(Entries.begin(), Entries.end(),
                                  [&](const ContentEntry& entry) { return entry.Key == key; });
  return found == Entries.end() ? nullptr : &found->Value;
}

// The order matters: tables with the same entries, added in a different order, aren't equal.
bool ContentTable::operator==(const ContentTable& other) const { return Entries == other.Entries; }

// The reference is valid only until another key is added, which may move the entries.
ContentValue& ContentTable::operator[](uint8_t key) {
  for (ContentEntry& entry : Entries) {
    if (entry.Key == key) return entry.Value;
  }
  return Entries.emplace_back(ContentEntry{.Key = key, .Value = {}}).Value;
}

void WireWriter::Write(ByteView bytes) {
  assert(bytes.size() <= std::numeric_limits<uint16_t>::max());
  // The cast selects the overload for numbers and fixes the length at two bytes.
  Write(static_cast<uint16_t>(bytes.size()));
  WriteRest(bytes);
}

void WireWriter::WriteValue(const ContentValue& value) {
  Write(static_cast<uint8_t>(value.index()));
  std::visit(
      [&]<class T>(const T& content) {
        // An empty value consists of its type byte alone.
        if constexpr (!std::is_same_v<T, std::monostate>) Write(content);
      },
      static_cast<const ContentValue::variant&>(value));
}

void WireWriter::WriteCount(size_t count) {
  assert(count <= std::numeric_limits<uint8_t>::max());
  Write(static_cast<uint8_t>(count));
}

void WireWriter::Write(const ContentTable& table) {
  WriteCount(table.Entries.size());
  for (const ContentEntry& entry : table.Entries) {
    Write(entry.Key);
    WriteValue(entry.Value);
  }
}

void WireWriter::Write(const Properties& properties) {
  WriteCount(properties.size());
  for (const auto& [name, value] : properties) {
    Write(std::string_view(name));
    WriteValue(value);
  }
}

ByteView WireReader::Take(size_t size) {
  if (!is_sound_ || size > rest_.size()) {
    is_sound_ = false;
    rest_ = {};
    return {};
  }
  // Points into the message, so it must not outlive the message's bytes.
  const ByteView taken = rest_.first(size);
  rest_ = rest_.subspan(size);
  return taken;
}

ContentValue WireReader::ReadValue(int depth) {
  ContentValue value;
  const auto read = [&]<size_t Index>(std::integral_constant<size_t, Index>) {
    using T = std::variant_alternative_t<Index, ContentValue::variant>;
    if constexpr (std::is_arithmetic_v<T>) {
      value = Read<T>();
    } else if constexpr (std::is_same_v<T, std::string>) {
      value = ReadText();
    } else if constexpr (std::is_same_v<T, Bytes>) {
      const ByteView bytes = ReadBytes();
      value = Bytes(bytes.begin(), bytes.end());
    } else if constexpr (std::is_same_v<T, ContentTable>) {
      value = ReadTable(depth + 1);
    }
  };
  constexpr size_t kTypes = std::variant_size_v<ContentValue::variant>;
  const size_t type = Read<uint8_t>();
  if (type >= kTypes) {
    is_sound_ = false;
  } else {
    // Turns the type, known only at run time, into a template argument by comparing it with each
    // index. Type 3, for example, matches only index 3 and so reads an `int32_t`.
    [&]<size_t... Index>(std::index_sequence<Index...>) {
      ((type == Index ? read(std::integral_constant<size_t, Index>()) : void()), ...);
    }
    (std::make_index_sequence<kTypes>());
  }
  return value;
}

ContentTable WireReader::ReadTable(int depth) {
  ContentTable table;
  // Limits the recursion that a message can cause. An outermost table read by `ReadTable` has
  // depth 0, so four more can be nested in it; at depth 5 the count reads as 0.
  if (depth > kMaxDepth) is_sound_ = false;
  for (int count = Read<uint8_t>(); count > 0 && is_sound_; count--) {
    const auto key = Read<uint8_t>();
    // A repeated key replaces the earlier value. After a failure the table may be partly filled,
    // so callers need `IsSound`.
    table[key] = ReadValue(depth);
  }
  return table;
}

Properties WireReader::ReadProperties() {
  Properties properties;
  for (int count = Read<uint8_t>(); count > 0 && is_sound_; count--) {
    std::string name = ReadText();
    properties[std::move(name)] = ReadValue();
  }
  return properties;
}

}  // namespace Pellix::inline Platform
