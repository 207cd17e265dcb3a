/*
 * Holds the values in one sorted map and mirrors it in a text file. Setters change the map and
 * raise `is_unsaved`; `FinishFrame` or `Save` then turns the whole map into text and passes it to
 * `Write` under the next save number. `Start` has to come first, since it names the file and fills
 * the map from it. The map and the flags have no lock, so a background write works on copies and
 * shares only `save_mutex` and `last_written_save` with the callers.
 */
#include "platform/system/preferences.h"

#include <atomic>
#include <map>
#include <mutex>
#include <optional>
#include <utility>
#include <variant>

#include "platform/math/numbers.h"
#include "platform/system/background.h"
#include "platform/system/console.h"
#include "platform/system/files.h"
#include "platform/text/text.h"

namespace Pellix::inline Platform {

namespace {

// The file has a line for each value: the letter of its type, a blank, the key, "=", the value.
// Backslashes escape "=", line breaks and backslashes.
using Value = std::variant<int32_t, float, std::string>;
// `Serialize` indexes this with `Value::index()`, so the letters must keep the order of the
// variant's types: 0 is "i", 1 is "f", 2 is "t".
constexpr std::string_view kTypeLetters = "ift";

std::map<std::string, Value, std::less<>> values;
std::string file_path;
bool is_unsaved = false;
bool is_unusable = false;

// Background threads may write saves out of order; an older one must not overwrite a newer one.
std::mutex save_mutex;
uint64_t last_requested_save = 0;
// Atomic because `Save` compares it without the lock while a background write may be storing it.
std::atomic<uint64_t> last_written_save = 0;

void AppendEscaped(std::string& line, std::string_view text) {
  for (const char c : text) {
    if (c == '\n') {
      line += "\\n";
    } else {
      if (c == '\\' || c == '=') line += '\\';
      line += c;
    }
  }
}

/// Removes the text up to an unescaped "=" or the end from `rest`, and returns it unescaped.
std::string TakeUnescaped(std::string_view& rest) {
  std::string text;
  while (!rest.empty() && rest[0] != '=') {
    // A lone backslash at the very end escapes nothing and is kept.
    if (rest[0] == '\\' && rest.size() > 1) {
      rest.remove_prefix(1);
      text += rest[0] == 'n' ? '\n' : rest[0];
    } else {
      text += rest[0];
    }
    rest.remove_prefix(1);
  }
  return text;
}

std::string WriteValue(const Value& value) {
  if (const auto* text = std::get_if<std::string>(&value)) return *text;
  if (const auto* number = std::get_if<int32_t>(&value)) return Numbers::ToText(*number);
  // As a double, whose digits restore every float exactly.
  return Numbers::ToText(double{std::get<float>(value)});
}

std::optional<Value> ReadValue(char type, const std::string& text) {
  int32_t whole = 0;
  float number = 0;
  if (type == 't') return text;
  if (type == 'i' && Numbers::ParseInt32(text, whole) == Numbers::ParseResult::Ok) return whole;
  if (type == 'f' && Numbers::ParseFloat(text, number) == Numbers::ParseResult::Ok) return number;
  return std::nullopt;
}

// Splits at the first unescaped "=": `t a\=b=x` gives the key "a=b" and the text "x". A second
// unescaped "=" leaves a rest, which makes the line malformed. If a key occurs twice, the later
// line wins.
bool ReadLine(std::string_view line) {
  if (line.size() < 4 || line[1] != ' ') return false;
  std::string_view rest = line.substr(2);
  std::string key = TakeUnescaped(rest);
  if (rest.empty()) return false;
  rest.remove_prefix(1);
  std::optional<Value> value = ReadValue(line[0], TakeUnescaped(rest));
  if (!value || !rest.empty()) return false;
  values.insert_or_assign(std::move(key), std::move(*value));
  return true;
}

void Load() {
  if (!Files::Exists(file_path)) return;
  const Bytes content = Files::ReadAll(file_path);
  std::string_view rest = AsText(content);
  int bad_lines = 0;
  while (!rest.empty()) {
    const std::string_view line = Text::TakeUpTo(rest, '\n');
    if (!line.empty() && !ReadLine(line)) bad_lines++;
  }
  if (bad_lines == 0) return;
  is_unsaved = true;  // The next save omits the malformed lines.
  const std::string copy = file_path + ".damaged";
  // If this copy fails, the exception reaches `Start`, which then blocks saving, so the damaged
  // original stays.
  Files::WriteAll(copy, content, Files::Access::OwnerOnly);
  Console::Write(ConsoleType::Error, "Preferences: " + std::to_string(bad_lines) +
                                         " unreadable lines ignored; the file is kept as " + copy);
}

std::string Serialize() {
  std::string text;
  for (const auto& [key, value] : values) {
    text += kTypeLetters[value.index()];
    text += ' ';
    AppendEscaped(text, key);
    text += '=';
    AppendEscaped(text, WriteValue(value));
    text += '\n';
  }
  return text;
}

bool Write(const std::string& path, const std::string& text, uint64_t save) {
  const std::lock_guard lock(save_mutex);
  // Check and write share one lock. If `Save` has written number 5 before the queued number 4
  // runs, 4 is skipped and counts as a success, since newer content is in place.
  if (save <= last_written_save) return true;
  try {
    Files::WriteAll(path, AsBytes(text), Files::Access::OwnerOnly);
    // Advances only after a success; a failed write leaves it behind, and the next `Save` tries
    // again.
    last_written_save = save;
    return true;
  } catch (const FileError& e) {
    Console::Write(ConsoleType::Error, std::string("Preferences are not saved. ") + e.what());
    return false;
  }
}

template <class T>
T Get(std::string_view key, T fallback) {
  const auto found = values.find(key);
  if (found == values.end()) return fallback;
  const T* value = std::get_if<T>(&found->second);
  return value ? *value : fallback;
}

// Raises `is_unsaved` only if something differs, so that setting an equal value again causes no
// write. Another type differs too: the int 1 replaces the float 1.
void Set(std::string_view key, Value value) {
  const auto found = values.find(key);
  if (found == values.end()) {
    values.emplace(key, std::move(value));
  } else if (found->second != value) {
    found->second = std::move(value);
  } else {
    return;
  }
  is_unsaved = true;
}

}  // namespace

bool Preferences::Has(std::string_view key) { return values.find(key) != values.end(); }

int32_t Preferences::GetInt(std::string_view key, int32_t fallback) { return Get(key, fallback); }
float Preferences::GetFloat(std::string_view key, float fallback) { return Get(key, fallback); }
std::string Preferences::GetText(std::string_view key, std::string_view fallback) {
  return Get(key, std::string(fallback));
}

void Preferences::SetInt(std::string_view key, int32_t value) { Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { Set(key, value); }
void Preferences::SetText(std::string_view key, std::string_view value) {
  Set(key, std::string(value));
}
void Preferences::Remove(std::string_view key) {
  const auto found = values.find(key);
  if (found == values.end()) return;
  values.erase(found);
  is_unsaved = true;
}

bool Preferences::Save() {
  if (is_unusable) return false;
  // Unequal numbers mean that a background write is still pending or has failed. The map is then
  // written again under a higher number, even without new changes.
  if (!is_unsaved && last_written_save == last_requested_save) return true;
  is_unsaved = false;
  return file_path.empty() || Write(file_path, Serialize(), ++last_requested_save);
}

void Preferences::Start(std::string path) {
  values.clear();
  file_path = std::move(path);
  is_unsaved = is_unusable = false;
  if (file_path.empty()) return;
  if (!Files::Exists(file_path.substr(0, file_path.rfind('/')))) {
    is_unusable = true;
    return;
  }
  try {
    Load();
  } catch (const FileError& e) {
    Console::Write(ConsoleType::Error, std::string("Preferences start empty. ") + e.what());
    is_unusable = true;
  }
}

void Preferences::FinishFrame() {
  if (!is_unsaved) return;
  is_unsaved = false;
  if (file_path.empty() || is_unusable) return;
  // The captures are evaluated on the calling thread, so the text is a snapshot that later setters
  // cannot change, and the save numbers follow the order of the frames.
  Background::Run([path = file_path, text = Serialize(), save = ++last_requested_save] {
    Write(path, text, save);
  });
}

}  // namespace Pellix::inline Platform
