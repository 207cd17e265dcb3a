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

/// The checked bytes of a bundle, read in place. They never change and may be used on any thread;
/// all views are valid for as long as this object exists.
class BundleFile {
 public:
  struct Entry {
    std::string_view Name;
    AssetKind Kind;  // May be unknown, if a newer builder has written the file.
    ByteView Data;

    /// Whether it is a texture (flat, cube or 3D); all of them are stored as PNG files.
    bool IsPicture() const;
  };

  /// Limits the size of all open files together, with their pictures unpacked. A few compressed
  /// bytes of an untrusted host could otherwise fill the memory. The game's own files take less
  /// than a third of that.
  static constexpr int64_t MAX_OPEN_BYTES = 512 << 20;

  // `Map` and `FromBytes` read every byte, so large files belong in the background. Null if the
  // file is missing, cut off or damaged, or would exceed `MAX_OPEN_BYTES`.
  static std::shared_ptr<const BundleFile> Map(const std::string& path);
  static std::shared_ptr<const BundleFile> FromBytes(Bytes bytes);

  BundleFile(const BundleFile&) = delete;
  BundleFile& operator=(const BundleFile&) = delete;
  ~BundleFile();

  /// By ascending name.
  const std::vector<Entry>& GetEntries() const { return entries_; }
  /// The index of the entry of exactly this name.
  std::optional<size_t> Find(std::string_view name) const;
  /// File names of the bundles to whose objects this one refers.
  const std::vector<std::string_view>& GetDependencies() const { return dependencies_; }
  ByteView GetBytes() const { return bytes_; }

  /// Decodes all textures for `TakePicture`. Slow, so it belongs in the background.
  void DecodePictures() const;
  /// The picture of a texture. Decodes it now, except for the first call after `DecodePictures`.
  /// Empty if it is damaged or would exceed `MAX_OPEN_BYTES`.
  Picture TakePicture(size_t entry) const;

 private:
  BundleFile() = default;

  /// False if the bytes aren't a valid bundle, or would exceed `MAX_OPEN_BYTES`.
  bool ReadIndex();
  Picture Decode(size_t entry) const;
  /// Counts `size` until the file is closed; false if that would exceed `MAX_OPEN_BYTES`.
  bool Claim(int64_t size) const;

  Bytes owned_;
  void* mapping_ = nullptr;
  ByteView bytes_;  // Those of `owned_` or `mapping_`.
  std::vector<Entry> entries_;
  std::unordered_map<std::string_view, size_t> indexes_;  // By name.
  std::vector<std::string_view> dependencies_;
  mutable std::mutex mutex_;
  mutable std::map<size_t, Picture> pictures_;  // Decoded but not yet taken, by entry.
  mutable std::atomic<int64_t> claimed_bytes_ = 0;
};

}  // namespace Pellix::inline Platform
