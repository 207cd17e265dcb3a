#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "backend/json/json_reader.h"
#include "backend/json/object_type.h"

namespace Corvane::Tarvo::inline Json {

class JsonWriter;
struct JsonMember;
struct JsonValue;

using JsonArray = std::vector<JsonValue>;

/// Values by key, in the order in which they were added. For few keys, or for iteration: a look-up
/// searches all keys.
class JsonObject {
 public:
  /// The key must be new. The returned value may be changed until the next `Add`.
  JsonValue& Add(std::string_view key, JsonValue value);
  /// Null if the key is missing.
  const JsonValue* Find(std::string_view key) const;
  /// A copy without the keys whose value is null, also in nested objects, but not in arrays.
  JsonObject WithoutNulls() const;

  auto begin() const { return members_.begin(); }
  auto end() const { return members_.end(); }

 private:
  std::vector<JsonMember> members_;
};

template <>
inline constexpr ObjectType OBJECT_TYPE_OF<JsonObject> = ObjectType::UntypedDictionary;

/// Any JSON value, for texts without a record of their own. Ask for its content with `std::get_if`:
/// null, `bool`, `int64_t`, `double`, `std::string`, `JsonArray` or `JsonObject`.
struct JsonValue
    : std::variant<std::nullptr_t, bool, int64_t, double, std::string, JsonArray, JsonObject> {
  using variant::variant;

  JsonKind GetKind() const;
  /// A text as it is, numbers as by `Numbers::ToText`, "True" or "False"; anything else as JSON.
  std::string ToText() const;
};

struct JsonMember {
  std::string Key;
  JsonValue Value;
};

class JsonParser {
 public:
  /// Null for an empty text. Throws `JsonDeserializationException`.
  static JsonValue Parse(std::string_view text);
};

class JsonGenerator {
 public:
  static std::string Generate(const JsonValue& value);
};

void ReadJson(JsonReader& reader, JsonValue& value);
void ReadJson(JsonReader& reader, JsonObject& object);
void WriteJson(JsonWriter& writer, const JsonValue& value);
void WriteJson(JsonWriter& writer, const JsonObject& object);

}  // namespace Corvane::Tarvo::inline Json
