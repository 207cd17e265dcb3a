/*
 * Creates buttons and list boxes that a tutorial can take over through client events. An element
 * under control keeps its former enabled state in `own_state_` and gets it back when a reset event
 * arrives. The factory shares one `Lock` with the buttons it creates, which tells a new button
 * whether to start disabled and limits repeated warnings. The factory's observers have an earlier
 * priority than those of the buttons, so the lock is up to date when the buttons react.
 */
#include "ui/widgets/engine_custom_elements.h"

#include <optional>
#include <utility>

#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/payloads/tutorial_payloads.h"
#include "player_meta/player_meta_utils.h"
#include "ui/framework/engine/engine_controls.h"
#include "ui/framework/engine/engine_list_box.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {

namespace {

// A button whose enabled state a tutorial can override. Changes of its look are passed to the
// `VantorButton` on the same object, if there is one.
class EngineCustomButton final : public EngineButton {
 public:
  EngineCustomButton(const Ref<SceneObject>& object, IElementFactory& factory,
                     EngineCustomElementFactory::Lock& lock)
      : EngineButton(object, factory), lock_(lock), cached_name_(object->GetName()) {
    // A button that is created while all buttons are disabled has missed the event, so it puts
    // itself under control here.
    if (lock.IsButtonDisableActive) {
      TakeControl(/*enabled=*/false);
      // Replaces the state that `TakeControl` has just saved, so this button will be enabled when
      // control ends, whatever it was before.
      own_state_ = true;
    }
    // After the tutorials, only a button that starts disabled needs these events: they enable it.
    if (!own_state_ && PlayerMetaUtils::HasCompletedFullTutorial()) return;
    events_.OnClient(EventId::TutorialButtonIsolated,
                     [this](const ButtonIsolationEventInfo& info) { Isolate(info); });
    events_.OnClient(EventId::TutorialButtonsDisabled,
                     [this](const ButtonsDisabledEventInfo& info) { DisableButton(info); });
  }

  void CleanUp() override {
    events_.Clear();
    EngineButton::CleanUp();
  }
  // While a tutorial is in control, a call from outside changes nothing, not even `own_state_`,
  // unless isolation is overridden. That is why the methods below call the base version directly.
  void SetEnabled(bool enabled) override {
    if (!own_state_ || IsIsolationOverridden) EngineButton::SetEnabled(enabled);
  }
  void ToggleHighlight(bool highlight) override {
    if (look_) look_->ToggleHighlight(highlight);
  }
  void TogglePressedState(bool pressed) override {
    if (look_) look_->TogglePressedState(pressed);
  }
  void ToggleVisuallyDisabledState(bool visually_disabled) override {
    if (look_) look_->ToggleVisuallyDisabledState(visually_disabled);
  }
  void LockLabelTextColor(bool locked) override {
    if (look_) look_->LockLabelTextColor(locked);
  }

 private:
  void OnBeforeClick() override { SendClientEvent(EventId::ButtonPressed, Boxed(GetName())); }

  // An event without a button is the reset. Otherwise the named button is enabled, even if it was
  // disabled before, and the others are disabled. A second isolation without a reset in between
  // only logs a warning.
  void Isolate(const ButtonIsolationEventInfo& info) {
    if (!Obeys()) return;
    if (!info.Button) return GiveControlBack();
    if (!own_state_) return TakeControl(/*enabled=*/info.Button.Get() == this);
    WarnOnce("Button isolation must be reset before isolating another element",
             info.ParentScriptId);
  }
  // Shares `own_state_` with `Isolate`, so whichever event comes first blocks the other until a
  // reset.
  void DisableButton(const ButtonsDisabledEventInfo& info) {
    if (!Obeys()) return;
    if (!info.IsDisabled) return GiveControlBack();
    if (!own_state_) return TakeControl(/*enabled=*/false);
    WarnOnce("Isolation must be reset before disabling all buttons", info.ParentScriptId);
  }

