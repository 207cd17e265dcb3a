#pragma once

#include <string>
#include <string_view>

#include "platform/ui/callback_list.h"
#include "platform/ui/selectable.h"

namespace Pellix::inline Platform {

class Label;

/// A line of text that the player edits. The first label below its object shows it.
class InputField final : public CopyableComponent<InputField, Selectable> {
 public:
  /// Once for each edit, however it ends: by Return, by the selection of something else, by
  /// `Deactivate`, or because the field is no longer there.
  Event<std::string> OnEndEdit;
  /// Also when code sets the text.
  Event<std::string> OnValueChanged;
  /// For each character that the player adds: the text before it, where it is to stand, counted in
  /// characters, the character itself, and the answer. That is what is added instead, 0 for
  /// nothing; the last one to change it decides.
  CallbackList<const std::string&, int, char32_t, char32_t&> OnValidate;

  const std::string& GetText() const { return text_; }
  void SetText(std::string_view text);
  const Color& GetSelectionColor() const { return selection_color_; }
  void SetSelectionColor(const Color& color) { selection_color_ = color; }
  /// Kept for content; there is no keyboard on the screen.
  bool HidesMobileInput() const { return hides_mobile_input_; }
  void SetHidesMobileInput(bool hides) { hides_mobile_input_ = hides; }

  /// Whether it is being edited.
  bool IsFocused() const { return is_focused_; }
  void Activate();
  void Deactivate();

  void OnPressed(const PointerData& pointer) override;
  void OnHeld(const PointerData& pointer) override;
  void OnDeselected() override { Deactivate(); }
  bool KeepsTouch() const override { return is_focused_; }

 private:
  friend class UserInterface;

  void OnDisable() override;

  /// What the player has typed reaches the field that is being edited.
  static void StepCurrent();
  void Step();
  void Move(int direction);
  void Erase(int direction);
  void Insert(char32_t character);
  /// Replaces what is marked.
  void Replace(std::u32string_view characters);
  void Show();
  Ref<Label> GetLabel() const;

  std::string text_;
  Color selection_color_ = {0.66F, 0.81F, 1, 0.75F};
  bool hides_mobile_input_ = false;
  bool is_focused_ = false;
  // In characters. What lies between them is marked.
  size_t caret_ = 0;
  size_t anchor_ = 0;
};

}  // namespace Pellix::inline Platform
