#pragma once

#include <string>

#include "backend/json/json_reader.h"
#include "backend/json/json_writer.h"

namespace Corvane::Tarvo::inline Json {

/// A JSON value that is kept as its text until somebody knows its type, such as the arguments and
/// the result of a command on their way through a queue.
struct JsonText {
  std::string Text = "null";
};

inline void ReadJson(JsonReader& reader, JsonText& value) { value.Text = reader.SkipValue(); }
inline void WriteJson(JsonWriter& writer, const JsonText& value) { writer.Write(value.Text); }

}  // namespace Corvane::Tarvo::inline Json
