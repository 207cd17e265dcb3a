/*
 * Turns the stored quality tier into engine settings, and switches the light pack that lights the
 * scene. `ApplyQuality` fills `quality_` and `vfx_quality_`, which the methods that adapt objects
 * and cameras read later. `LoadLightPack` counts handles by name, while `ApplyLightPack` alone
 * changes `current_pack_`. When the last handle of the current pack goes, control returns to the
 * global pack, which is loaded again if it isn't there.
 */
#include "camera_input/rendering/rendering_manager.h"

#include "camera_input/camera_layer.h"
#include "camera_input/camera_manager.h"
#include "camera_input/rendering/color_correction_engine_behavior.h"
#include "camera_input/rendering/scene_gi_utils.h"
#include "content/configs/pref_constants.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/missions_sheets.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "platform/rendering/mesh_renderer.h"
#include "platform/rendering/screen.h"
#include "platform/system/preferences.h"
#include "platform/text/text.h"

namespace Vantor {
namespace {

/// The background lies beyond the distance at which the world's layer is culled.
void MoveBackgroundToItsLayer(const Ref<SceneObject>& object) {
  // The search ends at a tagged object, because its whole subtree moves with it.
  if (object->GetTag() == "background") {
    return EngineUtils::SetLayerRecursively(object, CameraLayer::BACKGROUND);
  }
  for (int i = 0; i < object->GetChildCount(); i++) MoveBackgroundToItsLayer(object->GetChild(i));
}

}  // namespace

RenderingManager::RenderingManager() {
  ApplyQuality();
  // The size of the window affects the resolution that a tier gets, so a resize applies the whole
  // quality again.
  screen_resizes_ = Screen::SubscribeToResize([this] { ApplyQuality(); });
  LoadGlobalLightPack();
}

// Members are destroyed after this body, in reverse order of declaration. `global_pack_` therefore
// runs its release callback while `holders_` still exists, and that callback tests `self` before
// it touches the map.
RenderingManager::~RenderingManager() {
  EndLife();
  if (current_pack_) SceneGIUtils::Clear(*current_pack_);
}

// `vfx_quality_` keeps its own level, so both must change together. Objects and cameras are not
// revisited here: they keep what the optimizing methods gave them until those are called again.
void RenderingManager::ApplyQuality() {
  quality_ = DeviceQuality::Apply(GetRenderQualityTierSetting());
  vfx_quality_.QualityLevel = quality_.VfxQuality;
}

int RenderingManager::GetRenderQualityTierSetting() {
  return Preferences::GetInt(PrefConstants::PREF_RENDER_QUALITY_TIER,
                             DeviceQuality::AUTOMATIC_TIER);
}

// With four tiers, -1 to 3 are valid; 4 or -2 changes neither the preference nor the quality. The
// automatic tier is kept as a missing preference, for which the getter returns -1. Storing comes
// first, since `ApplyQuality` reads the tier back from the preferences.
bool RenderingManager::SetRenderQualityTierSetting(int tier) {
  const bool is_tier = tier >= DeviceQuality::AUTOMATIC_TIER && tier < DeviceQuality::TIER_COUNT;
  if (tier == DeviceQuality::AUTOMATIC_TIER) {
    Preferences::Remove(PrefConstants::PREF_RENDER_QUALITY_TIER);
  } else if (is_tier) {
    Preferences::SetInt(PrefConstants::PREF_RENDER_QUALITY_TIER, tier);
  }
  if (is_tier) ApplyQuality();
  return is_tier;
}

float RenderingManager::GetResetQualitySettingsTierThreshold() {
  return GameUtils::GetGameConstantAsFloat("RESET_QUALITY_SETTINGS_THRESHOLD");
}

void RenderingManager::OptimizeObjects(const Ref<SceneObject>& root) const {
  vfx_quality_.ApplyQualitySettings(root);
  if (quality_.BatchCombineMode == CombineMode::StaticEngine) BatchStatic(*root);
  MoveBackgroundToItsLayer(root);
}

void RenderingManager::OptimizeCameraSettings(Camera& camera) const {
  // The array is read, changed and written back so that the other layers keep their distances.
  std::array<float, 32> distances = camera.GetLayerCullDistances();
  distances[CameraLayer::WORLD] = quality_.WorldCullingDistance;
  camera.SetLayerCullDistances(distances);
}

std::string_view RenderingManager::GetLightPackName(std::string_view light_pack_uid) {
  return Service::GetContentDatabase().GetString(light_pack_uid, LightPacksColumnId::AssetName, "");
}

// Takes two lookups: the map's row gives the uid of its light pack, whose row gives the name of
// the asset.
std::string_view RenderingManager::GetLightPackNameOfMap(std::string_view map_uid) {
  return GetLightPackName(
      Service::GetContentDatabase().GetString(map_uid, MapsColumnId::LightPackUid, ""));
}

void RenderingManager::LoadGlobalLightPack() {
  if (Settings::GetInstance().IsHeadlessServer) return;
  const std::string_view name = GetLightPackName("lp_default");
  if (name.empty()) {
    return Debug::LogError("Could not load default global light pack. Asset name not found.");
  }
  global_pack_ = LoadLightPack(name, [this](const Ref<SceneGIData>& pack) {
    if (!pack) return Debug::LogError("Failed to load the default global light pack");
    // A map's pack may have arrived first, and must not be replaced by the global one.
    if (!current_pack_) ApplyLightPack(pack);
  });
}

LightPackHandle RenderingManager::LoadLightPack(
    std::string_view name, std::function<void(const Ref<SceneGIData>&)> on_loaded) {
  LightPackHandle handle;
  handle.asset_ = Service::GetAssets().Load(
      name, [on_loaded = std::move(on_loaded)](const Ref<EngineObject>& asset) {
        on_loaded(SceneGIData::Of(asset));
      });
  // A new name starts at zero. Two handles of one pack make 2; destroying the first leaves 1 and
  // changes nothing, and destroying the second reaches 0 and gives up the pack.
  holders_[std::string(name)]++;
  // Captures a handle to keep the pack loaded, since `UnloadCurrentLightPack` still needs it.
  handle.use_ = Subscription([self = Ref(this), key = std::string(name), asset = handle.asset_] {
    if (!self || --self->holders_[key] > 0) return;
    // Null if the pack hasn't loaded or has failed, in which case it can't be lighting the scene.
    const Ref<SceneGIData> pack = SceneGIData::Of(asset.Get());
    if (pack && pack == self->current_pack_) self->UnloadCurrentLightPack();
  });
  return handle;
}

// Null is allowed and leaves the scene without a pack. Applying the current pack again does
// nothing, even with another `root`. The old pack is cleared before the new one is applied,
// because clearing resets lightmaps and would undo the new pack's work.
void RenderingManager::ApplyLightPack(const Ref<SceneGIData>& pack, const Ref<SceneObject>& root) {
  if (pack == current_pack_) return;
  if (current_pack_) SceneGIUtils::Clear(*current_pack_);
  // At the end of the game, the camera may already be destroyed.
  const Ref<Camera> camera = GameService::Get().CameraManager->MainWorldCamera.GetCam();
  // Without a camera no pack counts as current, so a later call with the same pack isn't taken for
  // a repetition.
  current_pack_ = camera ? pack : nullptr;
  if (camera) DisablePostEffects(*camera, /*complete_destroy=*/true);
  if (current_pack_) SceneGIUtils::ApplyBundledSceneGIData(*pack, root);
}

void RenderingManager::UnloadCurrentLightPack() {
  // If the global pack is missing, this applies null. The load below then finds no current pack
  // when it ends, and its callback applies the global one.
  ApplyLightPack(global_pack_.Get());
  // The download may have failed when the game started.
  if (!global_pack_.Get()) LoadGlobalLightPack();
}

// A pack that names no level passes with a warning. Case doesn't matter, so "Arena" fits "arena".
bool RenderingManager::ValidateLightPackCompatibility(const SceneGIData& pack,
                                                      std::string_view map_name) {
  if (pack.LevelName.empty()) {
    Debug::LogWarning("Lightpack does not have a level file association");
  } else if (!Text::EqualsIgnoreCase(pack.LevelName, map_name)) {
    Debug::LogErrorFormat("Lightpack is not compatible with the map: {0}. It was created for: {1} ",
                          map_name, pack.LevelName);
    return false;
  }
  return true;
}

void RenderingManager::ApplyPostEffects(Camera& camera, const SceneGIData& pack) const {
  if (quality_.ColorCorrectionEnabled && pack.ColorCorrectionLUT3D) {
    ColorCorrectionEngineBehavior::EnableColorCorrection(camera, pack.ColorCorrectionLUT3D);
  }
  // Content can ask for bloom, but the game has none.
  if (quality_.BloomEnabled) Debug::LogWarning("Bloom shader was not found.");
}

void RenderingManager::DisablePostEffects(Camera& camera, bool complete_destroy) {
  // The effects are gathered before the loop, so destroying them can't disturb the list that is
  // being walked.
  std::vector<Ref<ImageEffect>> effects;
  camera.GetObject()->GetAll(effects);
  for (const Ref<ImageEffect>& effect : effects) {
    complete_destroy ? effect->Destroy() : effect->SetEnabled(false);
  }
}

void DeepCopyMeshRenderer(const MeshRenderer& source, MeshRenderer& target) {
  target.GetObject()->SetName(source.GetObject()->GetName());
  target.GetObject()->SetTag(source.GetObject()->GetTag());
  target.SetSharedMaterials(source.GetSharedMaterials());
  target.SetSortingLayerId(source.GetSortingLayerId());
  target.SetSortingOrder(source.GetSortingOrder());
  // A place in a lightmap suits only a mesh with the same lightmap coordinates. The mesh isn't
  // copied, so the caller must see to that.
  target.Lightmap = source.Lightmap;
  target.RealtimeLightmap = source.RealtimeLightmap;
  target.CastsShadows = source.CastsShadows;
  target.ReceivesShadows = source.ReceivesShadows;
  target.LightProbes = source.LightProbes;
  target.ReflectionProbes = source.ReflectionProbes;
  target.ProbeAnchor = source.ProbeAnchor;
}

}  // namespace Vantor
