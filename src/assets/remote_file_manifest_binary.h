#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "assets/file_manifest.h"

namespace Pellix {

/// The manifest in its compact form, for many files and a quick start: it keeps no text for each
/// path. Paths are found only as they are spelt. All numbers but the CRC are unsigned LEB128.
///
///     file:   version byte, flags byte, length and bytes of all names, count and (id, time) of the
///             versions, [ancestor], a reserved number, segment count, record count, records
///     record: segments shared with the record before (not in the first), count and (start,
///             length) of further segments, index of the version, [MD5], [CRC], [size]
class RemoteFileManifestBinary final : public IFileManifest {
 public:
  static constexpr uint8_t FORMAT_VERSION = 2;
  static constexpr size_t MAX_PATH_SEGMENT_DEPTH = 32;
  /// Tells which optional fields the file has.
  enum Flags : uint8_t { HasAncestor = 1, HasMd5 = 2, HasCrc = 4, HasSize = 8 };

  /// Null, with the reason in the log, if the file is invalid.
  static std::unique_ptr<RemoteFileManifestBinary> Parse(ByteView bytes);

  std::optional<ManifestFile> Find(std::string_view path) const override;

 private:
  class Reader;

  static constexpr uint32_t NONE = ~uint32_t{0};

  /// The name of a folder or file.
  struct PathSegment {
    uint32_t Parent;  // `NONE` at the top.
    uint32_t Start;   // In `names_`.
    uint32_t Length;
    uint32_t Hash;  // Of the whole path down to here.
  };
  struct Version {
    uint32_t Id;
    uint32_t Timestamp;  // The first part of the file's address.
  };
  struct File {
    uint32_t Segment;
    uint32_t Version;
    uint32_t Crc;
    uint32_t Size;
  };

  /// Ignores a file whose path is already known.
  void Add(const File& file);
  /// The slot of the file with this hash that `is_wanted` accepts, or else a free one for it.
  size_t FindSlot(uint32_t hash, const auto& is_wanted) const;
  std::string GetPath(uint32_t segment) const;

  std::string names_;
  std::vector<PathSegment> segments_;
  std::vector<Version> versions_;
  std::vector<File> files_;
  std::vector<uint32_t> slots_ = {NONE};  // A hash table of `files_`, at most half full.
};

}  // namespace Pellix