  // False tells the caller to ignore the event. If the scene object is gone, the button also stops
  // listening, which keeps the error from being repeated for later events.
  bool Obeys() {
    if (!IsSceneObjectNull()) return !IsIsolationOverridden;
    Debug::LogErrorFormat(
        "[EngineCustomButton] A disposed element ({0}) is still listening for events!",
        cached_name_);
    events_.Clear();
    return false;
  }
  void TakeControl(bool enabled) {
    // The state must be read before it is changed. Callers make sure that `own_state_` is empty,
    // or the tutorial's setting would be saved as the button's own.
    own_state_ = IsEnabled();
    EngineButton::SetEnabled(enabled);
  }
  void GiveControlBack() {
    // Does nothing without control, so a reset may arrive at any time. Emptying `own_state_` is
    // what lets `SetEnabled` work again.
    if (own_state_) EngineButton::SetEnabled(*std::exchange(own_state_, std::nullopt));
  }
  void WarnOnce(std::string_view problem, std::string_view script) {
    // The flag is in the shared lock, so when many buttons reject the same event, only the first
    // one logs it.
    if (std::exchange(lock_.HasIsolationWarningLogged, true)) return;
    Debug::LogWarningFormat("[EngineCustomButton] {0}. Script: {1}", problem, script);
  }

  // Refers to a member of the factory, which must therefore outlive its buttons.
  EngineCustomElementFactory::Lock& lock_;
  const std::string cached_name_;
  const Ref<VantorButton> look_ = GetSceneObject()->Get<VantorButton>();
  /// While a tutorial controls the button: whether to enable it afterwards. Otherwise empty.
  std::optional<bool> own_state_;
  EventObservers events_;
};

// A list box whose scrolling a tutorial can stop. Disabling the scrollers and isolating a button
// both freeze it, and either kind of reset thaws it, whichever event froze it.
class EngineCustomListBox final : public EngineListBox {
 public:
  EngineCustomListBox(const Ref<SceneObject>& object, IElementFactory& factory)
      : EngineListBox(object, factory) {
    events_.OnClient(EventId::TutorialScrollersDisabled, [this] {
      Freeze("Disable state must be reset before disabling all elements.");
    });
    events_.OnClient(EventId::TutorialScrollersEnabled, [this] { Thaw(); });
    events_.OnClient(EventId::TutorialButtonIsolated, [this](const ButtonIsolationEventInfo& info) {
      if (!info.Button) return Thaw();
      Freeze("Button isolation must be reset before isolating another element.");
    });
  }

  void CleanUp() override {
    events_.Clear();
    EngineListBox::CleanUp();
  }

 private:
  void Freeze(std::string_view complaint) {
    if (own_state_) return Debug::LogErrorFormat("[EngineCustomListBox] {0}", complaint);
    // Without a scroll rect `own_state_` stays empty, so the next `Thaw` has nothing to restore.
    if (!GetScrollRect()) return;
    own_state_ = GetScrollRect()->IsEnabled();
    GetScrollRect()->SetEnabled(false);
  }
  void Thaw() {
    // The state is emptied even if the scroll rect is gone by now, so that the next `Freeze` is
    // not mistaken for a second one.
    const std::optional<bool> state = std::exchange(own_state_, std::nullopt);
    if (state && GetScrollRect()) GetScrollRect()->SetEnabled(*state);
  }

  std::optional<bool> own_state_;
  EventObservers events_;
};

}  // namespace

std::unique_ptr<IButton> EngineCustomElementFactory::CreateButton(const Ref<SceneObject>& object) {
  // Not in the constructor, which runs before `InitializeEventManager`.
  if (events_.IsEmpty()) {
    // Runs before the buttons handle the same event, so each new isolation can log one warning
    // again.
    events_.OnClient(
        EventId::TutorialButtonIsolated, [this] { lock_.HasIsolationWarningLogged = false; },
        EventPriority::BeforeDefault);
    // Assigning a whole new lock also sets the warning flag back to its default.
    events_.OnClient(
        EventId::TutorialButtonsDisabled,
        [this](const ButtonsDisabledEventInfo& info) { lock_ = {info.IsDisabled}; },
        EventPriority::BeforeDefault);
  }
  return std::make_unique<EngineCustomButton>(object, *this, lock_);
}

std::unique_ptr<IListBox> EngineCustomElementFactory::CreateCustomListBox(
    const Ref<SceneObject>& object) {
  return std::make_unique<EngineCustomListBox>(object, *this);
}

}  // namespace Vantor
