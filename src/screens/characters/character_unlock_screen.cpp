/*
 * Plays the celebration as a chain: load the effects, put them on a stage, wait for the reveal
 * delay, then open the popup with the hero, whose result leads back. The chain starts when the
 * screen becomes visible, or at once if it is already open and gets another hero. Stopping the
 * timer and dropping the stage and the assets undoes it, which happens on replacement, hiding and
 * unloading.
 */
#include "screens/characters/character_unlock_screen.h"

#include <algorithm>
#include <utility>

#include "analytics/analytics.h"
#include "camera_input/camera_manager.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "player_model/context/game_constants.h"
#include "screens/home/home_menus_manager.h"

namespace Vantor {

static constexpr std::string_view kEffects[] = {"act_vfx_hyperspace_char_unlock",
                                                "act_vfx_hyperspace_char_unlock_flash"};

void CharacterUnlockScreen::Initialize(std::string character_uid) {
  character_uid_ = std::move(character_uid);
  // Only asks for the opening here. Becoming visible loads the effects, so loading them here as
  // well would do it twice.
  if (!IsVisible()) {
    return GameService::Get().HomeMenusManager->OpenCelebration(ScreenTypes::CharacterUnlocked);
  }
  Reset();
  LoadEffects();
}

void CharacterUnlockScreen::OnVisibilityChanged() {
  if (IsVisible()) {
    SendClientEvent(EventId::CharacterUnlockScreenShown);
    LoadEffects();
  } else {
    Reset();
    SendClientEvent(EventId::CharacterUnlockScreenDismissed);
  }
}

void CharacterUnlockScreen::LoadEffects() {
  std::vector<AssetManager::Order> orders;
  for (const std::string_view row : kEffects) {
    orders.push_back(
        {std::string(Service::GetContentDatabase().GetString(row, ActionVFXColumnId::Vfx, ""))});
  }
  // The callback goes through these handles, so it relies on this assignment having been made.
  effects_ = Service::GetAssets().MultiLoad(std::move(orders), [this] { OnEffectsLoaded(); });
}

void CharacterUnlockScreen::OnEffectsLoaded() {
  // The hero and the button to continue must appear even if the effects fail.
  float delay = 0;
  // The delay is set last, so if showing the effects fails, it stays 0 and the hero appears
  // without a wait for effects that nobody sees.
  Debug::Guard([&] {
    ShowEffects();
    delay = TarvoShared::ConstantUtils::GetSeconds(
        TarvoShared::GameConstants::CHARACTER_UNLOCK_VFX_REVEAL_DELAY_MS);
  });
  reveal_.Start(std::max(delay, 0.F), [this] { DisplayCharacterInfo(); });
}

void CharacterUnlockScreen::ShowEffects() {
  // One parent for all the copies, since the stage is given a single object to show.
  const auto container = SceneObject::Create("CharacterUnlockFXContainer");
  for (const AssetHandle& effect : effects_) {
    // A missing effect is skipped, and the hero is still shown.
    const Ref<SceneObject> blueprint = As<SceneObject>(effect.Get());
    if (!blueprint) {
      Debug::LogError("An effect of the unlocking failed to load");
      continue;
    }
    SceneObject::Copy(blueprint, container)->SetActive(true);
  }
  const float field_of_view =
      GameUtils::GetGameConstantAsFloat("GEOMCTRL_FOV_CHARACTERUNLOCKSCREEN");
  // Replaces any earlier stage. The depth and the field of view are given again with the custom
  // camera values below, so change them in both places.
  stage_.emplace(GetElements().GetHyperspaceBgImage(),
                 CharacterGeometryControlWrapper::CAMERA_DEPTH,
                 CharacterGeometryControlWrapper::CAMERA_LAYER, field_of_view,
                 GameService::Get().CameraManager->Locator);
  // Additive effects can't be seen on a transparent background.
  stage_->SetCustomCameraValues({.Depth = CharacterGeometryControlWrapper::CAMERA_DEPTH,
                                 .FieldOfView = field_of_view,
                                 .Background = {0.02F, 0.06F, 0.12F, 1}});
  stage_->SetCustomAsset(container, {}, {0, 0, -1});
  AnnounceOpening();
  Analytics::EndRegion(ProfilerRegionId::CharacterUnlockLoad);
}

void CharacterUnlockScreen::DisplayCharacterInfo() {
  // The back button does nothing on this screen, so without the popup the player would be stuck
  // here.
  if (!info_popup_) return GameService::Get().HomeMenusManager->NavigateBack();
  info_popup_->Setup(character_uid_);
  info_popup_->OnModalResult = [](bool) { GameService::Get().HomeMenusManager->NavigateBack(); };
  info_popup_->Open(ScreenMode::Popup);
}

void CharacterUnlockScreen::Reset() {
  // The timer goes first, so that the popup can't open over a screen that is already hidden. The
  // stage goes before the assets from which its contents were copied.
  reveal_.Stop();
  stage_.reset();
  effects_.clear();
}

}  // namespace Vantor
