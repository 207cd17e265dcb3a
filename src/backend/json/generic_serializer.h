#pragma once

#include <string>
#include <string_view>

#include "backend/json/json_conversion.h"

namespace Corvane::Tarvo::inline Json {

/// Records, and all that may be in them, to text.
class GenericSerializer {
 public:
  template <class T>
  static std::string GetJson(const T& value) {
    JsonWriter writer;
    WriteJson(writer, value);
    return writer.GetText();
  }
};

/// The way back.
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
