#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

namespace Corvane::Tarvo::inline Json {

/// Builds a JSON text without white space, in the exact form over which the backend computes its
/// checksum.
class JsonWriter {
 public:
  struct Options {
    /// The size of the first buffer, in bytes. A longer text needs further allocations.
    size_t ExpectedSize = 256;
    /// False only for texts that are read again at once and never sent.
    bool RoundsReals = true;
  };

  JsonWriter() : JsonWriter(Options()) {}
  explicit JsonWriter(const Options& options);
  JsonWriter(const JsonWriter&) = delete;
  JsonWriter& operator=(const JsonWriter&) = delete;

  void WriteNull() { Write("null"); }
  void WriteBoolean(bool value) { Write(value ? "true" : "false"); }
  void WriteInteger(int64_t value);
  // Rounds to one decimal if `RoundsReals`, halves away from zero. Infinity and NaN become 0.
  void WriteReal(float value);
  void WriteReal(double value);
  /// Writes the text in quotes and escaped.
  void WriteText(std::string_view value);

  void BeginObject() { Write("{"); }
  /// Slashes aren't escaped in a key.
  void WriteKey(std::string_view key);
  /// Writes a key that already has its quotes and colon.
  void WriteQuotedKey(std::string_view key) {
    Separate('{');
    Write(key);
  }
  void EndObject() { Write("}"); }

  void BeginArray() { Write("["); }
  /// Must be called before each element.
  void NextElement() { Separate('['); }
  void EndArray() { Write("]"); }

  /// Moves the text out; the writer must not be used afterwards.
  std::string TakeText();

 private:
  void Write(std::string_view json) {
    MakeRoom(json.size());
    std::memcpy(at_, json.data(), json.size());
    at_ += json.size();
  }
  /// Writes a comma, unless the container has just begun.
  void Separate(char opening) {
    if (at_[-1] != opening) Write(",");
  }
  void MakeRoom(size_t size) {
    if (static_cast<size_t>(end_ - at_) < size) Grow(size);
  }
  void Grow(size_t size);
  void WriteAllDigits(double value);
  size_t GetSize() const { return static_cast<size_t>(at_ - buffer_.data()); }

  std::string buffer_;
  char* at_;
  char* end_;
  bool rounds_reals_;
};

}  // namespace Corvane::Tarvo::inline Json
