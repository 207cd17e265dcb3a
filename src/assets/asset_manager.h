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

/// Gets the loaded asset: a bundle, an object of one, or a `TextAsset` for texts and bytes. Null
/// after a failure.
using OnAssetLoaded = std::function<void(const Ref<EngineObject>& asset)>;

struct AssetRequest;

/// Keeps an asset loaded, or a load running. An asset stays as long as it has a handle; a load
/// whose handle was destroyed makes no callback.
class AssetHandle {
 public:
  AssetHandle() = default;

  explicit operator bool() const { return request_ != nullptr; }
  /// The asset once it is there, else null.
  Ref<EngineObject> Get() const;

 private:
  friend class AssetManager;
  explicit AssetHandle(std::shared_ptr<AssetRequest> request) : request_(std::move(request)) {}

  std::shared_ptr<AssetRequest> request_;
};

/// Loads every named asset of the game: files, bundles and what is in them, from the program's own
/// folder or from the content server. Names are registered first, with the place where the asset is
/// to be had.
class AssetManager : public ITrueFrameTimeObserver {
 public:
  /// Under which a bundle of dependencies holds them.
  static constexpr const char* MANIFEST_ASSET_NAME = "AssetBundleManifest";

  /// Calls back on the frames of `clock`. Both must outlive this object.
  AssetManager(IWebManager* web_manager, TrueTimeEngine* clock);
  AssetManager(const AssetManager&) = delete;
  AssetManager& operator=(const AssetManager&) = delete;
  virtual ~AssetManager();

  /// Needed for assets of the content server.
  void SetContentManager(std::unique_ptr<ContentManager> manager);
  ContentManager* GetContentManager() const { return content_manager_.get(); }
  /// Whether checksums decide if a shipped copy may stand in for the server's; on at first.
  void SetCrcValidationEnabled(bool is_enabled) { is_crc_validation_enabled_ = is_enabled; }
  /// Callbacks beyond these seconds wait for the next frame; 0.011 at first.
  void SetMaxCallbackTimePerFrame(float seconds) { max_callback_time_per_frame_ = seconds; }
  /// Counts only while the clock has not moved; 10 at first.
  void SetMaxCallbacksPerFrame(int count) { max_callbacks_per_frame_ = count; }

  /// An object of a bundle registers the bundle too, under its file name. A name that is known
  /// keeps its entry, unless that is a shipped file and the server has another one. Null for empty
  /// texts; throws for a type that is none.
  std::shared_ptr<ManifestEntry> AddToManifest(std::string_view name, std::string_view path,
                                               WebAssetType type, WebAssetLocation location);
  /// Existing handles stay valid.
  void RemoveFromManifest(std::string_view name);
  std::shared_ptr<ManifestEntry> GetManifestEntry(std::string_view name) const {
    return manifest_.Get(name);
  }
  /// Lets the shipped copy of a file stand in for the server's, unless the server has another one.
  bool ReclassifyAsEmbedded(std::string_view file_name, std::string_view embedded_crc);
  /// Address, version and size of what holds the asset; all empty if the server has no such file.
  /// Throws for an unknown location, and for the server's while there is no content manager.
  ContentManager::FileInfo GetFileInfo(const ManifestEntry& entry) const;
  /// Of a path on the server; empty if it is unknown.
  std::string GetFileCrc(std::string_view path) const;

  /// Reads from a bundle which bundles need which others, and registers them all below `base_path`.
  /// Refused, without a call, while another is under way.
  void LoadAssetDependencyManifest(std::string_view path, std::string_view base_path,
                                   WebAssetLocation location,
                                   std::function<void(bool is_loaded)> on_done);
  /// The direct ones of a bundle.
  std::span<const std::string> GetDependencyBundleNames(std::string_view bundle) const {
    return dependencies_.GetDependencies(bundle);
  }
  /// And those of these.
  std::vector<std::string> GetAllDependencyBundleNames(std::string_view bundle) const {
    return dependencies_.GetAllDependencies(bundle);
  }

  /// Never calls back within this call. The next call tries again to load a missing file.
  /// An object is read from its bundle as it is spelt here. Throws as `GetFileInfo`. `patience` has
  /// no effect on a load that is under way.
  [[nodiscard]] AssetHandle Load(std::string_view name, OnAssetLoaded on_loaded = {},
                                 Patience patience = Patience::Limited);

  struct Order {
    std::string Name;
    OnAssetLoaded OnLoaded = {};
  };
  /// `on_complete` is called right after the last callback, unless a handle was destroyed before.
  [[nodiscard]] std::vector<AssetHandle> MultiLoad(std::vector<Order> orders,
                                                   const std::function<void()>& on_complete);

  /// Of all that somebody holds, sorted.
  std::vector<std::string> GetHeldAssetNames() const;

  /// Ends all loads and unloads everything, whoever holds it, and forgets all names.
  void ReleaseAll();

  void OnTrueFrameTime(float dt) override;

 private:
  friend struct AssetRequest;
  struct BundleLoad;
  struct Record;

  std::shared_ptr<Record> FindOrLoad(std::string_view name, Patience patience);
  /// The bundle that `entry` names or lies in, and behind it all that this needs.
  std::vector<std::shared_ptr<BundleLoad>> OpenBundles(const ManifestEntry& entry,
                                                       Patience patience);
  /// Null, with an error in the log, for an unknown name.
  std::shared_ptr<ManifestEntry> FindEntry(std::string_view name) const;
  std::shared_ptr<BundleLoad> FindOrOpen(const ManifestEntry* bundle, Patience patience);
  FetchOrder GetOrder(const ManifestEntry& entry, Patience patience) const;

  Routine LoadFromBundle(std::shared_ptr<Record> record);
  Routine LoadStandalone(std::shared_ptr<Record> record, FetchOrder order);
  void Complete(Record& record, const Ref<EngineObject>& asset);
  /// False if the asset is no sound list of dependencies.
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
