#include "assets/asset_manager.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "core/time/true_time_engine.h"
#include "core/web/awaited_fetch.h"
#include "platform/bundles/bundle.h"
#include "platform/bundles/bundle_manifest.h"
#include "platform/system/clock.h"
#include "platform/system/folders.h"
#include "platform/text/text.h"

namespace Pellix {

/// A bundle that is loading, open or missing. The destructor cancels the load or closes the bundle.
struct AssetManager::BundleLoad {
  BundleLoad() = default;
  BundleLoad(const BundleLoad&) = delete;
  BundleLoad& operator=(const BundleLoad&) = delete;
  ~BundleLoad() { Close(); }

  void Close() {
    Fetch = {};
    Destroy(Opened);
  }

  OwnedRoutine Fetch;
  Operation Done;
  Ref<Bundle> Opened;
  bool IsLost = false;
};

/// An asset's load and its result.
struct AssetManager::Record {
  std::string Name;
  ManifestEntry Entry;  // As it was when the load began.
  bool IsDone = false;
  bool IsLost = false;
  Ref<EngineObject> Asset = nullptr;
  std::unique_ptr<EngineObject> File = nullptr;  // The asset, if it is a file of its own.
  std::vector<std::shared_ptr<BundleLoad>> Bundles =
      {};  // The asset's bundle, then its dependencies.
  std::vector<std::weak_ptr<AssetRequest>> Requests = {};  // Empty once loading is done.

  /// Whether the file or bundle could not be loaded, so that a new attempt may succeed.
  bool HasMissedFile() const {
    return IsDone && !Asset && (Bundles.empty() || !Bundles.front()->Opened);
  }
};

struct AssetRequest {
  std::shared_ptr<AssetManager::Record> Record;  // Null for an unknown name.
  OnAssetLoaded OnLoaded;
};

Ref<EngineObject> AssetHandle::Get() const {
  return request_ && request_->Record ? request_->Record->Asset : nullptr;
}

bool AssetHandle::IsLost() const {
  return request_ && request_->Record && request_->Record->IsLost;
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
  if (auto known = manifest_.Get(name)) {
    const bool may_be_outdated = is_crc_validation_enabled_ &&
                                 location == WebAssetLocation::WebServer &&
                                 known->AssetLocation == WebAssetLocation::StreamingAssets;
    const std::string server_crc = may_be_outdated ? GetFileCrc(Text::ToLower(path)) : "";
    if (server_crc.empty() || server_crc == known->Crc) return known;
  }
  if (type == WebAssetType::Unknown || !EnumTable<WebAssetType>::IsDefined(type)) {
    throw ArgumentException(
        Format("Unknown asset type {0} for determining whether {1} is in a bundle", type, name));
  }
  auto entry = std::make_shared<ManifestEntry>(type, path, location);
  if (entry->IsInBundle()) {
    manifest_.Set(entry->FileName,
                  std::make_shared<ManifestEntry>(WebAssetType::Bundle, path, location));
  }
  manifest_.Set(name, entry);
  return entry;
}

void AssetManager::RemoveFromManifest(std::string_view name) {
  manifest_.Remove(name);
  // Old handles may still exist, but a new registration must not find their asset.
  records_.erase(std::string(name));
}

bool AssetManager::ReclassifyAsEmbedded(std::string_view file_name, std::string_view embedded_crc) {
  const std::vector<ManifestEntryMap::Entry> entries = manifest_.FindFile(file_name);
  const auto is_outdated = [&](const ManifestEntryMap::Entry& entry) {
    const std::string server_crc = GetFileCrc(entry->AssetPath);
    return !server_crc.empty() && !Text::EqualsIgnoreCase(server_crc, embedded_crc);
  };
  const bool is_checked = is_crc_validation_enabled_ && !embedded_crc.empty();
  if (is_checked && std::ranges::any_of(entries, is_outdated)) return false;
  for (const ManifestEntryMap::Entry& entry : entries) {
    entry->AssetLocation = WebAssetLocation::StreamingAssets;
    entry->AssetPath = file_name;
    entry->Crc = embedded_crc;
  }
  return !entries.empty();
}

ContentManager::FileInfo AssetManager::GetFileInfo(const ManifestEntry& entry) const {
  if (entry.AssetLocation == WebAssetLocation::StreamingAssets) {
    return {.Url = Folders::FindShipped(entry.AssetPath)};
  }
  if (entry.AssetLocation != WebAssetLocation::WebServer) {
    throw ArgumentException(Format("Unknown asset location to get url: {0}", entry.AssetLocation));
  }
  if (!content_manager_) {
    throw InvalidOperationException("Must set ContentManager to fetch remote asset");
  }
  return content_manager_->GetFileInfo(entry.AssetPath).value_or(ContentManager::FileInfo());
}

std::string AssetManager::GetFileCrc(std::string_view path) const {
  return content_manager_ ? content_manager_->GetFileCrc(path) : "";
}

// Dependencies

void AssetManager::LoadAssetDependencyManifest(std::string_view path, std::string_view base_path,
                                               WebAssetLocation location,
                                               std::function<void(bool is_loaded)> on_done) {
  if (dependency_manifest_) {
    Debug::LogError("Dependencies loaded before previous manifest had finished!");
    return;
  }
  AddToManifest(MANIFEST_ASSET_NAME, path, WebAssetType::BundledObject, location);
  dependency_manifest_ =
      Load(MANIFEST_ASSET_NAME, [this, base_path = std::string(base_path), location,
                                 on_done = std::move(on_done)](const Ref<EngineObject>& asset) {
        const bool is_loaded = RegisterDependencies(asset, base_path, location);
        if (!is_loaded) {
          Debug::LogWarning("Dependencies failed to load! This may result in missing textures!");
        }
        RemoveFromManifest(MANIFEST_ASSET_NAME);
        dependency_manifest_ = {};
        on_done(is_loaded);
      });
}

bool AssetManager::RegisterDependencies(const Ref<EngineObject>& asset,
                                        const std::string& base_path, WebAssetLocation location) {
  const auto text = As<TextAsset>(asset);
  const auto manifest = text ? BundleManifest::Parse(text->GetText()) : std::nullopt;
  if (!manifest) return false;
  const std::string folder = base_path.empty() ? "" : base_path + "/";
  for (const auto& [bundle, dependencies] : manifest->GetBundles()) {
    AddToManifest(bundle, folder + bundle, WebAssetType::Bundle, location);
    if (!dependencies.empty()) dependencies_.Set(bundle, dependencies);
  }
  return true;
}

// Loading

AssetHandle AssetManager::Load(std::string_view name, OnAssetLoaded on_loaded, Patience patience) {
  const auto request = std::make_shared<AssetRequest>(
      AssetRequest{FindOrLoad(name, patience), std::move(on_loaded)});
  if (request->Record && !request->Record->IsDone) {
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
          if (on_loaded) Debug::Guard([&] { on_loaded(asset); });
          if (--*waiting == 0 && on_complete) on_complete();
        }));
  }
  return handles;
}

