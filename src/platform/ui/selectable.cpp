#include "platform/ui/selectable.h"

#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"

namespace Pellix::inline Platform {

Selectable::Selectable(const Selectable& other)
    : Component(other), colors_(other.colors_), is_interactable_(other.is_interactable_) {}

void Selectable::SetInteractable(bool interactable) {
  if (std::exchange(is_interactable_, interactable) != interactable) Refresh(/*instant=*/false);
}

bool Selectable::CanInteract() const {
  if (!is_interactable_) return false;
  for (Ref<SceneObject> object = GetObject(); object; object = object->GetParent()) {
    const Ref<CanvasGroup> group = object->Get<CanvasGroup>();
    if (group && group->IsEnabled() && !group->IsInteractable()) return false;
  }
  return true;
}

void Selectable::SetColors(const ColorBlock& colors) {
  colors_ = colors;
  Refresh(/*instant=*/true);
}

void Selectable::Refresh(bool instant) {
  if (!IsEnabled() || !GetObject()->IsActiveInHierarchy()) return;
  const SelectionState state = !CanInteract() ? SelectionState::Disabled
                               : is_pressed_  ? SelectionState::Pressed
                                              : SelectionState::Normal;
  // A fade that begins again and again never ends.
  if (std::exchange(state_, state) != state || instant) DoStateTransition(state, instant);
}

void Selectable::DoStateTransition(SelectionState state, bool instant) {
  const Ref<Graphic> graphic = GetObject()->Get<Graphic>();
  if (!graphic) return;
  const Color& color = state == SelectionState::Normal        ? colors_.Normal
                       : state == SelectionState::Highlighted ? colors_.Highlighted
                       : state == SelectionState::Pressed     ? colors_.Pressed
                                                              : colors_.Disabled;
  const float factor = colors_.Multiplier;
  graphic->CrossFadeColor({color.R * factor, color.G * factor, color.B * factor, color.A * factor},
                          instant ? 0 : colors_.FadeSeconds, /*ignores_time_scale=*/true,
                          /*fades_alpha=*/true);
}

void Selectable::OnPressed(const PointerData&) {
  is_pressed_ = true;
  Refresh(/*instant=*/false);
}

void Selectable::OnReleased(const PointerData&) {
  is_pressed_ = false;
  Refresh(/*instant=*/false);
}

void Selectable::OnEnable() { Refresh(/*instant=*/true); }
void Selectable::OnDisable() { is_pressed_ = false; }

}  // namespace Pellix::inline Platform
