#pragma once

#include <string>
#include <vector>

#include "platform/scenes/component.h"
#include "platform/ui/event_system.h"

namespace Pellix::inline Platform {

class Graphic;
class RectTransform;

enum class SelectionState { Normal, Highlighted, Pressed, Disabled };

/// The tints of a control's graphic, by state.
struct ColorBlock {
  Color Normal = {1, 1, 1, 1};
  Color Highlighted = {0.96F, 0.96F, 0.96F, 1};
  Color Pressed = {0.78F, 0.78F, 0.78F, 1};
  Color Disabled = {0.78F, 0.78F, 0.78F, 0.5F};
  float Multiplier = 1;
  float FadeSeconds = 0.1F;

  const Color& Get(SelectionState state) const;
  /// `instant`: without a fade.
  void Tint(Graphic& graphic, SelectionState state, bool instant) const;
};

/// A control: something that players press. It tints the graphic on its object.
class Selectable : public Component {
 public:
  /// How far the face of a pressed control sinks, in units.
  static constexpr float SINKING = 4;

  /// The audio event of a press; empty for none.
  std::string PressSound;
  /// For triggers, which act for as long as they are pressed. A finger or key that is already down
  /// when the control can be pressed also presses it, unless the press was meant for another
  /// control. While the control can't interact, it is released.
  bool TakesHeldPresses = false;

  /// The `KeyCode` that presses this control; 0 for none. The key acts like a finger on the middle
  /// of the control, so whatever takes touches there stops the key. If the key could press several
  /// controls, it presses none, except for Escape, which presses the one that was enabled or got
  /// its key last. Printable keys click when pressed, others when released.
  int GetKey() const { return key_; }
  void SetKey(int key);
  /// All enabled controls with a key.
  static const std::vector<Selectable*>& GetAllWithKeys();
  /// The part that is lowered while the control looks pressed; may be null.
  void SetFace(const Ref<RectTransform>& face) { face_ = face; }

  /// The control's own setting; `CanInteract` also checks the canvas groups.
  bool IsInteractable() const { return is_interactable_; }
  void SetInteractable(bool interactable);
  /// Whether the control and all canvas groups at or above it are interactable.
  bool CanInteract() const;

  const ColorBlock& GetColors() const { return colors_; }
  void SetColors(const ColorBlock& colors);
  /// Shows the state. `instant`: without a fade.
  virtual void DoStateTransition(SelectionState state, bool instant);
  /// Updates the shown state after a change of the control or its canvas groups.
  void Refresh(bool instant);
  /// Shows the state without a fade, also if it changes again in this frame. For a control that is
  /// about to become visible.
  void Appear();

  // Called for touches and keys on this control. Overrides may destroy anything.

  virtual void OnPressed(const PointerData& pointer);
  /// Called in each frame after that of `OnPressed`, while a finger holds the control.
  virtual void OnHeld(const PointerData& pointer) { static_cast<void>(pointer); }
  virtual void OnReleased(const PointerData& pointer);
  /// Called after a release on the control, or as soon as a printable key presses it.
  virtual void OnClicked() {}
  /// Called when something else, or nothing, is selected instead.
  virtual void OnDeselected() {}
  /// Whether the control needs the moves of a touch for itself, so that nothing may scroll.
  virtual bool KeepsTouch() const { return false; }

 protected:
  Selectable() = default;
  Selectable(const Selectable& other);

  void OnEnable() override;
  void OnDisable() override;
  /// Overrides must call this one.
  void OnCopied(const CopiedObjects& copies) override;

 private:
  void Sink(bool sinks);

  int key_ = 0;
  Ref<RectTransform> face_;
  bool is_sunk_ = false;
  ColorBlock colors_;
  bool is_interactable_ = true;
  bool is_pressed_ = false;
  SelectionState state_ = SelectionState::Normal;
  int first_frame_ = -1;  // The frame of the last `Appear`.
};

}  // namespace Pellix::inline Platform
