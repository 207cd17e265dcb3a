#pragma once

#include "core/vantor.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"
#include "platform/ui/sprite.h"

namespace Vantor {

/// The button of the game's templates. It colours more than its own graphic, and can be made to
/// look highlighted, pressed or disabled, in this rank, without any change in what it does.
class VantorButton final : public CopyableComponent<VantorButton, Button> {
 public:
  // Each may be null.
  Ref<Graphic> SecondaryGraphic;
  Ref<Graphic> TertiaryGraphic;
  Ref<Label> Text;
  Ref<Label> SecondaryText;

  ColorBlock SecondaryColors;
  ColorBlock TertiaryColors;
  /// Replace the labels' own colours, at once.
  ColorBlock TextColors;

  void ToggleHighlight(bool highlight) { Force(force_highlight_state_, highlight); }
  void TogglePressedState(bool pressed) { Force(force_pressed_state_, pressed); }
  void ToggleVisuallyDisabledState(bool disabled) { Force(force_disabled_state_, disabled); }
  /// While it is locked, the labels keep what others have given them.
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

/// Other colours for the buttons below its object: a slot may hold a main button that is not to
/// look like one. They take them over when they are first shown, and this key in place of theirs.
class ButtonLook final : public CopyableComponent<ButtonLook> {
 public:
  int Key = 0;
  Color OwnColor;
  Color SecondaryColor;
  Color TextColor;
};

/// Another icon for them.
class ButtonIcon final : public CopyableComponent<ButtonIcon> {
 public:
  Ref<Sprite> Icon;
};

/// Lets blueprints have what templates need beyond the components of the platform.
void RegisterGameUiComponents();

}  // namespace Vantor
