#include "assets/content_manager.h"

#include "core/logging/debug.h"
#include "core/web/awaited_fetch.h"
#include "platform/background.h"
#include "platform/bundle.h"
#include "platform/bundle_cache.h"
#include "platform/bundle_writer.h"
#include "platform/console.h"
#include "platform/files.h"

namespace Pellix {

namespace {

/// The last manifest lies with the bundles, as one itself, which brings it a checksum.
constexpr const char* kManifestName = "manifest";

void KeepManifest(const std::string& path, int version, Bytes bytes) {
  if (version == 0) return;
  Background::Run([path, version, bytes = std::move(bytes)]() mutable {
    BundleWriter bundle;
    bundle.Add(kManifestName, std::move(bytes));
    try {
      BundleCache::Write(path, version, bundle.Write());
    } catch (const FileError& e) {
      Console::Write(ConsoleType::Warning, e.what());
    }
  });
}

/// Null if there is none of this version.
std::unique_ptr<FileManifest> ReadKeptManifest(const std::string& path, int version) {
  if (version == 0 || !BundleCache::Has(path, version)) return nullptr;
  std::unique_ptr<FileManifest> manifest;
  try {
    const std::string file = BundleCache::GetPath(path, version);
    const Ref<Bundle> bundle = Bundle::OpenBytes(Files::ReadAll(file), file);
    const Ref<TextAsset> text = bundle ? As<TextAsset>(bundle->ReadNow(kManifestName)) : nullptr;
    if (text) manifest = FileManifest::Parse(text->GetBytes());
    Destroy(bundle);
    if (!manifest) BundleCache::Remove(path, version);
  } catch (const FileError& e) {
    Console::Write(ConsoleType::Warning, e.what());
  }
  return manifest;
}

}  // namespace

ContentManager::ContentManager(ContentManagerOptions options) : options_(std::move(options)) {}

Operation ContentManager::Load(IWebManager& web_manager) {
  if (options_.Mode == ContentManagerMode::Local) {
    loaded_.Finish(true);
  } else {
    routine_ = OwnedRoutine(Routines::Start(nullptr, Run(web_manager)));
  }
  return loaded_;
}

Routine ContentManager::Run(IWebManager& web_manager) {
  std::vector<std::string> paths = {options_.PlatformManifestPath, options_.ManifestPath};
  std::erase(paths, "");
  for (const std::string& path : paths) {
    manifest_ = ReadKeptManifest(path, options_.ManifestVersion);
    if (manifest_) break;
    AwaitedFetch fetch(web_manager, {.Url = options_.ContentBaseUrl + path + GetToken()});
    co_await fetch.Done;
    if (auto* bytes = std::get_if<Bytes>(&fetch.Asset)) {
      // One that makes no sense is no reason to take the other: both come from the same hands.
      manifest_ = FileManifest::Parse(*bytes);
      if (manifest_) KeepManifest(path, options_.ManifestVersion, std::move(*bytes));
      break;
    }
    if (path != paths.back()) {
      Debug::LogWarning(
          "Falling back to an unoptimal manifest due to an error requesting the file: " +
          fetch.Error);
    }
  }
  loaded_.Finish(manifest_ != nullptr);
}

std::string ContentManager::GetToken() const {
  return options_.AccessToken.empty() ? "" : "?access_token=" + options_.AccessToken;
}

std::optional<ContentManager::FileInfo> ContentManager::GetFileInfo(std::string_view path) const {
  if (options_.Mode == ContentManagerMode::Local) {
    return FileInfo{.Url = options_.ContentBaseUrl + "/" + std::string(path)};
  }
  const FileManifest::File* file = manifest_ ? manifest_->Find(path) : nullptr;
  if (!file) {
    Debug::LogErrorFormat("Unable to find {0} in the file manifest.", path);
    return std::nullopt;
  }
  return FileInfo{.Url = options_.ContentBaseUrl + file->Folder + "/" + file->Path + GetToken(),
                  .Version = file->Version,
                  .Size = file->Size};
}

bool ContentManager::IsPathValid(std::string_view path) const {
  return options_.Mode == ContentManagerMode::Local || (manifest_ && manifest_->Find(path));
}

std::string_view ContentManager::GetFileCrc(std::string_view path) const {
  const FileManifest::File* file = manifest_ ? manifest_->Find(path) : nullptr;
  return file ? file->Crc : std::string_view();
}

}  // namespace Pellix
