#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "backend/json/generic_serializer.h"
#include "backend/json/json_text.h"
#include "backend/json/json_value.h"

namespace Vantor::Tarvo {

/// The JSON functions that command queues need. Unreadable texts throw
/// `JsonDeserializationException`.
class XRQJsonAdapter {
  using Serializer = Corvane::Tarvo::GenericSerializer;
  using Deserializer = Corvane::Tarvo::GenericDeserializer;
  using JsonObject = Corvane::Tarvo::JsonObject;
  using JsonText = Corvane::Tarvo::JsonText;
  using JsonValue = Corvane::Tarvo::JsonValue;

 public:
  static std::string SerializeToString(const auto& value) { return Serializer::GetJson(value); }
  /// `value`: a record or a `JsonObject`.
  static JsonObject SerializeToDictionary(const auto& value) {
    return std::get<JsonObject>(Serializer::GetDictionary(value));
  }

  template <class T>
  static T DeserializeFromString(std::string_view text) {
    return Deserializer::Deserialize<T>(text);
  }
  template <class T>
  static T DeserializeFromDictionary(const JsonObject& tree) {
    return Deserializer::Deserialize<T>(tree);
  }
  /// No value for an empty text. Any other text must be a JSON object.
  static std::optional<JsonObject> ToDictionary(std::string_view text);

  // Converts the untyped parts of a reply into records: a command's result, a message of a channel.

  template <class T>
  static T FromInternalRep(const JsonText& value) {
    RequireObject(value.GetKind());
    return DeserializeFromString<T>(value.Text);
  }
  template <class T>
  static T FromInternalRep(const JsonValue& value) {
    RequireObject(value.GetKind());
    return DeserializeFromDictionary<T>(std::get<JsonObject>(value));
  }

 private:
  static void RequireObject(Corvane::Tarvo::JsonKind kind);
};

}  // namespace Vantor::Tarvo
