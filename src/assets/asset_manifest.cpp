/*
 * Records where named assets can be loaded from and finds them again by asset name or by file
 * name. Both kinds of name are lowered when stored and when looked up, so case does not matter.
 */
#include "assets/asset_manifest.h"

#include "platform/text/text.h"

namespace Pellix {

ManifestEntry::ManifestEntry(WebAssetType type, std::string_view path, WebAssetLocation location)
    : AssetType(type), AssetLocation(location), AssetPath(path) {
  // Without a slash `rfind` returns `npos`, and adding 1 wraps to 0, so the whole path is the file
  // name.
  const size_t name_begin = path.rfind('/') + 1;
  FileName = Text::ToLower(path.substr(name_begin));
  // A bundle's "Art/Food" becomes "Art/food", with the folder unchanged; a standalone file keeps
  // its case.
  if (!IsStandalone()) AssetPath.replace(name_begin, std::string::npos, FileName);
}

bool ManifestEntry::IsInBundle() const {
  return AssetType == WebAssetType::BundledObject || AssetType == WebAssetType::BundledText ||
         AssetType == WebAssetType::BundledBinary;
}

bool ManifestEntry::IsStandalone() const {
  return AssetType == WebAssetType::StandaloneText || AssetType == WebAssetType::StandaloneBinary;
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
  const std::string wanted = Text::ToLower(file_name);
  std::vector<Entry> found;
  for (const auto& [name, entry] : entries_) {
    if (entry->FileName == wanted) found.push_back(entry);
  }
  return found;
}

}  // namespace Pellix
