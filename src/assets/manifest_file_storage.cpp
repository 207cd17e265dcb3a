/*
 * Caches one manifest on disk as a bundle with a single entry, whose name joins version and path,
 * so looking the entry up also checks that the stored manifest is the wanted one. Write packs the
 * bytes in the background and passes them to Store, which replaces the file under a lock. Read may
 * therefore still find the previous manifest, or none, just after Write returns.
 */
#include "assets/manifest_file_storage.h"

#include <mutex>

#include "core/logging/debug.h"
#include "platform/bundles/bundle_file.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/system/background.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"

namespace Pellix {

namespace {

constexpr const char* kFileName = "cached_manifest";

std::string GetFolder() { return Folders::GetData() + "/manifests"; }

/// The name of the only entry in the stored file, which is a bundle.
std::string GetEntryName(std::string_view path, int32_t version) {
  return Format("{0}/{1}", version, path);
}

void Store(const Bytes& file) {
  // Writes run in the background, so two may overlap.
  static std::mutex mutex;
  const std::lock_guard lock(mutex);
  Files::CreateFolder(GetFolder());
  // Anything under another name goes, so the folder holds nothing but the current file.
  for (const Files::Entry& left_over : Files::List(GetFolder())) {
    if (left_over.Name != kFileName) Files::Remove(GetFolder() + "/" + left_over.Name);
  }
  Files::WriteAll(ManifestFileStorage::GetFilePath(), file);
}

}  // namespace

std::optional<Bytes> ManifestFileStorage::Read(std::string_view path, int32_t version) {
  if (version < 1 || !Files::Exists(GetFilePath())) return std::nullopt;
  const auto file = BundleFile::Map(GetFilePath());
  if (!file) return Bytes();
  const std::optional<size_t> index = file->Find(GetEntryName(path, version));
  if (!index) return std::nullopt;
  const ByteView bytes = file->GetEntries()[*index].Data;
  // The entry is a view into the mapped file, so it is copied before the mapping ends.
  return Bytes(bytes.begin(), bytes.end());
}

void ManifestFileStorage::Write(std::string_view path, int32_t version, Bytes bytes) {
  if (version < 1) return;
  // The name is built before the task starts, since `path` is only a view and its text may be gone
  // by the time the task runs.
  Background::Run([name = GetEntryName(path, version), bytes = std::move(bytes)] {
    BundleWriter bundle;
    bundle.Add(name, bytes);
    Store(bundle.Write());
  });
}

void ManifestFileStorage::Clear() {
  try {
    Files::Remove(GetFilePath());
  } catch (const FileError& e) {
    Debug::LogError(e.what());
  }
}

std::string ManifestFileStorage::GetFilePath() { return GetFolder() + "/" + kFileName; }

}  // namespace Pellix
