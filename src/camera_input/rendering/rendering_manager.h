#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "assets/asset_manager.h"
#include "camera_input/rendering/device_quality.h"
#include "camera_input/rendering/scene_gi_data.h"
#include "camera_input/rendering/vfx_quality_manager.h"
#include "platform/system/subscription.h"

namespace Pellix::inline Platform {
class Camera;
class MeshRenderer;
}  // namespace Pellix::inline Platform

namespace Vantor {

/// Keeps a light pack loaded. When the last handle of the pack that lights the scene is destroyed,
/// the global pack takes over.
class LightPackHandle {
 public:
  /// Null while the pack is loading, and after a failure.
  Ref<SceneGIData> Get() const { return SceneGIData::Of(asset_.Get()); }

 private:
  friend class RenderingManager;

  AssetHandle asset_;
  Subscription use_;
};

/// Applies the graphics quality, and decides which light pack lights the scene.
class RenderingManager final : public EngineObject {
 public:
  /// Applies the stored quality tier. Except on headless servers, loads the global light pack.
  RenderingManager();
  RenderingManager(const RenderingManager&) = delete;
  RenderingManager& operator=(const RenderingManager&) = delete;
  ~RenderingManager() override;

  // Quality

  const DeviceQuality& GetQuality() const { return quality_; }
  const VFXQualityManager& GetVFXQualityManager() const { return vfx_quality_; }
  /// 0 to 3, or `DeviceQuality::AUTOMATIC_TIER`.
  static int GetRenderQualityTierSetting();
  /// Stores and applies the tier. Returns false if the tier is invalid.
  bool SetRenderQualityTierSetting(int tier);
  /// Benchmark scores below this count as too slow, and the player may be offered a lower tier.
  static float GetResetQualitySettingsTierThreshold();

  /// Adapts a map's art to the graphics quality. Call this once all of the art is loaded.
  void OptimizeObjects(const Ref<SceneObject>& root) const;
  void OptimizeCameraSettings(Camera& camera) const;

  // Light

  /// The name of the light pack's asset, from the sheet `LightPacks`; empty if there is none.
  static std::string_view GetLightPackName(std::string_view light_pack_uid);
  static std::string_view GetLightPackNameOfMap(std::string_view map_uid);
  /// The callback runs later, unless the handle is destroyed first. It gets null if the pack can't
  /// be loaded.
  [[nodiscard]] LightPackHandle LoadLightPack(
      std::string_view name, std::function<void(const Ref<SceneGIData>&)> on_loaded);
  /// The caller must keep the pack loaded by a `LightPackHandle`. The pack's lightmaps apply to
  /// renderers below `root` or, if that is null, in the whole scene.
  void ApplyLightPack(const Ref<SceneGIData>& pack, const Ref<SceneObject>& root = nullptr);
  /// Returns to the global pack, even if the current one still has handles.
  void UnloadCurrentLightPack();
  /// Whether the pack may light the map. If not, logs the reason.
  static bool ValidateLightPackCompatibility(const SceneGIData& pack, std::string_view map_name);

  /// Adds the image effects that the pack and the quality allow. Each change of the light pack
  /// removes them from the main camera.
  void ApplyPostEffects(Camera& camera, const SceneGIData& pack) const;
  static void DisablePostEffects(Camera& camera, bool complete_destroy);

 private:
  void ApplyQuality();
  void LoadGlobalLightPack();

  DeviceQuality quality_;
  Subscription screen_resizes_;
  VFXQualityManager vfx_quality_;

  /// How many handles there are, by the pack's name.
  std::map<std::string, int, std::less<>> holders_;
  LightPackHandle global_pack_;
  Ref<SceneGIData> current_pack_;
};

/// Copies the renderer's settings, but not its mesh. Also copies the name and tag of its object.
void DeepCopyMeshRenderer(const MeshRenderer& source, MeshRenderer& target);

}  // namespace Vantor