std::shared_ptr<AssetManager::Record> AssetManager::FindOrLoad(std::string_view name,
                                                               Patience patience) {
  const auto found = records_.find(name);
  auto known = found == records_.end() ? nullptr : found->second.lock();
  if (known && !known->HasMissedFile()) return known;
  const auto entry = FindEntry(name);
  if (!entry) return nullptr;

  auto record = std::make_shared<Record>(Record{.Name = std::string(name), .Entry = *entry});
  if (!entry->IsStandalone()) record->Bundles = OpenBundles(*entry, patience);
  Routine load = entry->IsStandalone() ? LoadStandalone(record, GetOrder(*entry, patience))
                                       : LoadFromBundle(record);
  records_.insert_or_assign(record->Name, record);
  loads_.emplace_back(Routines::Start(nullptr, std::move(load)));
  return record;
}

std::vector<std::shared_ptr<AssetManager::BundleLoad>> AssetManager::OpenBundles(
    const ManifestEntry& entry, Patience patience) {
  std::vector bundles = {
      FindOrOpen(entry.IsInBundle() ? FindEntry(entry.FileName).get() : &entry, patience)};
  for (const std::string& needed : dependencies_.GetAllDependencies(entry.FileName)) {
    bundles.push_back(FindOrOpen(FindEntry(needed).get(), patience));
  }
  return bundles;
}

std::shared_ptr<ManifestEntry> AssetManager::FindEntry(std::string_view name) const {
  auto entry = manifest_.Get(name);
  if (!entry) {
    Debug::LogErrorFormat("Asset name is null or asset was not found in the manifest: {0}", name);
  }
  return entry;
}

std::shared_ptr<AssetManager::BundleLoad> AssetManager::FindOrOpen(const ManifestEntry* bundle,
                                                                   Patience patience) {
  auto known = bundle ? bundles_[bundle->FileName].lock() : nullptr;
  if (known && (!known->Done.IsDone() || known->Opened)) return known;
  auto load = std::make_shared<BundleLoad>();
  if (!bundle) {
    load->Done.Finish(false);
    return load;
  }
  FetchOrder order = GetOrder(*bundle, patience);
  order.OnFetch = [&load = *load](const WebAsset& asset, const std::string&, bool is_lost) {
    load.IsLost = is_lost;
    if (const auto* opened = std::get_if<Ref<Bundle>>(&asset)) load.Opened = *opened;
    load.Done.Finish(load.Opened != nullptr);
  };
  load->Fetch = OwnedRoutine(web_manager_->Fetch(std::move(order)));
  bundles_[bundle->FileName] = load;
  return load;
}

