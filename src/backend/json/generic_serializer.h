#pragma once

#include <string>
#include <string_view>

#include "backend/json/json_conversion.h"
#include "backend/json/json_value.h"

namespace Corvane::Tarvo::inline Json {

/// Writes records, and values of all types that their fields may have.
class GenericSerializer {
 public:
  template <class T>
  static std::string GetJson(const T& value) {
    JsonWriter writer;
    WriteJson(writer, value);
    return writer.TakeText();
  }
  /// Leaves out null values, except in arrays.
  static std::string GetJson(const JsonObject& values) {
    return JsonGenerator::Generate(values.WithoutNulls());
  }

  /// The value as a tree, with all digits of its numbers.
  template <class T>
  static JsonValue GetDictionary(const T& value) {
    JsonWriter writer({.RoundsReals = false});
    WriteJson(writer, value);
    return JsonParser::Parse(writer.TakeText());
  }
  static JsonValue GetDictionary(const JsonObject& values) { return values.WithoutNulls(); }
};

/// Reads what `GenericSerializer` writes. Unreadable texts throw `JsonDeserializationException`.
/// The result is always new, so a failure does not damage an existing record.
class GenericDeserializer {
 public:
  template <class T>
  static T Deserialize(std::string_view text) {
    JsonReader reader(text);
    T value{};
    ReadJson(reader, value);
    return value;
  }
  template <class T>
  static T Deserialize(const JsonObject& tree) {
    JsonWriter writer({.RoundsReals = false});
    WriteJson(writer, tree);
    return Deserialize<T>(writer.TakeText());
  }
};

}  // namespace Corvane::Tarvo::inline Json
