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

/// The text is not JSON, or lacks what its reader needs. The message ends with the position in the
/// document, such as "(in data[0].result.level)", unless that is the top.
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

/// Reads a JSON text from front to back, without building a document. It is as lenient as the
/// backend's own reader: for example, commas are optional, `true`, `false` and `null` are
/// recognised by their first letter, and text after the first value is ignored. Anything unreadable
/// throws a `JsonDeserializationException`.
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

  /// The kind of the next value. Must be called before the value is read.
  JsonKind PeekKind();

  // Each function reads the next value, which must be of the kind that its name says.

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

  // An object is `BeginObject`, then `NextKey` and the key's value until there is no next key. An
  // array is `BeginArray`, then `NextElement` and a value until there is no next element.
  // Beginning one throws if the next value is of another kind.

  void BeginObject();
  /// `key` is valid as long as the reader exists.
  bool NextKey(std::string_view& key);
  /// A faster `NextKey` for an expected key: reads it only if it comes next in exactly this form,
  /// with quotes and colon. The key must not be empty.
  bool TryNextKey(std::string_view quoted_key);
  /// Makes the reader throw at the end of the object if the current key comes twice.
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
    std::string_view Key;  // Empty between two members.
    int Elements;          // Begun so far; -1 in an object.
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
