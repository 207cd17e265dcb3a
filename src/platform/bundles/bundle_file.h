#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/rendering/picture.h"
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

    /// Of a texture of any shape.
    bool IsPicture() const;
  };

  /// Limits the size of all open files together, with their pictures unpacked. A few compressed
  /// bytes of an untrusted host could otherwise fill the memory. The game's own have 160 MB.
  static constexpr int64_t MAX_OPEN_BYTES = 512 << 20;

  // Both read every byte, so large files belong in the background. Null if the file is missing,
  // cut off or damaged, or if there is no room for it.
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

  /// Takes long, so that it belongs in the background, and makes `TakePicture` quick.
  void DecodePictures() const;
  /// That of a texture. It is decoded only now unless it lies ready, which it does once. Empty if
  /// it is damaged, or there is no room for it.
  Picture TakePicture(size_t entry) const;

 private:
  BundleFile() = default;

  /// False if the bytes are unsound.
  bool ReadIndex();
  Picture Decode(size_t entry) const;
  /// Reserves memory until the file is closed. False if there is no room for it.
  bool Claim(int64_t size) const;

  Bytes owned_;
  void* mapping_ = nullptr;
  ByteView bytes_;  // One of the two.
  std::vector<Entry> entries_;
  std::unordered_map<std::string_view, size_t> indexes_;  // By name.
  std::vector<std::string_view> dependencies_;
  mutable std::mutex mutex_;
  mutable std::map<size_t, Picture> pictures_;  // Decoded, by entry.
  mutable std::atomic<int64_t> claimed_bytes_ = 0;
};

}  // namespace Pellix::inline Platform
