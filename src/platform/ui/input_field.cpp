/*
 * Lets a player edit a text with keystrokes, touches and the clipboard, and shows the result in a
 * label at or below its object. `focused` holds the field that is being edited, and `is_focused_`
 * tells the same from that field's side; `Activate` sets both and `Deactivate` clears both. For
 * each frame, `StepCurrent` hands the keystrokes to that field, whose `Step` passes them through
 * `Handle` to the text and then calls `Show`. The label is only an output: the text, caret and
 * marks live in `text_`, and `Show` must follow each change to them.
 */
#include "platform/ui/input_field.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/device/clipboard.h"
#include "platform/input/input.h"
#include "platform/scenes/scene_object.h"
#include "platform/text/text.h"
#include "platform/ui/label.h"

namespace Pellix::inline Platform {

// Event handlers may destroy the field. It then loses its focus, but stays in memory until the end
// of the frame, so `is_focused_` tells after each event whether to go on.

static Ref<InputField> focused;

// Covers 0 to 0x1F and 0x7F to 0x9F. The no-break space, 0xA0, is the first character above them
// that may be inserted.
static bool IsControl(char32_t character) {
  return character < ' ' || (character >= 0x7F && character < 0xA0);
}

void InputField::OnEnable() {
  Selectable::OnEnable();
  Show();
}

void InputField::OnDisable() {
  Selectable::OnDisable();
  Deactivate();
}

void InputField::OnCopied(const CopiedObjects& copies) {
  Selectable::OnCopied(copies);
  copies.Repoint(placeholder_);
  // The copy of a field that is being edited would otherwise count as focused, too, while
  // `focused` still refers to the original.
  is_focused_ = false;
}

void InputField::SetText(std::string_view text) {
  if (GetText() == text) return;
  text_.Set(text);
  Show();
  // Events get copies: a handler may set another text.
  OnValueChanged.Send(std::string(GetText()));
}

void InputField::SetWraps(bool wraps) {
  wraps_ = wraps;
  Show();
}

void InputField::SetPlaceholder(const Ref<Graphic>& placeholder) {
  placeholder_ = placeholder;
  Show();
}

Ref<Label> InputField::GetLabel() const {
  std::vector<Ref<Label>> labels;
  GetObject()->FindAll(labels, /*include_inactive=*/true);
  // Compares addresses, since the placeholder may be a graphic of another type, and a label that
  // serves as placeholder must never show the text.
  std::erase_if(labels, [&](const Ref<Label>& label) { return label.Get() == placeholder_.Get(); });
  return labels.empty() ? nullptr : labels.front();
}

void InputField::Show() {
  // While a blueprint is built, the placeholder may not be set yet.
  if (!GetObject()->IsActiveInHierarchy()) return;
  if (placeholder_) placeholder_->SetEnabled(GetText().empty());
  const Ref<Label> label = GetLabel();
  if (!label) return;
  // Typed tags must appear as they are, not colour the text.
  label->SetMarkup(false);
  label->SetWraps(wraps_);
  label->SetText(GetText());
  const TextSelection selection = {text_.GetAnchor(), text_.GetCaret(), selection_color_};
  label->SetSelection(is_focused_ ? std::optional(selection) : std::nullopt);
}

void InputField::Activate() {
  // Holds a Ref, so that the second check can also notice that the field was destroyed in between.
  const auto can_begin = [self = Ref(this)] {
    return self && !self->is_focused_ && self->IsEnabled() && self->CanInteract() &&
           self->GetObject()->IsActiveInHierarchy();
  };
  if (!can_begin()) return;
  if (const Ref<EventSystem> system = EventSystem::GetCurrent()) {
    system->SetSelectedObject(GetObject());
  }
  // The selection above can end the other edit through `OnDeselected`. This covers the rest, for
  // instance if there is no event system.
  if (focused && focused.Get() != this) focused->Deactivate();
  // The callbacks for the previous edit's end may have hidden this field, or begun yet another
  // edit.
  if (focused || !can_begin()) return;
  focused = this;
  is_focused_ = true;
  text_.MoveTo(text_.GetLength(), /*marks=*/false);
  Show();
}

void InputField::Deactivate() {
  // Cleared first, since handlers may call this function again.
  if (!std::exchange(is_focused_, false)) return;
  // Released before the event is sent, so that a handler can activate another field without losing
  // that field's focus here.
  focused = nullptr;
  Show();
  OnEndEdit.Send(std::string(GetText()));
}

void InputField::OnPressed(const PointerData& pointer) {
  Selectable::OnPressed(pointer);
  Activate();
  // `Activate` has put the caret at the end, so it moves to the touched place only now. If the
  // field could not be activated, this does nothing.
  MoveCaretTo(pointer, /*marks=*/false);
}

void InputField::OnHeld(const PointerData& pointer) { MoveCaretTo(pointer, /*marks=*/true); }

void InputField::MoveCaretTo(const PointerData& pointer, bool marks) {
  const Ref<Label> label = is_focused_ ? GetLabel() : nullptr;
  if (!label) return;
  text_.MoveTo(label->FindCharacter(GetPointOn(*label->GetObject(), pointer)), marks);
  Show();
}

bool InputField::IsAnyFocused() { return focused != nullptr; }

void InputField::StepCurrent() {
  if (focused) focused->Step();
}

void InputField::Step() {
  if (!CanInteract()) return Deactivate();
  for (const Keystroke& stroke : Input::GetKeystrokes()) {
    // A copy, since `GetText` returns a reference to the text that `Handle` changes.
    const std::string before = GetText();
    Handle(stroke);
    // A handler of `OnValidate` has ended the edit. `Deactivate` has already shown and sent the
    // text, so the remaining keystrokes are dropped.
    if (!is_focused_) return;
    Show();
    // Sent once for each keystroke, so a paste of many characters is one change.
    if (GetText() != before) OnValueChanged.Send(std::string(GetText()));
    if (!is_focused_) return;
  }
  // Not handled as a keystroke, since handlers of `OnEndEdit` check whether Return is held.
  if (Input::GetKeyDown(KeyCode::RETURN)) Deactivate();
}

void InputField::Handle(const Keystroke& stroke) {
  if (stroke.Character != 0) return Insert(stroke.Character);
  const bool marks = stroke.Modifiers.Shift;
  switch (stroke.Key) {
    case KeyCode::BACKSPACE:
      return text_.Erase(-1);
    case KeyCode::DELETE:
      return text_.Erase(1);
    case KeyCode::LEFT:
      return text_.MoveBy(-1, marks);
    case KeyCode::RIGHT:
      return text_.MoveBy(1, marks);
    case KeyCode::HOME:
      return text_.MoveTo(0, marks);
    case KeyCode::END:
      return text_.MoveTo(text_.GetLength(), marks);
    default:
      if (stroke.Modifiers.Control) HandleShortcut(stroke.Key);
  }
}

void InputField::HandleShortcut(int key) {
  // The first move drops the marks and sets the anchor to 0, the second extends them to the end.
  if (key == 'a') {
    text_.MoveTo(0, /*marks=*/false);
    text_.MoveTo(text_.GetLength(), /*marks=*/true);
  } else if (key == 'v') {
    Paste();
  } else if ((key == 'c' || key == 'x') && text_.GetMarkedCount() > 0) {
    Clipboard::SetText(text_.GetMarked());
    if (key == 'x') text_.Replace({});
  }
}

void InputField::Insert(char32_t character) {
  // Marked characters don't count, since the new one replaces them. With a limit of 8, a full text
  // with 3 marked characters counts as 5 and accepts another.
  const bool is_full = text_.GetLength() - text_.GetMarkedCount() >= character_limit_;
  if (is_full || IsControl(character)) return;
  char32_t answer = character;
  OnValidate.Send(std::string(GetText()), static_cast<int>(text_.GetFirstMarked()), character,
                  answer);
  if (is_focused_ && answer != 0) text_.Replace(std::u32string_view(&answer, 1));
}

void InputField::Paste() {
  const std::string pasted = Clipboard::GetText();
  std::string_view rest = pasted;
  // Counts the characters taken, not those inserted, so a huge clipboard costs no more than
  // `character_limit_` rounds even if all are refused.
  for (uint32_t i = 0; i < character_limit_ && !rest.empty() && is_focused_; i++) {
    const char32_t character = Text::TakeCharacter(rest);
    Insert(character == '\n' || character == '\t' ? ' ' : character);
  }
}

}  // namespace Pellix::inline Platform
