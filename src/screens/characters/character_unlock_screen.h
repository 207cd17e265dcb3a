#pragma once

#include <optional>
#include <string>
#include <vector>

#include "assets/asset_manager.h"
#include "core/host/timers.h"
#include "screens/base/game_screen.h"
#include "screens/characters/character_info_popup_screen.h"
#include "ui/bindings/effect_hyperspace_elements.h"
#include "ui/framework/controls/geometry_control.h"

namespace Vantor {

/// Celebrates a hero who was just unlocked, with effects and then a popup with his figure. Closing
/// the popup leads back to the previous screen.
class CharacterUnlockScreen final : public GameScreen<EffectHyperspaceElements> {
 public:
  bool OnBackButton() override { return true; }

  /// Opens the screen, or replaces the hero if it is open.
  void Initialize(std::string character_uid);
  void CleanUpExtraMemory() override { info_popup_->CleanUpExtraMemory(); }

 private:
  void OnScreenOpened() override {}
  void OnGameScreenUnloaded() override { Reset(); }
  void OnVisibilityChanged() override;

  void LoadEffects();
  void OnEffectsLoaded();
  void ShowEffects();
  void DisplayCharacterInfo();
  void Reset();

  Ref<CharacterInfoPopupScreen> info_popup_ =
      AddChildScreen(CreateScreen<CharacterInfoPopupScreen>(CharacterInfoDisplayType::UNLOCK));
  std::string character_uid_;
  std::vector<AssetHandle> effects_;
  std::optional<GeometryControl> stage_;
  ViewTimer reveal_;
};

}  // namespace Vantor
