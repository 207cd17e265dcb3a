#pragma once

#include <concepts>
#include <cstring>
#include <string>
#include <tuple>
#include <type_traits>
#include <vector>

#include "platform/system/bytes.h"
#include "platform/system/exception.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

// Records as bytes, for bundles. A record lists its fields once, in the order of the file:
//
//     static constexpr auto GetFields() { return std::tuple(&Key::Time, &Key::Value); }
//
// Numbers are little-endian; texts and lists begin with their length.

/// Thrown for bytes that don't form a valid record.
class RecordError : public Exception {
 public:
  RecordError() : Exception("The record is damaged") {}
};

template <class T>
concept FieldRecord = requires {
  T::GetFields();
};

/// Numbers, `Vector3` and the like, which are copied as they are in memory.
template <class T>
concept PlainValue = std::is_trivially_copyable_v<T> && !FieldRecord<T> && !std::is_enum_v<T> &&
                     !std::same_as<T, bool>;

template <class T>
void AppendRecord(Bytes& bytes, const T& value) {
  const auto append = [&](const void* data, size_t size) {
    const auto* start = static_cast<const uint8_t*>(data);
    bytes.insert(bytes.end(), start, start + size);
  };
  if constexpr (FieldRecord<T>) {
    std::apply([&](auto... field) { (AppendRecord(bytes, value.*field), ...); }, T::GetFields());
  } else if constexpr (std::same_as<T, bool>) {
    bytes.push_back(value ? 1 : 0);
  } else if constexpr (std::is_enum_v<T> || PlainValue<T>) {
    append(&value, sizeof value);
  } else {
    AppendRecord(bytes, static_cast<uint32_t>(value.size()));
    if constexpr (PlainValue<typename T::value_type>) {
      append(value.data(), value.size() * sizeof(typename T::value_type));
    } else {
      for (const auto& entry : value) AppendRecord(bytes, entry);
    }
  }
}

/// The fewest bytes that an encoded `T` can have.
template <class T>
constexpr size_t GetLeastSize() {
  if constexpr (FieldRecord<T>) {
    return std::apply(
        []<class... Field>(Field T::*...) { return (GetLeastSize<Field>() + ... + 0); },
        T::GetFields());
  } else if constexpr (std::is_enum_v<T> || std::same_as<T, bool> || PlainValue<T>) {
    return sizeof(T);
  } else {
    return sizeof(uint32_t);
  }
}

/// Reads a value from the beginning of `rest`, and removes its bytes there. Throws `RecordError` if
/// they are invalid. A list is only allocated if `rest` is long enough for its entries.
template <class T>
void TakeRecord(ByteView& rest, T& value) {
  const auto take = [&](void* data, size_t size) {
    if (size > rest.size()) throw RecordError();
    if (size > 0) std::memcpy(data, rest.data(), size);
    rest = rest.subspan(size);
  };
  if constexpr (FieldRecord<T>) {
    std::apply([&](auto... field) { (TakeRecord(rest, value.*field), ...); }, T::GetFields());
  } else if constexpr (std::same_as<T, bool>) {
    uint8_t byte = 0;
    take(&byte, 1);
    value = byte != 0;
  } else if constexpr (std::is_enum_v<T>) {
    std::underlying_type_t<T> number = 0;
    take(&number, sizeof number);
    value = static_cast<T>(number);
    if (!EnumTable<T>::IsDefined(value)) throw RecordError();
  } else if constexpr (PlainValue<T>) {
    take(&value, sizeof value);
  } else {
    using Entry = typename T::value_type;
    uint32_t count = 0;
    take(&count, sizeof count);
    if (count > rest.size() / GetLeastSize<Entry>()) throw RecordError();
    value.resize(count);
    if constexpr (PlainValue<Entry>) {
      take(value.data(), count * sizeof(Entry));
    } else {
      for (auto& entry : value) TakeRecord(rest, entry);
    }
  }
}

template <class T>
Bytes ToRecordBytes(const T& record) {
  Bytes bytes;
  AppendRecord(bytes, record);
  return bytes;
}

/// Throws `RecordError` if the bytes are not exactly one `T`.
template <class T>
void ReadRecord(ByteView bytes, T& record) {
  TakeRecord(bytes, record);
  if (!bytes.empty()) throw RecordError();
}

}  // namespace Pellix::inline Platform
