/*
 * Turns the state of a button into colours for its extra graphics and labels, after forced states
 * have replaced the real one. Changing a force flag repeats the transition at once, so the look
 * follows without any input. On waking, a button takes over colours, key and icon from components
 * further up in the hierarchy. The registration at the end maps the setting names used in
 * templates to these fields.
 */
#include "ui/widgets/vantor_button.h"

#include <utility>

#include "platform/blueprints/component_types.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/component_settings.h"
#include "platform/ui/image.h"
#include "ui/framework/element_info.h"
#include "ui/framework/engine/engine_gradient.h"

namespace Vantor {

namespace {

// The block and the state are template arguments, so each pair yields a plain function that fits
// into the settings table. The cast holds because these functions are registered for
// `VantorButton` alone.
template <ColorBlock VantorButton::*Block, Color ColorBlock::*State>
bool ApplyButtonColor(Component& button, const SettingValue& text) {
  return text.Read((static_cast<VantorButton&>(button).*Block).*State);
}

bool ApplyLookKey(Component& look, const SettingValue& text) {
  const int key = FindKey(text.Text);
  static_cast<ButtonLook&>(look).Key = key;
  // A result of 0 or less reports the text as unusable.
  return key > 0;
}

}  // namespace

void VantorButton::DoStateTransition(SelectionState state, bool instant) {
  // Each check overwrites the one before, so their order is their rank: if disabled and
  // highlighted are both forced, the state ends as `Highlighted`.
  if (force_disabled_state_) state = SelectionState::Disabled;
  if (force_pressed_state_) state = SelectionState::Pressed;
  if (force_highlight_state_) state = SelectionState::Highlighted;
  // The base gets the replaced state too, so the button's own graphic matches the others.
  Button::DoStateTransition(state, instant);
  if (!GetObject()->IsActiveInHierarchy()) return;

  if (SecondaryGraphic) SecondaryColors.Tint(*SecondaryGraphic, state, instant);
  if (TertiaryGraphic) TertiaryColors.Tint(*TertiaryGraphic, state, instant);
  // The lock covers the labels only; the graphics above are tinted regardless.
  if (is_text_color_locked_) return;
  if (Text) Text->SetColor(TextColors.Get(state));
  if (SecondaryText) SecondaryText->SetColor(TextColors.Get(state));
}

void VantorButton::Force(bool& flag, bool value) {
  // `std::exchange` sets the flag and returns the old value, so the refresh already sees the new
  // one, and setting the same value again does nothing.
  if (std::exchange(flag, value) != value) Refresh(/*instant=*/true);
}

void VantorButton::OnWake() {
  const Ref<ButtonIcon> icon = GetObject()->GetUpward<ButtonIcon>();
  // The icon is drawn by the tertiary graphic, whose object must therefore have an `Image`.
  if (icon && TertiaryGraphic) TertiaryGraphic->GetObject()->Get<Image>()->SetSprite(icon->Icon);
  const Ref<ButtonLook> look = GetObject()->GetUpward<ButtonLook>();
  if (!look) return;
  SetKey(look->Key);
  // Only the normal and pressed colours are replaced; highlighted and disabled ones stay as the
  // template set them.
  SecondaryColors.Normal = SecondaryColors.Pressed = look->SecondaryColor;
  TextColors.Normal = TextColors.Pressed = look->TextColor;
  ColorBlock own = GetColors();
  own.Normal = own.Pressed = look->OwnColor;
  SetColors(own);
}

// Without this, a copied button would colour the graphics and labels of the original. A new
// reference to a part of the button has to be added here.
void VantorButton::OnCopied(const CopiedObjects& copies) {
  Button::OnCopied(copies);
  copies.Repoint(SecondaryGraphic);
  copies.Repoint(TertiaryGraphic);
  copies.Repoint(Text);
  copies.Repoint(SecondaryText);
}

// Builds a setting's name and its function from the same two words: `Secondary` and `Normal` give
// "SecondaryNormalColor", which writes `SecondaryColors.Normal`.
#define VANTOR_BUTTON_COLOR(Part, State) \
  { #Part #State "Color", ApplyButtonColor < &VantorButton::Part##Colors, &ColorBlock::State> }
#define VANTOR_BUTTON_COLORS(Part)                                           \
  VANTOR_BUTTON_COLOR(Part, Normal), VANTOR_BUTTON_COLOR(Part, Highlighted), \
      VANTOR_BUTTON_COLOR(Part, Pressed), VANTOR_BUTTON_COLOR(Part, Disabled)

void RegisterGameUiComponents() {
  ElementInfo::Register();
  EngineGradient::Register();
  ComponentType::Register<VantorButton>(
      "VantorButton",
      {SettingOf<&VantorButton::SecondaryGraphic>("SecondaryGraphic"),
       SettingOf<&VantorButton::TertiaryGraphic>("TertiaryGraphic"),
       SettingOf<&VantorButton::Text>("Text"),
       SettingOf<&VantorButton::SecondaryText>("SecondaryText"), VANTOR_BUTTON_COLORS(Secondary),
       VANTOR_BUTTON_COLORS(Tertiary), VANTOR_BUTTON_COLORS(Text)},
      GetSelectableSettings());
  ComponentType::Register<ButtonLook>("ButtonLook",
                                      {SettingOf<&ButtonLook::OwnColor>("OwnColor"),
                                       SettingOf<&ButtonLook::SecondaryColor>("SecondaryColor"),
                                       SettingOf<&ButtonLook::TextColor>("TextColor"),
                                       {"Key", ApplyLookKey}});
  // The setting is called "Sprite" in templates, although the field is `Icon`.
  ComponentType::Register<ButtonIcon>("ButtonIcon", {SettingOf<&ButtonIcon::Icon>("Sprite")});
}

#undef VANTOR_BUTTON_COLORS
#undef VANTOR_BUTTON_COLOR

}  // namespace Vantor
