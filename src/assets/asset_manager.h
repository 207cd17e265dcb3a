#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manifest.h"
#include "assets/content_manager.h"
#include "core/collections/text_map.h"
#include "core/time/time_observers.h"
#include "platform/asset.h"

namespace Pellix {

class TrueTimeEngine;

/// What a load has brought: a bundle, an object of one, or a `TextAsset` for texts and bytes. Null
/// when it has failed.
using OnAssetLoaded = std::function<void(const Ref<EngineObject>& asset)>;

struct AssetRequest;

/// Holds an asset, or a load that is under way. An asset is there for as long as somebody holds it;
/// a load whose handle has gone calls nobody back.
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

  /// An object of a bundle registers the bundle too, under its file name. A name that is known
  /// keeps its entry, unless that is a shipped file and the server has another one. Null for empty
  /// texts.
  std::shared_ptr<ManifestEntry> AddToManifest(std::string_view name, std::string_view path,
                                               WebAssetType type, WebAssetLocation location);
  void RemoveFromManifest(std::string_view name) { manifest_.Remove(name); }
  std::shared_ptr<ManifestEntry> GetManifestEntry(std::string_view name) const {
    return manifest_.Get(name);
  }
  /// Lets the shipped copy of a file stand in for the server's, unless the server has another one.
  bool ReclassifyAsEmbedded(std::string_view file_name, std::string_view embedded_crc);
  /// Address, version and size of what holds the asset; none if it has no address.
  std::optional<ContentManager::FileInfo> GetFileInfo(const ManifestEntry& entry) const;

  /// Reads from a bundle which bundles need which others, and registers them all below `base_path`.
  /// Calls back in any case.
  void LoadAssetDependencyManifest(std::string_view path, std::string_view base_path,
                                   WebAssetLocation location, std::function<void()> on_done);
  /// The direct ones of a bundle.
  std::span<const std::string> GetDependencyBundleNames(std::string_view bundle) const;

  /// Never calls back within this call. A failed load is not tried again while anybody holds it.
  [[nodiscard]] AssetHandle Load(std::string_view name, OnAssetLoaded on_loaded = {});

  struct Order {
    std::string Name;
    OnAssetLoaded OnLoaded = {};
  };
  /// `on_complete` comes right after the last of all callbacks, unless a handle has gone before.
  [[nodiscard]] std::vector<AssetHandle> MultiLoad(std::vector<Order> orders,
                                                   const std::function<void()>& on_complete);

  /// Ends all loads and unloads everything, whoever holds it, and forgets all names.
  void ReleaseAll();

  void OnTrueFrameTime(float dt) override;

 private:
  friend struct AssetRequest;
  struct BundleFile;
  struct Record;

  std::shared_ptr<Record> FindOrLoad(std::string_view name);
  std::shared_ptr<BundleFile> FindOrOpen(const std::string& bundle);
  /// The bundle and all that it needs, itself last.
  std::vector<std::shared_ptr<BundleFile>> OpenWithDependencies(const std::string& bundle);

  Routine LoadAsset(std::shared_ptr<Record> record);
  Routine OpenBundle(std::shared_ptr<BundleFile> file);
  void RunInBackground(Routine routine);
  void RegisterDependencies(std::string_view text, const std::string& base_path,
                            WebAssetLocation location);

  IWebManager* web_manager_;
  TrueTimeEngine* clock_;
  std::unique_ptr<ContentManager> content_manager_;
  bool is_crc_validation_enabled_ = true;
  ManifestEntryMap manifest_;
  TextMap<std::vector<std::string>> dependencies_;  // By bundle, in lower case.
  TextMap<std::weak_ptr<Record>> records_;          // By name in lower case.
  TextMap<std::weak_ptr<BundleFile>> bundles_;      // By file name.
  std::deque<std::weak_ptr<AssetRequest>> callbacks_;
  std::vector<OwnedRoutine> loads_;
  AssetHandle dependency_manifest_;
};

}  // namespace Pellix
