#pragma once

#include <variant>

#include "backend/json/any_record.h"
#include "backend/json/json_text.h"
#include "backend/json/json_value.h"
#include "backend/json/object_type.h"

namespace Corvane::Tarvo::inline Json {

/// A field for a record of any type, or for a `JsonObject`, which is written `WithoutNulls`. A
/// value that is read stays JSON text until its type is known.
struct SystemObject : std::variant<JsonText, JsonObject, AnyRecord> {
  using variant::variant;
};

template <>
inline constexpr ObjectType OBJECT_TYPE_OF<SystemObject> = ObjectType::SystemObject;

inline void ReadJson(JsonReader& reader, SystemObject& value) {
  ReadJson(reader, value.emplace<JsonText>());
}

inline void WriteJson(JsonWriter& writer, const SystemObject& value) {
  if (const auto* values = std::get_if<JsonObject>(&value)) {
    WriteJson(writer, values->WithoutNulls());
  } else {
    std::visit([&](const auto& content) { WriteJson(writer, content); }, value);
  }
}

}  // namespace Corvane::Tarvo::inline Json
