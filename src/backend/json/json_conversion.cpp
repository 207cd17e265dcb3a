#include "backend/json/json_conversion.h"

#include <cmath>

#include "backend/json/json_value.h"
#include "backend/json/time_utils.h"
#include "platform/text/text.h"

namespace Corvane::Tarvo::inline Json {

using Pellix::DateTime;
using Pellix::Numbers;
using Pellix::Text;

namespace {

std::string ReadAsText(JsonReader& reader) {
  JsonValue value;
  ReadJson(reader, value);
  return value.ToText();
}

int64_t ReadIntegerFromText(JsonReader& reader) {
  int64_t value = 0;
  const bool is_read = Numbers::ParseInt64(ReadAsText(reader), value) == Numbers::ParseResult::Ok;
  if (!is_read) reader.Fail("An integer is expected.");
  return value;
}

int64_t ReadInteger(JsonReader& reader) {
  int64_t value = 0;
  return reader.TryReadInteger(value) ? value : ReadIntegerFromText(reader);
}

template <class T>
void ReadReal(JsonReader& reader, T& value, Numbers::ParseResult (*parse)(std::string_view, T&)) {
  const bool is_read = parse(ReadAsText(reader), value) == Numbers::ParseResult::Ok;
  if (!is_read || !std::isfinite(value)) reader.Fail("A number is expected.");
}

}  // namespace

void ReadJson(JsonReader& reader, bool& value) {
  if (reader.PeekKind() == JsonKind::Boolean) {
    value = reader.ReadBoolean();
    return;
  }
  const std::string text = ReadAsText(reader);
  const std::string_view word = Text::Trim(text);
  value = Text::EqualsIgnoreCase(word, "true");
  if (!value && !Text::EqualsIgnoreCase(word, "false")) reader.Fail("True or false is expected.");
}

void ReadJson(JsonReader& reader, int32_t& value) {
  const int64_t wide = ReadInteger(reader);
  value = static_cast<int32_t>(wide);
  if (value != wide) reader.Fail("An integer of 32 bits is expected.");
}

void ReadJson(JsonReader& reader, int64_t& value) { value = ReadInteger(reader); }

void ReadJson(JsonReader& reader, float& value) { ReadReal(reader, value, Numbers::ParseFloat); }
void ReadJson(JsonReader& reader, double& value) { ReadReal(reader, value, Numbers::ParseDouble); }

void ReadJson(JsonReader& reader, OptionalText& value) {
  if (reader.PeekKind() == JsonKind::Text) {
    value.emplace(reader.ReadText());
  } else {
    value = ReadAsText(reader);
  }
}

void ReadJson(JsonReader& reader, DateTime& value) {
  JsonValue seconds;
  ReadJson(reader, seconds);
  try {
    value = TimeUtils::SecToDateTime(seconds);
  } catch (const Pellix::ArgumentException& e) {
    reader.Fail(e.what());
  }
}

void WriteJson(JsonWriter& writer, DateTime value) {
  writer.WriteInteger(TimeUtils::GetTimeInSeconds(value));
}

void ReadElement(JsonReader& reader, OptionalText& element) {
  if (reader.TryReadNull()) return;
  if (reader.PeekKind() != JsonKind::Text) reader.Fail("A text is expected.");
  element.emplace(reader.ReadText());
}

}  // namespace Corvane::Tarvo::inline Json
