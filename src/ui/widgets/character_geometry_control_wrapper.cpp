/*
 * Drives one geometry control: `Initialize` creates it, `Show` gives it a character's asset,
 * animation and attachments, and `Hide` or `Unload` empties it again. When lighting is required,
 * `Show` leaves the control disabled and the light pack's callback enables it. The remembered
 * character uid links these steps, since it decides whether `Show` has anything to do.
 */
#include "ui/widgets/character_geometry_control_wrapper.h"

#include <utility>
#include <vector>

#include "camera_input/camera_manager.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/game_view.h"
#include "teams/character_utils.h"

namespace Vantor {

namespace {

// Pairs each asset with the locator at the same index. An asset without a counterpart gets an
// empty locator, so 3 assets and 2 locators still give 3 attachments.
std::vector<GeometryControl::Attachment> GetMenuAttachments(std::string_view character_uid) {
  const auto [assets, locators] = CharacterUtils::GetAttachmentsAssetsUI(character_uid);
  std::vector<GeometryControl::Attachment> attachments;
  for (size_t i = 0; i < assets.size(); ++i) {
    attachments.push_back(
        {std::string(assets[i]), std::string(i < locators.size() ? locators[i] : "")});
  }
  return attachments;
}

}  // namespace

CharacterGeometryControlWrapper::CharacterGeometryControlWrapper(
    std::string_view default_light_pack_uid, std::string_view fov_constant, bool allow_manipulation)
    : default_light_pack_uid_(default_light_pack_uid),
      fov_constant_(fov_constant),
      allow_manipulation_(allow_manipulation) {}

void CharacterGeometryControlWrapper::Initialize(ITextureImage& frame, bool require_lighting,
                                                 std::function<void(bool)> on_lighting_changed,
                                                 GeometryManipulationControl::IdleTurn idle_turn) {
  require_lighting_ = require_lighting;
  on_lighting_changed_ = std::move(on_lighting_changed);
  // The two assignments must stay above this return, or a later call could not change them.
  if (control_) return;
  const float field_of_view = GameUtils::GetGameConstantAsFloat(fov_constant_);
  CameraLocator& locator = GameService::Get().CameraManager->Locator;
  if (allow_manipulation_) {
    control_ = std::make_unique<GeometryManipulationControl>(
        frame, CAMERA_DEPTH, CAMERA_LAYER, field_of_view, locator, std::move(idle_turn));
  } else {
    control_ = std::make_unique<GeometryAnimationControl>(frame, CAMERA_DEPTH, CAMERA_LAYER,
                                                          field_of_view, locator);
  }
}

void CharacterGeometryControlWrapper::Show(std::string_view character_uid, bool is_idle,
                                           std::function<void()> on_asset_loaded) {
  if (!control_ || character_uid == character_uid_) return;
  character_uid_ = character_uid;
  control_->SetAsset(CharacterUtils::GetAssetName(character_uid),
                     CharacterUtils::GetAnimationNameForUI(character_uid),
                     GetMenuAttachments(character_uid), std::move(on_asset_loaded));
  control_->SetAnimatorBool("IdleOnly", is_idle);
  // With required lighting this also switches off a control that was still showing the previous
  // character, until `OnLightPackLoaded` enables it.
  control_->SetEnabled(!require_lighting_);
  if (require_lighting_) LoadLighting();
}

void CharacterGeometryControlWrapper::LoadLighting() {
  // The character's own pack comes first: the uid "rook" is looked up as "lp_rook". Only if that
  // has no name is the default pack tried.
  std::string_view name = RenderingManager::GetLightPackName(
      std::string(CHARACTER_LIGHTPACK_UID_PREFIX) + character_uid_);
  if (name.empty()) name = RenderingManager::GetLightPackName(default_light_pack_uid_);
  if (name.empty()) return;
  light_pack_ = GameService::GetView().RenderingManager->LoadLightPack(
      name, [this](const Ref<SceneGIData>& pack) { OnLightPackLoaded(pack); });
}

void CharacterGeometryControlWrapper::OnLightPackLoaded(const Ref<SceneGIData>& pack) {
  if (pack) {
    GameService::GetView().RenderingManager->ApplyLightPack(pack);
  } else {
    Debug::LogError("Light Pack failed to load");
  }
  // This runs after a failed load as well, so a missing pack costs the light but not the figure,
  // and the listener still gets its call.
  control_->SetEnabled(true);
  if (on_lighting_changed_) on_lighting_changed_(true);
}

void CharacterGeometryControlWrapper::Rotate(float degrees) {
  if (control_) control_->RotateAsset(degrees);
}

void CharacterGeometryControlWrapper::Hide() {
  Unload();
  if (control_) control_->SetEnabled(false);
  if (require_lighting_ && on_lighting_changed_) on_lighting_changed_(false);
}

void CharacterGeometryControlWrapper::Unload() {
  // Without this, a later `Show` of the same character would return early and leave the image
  // empty.
  character_uid_.clear();
  if (control_) control_->DestroyAsset();
  light_pack_ = {};
}

}  // namespace Vantor
