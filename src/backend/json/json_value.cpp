#include "backend/json/json_value.h"

#include <algorithm>
#include <array>

#include "backend/json/json_conversion.h"
#include "platform/math/numbers.h"

namespace Corvane::Tarvo::inline Json {

using Pellix::Numbers;

JsonValue& JsonObject::Add(std::string_view key, JsonValue value) {
  return members_.emplace_back(JsonMember{std::string(key), std::move(value)}).Value;
}

const JsonValue* JsonObject::Find(std::string_view key) const {
  const auto found = std::find_if(members_.begin(), members_.end(),
                                  [&](const JsonMember& member) { return member.Key == key; });
  return found == members_.end() ? nullptr : &found->Value;
}

JsonObject JsonObject::WithoutNulls() const {
  JsonObject copy;
  for (const auto& [key, value] : members_) {
    if (const auto* object = std::get_if<JsonObject>(&value)) {
      copy.Add(key, object->WithoutNulls());
    } else if (value.GetKind() != JsonKind::Null) {
      copy.Add(key, value);
    }
  }
  return copy;
}

JsonKind JsonValue::GetKind() const {
  using enum JsonKind;
  constexpr std::array kKinds = {Null, Boolean, Number, Number, Text, Array, Object};
  return kKinds[index()];
}

std::string JsonValue::ToText() const {
  if (const auto* text = std::get_if<std::string>(this)) return *text;
  if (const auto* flag = std::get_if<bool>(this)) return Numbers::ToText(*flag);
  if (const auto* real = std::get_if<double>(this)) return Numbers::ToText(*real);
  return JsonGenerator::Generate(*this);
}

JsonValue JsonParser::Parse(std::string_view text) {
  if (text.empty()) return nullptr;
  JsonReader reader(text);
  const bool is_number = reader.PeekKind() == JsonKind::Number;
  JsonValue value;
  ReadJson(reader, value);
  // A number at the end of the input may be incomplete.
  if (is_number && reader.IsAtEnd()) reader.Fail("Reached end of the json data unexpectedly.");
  return value;
}

std::string JsonGenerator::Generate(const JsonValue& value) {
  JsonWriter writer;
  WriteJson(writer, value);
  return writer.TakeText();
}

void ReadJson(JsonReader& reader, JsonValue& value) {
  switch (reader.PeekKind()) {
    case JsonKind::Null:
      reader.TryReadNull();
      value = nullptr;
      return;
    case JsonKind::Boolean:
      value = reader.ReadBoolean();
      return;
    case JsonKind::Number: {
      const JsonNumber number = reader.ReadNumber();
      if (number.IsInteger) {
        value = number.Integer;
      } else {
        value = number.Real;
      }
      return;
    }
    case JsonKind::Text:
      value = std::string(reader.ReadText());
      return;
    case JsonKind::Array:
      return ReadJson(reader, value.emplace<JsonArray>());
    case JsonKind::Object:
      return ReadJson(reader, value.emplace<JsonObject>());
  }
}

void WriteJson(JsonWriter& writer, const JsonValue& value) {
  std::visit([&](const auto& content) { WriteJson(writer, content); }, value);
}

void ReadJson(JsonReader& reader, JsonObject& object) {
  object = {};
  reader.BeginObject();
  std::string_view key;
  while (reader.NextKey(key)) {
    reader.RefuseRepetition();
    ReadJson(reader, object.Add(key, nullptr));
  }
}

void WriteJson(JsonWriter& writer, const JsonObject& object) {
  writer.BeginObject();
  for (const JsonMember& member : object) {
    writer.WriteKey(member.Key);
    WriteJson(writer, member.Value);
  }
  writer.EndObject();
}

}  // namespace Corvane::Tarvo::inline Json
