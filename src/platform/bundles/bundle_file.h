#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/scenes/asset.h"
#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

/// The bytes of a bundle, checked from end to end and read in place. It never changes and may be
/// used on any thread; all views last as long as it does.
class BundleFile {
 public:
  struct Entry {
    std::string_view Name;
    AssetKind Kind;  // A newer builder may know more kinds.
    ByteView Data;
  };

  // Both read every byte, so large files belong in the background. Null if the file is missing,
  // cut off or damaged.
  static std::shared_ptr<const BundleFile> Map(const std::string& path);
  static std::shared_ptr<const BundleFile> FromBytes(Bytes bytes);

  BundleFile(const BundleFile&) = delete;
  BundleFile& operator=(const BundleFile&) = delete;
  ~BundleFile();

  /// By ascending name.
  const std::vector<Entry>& GetEntries() const { return entries_; }
  /// The index of the entry of exactly this name.
  std::optional<size_t> Find(std::string_view name) const;
  /// File names of the bundles whose objects those of this one name.
  const std::vector<std::string_view>& GetDependencies() const { return dependencies_; }
  ByteView GetBytes() const { return bytes_; }

 private:
  BundleFile() = default;

  /// False if the bytes are unsound.
  bool ReadIndex();

  Bytes owned_;
  void* mapping_ = nullptr;
  ByteView bytes_;  // One of the two.
  std::vector<Entry> entries_;
  std::unordered_map<std::string_view, size_t> indexes_;  // By name.
  std::vector<std::string_view> dependencies_;
};

}  // namespace Pellix::inline Platform
