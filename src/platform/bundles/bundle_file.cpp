/*
 * Opens a bundle from a mapped file or from bytes in memory, checks it once and then serves views
 * into those bytes. Both ways end in `ReadIndex`, which claims the file's size, has `BundleFormat`
 * check the bytes and only then builds the index. Pictures are claimed at their unpacked size
 * before they are decoded. The claims of all files share one counter, and a file's destructor
 * gives back what it has claimed.
 */
#include "platform/bundles/bundle_file.h"

#include <fcntl.h>
#include <png.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/bundles/bundle_format.h"

namespace Pellix::inline Platform {

/// The bytes of all open files that count towards `MAX_OPEN_BYTES`.
static std::atomic<int64_t> all_claimed_bytes = 0;

/// Bytes of a PNG file's unpacked pixels. Only reads the file's beginning; 0 if that is damaged.
static int64_t GetUnpackedSize(ByteView png) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, png.data(), png.size())) return 0;
  // Needed because the read is never finished, which would otherwise release libpng's state.
  png_image_free(&image);
  // Four bytes a pixel: 4096 x 4096 pixels take 64 MB. The first factor makes the product 64 bits
  // wide.
  return int64_t{4} * image.width * image.height;
}

std::shared_ptr<const BundleFile> BundleFile::Map(const std::string& path) {
  const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (descriptor < 0) return nullptr;
  struct stat status {};
  // A size of 0 makes `mmap` fail, so an empty file and a failed `fstat` both end in the null
  // below.
  const size_t size = fstat(descriptor, &status) == 0 ? static_cast<size_t>(status.st_size) : 0;
  void* mapping = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, descriptor, 0);
  // The mapping stays valid without the descriptor.
  close(descriptor);
  if (mapping == MAP_FAILED) return nullptr;

  std::shared_ptr<BundleFile> file(new BundleFile);
  // Set before `ReadIndex`, so that the destructor unmaps a refused file as well.
  file->mapping_ = mapping;
  file->bytes_ = {static_cast<const uint8_t*>(mapping), size};
  return file->ReadIndex() ? file : nullptr;
}

std::shared_ptr<const BundleFile> BundleFile::FromBytes(Bytes bytes) {
  std::shared_ptr<BundleFile> file(new BundleFile);
  file->owned_ = std::move(bytes);
  file->bytes_ = file->owned_;
  return file->ReadIndex() ? file : nullptr;
}

BundleFile::~BundleFile() {
  all_claimed_bytes -= claimed_bytes_;
  if (mapping_) munmap(mapping_, bytes_.size());
}

bool BundleFile::Claim(int64_t size) const {
  // Adds first and checks afterwards, so that two threads can't both take the last room. Reaching
  // the limit exactly is allowed.
  if ((all_claimed_bytes += size) > MAX_OPEN_BYTES) {
    all_claimed_bytes -= size;
    return false;
  }
  claimed_bytes_ += size;
  return true;
}

bool BundleFile::ReadIndex() {
  // The claim comes first, so a file that is too large is refused before its bytes are hashed.
  // Nothing below checks bounds again; it relies on `IsSound`.
  if (!Claim(static_cast<int64_t>(bytes_.size())) || !BundleFormat::IsSound(bytes_)) return false;
  const BundleHeader header = BundleFormat::GetHeader(bytes_);
  const std::string_view text = AsText(bytes_);
  for (size_t i = 0; i < header.EntryCount; i++) {
    const BundleEntry entry = BundleFormat::GetEntry(bytes_, i);
    entries_.push_back({text.substr(header.GetNamesOffset() + entry.NameOffset, entry.NameLength),
                        static_cast<AssetKind>(entry.Kind),
                        bytes_.subspan(entry.Offset, entry.Length)});
    indexes_.emplace(entries_.back().Name, i);
  }
  std::string_view lines = text.substr(header.GetDependenciesOffset(), header.DependenciesSize);
  for (size_t end = lines.find('\n'); end != std::string_view::npos; end = lines.find('\n')) {
    dependencies_.push_back(lines.substr(0, end));
    lines.remove_prefix(end + 1);
  }
  return true;
}

std::optional<size_t> BundleFile::Find(std::string_view name) const {
  const auto found = indexes_.find(name);
  return found == indexes_.end() ? std::nullopt : std::optional(found->second);
}

bool BundleFile::Entry::IsPicture() const {
  return Kind == AssetKind::Texture || Kind == AssetKind::Cubemap || Kind == AssetKind::Texture3D;
}

void BundleFile::DecodePictures() const {
  for (size_t i = 0; i < entries_.size(); i++) {
    if (!entries_[i].IsPicture()) continue;
    // Decoded outside the lock, which would otherwise block `TakePicture` on other threads for as
    // long as that takes.
    Picture picture = Decode(i);
    const std::lock_guard lock(mutex_);
    pictures_.insert_or_assign(i, std::move(picture));
  }
}

Picture BundleFile::TakePicture(size_t entry) const {
  {
    const std::lock_guard lock(mutex_);
    // Extracting hands each decoded picture out once, without a copy.
    if (auto decoded = pictures_.extract(entry)) return std::move(decoded.mapped());
  }
  return Decode(entry);
}

Picture BundleFile::Decode(size_t entry) const {
  const ByteView png = entries_[entry].Data;
  return Claim(GetUnpackedSize(png)) ? Picture::FromPng(png) : Picture();
}

}  // namespace Pellix::inline Platform
