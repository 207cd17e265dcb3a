#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <forward_list>
#include <string>
#include <string_view>
#include <vector>

#include "platform/system/exception.h"

namespace Pellix {

/// A JSON text can't be read, or lacks what its reader needs. The message may end with the position
/// in the document, such as "(in data[0].result.level)".
class JsonDeserializationException : public Exception {
 public:
  using Exception::Exception;
};

enum class JsonKind : uint8_t { Null, Boolean, Number, Text, Array, Object };

struct JsonNumber {
  bool IsInteger;
  int64_t Integer;
  double Real;  // Set instead of `Integer` if there is a point or an exponent.
};

/// Reads a JSON text from front to back, without building a document. It is lenient: for example,
/// commas are optional, `true`, `false` and `null` are recognised by their first letter, and text
/// after the first value is ignored. Anything unreadable throws a `JsonDeserializationException`.
class JsonTextReader {
 public:
  /// Limits nesting, since texts from other players could otherwise exhaust the stack.
  static constexpr int MAX_DEPTH = 128;

  /// The text must outlive the reader.
  explicit JsonTextReader(std::string_view text)
      : start_(text.data()), at_(start_), end_(start_ + text.size()) {}
  JsonTextReader(const JsonTextReader&) = delete;
  JsonTextReader& operator=(const JsonTextReader&) = delete;

  bool IsAtEnd() const { return at_ == end_; }

  /// The kind of the next value.
  JsonKind PeekKind();

  // Call these functions only after `PeekKind` has returned the kind in their name.

  bool ReadBoolean();
  JsonNumber ReadNumber();
  /// Valid UTF-8. The view lasts until the next text or key is read.
  std::string_view ReadText();

  // These return false and read nothing if something else comes next.

  bool TryReadNull() {
    if (PeekCharacter() != 'n') return false;
    SkipWord();
    return true;
  }
  /// Reads an integer of at most 18 digits.
  bool TryReadInteger(int64_t& value);

  // To read an object, call `BeginObject`, then `NextKey` before each value until it returns false.
  // To read an array, call `BeginArray`, then `NextElement` in the same way. `BeginObject` and
  // `BeginArray` throw if the next value is of another kind.

  void BeginObject();
  /// `key` is valid as long as the reader exists.
  bool NextKey(std::string_view& key);
  /// A faster `NextKey` for an expected key: reads it only if it comes next in exactly this form,
  /// with quotes and colon. The key must not be empty.
  bool TryNextKey(std::string_view quoted_key);
  /// Marks the current key. If a key is marked twice, the reader throws at the end of the object.
  void RefuseRepetition() { unique_keys_.push_back(steps_[depth_ - 1].Key); }

  void BeginArray();
  bool NextElement();

  /// Skips a value of any kind, and returns its text.
  std::string_view SkipValue();

  /// Throws a `JsonDeserializationException` with the message and the current position.
  [[noreturn]] void Fail(const std::string& message) const;

 private:
  /// One object or array that the reader is in.
  struct Step {
    std::string_view Key;  // Of the current member; empty in an array.
    int Elements;          // How many have begun; -1 in an object.
    size_t UniqueKeys;     // How many of `unique_keys_` belong to outer objects.
  };

  void Enter(int elements);
  void Leave();
  /// The next character that is not a blank.
  char PeekCharacter() {
    return at_ != end_ && static_cast<signed char>(*at_) > ' ' ? *at_ : PeekCharacterSlowly();
  }
  char PeekCharacterSlowly();
  char PeekAfterCommas();
  void SkipWord();
  std::string_view ReadTextByCharacter(const char* first);
  void ReadEscape();
  char32_t ReadCodeUnit();
  size_t GetPosition() const { return static_cast<size_t>(at_ - start_); }

  const char* start_;
  const char* at_;
  const char* end_;
  std::string unescaped_;
  std::forward_list<std::string> unescaped_keys_;
  int depth_ = 0;
  std::array<Step, MAX_DEPTH> steps_;
  std::vector<std::string_view> unique_keys_;
};

}  // namespace Pellix
