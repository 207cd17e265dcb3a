#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "screens/base/game_screen.h"
#include "screens/characters/ability_upgrade_popup_screen.h"
#include "screens/characters/character_info_popup_screen.h"
#include "screens/characters/character_rank_up_popup_screen.h"
#include "screens/characters/character_use_xp_popup_screen.h"
#include "ui/bindings/character_details_elements.h"
#include "ui/bindings/template_character_ability_card_elements.h"
#include "ui/bindings/template_icon_status_elements.h"
#include "ui/widgets/character_geometry_control_wrapper.h"

namespace Vantor {

/// The page of one hero: his figure, his abilities, and the ways to improve him. If the player
/// doesn't own the hero, it shows the progress towards unlocking him.
class CharacterDetailsScreen final : public GameScreen<CharacterDetailsElements> {
 public:
  /// Call this before the screen is opened.
  void InitializeCharacterDetails(std::string character_uid);
  void CleanUpExtraMemory() override { figure_.Unload(); }

 private:
  static constexpr int NUM_NORMAL_ABILITY_SLOTS = 2;
  static constexpr float LOCKED_INFO_ALPHA = 0.25F;

  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override { figure_.Unload(); }
  void OnVisibilityChanged() override;
  void OnVisibleAndLayoutReady() override { AnnounceOpening(); }
  void DisableVfx() override;
  /// A popup that has closed may have changed the hero.
  void EnableVfx() override { RefreshOnVisible(); }

  /// Updates everything except the figure and the effects.
  void RefreshScreen();
  void RefreshOnVisible();
  /// Plays the entrance effect, if the player owns the hero.
  void PlayReveal();
  void OnNextCharSelected(bool is_next);
  void OnInfoButtonClicked();
  void OnRankUpButtonClicked();
  void OnUseCreditsButtonClicked();
  void OnAbilitySelected(int slot);

  // The panels, in character_details_panels.cpp.
  void SetUpPanels();
  void RefreshRank() const;
  void RefreshLevel() const;
  void RefreshAbilitySlots();
  void RefreshAbilitySlot(int slot);
  struct CardPlace {
    IListBox& List;
    int Index;
  };
  CardPlace GetAbilityCardPlace(int slot) const;
  /// Turns the effects on or off. They are off while a popup covers the screen.
  void ShowVfx(bool is_on);
  /// Shows or hides the frame that marks the ability pressed last as upgraded.
  void FrameOpenedAbility(bool is_on) const;

  TemplateLoader<TemplateCharacterAbilityCardElements> ability_card_template_{*this};
  TemplateLoader<TemplateIconStatusElements> buff_icon_template_{*this};
  Ref<CharacterInfoPopupScreen> info_popup_ =
      AddChildScreen(CreateScreen<CharacterInfoPopupScreen>(CharacterInfoDisplayType::INFO));
  Ref<CharacterRankUpPopupScreen> rank_up_popup_ =
      AddChildScreen(CreateScreen<CharacterRankUpPopupScreen>());
  Ref<AbilityUpgradePopupScreen> ability_popup_ =
      AddChildScreen(CreateScreen<AbilityUpgradePopupScreen>());
  Ref<CharacterUseXpPopupScreen> use_xp_popup_ =
      AddChildScreen(CreateScreen<CharacterUseXpPopupScreen>());

  std::string character_uid_;
  CharacterGeometryControlWrapper figure_{
      CharacterGeometryControlWrapper::CHARACTER_DETAILS_LIGHTPACK_UID,
      "GEOMCTRL_FOV_CHARACTERDETAILSSCREEN", /*allow_manipulation=*/true};

  // Whether the hero has improved since the effects were last shown.
  bool has_rank_grown_ = false;
  bool has_power_grown_ = false;
  bool has_slot_grown_ = false;
  /// The ability that was pressed last, if any.
  std::optional<int> opened_slot_;
};

}  // namespace Vantor
