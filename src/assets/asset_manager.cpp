#include "assets/asset_manager.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "core/time/true_time_engine.h"
#include "core/utils/string_utils.h"
#include "core/web/awaited_fetch.h"
#include "platform/bundle.h"
#include "platform/clock.h"
#include "platform/folders.h"
#include "platform/text.h"

namespace Pellix {

namespace {

/// Of a frame, for those who are told of their assets.
constexpr double kMaxCallbackSeconds = 0.011;
/// When the clock stands still.
constexpr int kMaxCallbacks = 10;

}  // namespace

/// An open bundle, or one that is on its way. Closed when nobody needs it any more.
struct AssetManager::BundleFile {
  BundleFile(std::string name) : Name(std::move(name)) {}
  BundleFile(const BundleFile&) = delete;
  BundleFile& operator=(const BundleFile&) = delete;
  ~BundleFile() { Destroy(Opened); }

  std::string Name;
  Operation Done;
  Ref<Bundle> Opened;
};

/// An asset, or one that is on its way.
struct AssetManager::Record {
  std::string Name;
  std::shared_ptr<ManifestEntry> Entry;
  Operation Done;
  Ref<EngineObject> Asset;
  std::unique_ptr<EngineObject> File;                 // The asset, if it is a file of its own.
  std::vector<std::shared_ptr<BundleFile>> Bundles;   // That it comes from or shows things of.
  std::vector<std::weak_ptr<AssetRequest>> Requests;  // Until it is done.
};

struct AssetRequest {
  std::shared_ptr<AssetManager::Record> Record;  // Null for a name that nobody knows.
  OnAssetLoaded OnLoaded;
};

Ref<EngineObject> AssetHandle::Get() const {
  return request_ && request_->Record ? request_->Record->Asset : nullptr;
}

AssetManager::AssetManager(IWebManager* web_manager, TrueTimeEngine* clock)
    : web_manager_(web_manager), clock_(clock) {
  clock_->RegisterFrameTimeObserver(this);
}

AssetManager::~AssetManager() { clock_->UnregisterFrameTimeObserver(this); }

void AssetManager::SetContentManager(std::unique_ptr<ContentManager> manager) {
  content_manager_ = std::move(manager);
}

// Names

std::shared_ptr<ManifestEntry> AssetManager::AddToManifest(std::string_view name,
                                                           std::string_view path, WebAssetType type,
                                                           WebAssetLocation location) {
  if (name.empty() || path.empty()) return nullptr;
  const size_t name_begin = path.rfind('/') + 1;
  const std::string file_name = Text::ToLower(path.substr(name_begin));
  if (auto known = manifest_.Get(name)) {
    const std::string_view server_crc = location == WebAssetLocation::WebServer && content_manager_
                                            ? content_manager_->GetFileCrc(path)
                                            : std::string_view();
    const bool has_newer_file = is_crc_validation_enabled_ &&
                                known->AssetLocation == WebAssetLocation::StreamingAssets &&
                                !server_crc.empty() && server_crc != known->Crc;
    if (!has_newer_file) return known;
  }
  auto entry = std::make_shared<ManifestEntry>(
      ManifestEntry{type, location, std::string(path), file_name, ""});
  const bool is_in_bundle = entry->IsInBundle();
  if (is_in_bundle || type == WebAssetType::Bundle) {
    entry->AssetPath = std::string(path.substr(0, name_begin)) + file_name;
  }
  if (is_in_bundle) {
    manifest_.Set(file_name, std::make_shared<ManifestEntry>(ManifestEntry{
                                 WebAssetType::Bundle, location, entry->AssetPath, file_name, ""}));
  }
  manifest_.Set(name, entry);
  return entry;
}

bool AssetManager::ReclassifyAsEmbedded(std::string_view file_name, std::string_view embedded_crc) {
  const std::vector<ManifestEntryMap::Entry> entries = manifest_.FindFile(file_name);
  for (const ManifestEntryMap::Entry& entry : entries) {
    const std::string_view server_crc =
        content_manager_ ? content_manager_->GetFileCrc(entry->AssetPath) : std::string_view();
    if (is_crc_validation_enabled_ && !embedded_crc.empty() && !server_crc.empty() &&
        !Text::EqualsIgnoreCase(server_crc, embedded_crc)) {
      return false;
    }
  }
  for (const ManifestEntryMap::Entry& entry : entries) {
    entry->AssetLocation = WebAssetLocation::StreamingAssets;
    entry->AssetPath = file_name;
    entry->FileName = Text::ToLower(file_name);
    entry->Crc = embedded_crc;
  }
  return !entries.empty();
}

std::optional<ContentManager::FileInfo> AssetManager::GetFileInfo(
    const ManifestEntry& entry) const {
  if (entry.AssetLocation == WebAssetLocation::StreamingAssets) {
    return ContentManager::FileInfo{.Url = Folders::GetShipped() + "/" + entry.AssetPath};
  }
  if (entry.AssetLocation == WebAssetLocation::WebServer && content_manager_) {
    return content_manager_->GetFileInfo(entry.AssetPath);
  }
  Debug::LogError(content_manager_ ? "Unknown asset location to get url: " + entry.AssetPath
                                   : "Must set ContentManager to fetch remote asset");
  return std::nullopt;
}

// Dependencies

void AssetManager::LoadAssetDependencyManifest(std::string_view path, std::string_view base_path,
                                               WebAssetLocation location,
                                               std::function<void()> on_done) {
  if (dependency_manifest_) {
    Debug::LogError("Dependencies loaded before previous manifest had finished!");
    return;
  }
  AddToManifest(MANIFEST_ASSET_NAME, path, WebAssetType::BundledObject, location);
  dependency_manifest_ =
      Load(MANIFEST_ASSET_NAME, [this, base_path = std::string(base_path), location,
                                 on_done = std::move(on_done)](const Ref<EngineObject>& asset) {
        if (const auto manifest = As<TextAsset>(asset)) {
          RegisterDependencies(manifest->GetText(), base_path, location);
        } else {
          Debug::LogWarning("Dependencies failed to load! This may result in missing textures!");
        }
        RemoveFromManifest(MANIFEST_ASSET_NAME);
        dependency_manifest_ = {};
        on_done();
      });
}

/// A line for each bundle: its name and then those that it needs, with blanks between.
void AssetManager::RegisterDependencies(std::string_view text, const std::string& base_path,
                                        WebAssetLocation location) {
  const std::string folder = base_path.empty() ? "" : base_path + "/";
  for (const std::string& line : StringUtils::StringToList(text, "\n")) {
    std::vector<std::string> names = StringUtils::StringToList(line, " ");
    const std::string bundle = std::exchange(names[0], "");
    if (bundle.empty()) continue;
    AddToManifest(bundle, folder + bundle, WebAssetType::Bundle, location);
    std::erase(names, "");
    dependencies_.insert_or_assign(bundle, std::move(names));
  }
}

std::span<const std::string> AssetManager::GetDependencyBundleNames(std::string_view bundle) const {
  const auto found = dependencies_.find(bundle);
  return found == dependencies_.end() ? std::span<const std::string>() : found->second;
}

// Loading

AssetHandle AssetManager::Load(std::string_view name, OnAssetLoaded on_loaded) {
  const auto request =
      std::make_shared<AssetRequest>(AssetRequest{FindOrLoad(name), std::move(on_loaded)});
  if (request->Record && !request->Record->Done.IsDone()) {
    request->Record->Requests.push_back(request);
  } else {
    callbacks_.push_back(request);
  }
  return AssetHandle(request);
}

std::vector<AssetHandle> AssetManager::MultiLoad(std::vector<Order> orders,
                                                 const std::function<void()>& on_complete) {
  if (orders.empty()) throw ArgumentException("MultiLoad requires non-empty input parameters");
  const auto waiting = std::make_shared<size_t>(orders.size());
  std::vector<AssetHandle> handles;
  for (Order& order : orders) {
    handles.push_back(
        Load(order.Name, [waiting, on_complete,
                          on_loaded = std::move(order.OnLoaded)](const Ref<EngineObject>& asset) {
          if (on_loaded) on_loaded(asset);
          if (--*waiting == 0 && on_complete) on_complete();
        }));
  }
  return handles;
}

std::shared_ptr<AssetManager::Record> AssetManager::FindOrLoad(std::string_view name) {
  const std::string key = Text::ToLower(name);
  if (auto known = records_[key].lock()) return known;
  const auto entry = manifest_.Get(name);
  if (!entry) {
    records_.erase(key);
    Debug::LogErrorFormat("Asset name is null or asset was not found in the manifest: {0}", name);
    return nullptr;
  }
  auto record = std::make_shared<Record>();
  record->Name = name;
  record->Entry = entry;
  records_[key] = record;
  RunInBackground(LoadAsset(record));
  return record;
}

Routine AssetManager::LoadAsset(std::shared_ptr<Record> record) {
  const WebAssetType type = record->Entry->AssetType;
  if (record->Entry->IsInBundle() || type == WebAssetType::Bundle) {
    record->Bundles = OpenWithDependencies(record->Entry->FileName);
    for (const auto& bundle : record->Bundles) {
      if (!bundle->Done.IsDone()) co_await bundle->Done;
    }
    const Ref<Bundle> bundle = record->Bundles.back()->Opened;
    if (type == WebAssetType::Bundle) {
      record->Asset = bundle;
    } else if (!bundle) {
      Debug::LogErrorFormat("Unable to load bundle {0} for asset {1}", record->Entry->AssetPath,
                            record->Name);
    } else {
      const bool is_binary = type == WebAssetType::BundledBinary;
      const Pending<Ref<EngineObject>> reading =
          bundle->Read(record->Name + (is_binary ? ".bytes" : ""));
      co_await reading;
      record->Asset = reading.GetResult();
      if (!record->Asset) {
        Debug::LogErrorFormat("Unable to load asset {0} from bundle {1} (main asset {2})",
                              record->Name, record->Entry->AssetPath,
                              bundle ? bundle->GetMainName() : "");
      }
    }
  } else if (const auto file = GetFileInfo(*record->Entry)) {
    AwaitedFetch fetch(*web_manager_, {.Url = file->Url,
                                       .Type = WebAssetType::StandaloneBinary,
                                       .Location = record->Entry->AssetLocation});
    co_await fetch.Done;
    if (auto* bytes = std::get_if<Bytes>(&fetch.Asset)) {
      const auto memory = std::make_shared<Bytes>(std::move(*bytes));
      record->File = std::make_unique<TextAsset>(record->Name, *memory, memory);
      record->Asset = record->File.get();
    }
  }
  record->Done.Finish(record->Asset != nullptr);
  for (auto& request : std::exchange(record->Requests, {})) callbacks_.push_back(request);
}

std::vector<std::shared_ptr<AssetManager::BundleFile>> AssetManager::OpenWithDependencies(
    const std::string& bundle) {
  // Breadth first, and each once: bundles may need each other in a circle.
  std::vector<std::string> names = {bundle};
  for (size_t i = 0; i < names.size(); i++) {
    for (const std::string& needed : GetDependencyBundleNames(names[i])) {
      if (std::ranges::find(names, needed) == names.end()) names.push_back(needed);
    }
  }
  std::vector<std::shared_ptr<BundleFile>> files;
  for (auto name = names.rbegin(); name != names.rend(); ++name) {
    files.push_back(FindOrOpen(*name));
  }
  return files;
}

std::shared_ptr<AssetManager::BundleFile> AssetManager::FindOrOpen(const std::string& bundle) {
  std::weak_ptr<BundleFile>& known = bundles_[bundle];
  if (auto file = known.lock()) return file;
  auto file = std::make_shared<BundleFile>(bundle);
  known = file;
  RunInBackground(OpenBundle(file));
  return file;
}

Routine AssetManager::OpenBundle(std::shared_ptr<BundleFile> file) {
  const auto entry = manifest_.Get(file->Name);
  const auto info = entry ? GetFileInfo(*entry) : std::nullopt;
  if (info) {
    AwaitedFetch fetch(*web_manager_, {.Url = info->Url,
                                       .Type = WebAssetType::Bundle,
                                       .Location = entry->AssetLocation,
                                       .Version = info->Version});
    co_await fetch.Done;
    if (const auto* bundle = std::get_if<Ref<Bundle>>(&fetch.Asset)) file->Opened = *bundle;
  } else {
    Debug::LogErrorFormat("Unable to map '{0}' to a valid url", file->Name);
  }
  file->Done.Finish(file->Opened != nullptr);
}

void AssetManager::RunInBackground(Routine routine) {
  std::erase_if(loads_, [](const OwnedRoutine& load) { return !load.IsRunning(); });
  loads_.emplace_back(Routines::Start(nullptr, std::move(routine)));
}

void AssetManager::OnTrueFrameTime(float) {
  const double start = Clock::GetPreciseRealTime();
  // Who is asked for now waits for the next frame.
  for (size_t left = callbacks_.size(), called = 0; left > 0 && !callbacks_.empty(); left--) {
    const std::shared_ptr<AssetRequest> request = callbacks_.front().lock();
    callbacks_.pop_front();
    if (!request || !request->OnLoaded) continue;
    request->OnLoaded(request->Record ? request->Record->Asset : nullptr);
    const double elapsed = Clock::GetPreciseRealTime() - start;
    if (elapsed > 0 ? elapsed >= kMaxCallbackSeconds : ++called == kMaxCallbacks) break;
  }
}

void AssetManager::ReleaseAll() {
  loads_.clear();
  callbacks_.clear();
  dependency_manifest_ = {};
  for (const auto& [name, weak_record] : std::exchange(records_, {})) {
    const auto record = weak_record.lock();
    if (!record) continue;
    record->Bundles.clear();
    record->File.reset();
  }
  bundles_.clear();
  manifest_.Clear();
  dependencies_.clear();
}

}  // namespace Pellix
