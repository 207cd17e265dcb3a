/*
 * Keeps bundles as files in one folder, named by a hash of the reduced address and by the version.
 * GetPrefix reduces the address and GetPath builds on it, so looking up, writing, touching and
 * removing a bundle all arrive at the same file. Write stores a bundle, then deletes its other
 * versions and, by time of last change, the oldest files beyond the limit. Touch renews that time,
 * so that mere use counts as well.
 */
#include "platform/bundle_cache.h"

#include <xxhash.h>

#include <algorithm>
#include <atomic>
#include <limits>

#include "platform/files.h"
#include "platform/folders.h"
#include "platform/format.h"
#include "platform/text.h"

namespace Pellix::inline Platform {

namespace {

std::atomic<int64_t> max_bytes = std::numeric_limits<int64_t>::max();

std::string GetFolder() { return Folders::GetData() + "/bundles"; }

bool IsNumber(std::string_view text) {
  return !text.empty() && std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

/// What every version of the bundle's file begins with.
std::string GetPrefix(std::string_view address) {
  if (address.find("://") != std::string_view::npos) {
    address = address.substr(0, address.find('?'));
    for (size_t end = address.rfind('/'); end != std::string_view::npos && end > 0;) {
      const size_t begin = address.rfind('/', end - 1);
      if (begin == std::string_view::npos) break;
      if (IsNumber(address.substr(begin + 1, end - begin - 1))) {
        address = address.substr(end + 1);
        break;
      }
      end = begin;
    }
  }
  const std::string key = Text::ToLower(address);
  return Format("{0:x16}-", XXH3_64bits(key.data(), key.size()));
}

}  // namespace

bool BundleCache::Has(std::string_view address, int version) {
  return Files::Exists(GetPath(address, version));
}

std::string BundleCache::GetPath(std::string_view address, int version) {
  return GetFolder() + "/" + GetPrefix(address) + std::to_string(version);
}

void BundleCache::Write(std::string_view address, int version, ByteView content) {
  Files::CreateFolder(GetFolder());
  const std::string path = GetPath(address, version);
  Files::WriteAll(path, content);
  const std::string prefix = GetPrefix(address);
  std::vector<Files::Entry> others = Files::List(GetFolder());
  std::erase_if(others, [&](const Files::Entry& file) {
    const std::string other = GetFolder() + "/" + file.Name;
    const bool is_old_version = file.Name.starts_with(prefix) && other != path;
    if (is_old_version) Files::Remove(other);
    // The new file leaves the list too, as its size is already counted from content.
    return is_old_version || other == path;
  });

  std::ranges::sort(others, std::greater(), &Files::Entry::Changed);
  auto size = static_cast<int64_t>(content.size());
  // With a limit of 350 and files of 100 bytes, the new one and the two latest make 300; the third
  // makes 400 and goes, as does everything older.
  for (const Files::Entry& file : others) {
    size += file.Size;
    if (size > max_bytes) Files::Remove(GetFolder() + "/" + file.Name);
  }
}

void BundleCache::Touch(std::string_view address, int version) {
  Files::Touch(GetPath(address, version));
}

// Removes nothing by itself; the next Write applies the limit.
void BundleCache::SetMaxBytes(int64_t bytes) { max_bytes = bytes; }

void BundleCache::Remove(std::string_view address, int version) {
  Files::Remove(GetPath(address, version));
}

int64_t BundleCache::GetSizeBytes() {
  if (!Files::Exists(GetFolder())) return 0;
  int64_t size = 0;
  for (const Files::Entry& file : Files::List(GetFolder())) size += file.Size;
  return size;
}

}  // namespace Pellix::inline Platform
