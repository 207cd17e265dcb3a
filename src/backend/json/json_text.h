#pragma once

#include <string>

#include "backend/json/json_reader.h"
#include "backend/json/json_value.h"
#include "backend/json/object_type.h"

namespace Corvane::Tarvo::inline Json {

/// A JSON value that stays text until its type is known, such as the result of a command in a
/// queue.
struct JsonText {
  JsonKind GetKind() const { return JsonReader(Text).PeekKind(); }

  std::string Text = "null";
};

template <>
inline constexpr ObjectType OBJECT_TYPE_OF<JsonText> = ObjectType::SystemObject;

inline void ReadJson(JsonReader& reader, JsonText& value) { value.Text = reader.SkipValue(); }

/// Parses the text and writes it again, since the reader accepts much that is not JSON.
inline void WriteJson(JsonWriter& writer, const JsonText& value) {
  JsonReader reader(value.Text);
  JsonValue tree;
  ReadJson(reader, tree);
  WriteJson(writer, tree);
}

}  // namespace Corvane::Tarvo::inline Json
