#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/web/iweb_manager.h"

namespace Pellix {

/// Where a named asset can be loaded from.
struct ManifestEntry {
  ManifestEntry() = default;
  /// The file name in the path of a bundle becomes lower case.
  ManifestEntry(WebAssetType type, std::string_view path, WebAssetLocation location);

  /// Whether the asset is an object of a bundle.
  bool IsInBundle() const;
  /// Whether the asset is a file of its own, and not a bundle.
  bool IsStandalone() const;

  WebAssetType AssetType = WebAssetType::Unknown;
  WebAssetLocation AssetLocation = WebAssetLocation::Unknown;
  /// The path of the file, or of the bundle that holds the asset.
  std::string AssetPath;
  /// The last part of `AssetPath`, in lower case. An object's bundle is registered under this name.
  std::string FileName;
  /// The checksum of the shipped copy; empty if it is unknown.
  std::string Crc;
};

/// The entries by asset name, ignoring case. Downloads compare entries by pointer.
class ManifestEntryMap {
 public:
  using Entry = std::shared_ptr<ManifestEntry>;

  Entry Get(std::string_view name) const;
  void Set(std::string_view name, Entry entry);
  void Remove(std::string_view name);
  void Clear() { entries_.clear(); }
  /// All entries with this file name, in the order of asset names.
  std::vector<Entry> FindFile(std::string_view file_name) const;

 private:
  std::map<std::string, Entry, std::less<>> entries_;  // By name in lower case.
};

}  // namespace Pellix
