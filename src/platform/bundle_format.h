#pragma once

#include <cstdint>

namespace Pellix::inline Platform {

// A bundle file is the header, the entries by ascending name, the names, and the data, each entry's
// at a multiple of 16 bytes. All numbers are little-endian, as on every machine that runs the game,
// so that a mapped file can be read in place.

struct BundleHeader {
  static constexpr uint32_t SIGNATURE = 0x444E4256;  // "VBND"
  static constexpr uint32_t VERSION = 1;

  uint32_t Signature;
  uint32_t Version;
  uint64_t FileSize;
  uint64_t IndexHash;  // XXH3 over entries and names.
  uint32_t EntryCount;
  uint32_t NamesSize;
};
static_assert(sizeof(BundleHeader) == 32);

struct BundleEntry {
  uint64_t Offset;
  uint64_t Length;
  uint64_t Hash;  // XXH3 over the data.
  uint32_t NameOffset;
  uint32_t NameLength;
  int32_t Kind;
  uint32_t Unused;
};
static_assert(sizeof(BundleEntry) == 40);

}  // namespace Pellix::inline Platform
