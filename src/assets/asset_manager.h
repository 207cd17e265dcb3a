#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manifest.h"
#include "assets/bundle_dependency_map.h"
#include "assets/content_manager.h"
#include "core/collections/text_map.h"
#include "core/time/time_observers.h"
#include "platform/scenes/asset.h"

namespace Pellix {

class TrueTimeEngine;

/// Gets the loaded asset: a bundle, an object from a bundle, or a `TextAsset` for texts and bytes.
/// Null after a failure.
using OnAssetLoaded = std::function<void(const Ref<EngineObject>& asset)>;

struct AssetRequest;

/// Keeps an asset loaded until `AssetManager::ReleaseAll`. Destroying the handle before the load's
/// callback prevents the callback, but doesn't cancel the load.
class AssetHandle {
 public:
  AssetHandle() = default;

  explicit operator bool() const { return request_ != nullptr; }
  /// Null while the asset is loading, and after a failure.
  Ref<EngineObject> Get() const;
  /// Whether the load has failed because no complete response arrived, so that a later load may
  /// succeed.
  bool IsLost() const;

 private:
  friend class AssetManager;
  explicit AssetHandle(std::shared_ptr<AssetRequest> request) : request_(std::move(request)) {}

  std::shared_ptr<AssetRequest> request_;
};

/// Loads files, bundles and objects in bundles by name, from the program's own folder or from the
/// content server. Each name must first be registered with the asset's location.
class AssetManager : public ITrueFrameTimeObserver {
 public:
  /// The list of dependencies between bundles has this name in its own bundle.
  static constexpr const char* MANIFEST_ASSET_NAME = "AssetBundleManifest";

  /// Callbacks run on the frames of `clock`. Both arguments must outlive this object.
  AssetManager(IWebManager* web_manager, TrueTimeEngine* clock);
  AssetManager(const AssetManager&) = delete;
  AssetManager& operator=(const AssetManager&) = delete;
  virtual ~AssetManager();

  /// Needed for assets of the content server.
  void SetContentManager(std::unique_ptr<ContentManager> manager);
  ContentManager* GetContentManager() const { return content_manager_.get(); }
  /// Whether to reject shipped copies with another checksum than the server's; true by default.
  void SetCrcValidationEnabled(bool is_enabled) { is_crc_validation_enabled_ = is_enabled; }
  /// Once callbacks have taken `seconds`, the rest wait for the next frame; 0.011 by default.
  void SetMaxCallbackTimePerFrame(float seconds) { max_callback_time_per_frame_ = seconds; }
  /// How many callbacks run in a frame if they take no measurable time; 10 by default.
  void SetMaxCallbacksPerFrame(int count) { max_callbacks_per_frame_ = count; }

  /// For an object of a bundle, also registers the bundle under its file name. A known `name`
  /// keeps its entry; only a shipped copy may be replaced, by a server's file with another
  /// checksum. Null if `name` or `path` is empty; throws if a new entry's `type` is invalid.
  std::shared_ptr<ManifestEntry> AddToManifest(std::string_view name, std::string_view path,
                                               WebAssetType type, WebAssetLocation location);
  /// Existing handles stay valid.
  void RemoveFromManifest(std::string_view name);
  std::shared_ptr<ManifestEntry> GetManifestEntry(std::string_view name) const {
    return manifest_.Get(name);
  }
  /// Uses the shipped copy of a file instead of the server's. False, without a change, if the file
  /// is not registered or the copy's checksum is refused, see `SetCrcValidationEnabled`.
  bool ReclassifyAsEmbedded(std::string_view file_name, std::string_view embedded_crc);
  /// Describes the asset's file on the server; empty if it is missing there. For a shipped file,
  /// only `Url` is set. Throws for an unknown location, and for `WebServer` without a content
  /// manager.
  ContentManager::FileInfo GetFileInfo(const ManifestEntry& entry) const;
  /// The checksum of a file on the server; empty or 0 if it is unknown.
  std::string GetFileCrc(std::string_view path) const;

  /// Loads a list of dependencies from the bundle at `path`. Registers the listed bundles as files
  /// in the folder `base_path`. Refused, without calling `on_done`, while another list is loading.
  void LoadAssetDependencyManifest(std::string_view path, std::string_view base_path,
                                   WebAssetLocation location,
                                   std::function<void(bool is_loaded)> on_done);
  /// The direct dependencies of a bundle.
  std::span<const std::string> GetDependencyBundleNames(std::string_view bundle) const {
    return dependencies_.GetDependencies(bundle);
  }
  /// The direct and indirect dependencies of a bundle.
  std::vector<std::string> GetAllDependencyBundleNames(std::string_view bundle) const {
    return dependencies_.GetAllDependencies(bundle);
  }

  /// Never calls back before it returns. If the asset's file can't be loaded, the next call tries
  /// again. The names of objects in bundles are case-sensitive. Throws like `GetFileInfo`.
  /// `patience` has no effect on a load that is already running.
  [[nodiscard]] AssetHandle Load(std::string_view name, OnAssetLoaded on_loaded = {},
                                 Patience patience = Patience::Limited);

  struct Order {
    std::string Name;
    OnAssetLoaded OnLoaded = {};
  };
  /// `on_complete` runs after all callbacks, so never if a handle is destroyed before its callback.
  [[nodiscard]] std::vector<AssetHandle> MultiLoad(std::vector<Order> orders,
                                                   const std::function<void()>& on_complete);

  /// The registered names of assets that are loading or have a handle, sorted.
  std::vector<std::string> GetHeldAssetNames() const;

  /// Cancels all loads, unloads all assets, even those with a handle, and unregisters all names.
  void ReleaseAll();

  void OnTrueFrameTime(float dt) override;

 private:
  friend struct AssetRequest;
  struct BundleLoad;
  struct Record;

  std::shared_ptr<Record> FindOrLoad(std::string_view name, Patience patience);
  /// The bundle of `entry`, then all its dependencies.
  std::vector<std::shared_ptr<BundleLoad>> OpenBundles(const ManifestEntry& entry,
                                                       Patience patience);
  /// Null, with an error in the log, for an unknown name.
  std::shared_ptr<ManifestEntry> FindEntry(std::string_view name) const;
  std::shared_ptr<BundleLoad> FindOrOpen(const ManifestEntry* bundle, Patience patience);
  FetchOrder GetOrder(const ManifestEntry& entry, Patience patience) const;

  Routine LoadFromBundle(std::shared_ptr<Record> record);
  Routine LoadStandalone(std::shared_ptr<Record> record, FetchOrder order);
  void Complete(Record& record, const Ref<EngineObject>& asset);
  /// False if the asset is not a valid list of dependencies.
  bool RegisterDependencies(const Ref<EngineObject>& asset, const std::string& base_path,
                            WebAssetLocation location);

  IWebManager* web_manager_;
  TrueTimeEngine* clock_;
  std::unique_ptr<ContentManager> content_manager_;
  bool is_crc_validation_enabled_ = true;
  float max_callback_time_per_frame_ = 0.011F;
  int max_callbacks_per_frame_ = 10;
  ManifestEntryMap manifest_;
  BundleDependencyMap dependencies_;
  TextMap<std::weak_ptr<Record>> records_;      // By exact name.
  TextMap<std::weak_ptr<BundleLoad>> bundles_;  // By file name.
  std::deque<std::weak_ptr<AssetRequest>> callbacks_;
  std::vector<OwnedRoutine> loads_;
  AssetHandle dependency_manifest_;
};

}  // namespace Pellix
