#pragma once

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "core/vantor.h"
#include "platform/system/lifetime.h"
#include "ui/framework/elements.h"

namespace Vantor {

/// Buttons of which at most one is chosen; the chosen one is disabled. `Cookie`: the value that a
/// button stands for.
template <class Cookie>
class RadioGroup {
 public:
  /// `use_pressed_state`: the chosen button looks pressed.
  RadioGroup(std::function<void(const Cookie&)> on_button_pressed, bool use_pressed_state)
      : on_button_pressed_(std::move(on_button_pressed)), use_pressed_state_(use_pressed_state) {}
  RadioGroup(const RadioGroup&) = delete;
  RadioGroup& operator=(const RadioGroup&) = delete;

  /// Replaces the button's `OnClick`.
  void AddRadioButton(IButton& button, Cookie cookie, bool selected = false) {
    button.OnClick = lifetime_.Bind([this, &button] { OnButtonPressed(button); });
    buttons_.push_back({&button, std::move(cookie)});
    if (selected) SetButtonPressed(button);
  }
  /// Removes all buttons. They keep their look, but clicks on them do nothing.
  void Clear() {
    buttons_.clear();
    lifetime_.Renew();
  }

  /// Selects the button and calls back, as a click does. The callback may clear or destroy the
  /// group.
  void OnButtonPressed(const IButton& button) {
    Select(&button);
    const auto chosen =
        std::ranges::find(buttons_, &button, [](const Entry& entry) { return entry.Button.Get(); });
    const auto callback = on_button_pressed_;
    if (chosen != buttons_.end() && callback) callback(Cookie(chosen->Value));
  }

  // These functions don't call `on_button_pressed`.
  void SetButtonPressed(const IButton& button) { Select(&button); }
  /// Does nothing if no button has this `cookie`.
  void ToggleButton(const Cookie& cookie) {
    const auto chosen = std::ranges::find(buttons_, cookie, &Entry::Value);
    if (chosen != buttons_.end()) Select(chosen->Button.Get());
  }
  void UnselectAll() { Select(nullptr); }

 private:
  struct Entry {
    Ref<IButton> Button;
    Cookie Value;
  };

  void Select(const IButton* chosen) {
    for (const Entry& entry : buttons_) {
      if (!entry.Button) continue;
      const bool is_chosen = entry.Button.Get() == chosen;
      entry.Button->SetEnabled(!is_chosen);
      if (use_pressed_state_) entry.Button->TogglePressedState(is_chosen);
    }
  }

  std::function<void(const Cookie&)> on_button_pressed_;
  bool use_pressed_state_;
  std::vector<Entry> buttons_;
  Lifetime lifetime_;
};

}  // namespace Vantor
