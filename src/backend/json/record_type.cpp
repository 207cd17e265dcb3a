#include "backend/json/record_type.h"

#include <cassert>
#include <cstdint>

#include "backend/json/json_reader.h"
#include "backend/json/json_writer.h"

namespace Corvane::Tarvo::inline Json {

RecordType::RecordType(std::vector<Member> members) : members_(std::move(members)) {
  assert(members_.size() <= 64);  // `Read` has a bit for each.
}

void RecordType::Read(JsonReader& reader, void* record) const {
  reader.BeginObject();
  uint64_t seen = 0;
  // Keys mostly come in the order in which they are quoted.
  for (size_t next = 0;; next++) {
    if (next == members_.size() || !reader.TryNextKey(members_[next].QuotedKey)) {
      std::string_view key;
      if (!reader.NextKey(key)) return;
      next = Find(key);
      if (next == members_.size()) {
        reader.RefuseRepetition();
        reader.SkipValue();
        continue;
      }
    }
    const uint64_t bit = uint64_t{1} << next;
    if (seen & bit) reader.Fail("The key comes twice.");
    seen |= bit;
    if (reader.PeekKind() == JsonKind::Null) {
      reader.ReadNull();
      continue;
    }
    const Member& member = members_[next];
    member.Read(reader, static_cast<char*>(record) + member.Offset);
  }
}

void RecordType::Write(JsonWriter& writer, const void* record) const {
  writer.BeginObject();
  for (const Member& member : members_) {
    writer.WriteQuotedKey(member.QuotedKey);
    member.Write(writer, static_cast<const char*>(record) + member.Offset);
  }
  writer.EndObject();
}

size_t RecordType::Find(std::string_view key) const {
  size_t index = 0;
  while (index < members_.size()) {
    const std::string_view quoted = members_[index].QuotedKey;
    if (quoted.substr(1, quoted.size() - 3) == key) break;
    index++;
  }
  return index;
}

}  // namespace Corvane::Tarvo::inline Json
