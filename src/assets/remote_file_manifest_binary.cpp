/*
 * Reads the compact manifest into flat tables and finds files by the hash of their path. Reader
 * goes through the bytes once; each path segment it stores points to its parent and carries the
 * hash of the path so far. Add then enters the file in a hash table of indexes, which Find probes
 * with the same hash. Full paths are rebuilt from the segments only to compare them when the
 * hashes agree.
 */
#include "assets/remote_file_manifest_binary.h"

#include <array>
#include <bit>

#include "core/logging/debug.h"
#include "platform/system/exception.h"
#include "platform/system/folders.h"

namespace Pellix {

namespace {

/// The limit of file systems. Without it, a small manifest could use a huge name for each file.
constexpr uint32_t kMaxSegmentLength = 255;
constexpr uint32_t kEmptyHash = 2166136261;

/// FNV-1a, continued from the hash of the folder.
uint32_t ContinueHash(uint32_t hash, std::string_view text) {
  // The cast keeps bytes from 0x80 up from being sign-extended where `char` is signed. The product
  // wraps at 32 bits, as the hash requires.
  for (const char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619;
  return hash;
}

/// Its message is the whole line for the log.
class ManifestError : public Exception {
 public:
  using Exception::Exception;
};

[[noreturn]] void Fail(const std::string& reason) {
  throw ManifestError("Failed to read SLUICEWAY manifest: " + reason);
}

}  // namespace

// Consumes the bytes front to back, so each field must be taken in the order of the layout, even
// when its value is not needed. Every read goes through TakeBytes, which throws when the input
// runs out.
class RemoteFileManifestBinary::Reader {
 public:
  Reader(ByteView bytes, RemoteFileManifestBinary& manifest) : rest_(bytes), manifest_(manifest) {}

  void Read() {
    const int version = TakeByte();
    if (version != FORMAT_VERSION) {
      throw ManifestError(Format("Unsupported manifest version {0}. Only {1} is supported.",
                                 version, int{FORMAT_VERSION}));
    }
    flags_ = TakeByte();
    manifest_.names_ = AsText(TakeBytes(TakeNumber()));
    manifest_.versions_.resize(TakeCount());
    // Braces evaluate their items from left to right, so the id is taken before the time.
    for (Version& known : manifest_.versions_) known = {TakeNumber(), TakeNumber()};
    if (flags_ & HasAncestor && TakeByte() != 0) TakeNumber();
    TakeNumber();  // Reserved.
    max_segments_ = TakeNumber();
    const size_t file_count = TakeCount();
    // Sized by the record count, which TakeCount has checked against the bytes left; the segment
    // count has no such check and serves only as a limit.
    manifest_.segments_.reserve(file_count);
    manifest_.files_.reserve(file_count);
    // A power of two lets FindSlot use a mask, and more than twice as many slots as files keeps
    // some free, so that probing ends. 3 files get 8 slots, 4 get 16, none gets 1.
    manifest_.slots_.assign(std::bit_ceil(2 * file_count + 1), NONE);
    for (size_t i = 0; i < file_count; i++) ReadRecord(i == 0 ? 0 : TakeNumber());
  }

 private:
  // Keeps the first `shared_depth` segments of the last path and appends the new ones. After
  // "a/b/c", a depth of 2 and the one segment "d" give "a/b/d".
  void ReadRecord(size_t shared_depth) {
    if (shared_depth > depth_) Fail("A path shares more than the last one has");
    depth_ = shared_depth;
    for (uint32_t left = TakeNumber(); left > 0; left--) ReadSegment();

    File file{.Segment = NONE, .Version = TakeNumber(), .Crc = 0, .Size = 0};
    if (file.Version >= manifest_.versions_.size()) Fail("A file has an unknown version");
    if (flags_ & HasMd5) TakeBytes(16);
    if (flags_ & HasCrc) {
      for (const uint8_t byte : TakeBytes(4)) file.Crc = file.Crc << 8 | byte;
    }
    // May be written with up to 64 bits, but only the low 32 are kept.
    if (flags_ & HasSize) file.Size = TakeNumber(64);
    if (depth_ == shared_depth) return;  // The record adds no path.
    file.Segment = path_[depth_ - 1];
    manifest_.Add(file);
  }

