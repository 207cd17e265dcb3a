/*
 * Declares the settings popup, which builds its widgets when its elements have loaded and
 * refreshes them when it appears. Its methods are private, as it is driven by the overridden hooks
 * and by the handlers they install.
 */
#pragma once

#include <optional>
#include <string_view>

#include "screens/base/choice_popups.h"
#include "screens/base/popup_screen.h"
#include "screens/settings/settings_choices.h"
#include "screens/settings/settings_drop_down.h"
#include "ui/bindings/settings_elements.h"
#include "ui/widgets/radio_group.h"

namespace Vantor {

/// The settings, each of which is saved at once, and information about the game.
class SettingsPopupScreen final : public PopupScreen<SettingsElements> {
  static constexpr int AIM_SENSITIVITY_SLIDER_SNAP_TICK_COUNT = 17;

  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_FULL_SCREEN; }

  void SetupAimSlider();
  void SetupExternalAccountButton();
  void RefreshExternalAccountButton();
  void SetupAboutSection();
  void SetupPage(ITemplate<BtnTemplatePrimaryElements> button, std::string_view text_id,
                 std::string_view address_id);
  void ShowSection(bool is_about);
  void RefreshLanguages();
  void AskForLanguage(const std::string& locale);
  void RefreshRegions();
  void OnRegionSelected(const std::string& region);

  // Both drop-downs keep a reference to this loader. It is declared before them so that it is
  // destroyed after them.
  TemplateLoader<TemplateDropdownListItemElements> entry_template_{*this};
  // One confirmation for the help, privacy and terms pages; it gets a new callback at each click.
  Ref<ConfirmationPopupScreen> leave_game_popup_ =
      AddChildScreen(CreateScreen<ConfirmationPopupScreen>());
  // Holds the latest question about the language. A new question takes the place of the old one.
  OwnedScreen<YesNoPopupScreen> language_question_;
  /// The two sections: the settings (false), and information about the game (true).
  RadioGroup<bool> sections_{[this](bool is_about) { ShowSection(is_about); },
                             /*use_pressed_state=*/true};
  // This and the two drop-downs are empty until `OnGameScreenLoaded`, because they are built from
  // the loaded elements.
  std::optional<SettingsChoices> choices_;
  std::optional<SettingsDropDown> languages_;
  std::optional<SettingsDropDown> regions_;
};

}  // namespace Vantor
