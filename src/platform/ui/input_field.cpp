#include "platform/ui/input_field.h"

#include <algorithm>
#include <vector>

#include "platform/clock.h"
#include "platform/input/input.h"
#include "platform/scene_object.h"
#include "platform/text.h"
#include "platform/ui/label.h"

namespace Pellix::inline Platform {

namespace {

// As `Input` numbers keys: those that make no character lie beyond all characters.
constexpr int kBeyondCharacters = 1 << 30;
constexpr int kBackspace = 8;
constexpr int kReturn = 13;
constexpr int kDelete = 127;
constexpr int kRight = kBeyondCharacters | 79;
constexpr int kLeft = kBeyondCharacters | 80;
constexpr int kKeypadEnter = kBeyondCharacters | 88;

std::u32string ToCharacters(std::string_view text) {
  std::u32string characters;
  while (!text.empty()) characters.push_back(Text::TakeCharacter(text));
  return characters;
}

/// A held key acts again and again after a while, as everywhere.
bool IsDue(int key) {
  static int held = 0;
  static double next = 0;
  if (Input::GetKeyDown(key)) {
    held = key;
    next = Clock::GetPreciseRealTime() + 0.5;
    return true;
  }
  if (held != key || !Input::GetKey(key) || Clock::GetPreciseRealTime() < next) return false;
  next = Clock::GetPreciseRealTime() + 0.04;
  return true;
}

Ref<InputField> focused;

}  // namespace

Ref<Label> InputField::GetLabel() const {
  std::vector<Ref<Label>> labels;
  GetObject()->FindAll(labels, /*include_inactive=*/true);
  return labels.empty() ? nullptr : labels.front();
}

void InputField::SetText(std::string_view text) {
  if (text_ == text) return;
  text_ = text;
  caret_ = anchor_ = ToCharacters(text_).size();
  Show();
  OnValueChanged.Send(std::string(text_));
}

void InputField::Show() {
  const Ref<Label> label = GetLabel();
  if (!label) return;
  label->SetMarkup(false);
  label->SetText(text_);
  label->SetSelection(
      is_focused_ ? std::optional(TextSelection{std::min(caret_, anchor_),
                                                std::max(caret_, anchor_), true, selection_color_})
                  : std::nullopt);
}

void InputField::Activate() {
  if (is_focused_ || !CanInteract() || !GetObject()->IsActiveInHierarchy()) return;
  if (const Ref<EventSystem> system = EventSystem::GetCurrent()) {
    system->SetSelectedObject(GetObject());
  }
  if (focused) focused->Deactivate();
  focused = this;
  is_focused_ = true;
  caret_ = anchor_ = ToCharacters(text_).size();
  Show();
}

void InputField::Deactivate() {
  // First, since handlers come back here.
  if (!std::exchange(is_focused_, false)) return;
  focused = nullptr;
  Show();
  // A copy: a handler may set another text.
  OnEndEdit.Send(std::string(text_));
}

void InputField::OnDisable() {
  Selectable::OnDisable();
  Deactivate();
}

void InputField::OnPressed(const PointerData& pointer) {
  Selectable::OnPressed(pointer);
  Activate();
  const Ref<Label> label = GetLabel();
  if (!is_focused_ || !label) return;
  caret_ = anchor_ = label->FindCharacter(GetPointOn(*label->GetObject(), pointer));
  Show();
}

void InputField::OnHeld(const PointerData& pointer) {
  const Ref<Label> label = GetLabel();
  if (!is_focused_ || !label) return;
  const size_t caret = label->FindCharacter(GetPointOn(*label->GetObject(), pointer));
  if (std::exchange(caret_, caret) != caret) Show();
}

void InputField::StepCurrent() {
  if (focused) focused->Step();
}

void InputField::Step() {
  const Ref<InputField> self = this;
  const std::u32string typed = ToCharacters(Input::GetTypedText());
  for (const char32_t character : typed) {
    // Handlers may end the edit or the field.
    if (self && is_focused_) Insert(character);
  }
  if (self && is_focused_ && IsDue(kBackspace)) Erase(-1);
  if (self && is_focused_ && IsDue(kDelete)) Erase(1);
  if (!self || !is_focused_) return;
  if (IsDue(kLeft)) Move(-1);
  if (IsDue(kRight)) Move(1);
  if (Input::GetKeyDown(kReturn) || Input::GetKeyDown(kKeypadEnter)) Deactivate();
}

void InputField::Move(int direction) {
  if (caret_ != anchor_) {
    caret_ = direction < 0 ? std::min(caret_, anchor_) : std::max(caret_, anchor_);
  } else if (direction < 0) {
    caret_ -= caret_ > 0 ? 1 : 0;
  } else {
    caret_ = std::min(caret_ + 1, ToCharacters(text_).size());
  }
  anchor_ = caret_;
  Show();
}

void InputField::Erase(int direction) {
  if (caret_ == anchor_ && direction < 0 && caret_ > 0) anchor_--;
  if (caret_ == anchor_ && direction > 0) anchor_++;
  Replace({});
}

void InputField::Insert(char32_t character) {
  if (character < ' ') return;
  const Ref<InputField> self = this;
  char32_t answer = character;
  OnValidate.Send(std::string(text_), static_cast<int>(std::min(caret_, anchor_)), character,
                  answer);
  if (self && is_focused_ && answer != 0) Replace(std::u32string_view(&answer, 1));
}

void InputField::Replace(std::u32string_view characters) {
  std::u32string all = ToCharacters(text_);
  const size_t first = std::min({caret_, anchor_, all.size()});
  const size_t end = std::min(std::max(caret_, anchor_), all.size());
  caret_ = anchor_ = first + characters.size();
  if (first == end && characters.empty()) return;
  all.replace(first, end - first, characters);
  text_.clear();
  for (const char32_t character : all) Text::AppendUtf8(text_, character);
  Show();
  OnValueChanged.Send(std::string(text_));
}

}  // namespace Pellix::inline Platform
