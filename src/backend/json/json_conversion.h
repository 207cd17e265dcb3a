#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "backend/json/json_reader.h"
#include "backend/json/json_writer.h"
#include "backend/json/meta_model_builder.h"
#include "backend/json/object_type.h"
#include "platform/math/numbers.h"
#include "platform/system/exception.h"
#include "platform/text/date_time.h"

namespace Corvane::Tarvo::inline Json {

// `ReadJson` and `WriteJson` exist for every type that a field of a record may have; types without
// a fixed form have headers of their own: `JsonValue`, `JsonText`, `SystemObject`. Fields that are
// missing in the text keep their value; lists and maps are replaced.

// Scalars may have another JSON type if their text fits: an integer may be 7, "7" or 7.0, a text
// may be 7.
void ReadJson(JsonReader& reader, bool& value);
void ReadJson(JsonReader& reader, int32_t& value);
void ReadJson(JsonReader& reader, int64_t& value);
void ReadJson(JsonReader& reader, float& value);
void ReadJson(JsonReader& reader, double& value);
void ReadJson(JsonReader& reader, OptionalText& value);
/// Whole seconds of Unix time.
void ReadJson(JsonReader& reader, Pellix::DateTime& value);

inline void WriteJson(JsonWriter& writer, std::nullptr_t) { writer.WriteNull(); }
inline void WriteJson(JsonWriter& writer, bool value) { writer.WriteBoolean(value); }
inline void WriteJson(JsonWriter& writer, int32_t value) { writer.WriteInteger(value); }
inline void WriteJson(JsonWriter& writer, int64_t value) { writer.WriteInteger(value); }
inline void WriteJson(JsonWriter& writer, float value) { writer.WriteReal(value); }
inline void WriteJson(JsonWriter& writer, double value) { writer.WriteReal(value); }
inline void WriteJson(JsonWriter& writer, const std::string& value) { writer.WriteText(value); }
void WriteJson(JsonWriter& writer, Pellix::DateTime value);

template <Record T>
void ReadJson(JsonReader& reader, T& record) {
  MetaModel::Of<T>().Read(reader, &record);
}
template <Record T>
void WriteJson(JsonWriter& writer, const T& record) {
  MetaModel::Of<T>().Write(writer, &record);
}

// A missing value is written as null. A null that is read leaves the field of a record as it is.

template <class T>
void ReadJson(JsonReader& reader, std::optional<T>& value) {
  ReadJson(reader, value.emplace());
}
template <class T>
void WriteJson(JsonWriter& writer, const std::optional<T>& value) {
  value ? WriteJson(writer, *value) : writer.WriteNull();
}
/// Reads a new record, and calls its `PostProcess` if it has one.
template <class T>
void ReadJson(JsonReader& reader, std::shared_ptr<T>& value) {
  value = std::make_shared<T>();
  ReadJson(reader, *value);
  if constexpr (requires { value->PostProcess(); }) value->PostProcess();
}
template <class T>
void WriteJson(JsonWriter& writer, const std::shared_ptr<T>& value) {
  value ? WriteJson(writer, *value) : writer.WriteNull();
}

// Elements of lists and maps are read more strictly than fields: a text must be a JSON string, and
// only texts and untyped values may be null. `element` must be new.

template <class T>
void ReadElement(JsonReader& reader, T& element) {
  ReadJson(reader, element);
}
void ReadElement(JsonReader& reader, OptionalText& element);

template <class T>
void ReadJson(JsonReader& reader, std::vector<T>& list) {
  list.clear();
  reader.BeginArray();
  while (reader.NextElement()) ReadElement(reader, list.emplace_back());
}
template <class T>
void WriteJson(JsonWriter& writer, const std::vector<T>& list) {
  writer.BeginArray();
  for (const T& element : list) {
    writer.NextElement();
    WriteJson(writer, element);
  }
  writer.EndArray();
}

template <MapByText T>
void ReadJson(JsonReader& reader, T& map) {
  map = {};
  reader.BeginObject();
  std::string_view key;
  while (reader.NextKey(key)) {
    Mapped<T> value{};
    ReadElement(reader, value);
    try {
      map.Add(key, std::move(value));
    } catch (const Pellix::ArgumentException& e) {
      reader.Fail(e.what());
    }
  }
}
/// Numbers in maps are written as texts.
template <MapByText T>
void WriteJson(JsonWriter& writer, const T& map) {
  writer.BeginObject();
  for (const auto& [key, value] : map) {
    writer.WriteKey(key);
    if constexpr (std::is_arithmetic_v<Mapped<T>>) {
      writer.WriteText(Pellix::Numbers::ToText(value));
    } else {
      WriteJson(writer, value);
    }
  }
  writer.EndObject();
}

}  // namespace Corvane::Tarvo::inline Json
