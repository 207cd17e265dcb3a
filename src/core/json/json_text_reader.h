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

/// A text that is not JSON or does not hold what its reader needs. The message ends with the place
/// in the document, such as "(in data[0].result.level)", unless that is the top.
class JsonDeserializationException : public Exception {
 public:
  using Exception::Exception;
};

enum class JsonKind : uint8_t { Null, Boolean, Number, Text, Array, Object };

struct JsonNumber {
  bool IsInteger;
  int64_t Integer;
  double Real;  // Counts when the number has a point or an exponent.
};

/// Takes a JSON text apart from front to back and builds nothing. It is as lenient as the backend's
/// own reader: commas are optional, words count by their first letter, and what follows the first
/// value is not looked at. Everything else that is wrong throws `JsonDeserializationException`.
class JsonTextReader {
 public:
  /// Some texts come from other players, and deeper ones would exhaust the stack.
  static constexpr int MAX_DEPTH = 128;

  /// The text must outlive the reader.
  explicit JsonTextReader(std::string_view text)
      : start_(text.data()), at_(start_), end_(start_ + text.size()) {}
  JsonTextReader(const JsonTextReader&) = delete;
  JsonTextReader& operator=(const JsonTextReader&) = delete;

  bool IsAtEnd() const { return at_ == end_; }

  /// The next value's kind. To be called before the value is read.
  JsonKind PeekKind();

  // Each takes the next value, which must be of that kind.

  bool ReadBoolean();
  JsonNumber ReadNumber();
  /// Valid UTF-8. The view lasts until the next text or key is read.
  std::string_view ReadText();

  // These return false and take nothing if something else comes.

  bool TryReadNull() {
    if (PeekCharacter() != 'n') return false;
    SkipWord();
    return true;
  }
  /// Of at most 18 digits.
  bool TryReadInteger(int64_t& value);

  // An object is `BeginObject`, then `NextKey` and the key's value until there is no next key. An
  // array is `BeginArray`, then `NextElement` and a value until there is no next element. Both
  // throw if something else comes.

  void BeginObject();
  /// The view lasts as long as the reader.
  bool NextKey(std::string_view& key);
  /// The same for a caller that knows what to expect: takes the key only if it comes next in just
  /// this form, with quotes and colon. The key is not empty.
  bool TryNextKey(std::string_view quoted_key);
  /// Makes the object fail at its end if the current key comes twice.
  void RefuseRepetition() { unique_keys_.push_back(steps_[depth_ - 1].Key); }

  void BeginArray();
  bool NextElement();

  /// Takes a value of any kind and returns it as it is written.
  std::string_view SkipValue();

  /// Throws `JsonDeserializationException` with the message and the current place.
  [[noreturn]] void Fail(const std::string& message) const;

 private:
  /// One object or array that the reader is in.
  struct Step {
    std::string_view Key;  // Empty between two.
    int Elements;          // Begun so far; -1 in an object.
    size_t UniqueKeys;     // How many of `unique_keys_` belong to those further out.
  };

  void Enter(int elements);
  void Leave();
  /// Blanks are skipped; "," as well where it may stand.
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
