#pragma once

#include <string>
#include <string_view>

#include "backend/json/json_conversion.h"
#include "backend/json/json_value.h"

namespace Corvane::Tarvo::inline Json {

/// Writes records and whatever their fields may be.
class GenericSerializer {
 public:
  template <class T>
  static std::string GetJson(const T& value) {
    JsonWriter writer;
    WriteJson(writer, value);
    return writer.GetText();
  }
  /// The same to walk through.
  template <class T>
  static JsonValue GetDictionary(const T& value) {
    return JsonParser::Parse(GetJson(value));
  }
};

/// Reads them.
class GenericDeserializer {
 public:
  /// Throws `JsonDeserializationException`.
  template <class T>
  static T Deserialize(std::string_view text) {
    JsonReader reader(text);
    T value{};
    ReadJson(reader, value);
    return value;
  }
};

}  // namespace Corvane::Tarvo::inline Json
