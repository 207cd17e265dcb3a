/*
 * Lays a bundle out in memory: room for header and entries, then the names, then the aligned data.
 * Offsets, file size and index hash are known only along the way, so the entries are copied into
 * their place after the data, and the header last.
 */
#include "platform/bundle_writer.h"

#include <xxhash.h>

#include <cstring>
#include <vector>

#include "platform/bundle_format.h"

namespace Pellix::inline Platform {

// Rounds up to a multiple of 16: 168 becomes 176, and 176 stays.
static void Align(Bytes& bytes) { bytes.resize((bytes.size() + 15) / 16 * 16); }

Bytes BundleWriter::Write() const {
  std::vector<BundleEntry> entries;
  std::string names;
  for (const auto& [name, object] : objects_) {
    entries.push_back({.Offset = 0,
                       .Length = object.Data.size(),
                       .Hash = XXH3_64bits(object.Data.data(), object.Data.size()),
                       .NameOffset = static_cast<uint32_t>(names.size()),
                       .NameLength = static_cast<uint32_t>(name.size()),
                       .Kind = static_cast<int32_t>(object.Kind),
                       .Unused = 0});
    names += name;
  }

  const size_t entries_size = entries.size() * sizeof(BundleEntry);
  Bytes file(sizeof(BundleHeader) + entries_size);
  file.insert(file.end(), names.begin(), names.end());
  size_t i = 0;
  // The same order as in the loop above, so that i meets the entry of its object.
  for (const auto& [name, object] : objects_) {
    Align(file);
    entries[i++].Offset = file.size();
    file.insert(file.end(), object.Data.begin(), object.Data.end());
  }
  // Must precede the hash below, which covers the final offsets. An empty vector may give a null
  // pointer, which memcpy must not get.
  if (!entries.empty())
    std::memcpy(file.data() + sizeof(BundleHeader), entries.data(), entries_size);
  const BundleHeader header = {
      .Signature = BundleHeader::SIGNATURE,
      .Version = BundleHeader::VERSION,
      .FileSize = file.size(),
      .IndexHash = XXH3_64bits(file.data() + sizeof(BundleHeader), entries_size + names.size()),
      .EntryCount = static_cast<uint32_t>(entries.size()),
      .NamesSize = static_cast<uint32_t>(names.size())};
  std::memcpy(file.data(), &header, sizeof header);
  return file;
}

}  // namespace Pellix::inline Platform
