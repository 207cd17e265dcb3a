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

/// Celebrates a hero who has just joined: lights and a flash, out of which he steps. When the
/// player has met him, it leads back.
class CharacterUnlockScreen final : public GameScreen<EffectHyperspaceElements> {
 public:
  bool OnBackButton() override { return true; }

  /// Opens it; if it is open, this hero takes the place of the last.
  void Initialize(std::string character_uid);
  void CleanUpExtraMemory() override { info_popup_->CleanUpExtraMemory(); }

 private:
  void OnScreenOpened() override {}
  void OnGameScreenUnloaded() override { Reset(); }
  void OnVisibilityChanged() override;

  void LoadEffects();
  void OnEffectsLoaded();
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
