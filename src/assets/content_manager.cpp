/*
 * Turns file paths into download URLs with the help of a manifest, which is made on the spot for a
 * plain server and otherwise obtained by a coroutine. The coroutine tries each manifest path in
 * turn, first on the disk and then on the server. Whatever the outcome, it ends by finishing
 * `loaded_`, the operation that `Load` returns. Until `manifest_` is set, lookups find nothing.
 */
#include "assets/content_manager.h"

#include "assets/file_manifest.h"
#include "assets/manifest_file_storage.h"
#include "core/logging/debug.h"
#include "core/web/awaited_fetch.h"
#include "platform/math/numbers.h"

namespace Pellix {

ContentManager::ContentManager(ContentManagerOptions options) : options_(std::move(options)) {
  if (options_.Mode == ContentManagerMode::Local) manifest_ = std::make_unique<LocalFileManifest>();
}

// Defined here because the header only declares `IFileManifest`, and `unique_ptr` needs the whole
// type to delete it.
ContentManager::~ContentManager() = default;

Operation ContentManager::Load(IWebManager& web_manager) {
  if (options_.Mode == ContentManagerMode::Local) {
    loaded_.Finish(true);
  } else {
    // `routine_` is the last member and so is destroyed first, before the fields that the
    // coroutine works on.
    routine_ = OwnedRoutine(Routines::Start(nullptr, LoadRemote(web_manager)));
  }
  return loaded_;
}

Routine ContentManager::LoadRemote(IWebManager& web_manager) {
  // The list lives in the coroutine's frame, so `path` stays valid while the fetch is awaited.
  std::vector<std::string> paths = {options_.PlatformManifestPath, options_.ManifestPath};
  std::erase(paths, "");
  for (const std::string& path : paths) {
    ReadKept(path);
    if (manifest_) break;
    AwaitedFetch fetch(web_manager, {.Url = GetUrl(path)});
    co_await fetch.Done;
    if (auto* bytes = std::get_if<Bytes>(&fetch.Asset)) {
      // An invalid manifest is no reason to try the next path: both have the same source.
      ReadFetched(path, std::move(*bytes));
      break;
    }
    if (&path != &paths.back()) {
      Debug::LogError(
          "Falling back to an unoptimal manifest due to an error requesting the file: " +
          fetch.Error);
    }
  }
  loaded_.Finish(manifest_ != nullptr);
}

void ContentManager::ReadKept(const std::string& path) {
  const std::optional<Bytes> bytes = ManifestFileStorage::Read(path, options_.ManifestVersion);
  if (!bytes) return;
  // An empty result skips the parser and is cleared like a damaged one, so that the next start
  // does not meet it again.
  if (!bytes->empty()) manifest_ = IFileManifest::Parse(*bytes);
  if (manifest_) return;
  Debug::LogError("Could not parse the cached content manifest, the data is invalid.");
  ManifestFileStorage::Clear();
}

void ContentManager::ReadFetched(const std::string& path, Bytes bytes) {
  manifest_ = IFileManifest::Parse(bytes);
  if (!manifest_) {
    return Debug::LogError("Could not parse content manifest, the data is invalid.");
  }
  // The content may have been replaced after the backend named its version.
  const std::optional<ManifestFile> whole = manifest_->Find(IFileManifest::VERSION_PATH);
  // Such a manifest stays in use for this run, but storing it under the requested version would
  // bring it back on later starts. A manifest without that entry is stored.
  if (whole && whole->Version != options_.ManifestVersion) return;
  ManifestFileStorage::Write(path, options_.ManifestVersion, std::move(bytes));
}

std::string ContentManager::GetUrl(std::string_view address) const {
  const std::string url = options_.ContentBaseUrl + std::string(address);
  const bool has_token =
      options_.Mode == ContentManagerMode::Remote && !options_.AccessToken.empty();
  return has_token ? url + "?access_token=" + options_.AccessToken : url;
}

std::optional<ContentManager::FileInfo> ContentManager::GetFileInfo(std::string_view path) const {
  if (!manifest_) return std::nullopt;
  if (const std::optional<ManifestFile> file = manifest_->Find(path)) {
    uint32_t crc = 0;
    Numbers::ParseHex(file->Crc, crc);
    return FileInfo{
        .Url = GetUrl(file->Address), .Version = file->Version, .Size = file->Size, .Crc = crc};
  }
  manifest_->ReportMissing(path);
  return std::nullopt;
}

// Unlike `GetFileInfo`, this does not report a missing file.
bool ContentManager::IsPathValid(std::string_view path) const {
  return manifest_ && manifest_->Find(path);
}

std::string ContentManager::GetFileCrc(std::string_view path) const {
  const std::optional<ManifestFile> file = manifest_ ? manifest_->Find(path) : std::nullopt;
  return file ? file->Crc : "";
}

}  // namespace Pellix
