#include "screens/base/choice_popups.h"

#include <utility>

#include "game/game_utils.h"
#include "player_meta/player_meta_utils.h"

namespace Vantor {

namespace {

Ref<YesNoPopupScreen> OpenQuestion(YesNoPopupScreen::Question question,
                                   YesNoPopupScreen::OnAnswer on_answer) {
  const ScreenMode mode = question.IsUrgent ? ScreenMode::Overlay : ScreenMode::Popup;
  const auto popup = CreateScreen<YesNoPopupScreen>(std::move(question), std::move(on_answer));
  popup->Open(mode);
  return popup;
}

void SetUpAlertBody(const GenericAlertElements& elements, std::string_view text, Vector2 size) {
  elements.GetGenericAlertElement().SetSize(size);
  elements.GetBodyLabel().SetText(text);
  elements.GetBtnPrimaryIconTemplate().SetVisible(false);
  elements.GetBtnSecondaryIconTemplate().SetVisible(false);
}

void ExemptFromTutorials(IButton& button, std::string_view name) {
  button.IsIsolationOverridden = true;
  button.SetEnabled(true);
  button.SetName(name);
}

}  // namespace

Ref<YesNoPopupScreen> YesNoPopupScreen::ShowYesNoPopup(std::string_view title,
                                                       std::string_view description,
                                                       OnAnswer on_answer, Harmless main_answer) {
  return OpenQuestion({.Title = std::string(title),
                       .Description = std::string(description),
                       .MainAnswer = main_answer},
                      std::move(on_answer));
}

Ref<YesNoPopupScreen> YesNoPopupScreen::ShowYesNoAlert(std::string_view title,
                                                       std::string_view description,
                                                       OnAnswer on_answer, Harmless main_answer) {
  return OpenQuestion({.Title = std::string(title),
                       .Description = std::string(description),
                       .IsUrgent = true,
                       .MainAnswer = main_answer},
                      std::move(on_answer));
}

Ref<YesNoPopupScreen> YesNoPopupScreen::ShowCustomChoice(std::string_view title,
                                                         std::string_view description,
                                                         std::string_view yes_text,
                                                         std::string_view no_text,
                                                         OnAnswer on_answer) {
  return OpenQuestion({std::string(title), std::string(description), std::string(yes_text),
                       std::string(no_text), /*IsUrgent=*/true},
                      std::move(on_answer));
}

YesNoPopupScreen::YesNoPopupScreen(Question question, OnAnswer on_answer)
    : question_(std::move(question)) {
  if (question_.YesText.empty()) question_.YesText = GetText(StringId::YES);
  if (question_.NoText.empty()) question_.NoText = GetText(StringId::NO);
  OnModalResult = std::move(on_answer);
  ShouldDestroyOnClose = true;
  ShouldPreventClose = question_.IsUrgent;
  SetPopupTitle(question_.Title);
}

void YesNoPopupScreen::OnGameScreenLoaded() {
  const GenericAlertElements& elements = GetElements();
  SetUpAlertBody(elements, question_.Description, PopupScreenConstants::POPUP_ALERT_SIZE_SMALL);
  auto yes_slot = elements.GetBtnPrimaryTemplate();
  auto no_slot = elements.GetBtnSecondaryTemplate();
  if (question_.MainAnswer == Harmless::No) std::swap(yes_slot, no_slot);
  IButton& yes = SetUpButton(yes_slot, question_.YesText, [this] { CloseWithResult(true); });
  IButton& no = SetUpButton(no_slot, question_.NoText, [this] { CloseWithResult(false); });
  if (!question_.IsUrgent) return;
  ExemptFromTutorials(yes, "btn_yes");
  ExemptFromTutorials(no, "btn_no");
}

bool YesNoPopupScreen::OnBackButton() {
  // Ignores the press until the player can have seen the question.
  if (IsInstantiated()) CloseWithResult(false);
  return true;
}

void YesNoPopupScreen::OnVisibilityChanged() {
  if (IsVisible()) ToggleCloseButton(!ShouldPreventClose && MayLeavePopups());
}

void ConfirmationPopupScreen::SetText(std::string_view title, std::string_view description) {
  SetPopupTitle(title);
  description_ = description;
  TryInitialize();
}

void ConfirmationPopupScreen::EnableOnButtonMode(bool enabled) {
  use_one_button_ = enabled;
  ToggleCloseButton(false);
  TryInitialize();
}

void ConfirmationPopupScreen::TryInitialize() {
  if (!IsInstantiated()) return;
  const PopupConfirmSmallElements& elements = GetElements();
  elements.GetTextLabel().SetText(description_);
  SetUpButton(elements.GetButtonConfirmTemplate(), GetText(StringId::CONFIRM), [this] {
    if (const auto on_confirm = std::exchange(on_confirm_, nullptr)) on_confirm();
    ClosePopup();
  });
  SetUpButton(elements.GetButtonCancelTemplate(), GetText(StringId::CANCEL),
              [this] { ClosePopup(); });
  elements.GetButtonCancelTemplate().SetVisible(!use_one_button_);
}

AlertSingleButtonPopupScreen::AlertSingleButtonPopupScreen(std::string_view title,
                                                           std::string_view description,
                                                           std::string_view button_text,
                                                           bool destroy_on_close)
    : ButtonText(button_text), description_(description) {
  ShouldDestroyOnClose = destroy_on_close;
  SetPopupTitle(title);
}

void AlertSingleButtonPopupScreen::SetAlertScreenSize(Vector2 size) {
  screen_size_ = size;
  if (IsInstantiated()) GetElements().GetGenericAlertElement().SetSize(size);
}

void AlertSingleButtonPopupScreen::TryInitialize() {
  if (IsInstantiated()) OnScreenInitialized();
}

void AlertSingleButtonPopupScreen::OnScreenInitialized() {
  const GenericAlertElements& elements = GetElements();
  SetUpAlertBody(elements, description_, screen_size_);
  SetUpButton(elements.GetBtnPrimaryTemplate(), ButtonText, [this] { ClosePopup(); });
  elements.GetBtnSecondaryTemplate().SetVisible(false);
}

RateGamePopupScreen::RateGamePopupScreen(bool destroy_on_close) {
  ShouldDestroyOnClose = destroy_on_close;
}

void RateGamePopupScreen::OnGameScreenLoaded() {
  SetPopupTitle(GetText(StringId::RATE_APP_TITLE));
  SetUpButton(GetElements().GetBtnYesTemplate(), GetText(StringId::RATE_APP_AFFIRMATIVE),
              [this] { Answer(true); });
  SetUpButton(GetElements().GetBtnNoTemplate(), GetText(StringId::RATE_APP_NEGATIVE),
              [this] { Answer(false); });
}

void RateGamePopupScreen::Answer(bool is_yes) {
  if (is_yes) SendClientEvent(EventId::RateGameAccepted);
  PlayerMetaUtils::AskToRateGame(is_yes);
  ClosePopup();
  if (is_yes) GameUtils::OpenStorePage();
}

}  // namespace Vantor
