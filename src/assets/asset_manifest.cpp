#include "assets/asset_manifest.h"

#include "platform/exception.h"
#include "platform/format.h"
#include "platform/text.h"

namespace Pellix {

bool ManifestEntry::IsInBundle() const {
  switch (AssetType) {
    case WebAssetType::BundledObject:
    case WebAssetType::BundledText:
    case WebAssetType::BundledBinary:
      return true;
    case WebAssetType::Bundle:
    case WebAssetType::StandaloneText:
    case WebAssetType::StandaloneBinary:
      return false;
    case WebAssetType::Unknown:
      break;
  }
  throw ArgumentException(Format(
      "Unknown asset type {0} for determining whether {1} is in a bundle", AssetType, AssetPath));
}

ManifestEntryMap::Entry ManifestEntryMap::Get(std::string_view name) const {
  const auto found = entries_.find(Text::ToLower(name));
  return found == entries_.end() ? nullptr : found->second;
}
void ManifestEntryMap::Set(std::string_view name, Entry entry) {
  entries_.insert_or_assign(Text::ToLower(name), std::move(entry));
}
void ManifestEntryMap::Remove(std::string_view name) { entries_.erase(Text::ToLower(name)); }

std::vector<ManifestEntryMap::Entry> ManifestEntryMap::FindFile(std::string_view file_name) const {
  std::vector<Entry> found;
  for (const auto& [name, entry] : entries_) {
    if (Text::EqualsIgnoreCase(entry->FileName, file_name)) found.push_back(entry);
  }
  return found;
}

}  // namespace Pellix
