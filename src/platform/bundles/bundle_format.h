#pragma once

#include <cstdint>
#include <span>

#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

// A bundle file is the header, the index, and the data of the entries in their order, each at a
// multiple of 16 bytes. The index is the entries by ascending name, their names, and the file names
// of the bundles that this one needs, a line each. All numbers are little-endian, as on every
// machine that runs the game, so that a mapped file can be read in place.

struct BundleHeader {
  static constexpr uint32_t SIGNATURE = 0x444E4256;  // "VBND"
  static constexpr uint32_t VERSION = 2;

  uint32_t Signature = SIGNATURE;
  uint32_t Version = VERSION;
  uint64_t FileSize = 0;
  uint64_t IndexHash = 0;  // Of the fields below and the index.
  uint32_t EntryCount = 0;
  uint32_t NamesSize = 0;
  uint32_t DependenciesSize = 0;
  uint32_t Unused = 0;

  uint64_t GetNamesOffset() const;
  uint64_t GetDependenciesOffset() const { return GetNamesOffset() + NamesSize; }
  uint64_t GetIndexEnd() const { return GetDependenciesOffset() + DependenciesSize; }
};
static_assert(sizeof(BundleHeader) == 40);

struct BundleEntry {
  uint64_t Offset = 0;
  uint64_t Length = 0;
  uint64_t Hash = 0;        // Of the entry's data.
  uint32_t NameOffset = 0;  // From the beginning of all names.
  uint32_t NameLength = 0;
  int32_t Kind = 0;
  uint32_t Unused = 0;
};
static_assert(sizeof(BundleEntry) == 40);

struct BundleFormat {
  /// Whether the bytes are one whole bundle, with every length in bounds and every checksum right.
  static bool IsSound(ByteView file);
  /// Writes the file's size and checksums into it. Does nothing if the index is incomplete.
  static void Seal(std::span<uint8_t> file);

  // The header or entry must lie within the file.
  static BundleHeader GetHeader(ByteView file);
  static BundleEntry GetEntry(ByteView file, size_t index);
};

}  // namespace Pellix::inline Platform
