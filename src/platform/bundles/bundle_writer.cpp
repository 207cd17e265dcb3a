#include "platform/bundles/bundle_writer.h"

#include <cstring>

#include "platform/bundles/bundle_format.h"

namespace Pellix::inline Platform {

Bytes BundleWriter::Write() const {
  std::string names;
  for (const auto& [name, object] : objects_) names += name;
  std::string dependencies;
  for (const std::string& bundle : dependencies_) dependencies += bundle + "\n";
  const BundleHeader header = {.EntryCount = static_cast<uint32_t>(objects_.size()),
                               .NamesSize = static_cast<uint32_t>(names.size()),
                               .DependenciesSize = static_cast<uint32_t>(dependencies.size())};

  Bytes file(header.GetNamesOffset());
  std::memcpy(file.data(), &header, sizeof header);
  file.insert(file.end(), names.begin(), names.end());
  file.insert(file.end(), dependencies.begin(), dependencies.end());
  size_t entry_offset = sizeof header;
  uint32_t name_offset = 0;
  for (const auto& [name, object] : objects_) {
    file.resize((file.size() + 15) / 16 * 16);
    const BundleEntry entry = {.Offset = file.size(),
                               .Length = object.Data.size(),
                               .NameOffset = name_offset,
                               .NameLength = static_cast<uint32_t>(name.size()),
                               .Kind = static_cast<int32_t>(object.Kind)};
    std::memcpy(file.data() + entry_offset, &entry, sizeof entry);
    entry_offset += sizeof entry;
    name_offset += entry.NameLength;
    file.insert(file.end(), object.Data.begin(), object.Data.end());
  }
  BundleFormat::Seal(file);
  return file;
}

}  // namespace Pellix::inline Platform
