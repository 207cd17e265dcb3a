#include "core/json/json_text_reader.h"

#include <algorithm>

#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "platform/text/text.h"

namespace Pellix {

namespace {

constexpr char kEndReached[] = "Reached end of the json data unexpectedly.";

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsInNumber(char c) {
  return IsDigit(c) || c == '-' || c == '+' || c == '.' || c == 'e' || c == 'E';
}
bool IsAscii(char c) { return static_cast<signed char>(c) >= 0; }

/// The first quote, backslash or byte beyond ASCII.
const char* FindEndOfPlain(const char* at, const char* end) {
  return std::find_if(at, end, [](char c) { return c == '"' || c == '\\' || !IsAscii(c); });
}

}  // namespace

JsonKind JsonTextReader::PeekKind() {
  const char c = PeekCharacter();
  switch (c) {
    case '"':
      return JsonKind::Text;
    case '{':
      return JsonKind::Object;
    case '[':
      return JsonKind::Array;
    case 't':
    case 'f':
      return JsonKind::Boolean;
    case 'n':
      return JsonKind::Null;
    default:
      if (IsDigit(c) || c == '-' || c == '+' || c == '.') return JsonKind::Number;
      Fail(Format("Unrecognized token at index: {0}", GetPosition() + 1));
  }
}

char JsonTextReader::PeekCharacterSlowly() {
  while (at_ != end_ && static_cast<unsigned char>(*at_) <= ' ') at_++;
  if (at_ == end_) Fail(kEndReached);
  if (IsAscii(*at_)) return *at_;
  std::string_view rest(at_, end_);
  const size_t position = GetPosition();
  // Characters up to U+00FF are left to the caller.
  if (Text::TakeCharacter(rest) <= 0xFF) return *at_;
  const std::string_view character(at_, rest.data());
  // Omits the JSON text, which may hold secrets, since errors are logged.
  Fail(Format("Found character in json data that is outside expected range: {0} - {1} - {2}",
              character, position + character.size(), end_ - start_));
}

char JsonTextReader::PeekAfterCommas() {
  char c = PeekCharacter();
  while (c == ',') {
    at_++;
    c = PeekCharacter();
  }
  return c;
}

void JsonTextReader::SkipWord() {
  while (at_ != end_ && *at_ >= 'a' && *at_ <= 'z') at_++;
}

bool JsonTextReader::ReadBoolean() {
  const bool value = *at_ == 't';
  SkipWord();
  return value;
}

bool JsonTextReader::TryReadInteger(int64_t& value) {
  const char* at = at_;
  const bool is_negative = at != end_ && *at == '-';
  if (is_negative) at++;
  const char* first = at;
  uint64_t magnitude = 0;
  for (; at != end_ && IsDigit(*at); at++) magnitude = magnitude * 10 + (*at - '0');
  if (at == first || at - first > 18 || (at != end_ && IsInNumber(*at))) return false;
  value = is_negative ? -static_cast<int64_t>(magnitude) : static_cast<int64_t>(magnitude);
  at_ = at;
  return true;
}

JsonNumber JsonTextReader::ReadNumber() {
  JsonNumber number{true, 0, 0};
  if (TryReadInteger(number.Integer)) return number;
  const char* first = at_;
  while (at_ != end_ && IsInNumber(*at_)) at_++;
  const std::string_view text(first, at_);
  number.IsInteger = text.find_first_of(".eE", 1) == std::string_view::npos;
  const Numbers::ParseResult result = number.IsInteger ? Numbers::ParseInt64(text, number.Integer)
                                                       : Numbers::ParseDouble(text, number.Real);
  if (result == Numbers::ParseResult::BadFormat) Fail(Format("value '{0}' is not a number.", text));
  if (result == Numbers::ParseResult::OutOfRange) Fail(Format("value '{0}' is too large.", text));
  return number;
}

std::string_view JsonTextReader::ReadText() {
  const char* first = ++at_;
  at_ = FindEndOfPlain(first, end_);
  if (at_ != end_ && *at_ == '"') return {first, at_++};
  return ReadTextByCharacter(first);
}

std::string_view JsonTextReader::ReadTextByCharacter(const char* first) {
  if (std::find(at_, end_, '"') == end_) Fail("Expected quote character to end the string value.");
  unescaped_.assign(first, at_);
  while (at_ != end_ && *at_ != '"') {
    if (*at_ == '\\') {
      at_++;
      ReadEscape();
    } else if (IsAscii(*at_)) {
      unescaped_ += *at_++;
    } else {
      std::string_view rest(at_, end_);
      Text::AppendUtf8(unescaped_, Text::TakeCharacter(rest));
      at_ = rest.data();
    }
  }
  if (at_ == end_) Fail(kEndReached);
  at_++;
  return unescaped_;
}

void JsonTextReader::ReadEscape() {
  if (at_ == end_) Fail(kEndReached);
  const char letter = *at_++;
  if (letter != 'u') {
    constexpr std::string_view kLetters = "\"\\/bfnrt";
    constexpr std::string_view kMeanings = "\"\\/\b\f\n\r\t";
    const size_t known = kLetters.find(letter);
    if (known != std::string_view::npos) unescaped_ += kMeanings[known];
    return;
  }
  if (end_ - at_ < 4) return;
  char32_t c = ReadCodeUnit();
  const bool is_first_half = c >= 0xD800 && c < 0xDC00;
  if (is_first_half && end_ - at_ >= 6 && at_[0] == '\\' && at_[1] == 'u') {
    const char* second = at_;
    at_ += 2;
    const char32_t half = ReadCodeUnit();
    if (half >= 0xDC00 && half <= 0xDFFF) {
      c = ((c - 0xD7C0) << 10) + (half - 0xDC00);
    } else {
      at_ = second;
    }
  }
  Text::AppendUtf8(unescaped_, c);
}

char32_t JsonTextReader::ReadCodeUnit() {
  char32_t unit = 0;
  for (int i = 0; i < 4; i++) {
    // Anything but a hexadecimal digit counts as 0.
    uint32_t digit = 0;
    Numbers::ParseHex({at_++, 1}, digit);
    unit = unit << 4 | digit;
  }
  return unit;
}

void JsonTextReader::BeginObject() {
  if (PeekCharacter() != '{') Fail("An object is expected.");
  Enter(-1);
}

void JsonTextReader::BeginArray() {
  if (PeekCharacter() != '[') Fail("An array is expected.");
  Enter(0);
}

void JsonTextReader::Enter(int elements) {
  if (depth_ == MAX_DEPTH) Fail(Format("Nested deeper than {0} levels.", MAX_DEPTH));
  steps_[depth_++] = {{}, elements, unique_keys_.size()};
  at_++;
}

void JsonTextReader::Leave() {
  at_++;
  const Step& step = steps_[depth_ - 1];
  if (unique_keys_.size() > step.UniqueKeys) {
    const auto first = unique_keys_.begin() + static_cast<std::ptrdiff_t>(step.UniqueKeys);
    std::sort(first, unique_keys_.end());
    const auto repeated = std::adjacent_find(first, unique_keys_.end());
    if (repeated != unique_keys_.end()) Fail(Format("The key comes twice: {0}", *repeated));
    unique_keys_.resize(step.UniqueKeys);
  }
  depth_--;
}

bool JsonTextReader::NextKey(std::string_view& key) {
  Step& step = steps_[depth_ - 1];
  step.Key = {};
  if (PeekAfterCommas() == '}') {
    Leave();
    return false;
  }
  // The next byte counts as the opening quote, whatever it is.
  key = ReadText();
  if (key.data() == unescaped_.data()) key = unescaped_keys_.emplace_front(key);
  step.Key = key;
  if (PeekCharacter() != ':') Fail(Format("Expected colon at index: {0}", GetPosition() + 1));
  at_++;
  return true;
}

bool JsonTextReader::TryNextKey(std::string_view quoted_key) {
  const char* at = at_ != end_ && *at_ == ',' ? at_ + 1 : at_;
  if (!std::string_view(at, end_).starts_with(quoted_key)) return false;
  steps_[depth_ - 1].Key = {at + 1, quoted_key.size() - 3};
  at_ = at + quoted_key.size();
  return true;
}

bool JsonTextReader::NextElement() {
  steps_[depth_ - 1].Elements++;
  if (PeekAfterCommas() != ']') return true;
  Leave();
  return false;
}

std::string_view JsonTextReader::SkipValue() {
  const JsonKind kind = PeekKind();
  const char* first = at_;
  std::string_view key;
  switch (kind) {
    case JsonKind::Null:
    case JsonKind::Boolean:
      SkipWord();
      break;
    case JsonKind::Number:
      ReadNumber();
      break;
    case JsonKind::Text:
      ReadText();
      break;
    case JsonKind::Array:
      BeginArray();
      while (NextElement()) SkipValue();
      break;
    case JsonKind::Object:
      BeginObject();
      while (NextKey(key)) {
        RefuseRepetition();
        SkipValue();
      }
      break;
  }
  return {first, at_};
}

void JsonTextReader::Fail(const std::string& message) const {
  std::string place;
  for (int i = 0; i < depth_; i++) {
    const Step& step = steps_[i];
    if (step.Elements > 0) {
      place += Format("[{0}]", step.Elements - 1);
    } else if (!step.Key.empty()) {
      if (!place.empty()) place += '.';
      place += step.Key;
    }
  }
  throw JsonDeserializationException(place.empty() ? message : message + " (in " + place + ")");
}

}  // namespace Pellix