  void ReadSegment() {
    const std::string_view names = manifest_.names_;
    const uint32_t start = TakeNumber();
    if (start > names.size()) {
      throw ManifestError(Format("SLUICEWAY manifest has invalid string index {0} for length {1}",
                                 static_cast<int32_t>(start), names.size()));
    }
    const uint32_t length = TakeNumber();
    // As `start` is at most the size of the names, the subtraction cannot wrap.
    if (length > names.size() - start || length > kMaxSegmentLength) {
      throw ManifestError(
          Format("SLUICEWAY manifest has invalid string count {0} at index {1} for length {2}",
                 static_cast<int32_t>(length), start, names.size()));
    }
    std::vector<PathSegment>& segments = manifest_.segments_;
    if (segments.size() == max_segments_) Fail("There are more segments than it says");
    if (depth_ == MAX_PATH_SEGMENT_DEPTH) Fail("A path is too deep");
    const std::string_view name = names.substr(start, length);
    if (Folders::LeadsOutside(name)) Fail("A path leads out of its folder");

    const uint32_t parent = depth_ == 0 ? NONE : path_[depth_ - 1];
    // The slash is hashed only between segments, so the result equals the hash of the whole text
    // "a/b", which Find computes in one go.
    const uint32_t hash = parent == NONE ? kEmptyHash : ContinueHash(segments[parent].Hash, "/");
    path_[depth_++] = static_cast<uint32_t>(segments.size());
    segments.push_back({parent, start, length, ContinueHash(hash, name)});
  }

  ByteView TakeBytes(size_t count) {
    if (count > rest_.size()) Fail("It ends too early");
    const ByteView taken = rest_.first(count);
    rest_ = rest_.subspan(count);
    return taken;
  }
  uint8_t TakeByte() { return TakeBytes(1)[0]; }

  /// The low 32 bits of a number with up to `bits` bits.
  uint32_t TakeNumber(int bits = 32) {
    uint64_t number = 0;
    // At most 5 bytes for 32 bits and 10 for 64; if the last of them still announces another, the
    // number is malformed.
    for (int shift = 0; shift < bits; shift += 7) {
      const uint8_t byte = TakeByte();
      number |= static_cast<uint64_t>(byte & 0x7F) << shift;
      if (byte < 0x80) return static_cast<uint32_t>(number);
    }
    Fail(Format("Malformed {0}-bit value", bits));
  }

  /// A count of items that take at least two bytes each.
  size_t TakeCount() {
    // Checked before anything is allocated, so a short input cannot ask for huge tables. A version
    // is two numbers, and a record has at least a segment count and a version index.
    const size_t count = TakeNumber();
    if (count > rest_.size() / 2) Fail("It ends too early");
    return count;
  }

  ByteView rest_;
  RemoteFileManifestBinary& manifest_;
  int flags_ = 0;
  size_t max_segments_ = 0;
  std::array<uint32_t, MAX_PATH_SEGMENT_DEPTH> path_{};  // The segments of the last record.
  size_t depth_ = 0;
};

std::unique_ptr<RemoteFileManifestBinary> RemoteFileManifestBinary::Parse(ByteView bytes) {
  auto manifest = std::make_unique<RemoteFileManifestBinary>();
  try {
    Reader(bytes, *manifest).Read();
  } catch (const ManifestError& e) {
    Debug::LogError(e.what());
    return nullptr;
  }
  return manifest;
}

// Linear probing from the hash's low bits. The full hash is compared first, since building the
// path costs allocations, and `is_wanted` then settles collisions. An unparsed manifest has one
// free slot, so the search ends there at once.
size_t RemoteFileManifestBinary::FindSlot(uint32_t hash, const auto& is_wanted) const {
  const size_t mask = slots_.size() - 1;
  for (size_t slot = hash & mask;; slot = (slot + 1) & mask) {
    if (slots_[slot] == NONE) return slot;
    const uint32_t segment = files_[slots_[slot]].Segment;
    if (segments_[segment].Hash == hash && is_wanted(GetPath(segment))) return slot;
  }
}

void RemoteFileManifestBinary::Add(const File& file) {
  const size_t slot = FindSlot(segments_[file.Segment].Hash, [&](const std::string& known) {
    return known == GetPath(file.Segment);
  });
  if (slots_[slot] != NONE) return;
  // Slots hold indexes into `files_`, so the index is taken before the file is appended.
  slots_[slot] = static_cast<uint32_t>(files_.size());
  files_.push_back(file);
}

std::optional<ManifestFile> RemoteFileManifestBinary::Find(std::string_view path) const {
  const size_t slot = FindSlot(ContinueHash(kEmptyHash, path),
                               [&](const std::string& known) { return known == path; });
  if (slots_[slot] == NONE) return std::nullopt;
  const File& file = files_[slots_[slot]];
  const Version& version = versions_[file.Version];
  // Padded to ten digits, enough for any 32-bit number: time 12 and path "a/b" give
  // "0000000012/a/b".
  return ManifestFile{.Address = Format("{0:0000000000}/{1}", version.Timestamp, path),
                      .Version = static_cast<int32_t>(version.Id),
                      .Size = static_cast<int32_t>(file.Size),
                      .Crc = Format("{0:X8}", file.Crc)};
}

// Recurses to the top folder, at most MAX_PATH_SEGMENT_DEPTH levels, as a parent is always stored
// before its children.
std::string RemoteFileManifestBinary::GetPath(uint32_t segment) const {
  const auto& [parent, start, length, hash] = segments_[segment];
  return (parent == NONE ? "" : GetPath(parent) + "/") + names_.substr(start, length);
}

}  // namespace Pellix
