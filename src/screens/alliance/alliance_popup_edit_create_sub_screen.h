#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/host/timers.h"
#include "player_meta/alliance/alliance_manager.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/alliances_popup_elements.h"
#include "ui/bindings/btn_template_icon_large_elements.h"

namespace Vantor {

/// The form to found an alliance or change it.
class AlliancePopupEditCreateSubScreen final : public ScreenSubView<AlliancesPopupElements> {
 public:
  struct Actions {
    /// Opens the selection of flags.
    std::function<void()> ChooseIcon;
    std::function<void()> Close;
  };

  AlliancePopupEditCreateSubScreen(AlliancesPopupElements& elements, Actions actions);

  void LoadView() override;
  /// Empties the form for a new alliance, or fills it from the player's own.
  void Show(bool should_create);
  /// Stops the repeats of a button that is held down.
  void Hide() { player_level_timer_.Stop(); }

  const std::string& GetIcon() const { return info_.Icon; }
  void UpdateIcon(std::string_view icon);

 private:
  static constexpr int MAX_LEVEL = 100;
  /// Seconds between the steps while a button is held.
  static constexpr float MIN_LEVEL_TIMER_DELAY = 0.4F;

  void SetUpStepper(ITemplate<class BtnTemplateSecondaryIconElements> slot, std::string_view icon,
                    std::function<void()> step, bool can_be_held);
  void StepEnrollmentType(int step);
  void StepPlayerLevel(int step);
  void ShowCreationCost();
  void OnCreateButtonClicked();
  /// Shows a message and returns false if a text is invalid.
  bool Validate(std::string_view name, std::string_view description) const;

  const Actions actions_;
  bool is_create_mode_ = true;
  /// The form's values, except for those in text fields.
  AllianceInfo info_;
  TrueTimer player_level_timer_;
};

/// The selection of the alliance's flag.
class AlliancePopupIconSelectSubScreen final : public ScreenSubView<AlliancesPopupElements> {
 public:
  using OnIconSelected = std::function<void(const std::string& icon)>;

  AlliancePopupIconSelectSubScreen(
      AlliancesPopupElements& elements,
      const TemplateLoader<BtnTemplateIconLargeElements>& icon_template, OnIconSelected on_confirm)
      : ScreenSubView(elements),
        icon_template_(icon_template),
        on_confirm_(std::move(on_confirm)) {}

  void LoadView() override;
  void Show(std::string_view selected_icon);

 private:
  void SelectIcon(BtnTemplateIconLargeElements& item);

  const TemplateLoader<BtnTemplateIconLargeElements>& icon_template_;
  const OnIconSelected on_confirm_;
  BtnTemplateIconLargeElements* selected_item_ = nullptr;
};

}  // namespace Vantor
