/*
 * Derives one shown state from a control's press, its own setting and the canvas groups above it,
 * and keeps the list of active controls that have a key. Presses, releases and changed settings
 * end in `Refresh`, which picks the state and calls the virtual `DoStateTransition`; that one
 * lowers the face and tints the graphic. Enabling goes through `Appear`, so that a control shows
 * its state at once instead of fading into it.
 */
#include "platform/ui/selectable.h"

#include "platform/audio/audio_events.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"

namespace Pellix::inline Platform {

// In the order in which the controls were enabled or got their key, the latest last. The pointers
// own nothing, so a control has to leave the list when it is disabled.
static std::vector<Selectable*> controls_with_keys;

const Color& ColorBlock::Get(SelectionState state) const {
  return state == SelectionState::Normal        ? Normal
         : state == SelectionState::Highlighted ? Highlighted
         : state == SelectionState::Pressed     ? Pressed
                                                : Disabled;
}

// The multiplier also scales the opacity: 0.5 halves it together with the brightness.
void ColorBlock::Tint(Graphic& graphic, SelectionState state, bool instant) const {
  const Color& color = Get(state);
  graphic.CrossFadeColor(
      {color.R * Multiplier, color.G * Multiplier, color.B * Multiplier, color.A * Multiplier},
      instant ? 0 : FadeSeconds, /*ignores_time_scale=*/true, /*fades_alpha=*/true);
}

// A copy starts unpressed and outside the key list, which it joins in `OnEnable`. It does take
// over `is_sunk_`: if the original was pressed, the copy's first transition to `Normal` then
// raises the face again.
Selectable::Selectable(const Selectable& other)
    : Component(other),
      PressSound(other.PressSound),
      TakesHeldPresses(other.TakesHeldPresses),
      key_(other.key_),
      face_(other.face_),
      is_sunk_(other.is_sunk_),
      colors_(other.colors_),
      is_interactable_(other.is_interactable_) {}

void Selectable::OnCopied(const CopiedObjects& copies) { copies.Repoint(face_); }

void Selectable::SetKey(int key) {
  // Erasing first prevents a second entry and moves a control whose key is set again to the end. A
  // key of 0 just removes it.
  std::erase(controls_with_keys, this);
  key_ = key;
  if (key != 0 && IsEnabled() && GetObject()->IsActiveInHierarchy()) {
    controls_with_keys.push_back(this);
  }
}

const std::vector<Selectable*>& Selectable::GetAllWithKeys() { return controls_with_keys; }

void Selectable::Sink(bool sinks) {
  // Only a change moves the face, so repeated calls don't add up: a Y of 10 becomes 6 and later 10
  // again. The move is relative, which keeps other changes of the position made in between.
  if (!face_ || std::exchange(is_sunk_, sinks) == sinks) return;
  face_->SetAnchoredPosition(face_->GetAnchoredPosition() + Vector2{0, sinks ? -SINKING : SINKING});
}

void Selectable::SetInteractable(bool interactable) {
  if (std::exchange(is_interactable_, interactable) != interactable) Refresh(/*instant=*/false);
}

// Walks from the control's own object up to the root, where one enabled group that isn't
// interactable is enough to block it. Disabled groups have no say.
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

void Selectable::Appear() {
  // Lets `Refresh` skip the fade for the rest of this frame, while the control is still being set
  // up.
  first_frame_ = Application::GetFrameCount();
  Refresh(/*instant=*/true);
}

void Selectable::Refresh(bool instant) {
  if (!IsEnabled() || !GetObject()->IsActiveInHierarchy()) return;
  instant = instant || first_frame_ == Application::GetFrameCount();
  // `Disabled` wins over a press. The press is still remembered, so a control that becomes
  // interactable under the finger looks pressed after the next refresh.
  const SelectionState state = !CanInteract() ? SelectionState::Disabled
                               : is_pressed_  ? SelectionState::Pressed
                                              : SelectionState::Normal;
  // Repeated calls must not restart a fade, which would never end.
  if (std::exchange(state_, state) != state || instant) DoStateTransition(state, instant);
}

void Selectable::DoStateTransition(SelectionState state, bool instant) {
  Sink(state == SelectionState::Pressed);
  if (const Ref<Graphic> graphic = GetObject()->Get<Graphic>()) {
    colors_.Tint(*graphic, state, instant);
  }
}

void Selectable::OnPressed(const PointerData&) {
  is_pressed_ = true;
  // A blocked control stays silent, although its press is recorded.
  if (!PressSound.empty() && CanInteract()) AudioEvents::Post(PressSound, AudioAction::Play);
  Refresh(/*instant=*/false);
}

void Selectable::OnReleased(const PointerData&) {
  is_pressed_ = false;
  Refresh(/*instant=*/false);
}

void Selectable::OnEnable() {
  // Setting the same key again puts the control into the list.
  if (key_ != 0) SetKey(key_);
  Appear();
}

void Selectable::OnDisable() {
  // `key_` itself is kept for the next `OnEnable`.
  if (key_ != 0) std::erase(controls_with_keys, this);
  // Otherwise a control disabled during a press could still look pressed when it is enabled again.
  is_pressed_ = false;
}

}  // namespace Pellix::inline Platform
