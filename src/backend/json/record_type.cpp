/*
 * Reads and writes any record by walking its table of members, each with a key, an offset and two
 * functions. `Read` first tries the key after the last one it matched and falls back to a search
 * by `Find`, so keys in the written order cost no search.
 */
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
  // Keys mostly come in the order in which they are written.
  size_t expected = 0;
  while (true) {
    size_t index = expected;
    if (expected == members_.size() || !reader.TryNextKey(members_[expected].QuotedKey)) {
      std::string_view key;
      if (!reader.NextKey(key)) return;
      index = Find(key);
    }
    if (index == members_.size()) {
      reader.RefuseRepetition();
      reader.SkipValue();
      continue;
    }
    const uint64_t bit = uint64_t{1} << index;
    if (seen & bit) reader.Fail("The key comes twice.");
    seen |= bit;
    expected = index + 1;
    // Comes after the bit is set, so a key with null followed by the same key with a value still
    // counts as repeated.
    if (reader.TryReadNull()) continue;
    const Member& member = members_[index];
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
    // Drops the opening quote, the closing quote and the colon: `"cs":` has 5 characters, so 2 are
    // taken from position 1.
    if (quoted.substr(1, quoted.size() - 3) == key) break;
    index++;
  }
  return index;
}

}  // namespace Corvane::Tarvo::inline Json
