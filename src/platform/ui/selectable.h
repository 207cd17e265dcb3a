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

  /// While this key is down, a pointer of its own presses the middle of the control: what stops a
  /// finger there stops the key. A key that could press several presses none; Escape, the one that
  /// came last. Keys that make a character click as they go down, Return and Escape when they are
  /// released. As `KeyCode` counts; 0 for none.
  int GetKey() const { return key_; }
  void SetKey(int key);
  /// The enabled controls that have one.
  static const std::vector<Selectable*>& GetAllWithKeys();
  /// The part that is lowered while the control looks pressed; may be null.
  void SetFace(const Ref<RectTransform>& face) { face_ = face; }

  /// The control's own flag.
  bool IsInteractable() const { return is_interactable_; }
  void SetInteractable(bool interactable);
  /// Whether all canvas groups above it agree.
  bool CanInteract() const;

  const ColorBlock& GetColors() const { return colors_; }
  void SetColors(const ColorBlock& colors);
  /// Shows the state. `instant`: without a fade.
  virtual void DoStateTransition(SelectionState state, bool instant);
  /// Looks at what has changed around it.
  void Refresh(bool instant);
  /// Called when it becomes visible. Changes of its state in the same frame are shown at once,
  /// without a fade.
  void Appear();

  // Called by the input module for a touch that began here. They may destroy anything.

  virtual void OnPressed(const PointerData& pointer);
  /// In every frame while it is held.
  virtual void OnHeld(const PointerData& pointer) { static_cast<void>(pointer); }
  virtual void OnReleased(const PointerData& pointer);
  /// After the release, if that was still here, or after the press by a key that makes a character.
  virtual void OnClicked() {}
  /// Something else, or nothing, was selected.
  virtual void OnDeselected() {}
  /// Whether it needs the moves of a touch for itself, so that nothing may scroll.
  virtual bool KeepsTouch() const { return false; }

 protected:
  Selectable() = default;
  Selectable(const Selectable& other);

  void OnEnable() override;
  void OnDisable() override;
  /// Overrides call this one.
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
  int first_frame_ = -1;  // When it became visible.
};

}  // namespace Pellix::inline Platform
