#pragma once

#include <string>

#include "screens/base/popup_screen.h"
#include "ui/bindings/character_info_elements.h"
#include "ui/bindings/template_ability_character_info_elements.h"
#include "ui/bindings/template_character_portrait_small_elements.h"
#include "ui/bindings/template_icon_status_elements.h"
#include "ui/widgets/character_geometry_control_wrapper.h"

namespace Vantor {

enum class CharacterInfoDisplayType {
  /// A popup that explains a hero.
  INFO,
  /// Ends the celebration of an unlocked hero: it fills the screen, and only its button closes it.
  UNLOCK,
};

/// A hero's figure, story, rivals and abilities.
class CharacterInfoPopupScreen final : public PopupScreen<CharacterInfoElements> {
 public:
  /// With `INFO`, the owner must have a figure of its own that has loaded the lighting.
  explicit CharacterInfoPopupScreen(CharacterInfoDisplayType display_type)
      : display_type_(display_type) {}

  /// Call this before each opening.
  void Setup(std::string character_uid) { character_uid_ = std::move(character_uid); }
  void CleanUpExtraMemory() override { figure_.Unload(); }

 private:
  /// Degrees in a second.
  static constexpr float ROTATION_RATE = 8;

  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override { figure_.Unload(); }
  void OnVisibilityChanged() override;
  int GetPopupSize() const override;

  void SetupCharacterElements();
  std::string GetLore() const;
  void SetupArenaRivals() const;
  void SetupEnemyRoles() const;
  void SetupAbilities() const;

  TemplateLoader<TemplateAbilityCharacterInfoElements> ability_template_{*this};
  TemplateLoader<TemplateCharacterPortraitSmallElements> portrait_template_{*this};
  TemplateLoader<TemplateIconStatusElements> buff_icon_template_{*this};

  const CharacterInfoDisplayType display_type_;
  std::string character_uid_;
  CharacterGeometryControlWrapper figure_{
      CharacterGeometryControlWrapper::CHARACTER_DETAILS_LIGHTPACK_UID,
      "GEOMCTRL_FOV_CHARACTERDETAILSSCREEN", /*allow_manipulation=*/true};
};

}  // namespace Vantor
