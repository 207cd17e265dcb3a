#pragma once

#include <string>
#include <string_view>

#include "camera_input/input_observer.h"
#include "platform/system/subscription.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/tooltip_elements.h"

namespace Vantor {

/// A hint at any position, closed by the next touch or the back button. Derive from
/// `TooltipBaseScreen<T>`.
class ITooltipScreen : public GameScreenBase, private IInputObserver {
 public:
  /// `seconds`: in view time; 0 for no limit. `position`: in world space.
  void ShowTooltipScreen(float seconds, const Vector3& position);
  void HideTooltipScreen();
  bool OnBackButton() override;

 protected:
  explicit ITooltipScreen(const TemplateDescription& description) : GameScreenBase(description) {}

  /// Fills the elements. Called each time that the tooltip is shown.
  virtual void SetupElements() {}

  void OnScreenUnloaded() override;
  void HandleVisibilityChange() override;

 private:
  EatResponse OnPress(const TouchInfo& touch) override;

  ViewTimer timer_;
  Subscription touches_;
};

template <class T>
class TooltipBaseScreen : public ScreenBase<T, ITooltipScreen> {};

/// Shows the name and the role of a character.
class TooltipScreen final : public TooltipBaseScreen<TooltipElements> {
 public:
  /// Seconds.
  static constexpr float TOOLTIP_LENGTH = 3;

  /// Makes clicks on `button` show the name, but only in the home. `character_uid` may be a squad.
  static void ShowOnClick(IButton& button, std::string_view character_uid);

  void ShowTooltip(std::string_view character_uid, float seconds, const Vector3& position);

 private:
  void SetupElements() override;

  std::string character_uid_;
};

}  // namespace Vantor
