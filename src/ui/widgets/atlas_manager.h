#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "assets/asset_manifest.h"
#include "core/vantor.h"
#include "platform/system/subscription.h"
#include "ui/framework/elements.h"

namespace Vantor {

class UIAtlas;

/// The bundles of sprites that screens share.
namespace AtlasName {
constexpr const char* CHARACTERS = "atlas_characters.assetbundle";
constexpr const char* MISSIONS = "atlas_missions.assetbundle";
constexpr const char* SHARED = "atlas_shared.assetbundle";
constexpr const char* SHARED_UNCOMPRESSED = "atlas_shared_uncompressed.assetbundle";
constexpr const char* STATUS_UNCOMPRESSED = "atlas_status_uncompressed.assetbundle";
constexpr const char* LOOT = "atlas_loot.assetbundle";
constexpr const char* ALLIANCE = "atlas_alliance.assetbundle";
constexpr const char* HUD_UNCOMPRESSED = "atlas_hud_uncompressed.assetbundle";
constexpr const char* CAMPAIGNS = "atlas_campaigns.assetbundle";
constexpr const char* NEWSPAPERS = "atlas_newspapers.assetbundle";
constexpr const char* MAPS = "atlas_maps.assetbundle";
}  // namespace AtlasName

/// Keeps an atlas loaded. No callback runs after its destruction.
class [[nodiscard]] AtlasHold {
 public:
  AtlasHold() = default;

  /// Also true after a failed load, whose atlas is empty.
  bool IsLoaded() const;

 private:
  friend class AtlasManager;

  std::shared_ptr<UIAtlas> atlas_;
  Subscription on_loaded_;
};

/// Finds sprites by name in the atlases that an `AtlasHold` keeps loaded.
class AtlasManager {
 public:
  /// `on_loaded` runs once, even if the load fails; within this call if the atlas is already
  /// loaded.
  AtlasHold LoadAtlas(std::string_view name, const std::function<void()>& on_loaded = {},
                      WebAssetLocation location = WebAssetLocation::StreamingAssets);
  /// Also unloads atlases that are still held.
  void UnloadAllAtlases();

  /// If several atlases have the sprite, the oldest one counts. Null, with a warning, if none has.
  Ref<Sprite> GetSprite(std::string_view name) const;

 private:
  std::vector<std::weak_ptr<UIAtlas>> atlases_;
};

/// Shows portraits in the images of a dialog, and restores the images' own sprites afterwards.
class SpriteHelper {
 public:
  /// `on_ready` runs when the portraits have loaded, but never if they were loaded before.
  explicit SpriteHelper(std::function<void()> on_ready);

  bool IsReady() const { return atlas_.IsLoaded(); }
  Ref<Sprite> GetCharacterSprite(std::string_view character_uid) const;
  /// A null `sprite` is ignored.
  void SetSprite(ISpriteImage& image, const Ref<Sprite>& sprite);
  /// Restores the images' own sprites, and releases the portraits.
  void ResetSprites();

 private:
  AtlasHold atlas_;
  std::function<void()> on_ready_;
  std::vector<std::pair<Ref<ISpriteImage>, Ref<Sprite>>> original_sprites_;
};

}  // namespace Vantor
