/*
 * Checks, seals and reads the raw layout of bundle files. `IsSound` goes from the outside in: it
 * makes sure that the index fits, compares the header and the index hash, then walks the entries
 * in order. `Seal` fills in the same hashes in the opposite order, entries first, because the
 * index hash covers them. `GetHeader` and `GetEntry` don't check bounds, so `HoldsIndex` must have
 * succeeded before they are used on unchecked bytes.
 */
#include "platform/bundles/bundle_format.h"

#include <xxhash.h>

#include <cstddef>
#include <cstring>

namespace Pellix::inline Platform {

namespace {

constexpr size_t GetEntryOffset(size_t index) {
  return sizeof(BundleHeader) + index * sizeof(BundleEntry);
}

template <class T>
T ReadAt(ByteView file, size_t offset) {
  // Copied, since a view may begin at an address that isn't aligned for `T`.
  T value;
  std::memcpy(&value, file.data() + offset, sizeof value);
  return value;
}

bool HoldsIndex(ByteView file) {
  // The size must be checked first, as `GetHeader` reads 40 bytes.
  return file.size() >= sizeof(BundleHeader) &&
         BundleFormat::GetHeader(file).GetIndexEnd() <= file.size();
}

bool HoldsData(ByteView file, const BundleEntry& entry) {
  // Subtracts rather than adds, because `Offset + Length` could wrap: with a length of `0 -
  // Offset` the sum would be 0. The first comparison keeps the subtraction from wrapping.
  return entry.Offset <= file.size() && entry.Length <= file.size() - entry.Offset;
}

uint64_t HashIndex(ByteView file, const BundleHeader& header) {
  // Starts behind the hash itself, which can't cover its own value.
  constexpr size_t kBegin = offsetof(BundleHeader, EntryCount);
  return XXH3_64bits(file.data() + kBegin, header.GetIndexEnd() - kBegin);
}

uint64_t HashData(ByteView file, const BundleEntry& entry) {
  return XXH3_64bits(file.data() + entry.Offset, entry.Length);
}

}  // namespace

uint64_t BundleHeader::GetNamesOffset() const { return GetEntryOffset(EntryCount); }

bool BundleFormat::IsSound(ByteView file) {
  if (!HoldsIndex(file)) return false;
  const BundleHeader header = GetHeader(file);
  if (header.Signature != BundleHeader::SIGNATURE || header.Version != BundleHeader::VERSION ||
      header.FileSize != file.size() || header.IndexHash != HashIndex(file, header)) {
    return false;
  }
  const std::string_view names = AsText(file.subspan(header.GetNamesOffset(), header.NamesSize));
  // Entries must not share names or data: a small file could otherwise take huge amounts of work.
  uint64_t names_end = 0;
  // Starting at the index's end keeps data from overlapping the index. Gaps are allowed, for the
  // padding.
  uint64_t data_end = header.GetIndexEnd();
  std::string_view last_name;
  for (size_t i = 0; i < header.EntryCount; i++) {
    const BundleEntry entry = GetEntry(file, i);
    if (entry.NameOffset != names_end || entry.NameLength > names.size() - names_end) return false;
    const std::string_view name = names.substr(names_end, entry.NameLength);
    // Strictly ascending, so duplicates are refused too. The first name has no predecessor and may
    // be empty.
    if (i > 0 && name <= last_name) return false;
    if (entry.Offset < data_end || !HoldsData(file, entry)) return false;
    if (entry.Hash != HashData(file, entry)) return false;
    names_end += entry.NameLength;
    data_end = entry.Offset + entry.Length;
    last_name = name;
  }
  return true;
}

void BundleFormat::Seal(std::span<uint8_t> file) {
  if (!HoldsIndex(file)) return;
  BundleHeader header = GetHeader(file);
  for (size_t i = 0; i < header.EntryCount; i++) {
    BundleEntry entry = GetEntry(file, i);
    // An entry that reaches beyond the file keeps its old hash; `IsSound` refuses it for its
    // bounds.
    if (HoldsData(file, entry)) entry.Hash = HashData(file, entry);
    std::memcpy(file.data() + GetEntryOffset(i), &entry, sizeof entry);
  }
  header.FileSize = file.size();
  header.IndexHash = HashIndex(file, header);
  std::memcpy(file.data(), &header, sizeof header);
}

BundleHeader BundleFormat::GetHeader(ByteView file) { return ReadAt<BundleHeader>(file, 0); }

BundleEntry BundleFormat::GetEntry(ByteView file, size_t index) {
  return ReadAt<BundleEntry>(file, GetEntryOffset(index));
}

}  // namespace Pellix::inline Platform
