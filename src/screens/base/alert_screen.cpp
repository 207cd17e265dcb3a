#include "screens/base/alert_screen.h"

#include <utility>

#include "camera_input/input_manager.h"
#include "platform/device/platform_manager_bridge.h"
#include "ui/widgets/string_format_utils.h"

namespace Vantor {

namespace {

Ref<AlertScreen> OpenAlert(AlertScreen::Message message, std::function<void()> on_answered) {
  const Ref<AlertScreen> alert =
      CreateScreen<AlertScreen>(std::move(message), std::move(on_answered));
  alert->Open(ScreenMode::Overlay);
  return alert;
}

}  // namespace

Ref<AlertScreen> AlertScreen::ShowModal(std::string_view title, std::string_view description,
                                        std::string_view button_text,
                                        std::function<void()> on_closed) {
  return OpenAlert({std::string(title), std::string(description), std::string(button_text)},
                   std::move(on_closed));
}

Ref<AlertScreen> AlertScreen::ShowModalWithNoButton(std::string_view title,
                                                    std::string_view description) {
  return OpenAlert(
      {.Title = std::string(title), .Description = std::string(description), .HasButton = false},
      {});
}

Ref<AlertScreen> AlertScreen::ShowFatalModal(FatalErrorEnum code, std::string_view button_text,
                                             std::function<void()> on_pressed, std::string advice) {
  if (advice.empty()) advice = GetText(StringId::ERROR_GENERIC_DESC, static_cast<int>(code));
  return OpenAlert({.Title = GetText(StringId::ERROR_TITLE),
                    .Description = std::move(advice),
                    .ButtonText = std::string(button_text),
                    .IsFatal = code != FatalErrorEnum::None},
                   std::move(on_pressed));
}

AlertScreen::AlertScreen(Message message, std::function<void()> on_answered)
    : message_(std::move(message)) {
  if (message_.ButtonText.empty()) {
    message_.ButtonText = GetText(message_.IsFatal ? StringId::RELOAD : StringId::OK);
  }
  if (message_.IsFatal) {
    on_reload_ = std::move(on_answered);
  } else if (on_answered) {
    OnModalResult = [on_answered = std::move(on_answered)](bool) { on_answered(); };
  }
  ShouldDestroyOnClose = true;
  ShouldPreventClose = true;
  SetPopupTitle(message_.Title);
  ToggleCloseButton(false);
}

void AlertScreen::OnGameScreenLoaded() {
  const DialogSmallElements& elements = GetElements();
  elements.GetBodyLabel().SetText(message_.Description);
  elements.GetBtnPrimaryTemplate().SetVisible(false);
  elements.GetBtnPrimaryIconTemplate().SetVisible(false);
  elements.GetBtnSecondaryTemplate().SetVisible(false);
  elements.GetBtnSecondaryIconTemplate().SetVisible(false);
  SetCountdownTimer(countdown_time_);
  if (!message_.HasButton) return;
  const auto set_up = [this](auto slot) -> IButton& {
    return SetUpButton(slot, message_.ButtonText, [this] { Close(); });
  };
  IButton& button = message_.IsButtonRisky ? set_up(elements.GetBtnSecondaryTemplate())
                                           : set_up(elements.GetBtnPrimaryTemplate());
  // Stays usable while a script disables all buttons, since the player can't go on without it.
  button.IsIsolationOverridden = true;
  if (!message_.IsFatal) return;

  // The failed code may have left the input disabled.
  Service::GetUserInput().PushEnable();
  SetUpReloadButton(button);
  SendClientEvent(EventId::ReloadScreenOpened);
}

void AlertScreen::SetUpReloadButton(IButton& button) {
  button.SetEnabled(true);
  button.OnClick = [this, &button] {
    button.SetEnabled(false);
    button.OnClick = nullptr;
    on_reload_ ? on_reload_() : SendClientEvent(EventId::AlertReloadButtonClicked);
  };
}

void AlertScreen::OnGameScreenUnloaded() {
  countdown_.Stop();
  if (message_.IsFatal) Service::GetUserInput().PopEnable();
}

void AlertScreen::OnLoadFailed() {
  if (message_.IsFatal) {
    PlatformManagerBridge::ShowAlert(message_.Title, message_.Description, message_.ButtonText,
                                     std::nullopt);
  }
  PopupScreen::OnLoadFailed();
}

bool AlertScreen::OnBackButton() {
  if (!message_.IsFatal && IsInstantiated()) Close();
  return true;
}

void AlertScreen::SetCountdownTimer(int seconds) {
  countdown_time_ = seconds;
  if (!IsInstantiated()) return;
  ILabel& label = GetElements().GetTimerLabel();
  label.SetVisible(seconds > 0);
  if (seconds <= 0) return countdown_.Stop();
  label.SetText(StringFormatUtils::FormatTimeLeft(seconds));
  countdown_.Start([this](int passed) { OnViewClockTime(passed); });
}

void AlertScreen::OnViewClockTime(int seconds) {
  SetCountdownTimer(countdown_time_ - seconds);
  if (countdown_time_ < 1) Close();
}

}  // namespace Vantor
