#pragma once

#include "core/vantor.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"
#include "platform/ui/sprite.h"

namespace Vantor {

/// The button of the game's templates. It also colours other graphics, and can be forced to look
/// highlighted, pressed or disabled (the first of these wins) without behaving so.
class VantorButton final : public CopyableComponent<VantorButton, Button> {
 public:
  // Each may be null.
  Ref<Graphic> SecondaryGraphic;
  Ref<Graphic> TertiaryGraphic;
  Ref<Label> Text;
  Ref<Label> SecondaryText;

  ColorBlock SecondaryColors;
  ColorBlock TertiaryColors;
  /// Replaces the labels' own colours, without a transition.
  ColorBlock TextColors;

  void ToggleHighlight(bool highlight) { Force(force_highlight_state_, highlight); }
  void TogglePressedState(bool pressed) { Force(force_pressed_state_, pressed); }
  void ToggleVisuallyDisabledState(bool disabled) { Force(force_disabled_state_, disabled); }
  /// While locked, the button doesn't change the colours of its labels.
  void LockLabelTextColor(bool locked) { Force(is_text_color_locked_, locked); }

  void DoStateTransition(SelectionState state, bool instant) override;

 private:
  void Force(bool& flag, bool value);
  void OnWake() override;
  void OnCopied(const CopiedObjects& copies) override;

  bool force_highlight_state_ = false;
  bool force_pressed_state_ = false;
  bool force_disabled_state_ = false;
  bool is_text_color_locked_ = false;
};

/// Replaces the normal colours and the keyboard key of the buttons below its object when they are
/// first shown, for instance if a main button in a slot should look like a minor one.
class ButtonLook final : public CopyableComponent<ButtonLook> {
 public:
  int Key = 0;
  Color OwnColor;
  Color SecondaryColor;
  Color TextColor;
};

/// Replaces the icon of the buttons below its object.
class ButtonIcon final : public CopyableComponent<ButtonIcon> {
 public:
  Ref<Sprite> Icon;
};

/// Registers the components that templates need beyond those of the platform.
void RegisterGameUiComponents();

}  // namespace Vantor
