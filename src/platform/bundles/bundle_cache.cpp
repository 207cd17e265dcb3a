#include "platform/bundles/bundle_cache.h"

#include <xxhash.h>

#include <algorithm>
#include <atomic>
#include <limits>
#include <mutex>

#include "platform/bundles/bundle_file.h"
#include "platform/bundles/bundle_format.h"
#include "platform/system/console.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "platform/text/format.h"
#include "platform/text/text.h"

namespace Pellix::inline Platform {

namespace {

constexpr int64_t kNoLimit = std::numeric_limits<int64_t>::max();

// One change at a time: two writers must not count on the same free space.
std::mutex change_mutex;
std::atomic<int64_t> max_bytes = kNoLimit;
std::atomic<bool> is_writable = true;

std::string GetFolder() { return Folders::GetData() + "/bundles"; }

std::vector<Files::Entry> ListFiles() {
  return Files::Exists(GetFolder()) ? Files::List(GetFolder()) : std::vector<Files::Entry>();
}

/// The part after the last folder whose name is a number or, without such a folder, the whole
/// address; in both cases without the query.
std::string_view GetRelativePath(std::string_view address) {
  address = address.substr(0, address.find('?'));
  for (size_t end = address.rfind('/'); end != address.npos && end > 0;) {
    const size_t begin = address.rfind('/', end - 1);
    const std::string_view folder = address.substr(begin + 1, end - begin - 1);
    const bool is_number = folder.find_first_not_of("0123456789") == folder.npos;
    if (is_number && !folder.empty()) return address.substr(end + 1);
    end = begin;
  }
  return address;
}

/// The beginning of the cached file's name, the same for all versions. A hash, so that no text from
/// outside gets into paths.
std::string GetPrefix(std::string_view address) {
  const std::string name = Text::ToLower(GetRelativePath(address));
  return Format("{0:x16}-", XXH3_64bits(name.data(), name.size()));
}

/// The result of `change`, or false on a disk error.
bool Change(const auto& change) {
  const std::lock_guard lock(change_mutex);
  try {
    return change();
  } catch (const FileError& e) {
    Console::Write(ConsoleType::Warning, e.what());
    return false;
  }
}

/// Keeps the most recently used files, up to `room` bytes. Removes incomplete files and, unless
/// `replaced` is empty, those whose names begin with it.
void Trim(int64_t room, std::string_view replaced = {}) {
  std::vector<Files::Entry> files = ListFiles();
  std::ranges::sort(files, std::greater(), &Files::Entry::Changed);
  for (const Files::Entry& file : files) {
    // Only incomplete files have an extension, and this process is writing none now.
    const bool is_waste = file.Name.find('.') != std::string::npos ||
                          (!replaced.empty() && file.Name.starts_with(replaced));
    if (!is_waste) room -= file.Size;
    if (is_waste || room < 0) Files::Remove(GetFolder() + "/" + file.Name);
  }
}

}  // namespace

bool BundleCache::Has(std::string_view address, int version) {
  return Files::Exists(GetPath(address, version));
}

std::shared_ptr<const BundleFile> BundleCache::Open(std::string_view address, int version) {
  const std::string path = GetPath(address, version);
  Files::Touch(path);
  if (auto file = BundleFile::Map(path)) return file;
  // Only checked after `Map`: another thread may remove the file at any time.
  if (!Files::Exists(path)) return nullptr;
  Change([&] {
    // `Map` also refuses an intact file that would exceed `MAX_OPEN_BYTES`.
    if (BundleFormat::IsSound(Files::ReadAll(path))) return true;
    Console::Write(ConsoleType::Warning, "Damaged in the cache: " + path);
    Files::Remove(path);
    return true;
  });
  return nullptr;
}

bool BundleCache::Write(std::string_view address, int version, ByteView content) {
  return is_writable = Change([&] {
           const auto size = static_cast<int64_t>(content.size());
           if (size > max_bytes) return false;
           Trim(max_bytes - size, GetPrefix(address));
           Files::CreateFolder(GetFolder());
           Files::WriteAll(GetPath(address, version), content);
           return true;
         });
}

bool BundleCache::IsWritable() { return is_writable; }

void BundleCache::SetMaxBytes(int64_t bytes) {
  Change([&] {
    max_bytes = bytes;
    Trim(max_bytes);
    return true;
  });
}

int64_t BundleCache::GetSizeBytes() {
  int64_t size = 0;
  try {
    for (const Files::Entry& file : ListFiles()) size += file.Size;
  } catch (const FileError& e) {
    Console::Write(ConsoleType::Warning, e.what());
  }
  return size;
}

bool BundleCache::HasRoomFor(int64_t bytes) { return bytes <= max_bytes - GetSizeBytes(); }

std::string BundleCache::GetPath(std::string_view address, int version) {
  return GetFolder() + "/" + GetPrefix(address) + std::to_string(version);
}

void BundleCache::Stop() {
  max_bytes = kNoLimit;
  is_writable = true;
}

}  // namespace Pellix::inline Platform
