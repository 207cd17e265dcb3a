#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "backend/json/record.h"

namespace Corvane::Tarvo::inline Json {

class JsonReader;
class JsonWriter;

template <class T>
concept Record = requires {
  T::JSON_MEMBERS;
};

/// A `JSON_RECORD` as a table, so that one piece of code reads and writes all records.
class RecordType {
 public:
  struct Member {
    std::string QuotedKey;  // With its colon.
    std::ptrdiff_t Offset;  // From the record to what the functions take.
    void (*Read)(JsonReader& reader, void* value);
    void (*Write)(JsonWriter& writer, const void* value);
  };

  explicit RecordType(std::vector<Member> members);
  template <Record T>
  static const RecordType& Of();

  /// Reads an object into a new record. Keys that it does not know are ignored, and so are those
  /// whose value is null.
  void Read(JsonReader& reader, void* record) const;
  void Write(JsonWriter& writer, const void* record) const;

 private:
  size_t Find(std::string_view key) const;

  std::vector<Member> members_;
};

}  // namespace Corvane::Tarvo::inline Json
