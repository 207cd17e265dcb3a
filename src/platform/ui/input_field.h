#pragma once

#include <string>
#include <string_view>

#include "platform/ui/callback_list.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text/edited_text.h"

namespace Pellix::inline Platform {

class Graphic;
class Label;
struct Keystroke;

/// A text that the player edits. The first label at or below its object that isn't the placeholder
/// shows the text. Left, Right, Home and End move the caret, and select with Shift; Control with A,
/// C, X and V selects all, copies, cuts and pastes.
class InputField final : public CopyableComponent<InputField, Selectable> {
 public:
  /// Sent once for each edit, however it ends: for instance by Return, by the selection of another
  /// control, or because the field was disabled or destroyed.
  Event<std::string> OnEndEdit;
  /// Sent when the text changes, also by code.
  Event<std::string> OnValueChanged;
  /// Sent before a typed or pasted character is inserted, with the text so far, the character's
  /// index in it, the character, and its replacement, at first the same character. Handlers may
  /// change the replacement, or set it to 0 to insert nothing. The last change counts.
  CallbackList<const std::string&, int, char32_t, char32_t&> OnValidate;

  const std::string& GetText() const { return text_.Get(); }
  void SetText(std::string_view text);
  /// Limits what the player types and pastes, but not `SetText`.
  void SetCharacterLimit(uint32_t limit) { character_limit_ = limit; }
  /// Whether a long text continues in the next line. If not, it scrolls sideways with the caret.
  void SetWraps(bool wraps);
  /// Shown while the text is empty; may be null.
  void SetPlaceholder(const Ref<Graphic>& placeholder);
  const Color& GetSelectionColor() const { return selection_color_; }
  void SetSelectionColor(const Color& color) { selection_color_ = color; }
  /// Has no effect: there is no keyboard on the screen.
  bool HidesMobileInput() const { return hides_mobile_input_; }
  void SetHidesMobileInput(bool hides) { hides_mobile_input_ = hides; }

  /// Whether the text is being edited.
  bool IsFocused() const { return is_focused_; }
  static bool IsAnyFocused();
  void Activate();
  void Deactivate();

  void OnPressed(const PointerData& pointer) override;
  void OnHeld(const PointerData& pointer) override;
  void OnDeselected() override { Deactivate(); }
  bool KeepsTouch() const override { return is_focused_; }

 private:
  friend class UserInterface;

  void OnEnable() override;
  void OnDisable() override;
  void OnCopied(const CopiedObjects& copies) override;

  /// Applies the frame's keystrokes to the field that is being edited.
  static void StepCurrent();
  void Step();
  void Handle(const Keystroke& stroke);
  void HandleShortcut(int key);
  void Insert(char32_t character);
  void Paste();
  void MoveCaretTo(const PointerData& pointer, bool marks);
  void Show();
  Ref<Label> GetLabel() const;

  EditedText text_;
  uint32_t character_limit_ = 1000;
  bool wraps_ = false;
  Ref<Graphic> placeholder_;
  Color selection_color_ = {0.66F, 0.81F, 1, 0.75F};
  bool hides_mobile_input_ = false;
  bool is_focused_ = false;
};

}  // namespace Pellix::inline Platform
