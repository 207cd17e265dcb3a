#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/web/iweb_manager.h"

namespace Pellix {

/// Where a named asset is to be had.
struct ManifestEntry {
  ManifestEntry() = default;
  /// The file name in the path of a bundle becomes lower case.
  ManifestEntry(WebAssetType type, std::string_view path, WebAssetLocation location);

  /// Whether the asset is an object of a bundle.
  bool IsInBundle() const;
  /// Whether it is a file of its own, but no bundle.
  bool IsStandalone() const;

  WebAssetType AssetType = WebAssetType::Unknown;
  WebAssetLocation AssetLocation = WebAssetLocation::Unknown;
  /// Of the file, or of the bundle that holds the asset.
  std::string AssetPath;
  /// Its last part in lower case; a bundle bears it as its name.
  std::string FileName;
  /// Of the copy that the program ships with; empty if there is none.
  std::string Crc;
};

/// Asset names, whatever their case. Whoever holds an entry may compare it by address.
class ManifestEntryMap {
 public:
  using Entry = std::shared_ptr<ManifestEntry>;

  Entry Get(std::string_view name) const;
  void Set(std::string_view name, Entry entry);
  void Remove(std::string_view name);
  void Clear() { entries_.clear(); }
  /// Of that file name, in the order of asset names.
  std::vector<Entry> FindFile(std::string_view file_name) const;

 private:
  std::map<std::string, Entry, std::less<>> entries_;  // By name in lower case.
};

}  // namespace Pellix
