/*
 * Lays out a bundle as its header, a table of entries, the joined names, the dependencies and then
 * the objects' data. The table's place is set aside first and filled while the data is appended,
 * since an object's offset is known only then. Map and set are sorted, which makes the bytes
 * independent of the order of adding.
 */
#include "platform/bundles/bundle_writer.h"

#include <cstring>

#include "platform/bundles/bundle_format.h"

namespace Pellix::inline Platform {

Bytes BundleWriter::Write() const {
  constexpr size_t kAlignment = 16;
  std::string names;
  size_t size = 0;
  for (const auto& [name, object] : objects_) {
    names += name;
    // Counts 16 bytes of padding for each object, though at most 15 are needed, so that the
    // reserved memory is enough for all the data.
    size += object.Data.size() + kAlignment;
  }
  std::string dependencies;
  for (const std::string& bundle : dependencies_) dependencies += bundle + "\n";
  const BundleHeader header = {.EntryCount = static_cast<uint32_t>(objects_.size()),
                               .NamesSize = static_cast<uint32_t>(names.size()),
                               .DependenciesSize = static_cast<uint32_t>(dependencies.size())};

  Bytes file(header.GetNamesOffset());
  file.reserve(file.size() + names.size() + dependencies.size() + size);
  std::memcpy(file.data(), &header, sizeof header);
  file.insert(file.end(), names.begin(), names.end());
  file.insert(file.end(), dependencies.begin(), dependencies.end());
  size_t entry_offset = sizeof header;
  uint32_t name_offset = 0;
  for (const auto& [name, object] : objects_) {
    // Rounds up to a multiple of 16: a size of 100 becomes 115 / 16 * 16 = 112, and 112 stays 112.
    file.resize((file.size() + kAlignment - 1) / kAlignment * kAlignment);
    const BundleEntry entry = {.Offset = file.size(),
                               .Length = object.Data.size(),
                               .NameOffset = name_offset,
                               .NameLength = static_cast<uint32_t>(name.size()),
                               .Kind = static_cast<int32_t>(object.Kind)};
    std::memcpy(file.data() + entry_offset, &entry, sizeof entry);
    entry_offset += sizeof entry;
    // The names are joined without separators, so a reader can tell them apart only by offset and
    // length.
    name_offset += entry.NameLength;
    file.insert(file.end(), object.Data.begin(), object.Data.end());
  }
  BundleFormat::Seal(file);
  return file;
}

}  // namespace Pellix::inline Platform
