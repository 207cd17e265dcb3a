#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

namespace Corvane::Tarvo::inline Json {

/// Puts a JSON text together, without blanks and in the exact form over which the backend computes
/// its checksum.
class JsonWriter {
 public:
  JsonWriter();
  JsonWriter(const JsonWriter&) = delete;
  JsonWriter& operator=(const JsonWriter&) = delete;
  ~JsonWriter();

  void WriteNull() { Write("null"); }
  void WriteBoolean(bool value) { Write(value ? "true" : "false"); }
  void WriteInteger(int64_t value);
  // One digit after the point, halves away from zero; what is not finite counts as 0.
  void WriteReal(float value);
  void WriteReal(double value);
  /// In quotes and escaped.
  void WriteText(std::string_view value);

  void BeginObject() { Write("{"); }
  /// Keys are never escaped.
  void WriteKey(std::string_view key);
  /// The same for a key that has its quotes and colon.
  void WriteQuotedKey(std::string_view key) {
    Separate('{');
    Write(key);
  }
  void EndObject() { Write("}"); }

  void BeginArray() { Write("["); }
  /// Stands before each element.
  void NextElement() { Separate('['); }
  void EndArray() { Write("]"); }

  /// JSON that is ready.
  void Write(std::string_view json) {
    MakeRoom(json.size());
    std::memcpy(at_, json.data(), json.size());
    at_ += json.size();
  }

  std::string GetText() const { return buffer_.substr(0, GetSize()); }

 private:
  /// A comma, unless the container has just begun.
  void Separate(char opening) {
    if (at_[-1] != opening) Write(",");
  }
  void MakeRoom(size_t size) {
    if (static_cast<size_t>(end_ - at_) < size) Grow(size);
  }
  void Grow(size_t size);
  size_t GetSize() const { return static_cast<size_t>(at_ - buffer_.data()); }

  std::string buffer_;
  char* at_;
  char* end_;
};

}  // namespace Corvane::Tarvo::inline Json