FetchOrder AssetManager::GetOrder(const ManifestEntry& entry, Patience patience) const {
  const ContentManager::FileInfo file = GetFileInfo(entry);
  // `Fetch` is still called, and fails as for any missing file.
  if (file.Url.empty()) {
    Debug::LogErrorFormat("Unable to map '{0}' to a valid url", entry.AssetPath);
  }
  return {.Url = file.Url,
          .Type = entry.AssetType,
          .Location = entry.AssetLocation,
          .Version = file.Version,
          .Crc = file.Crc,
          .Patience = patience};
}

Routine AssetManager::LoadFromBundle(std::shared_ptr<Record> record) {
  // Reading an object also resolves its references to other bundles, so these load first.
  for (const auto& load : record->Bundles) {
    if (!load->Done.IsDone()) {
      co_await load->Done;
    }
  }
  const Ref<Bundle> bundle = record->Bundles[0]->Opened;
  record->IsLost = record->Bundles[0]->IsLost;
  const ManifestEntry& entry = record->Entry;
  if (!bundle && entry.IsInBundle()) {
    Debug::LogErrorFormat("Unable to load bundle {0} for asset {1}", entry.AssetPath, record->Name);
  }
  if (!bundle || !entry.IsInBundle()) {
    Complete(*record, bundle);
    co_return;
  }

  const bool is_binary = entry.AssetType == WebAssetType::BundledBinary;
  const Pending<Ref<EngineObject>> reading =
      bundle->Read(is_binary ? record->Name + ".bytes" : record->Name);
  co_await reading;
  if (!reading.GetResult()) {
    Debug::LogErrorFormat("Unable to load asset {0} from bundle {1} (main asset {2})", record->Name,
                          entry.AssetPath, bundle ? bundle->GetMainName() : "");
    // In bundles, the names of binary assets must end in ".bytes", which is easily forgotten.
    if (is_binary) {
      Debug::LogWarning("Read the comments in code where this is being logged re: .bytes");
    }
  }
  Complete(*record, reading.GetResult());
}

template <class Content>
static std::unique_ptr<TextAsset> ToAsset(std::string_view name, Content content) {
  const auto memory = std::make_shared<Content>(std::move(content));
  const ByteView bytes(reinterpret_cast<const uint8_t*>(memory->data()), memory->size());
  return std::make_unique<TextAsset>(name, bytes, memory);
}

Routine AssetManager::LoadStandalone(std::shared_ptr<Record> record, FetchOrder order) {
  AwaitedFetch fetch(*web_manager_, std::move(order));
  co_await fetch.Done;
  record->IsLost = fetch.IsLost;
  if (auto* bytes = std::get_if<Bytes>(&fetch.Asset)) {
    record->File = ToAsset(record->Name, std::move(*bytes));
  } else if (auto* text = std::get_if<std::string>(&fetch.Asset)) {
    record->File = ToAsset(record->Name, std::move(*text));
  }
  Complete(*record, record->File.get());
}

void AssetManager::Complete(Record& record, const Ref<EngineObject>& asset) {
  record.Asset = asset;
  record.IsDone = true;
  for (const auto& request : std::exchange(record.Requests, {})) callbacks_.push_back(request);
}

void AssetManager::OnTrueFrameTime(float) {
  std::erase_if(loads_, [](const OwnedRoutine& load) { return !load.IsRunning(); });
  if (callbacks_.empty()) return;
  const double start = Clock::GetPreciseRealTime();
  int called = 0;
  // Requests that are made by the callbacks wait for the next frame.
  for (size_t left = callbacks_.size(); left > 0 && !callbacks_.empty(); left--) {
    const std::shared_ptr<AssetRequest> request = callbacks_.front().lock();
    callbacks_.pop_front();
    if (!request || !request->OnLoaded) continue;
    request->OnLoaded(request->Record ? request->Record->Asset : nullptr);
    const double elapsed = Clock::GetPreciseRealTime() - start;
    if (elapsed > 0 ? elapsed >= max_callback_time_per_frame_
                    : ++called >= max_callbacks_per_frame_) {
      break;
    }
  }
}

std::vector<std::string> AssetManager::GetHeldAssetNames() const {
  std::vector<std::string> names;
  for (const auto& [name, record] : records_) {
    if (!record.expired()) names.push_back(name);
  }
  std::ranges::sort(names);
  return names;
}

void AssetManager::ReleaseAll() {
  loads_.clear();
  callbacks_.clear();
  dependency_manifest_ = {};
  // Handles keep the records alive, but must not keep their contents.
  for (const auto& [name, held] : std::exchange(records_, {})) {
    if (const auto record = held.lock()) record->File.reset();
  }
  for (const auto& [name, held] : std::exchange(bundles_, {})) {
    if (const auto load = held.lock()) load->Close();
  }
  manifest_.Clear();
  dependencies_.Clear();
}

}  // namespace Pellix
