/*
 * Puts a yes-or-no question to the player and hands the answer to a callback. The constructor
 * stores the question and blocks ordinary closing; the widgets are filled in once the screen has
 * loaded. Both buttons and the back button then end in `CloseWithResult`, where true stands for
 * the right button.
 */
#include "screens/settings/account_sync_popup_screen.h"

#include "player_model/model/account_details.h"
#include "ui/widgets/arena_client_utils.h"

namespace Vantor {

Ref<AccountSyncPopupScreen> AccountSyncPopupScreen::ShowAccountSyncPromptPlayerPopup(
    Question question, std::function<void(bool)> on_answer) {
  const auto popup =
      CreateScreen<AccountSyncPopupScreen>(std::move(question), std::move(on_answer));
  popup->Open(ScreenMode::Overlay);
  return popup;
}

AccountSyncPopupScreen::AccountSyncPopupScreen(Question question,
                                               std::function<void(bool)> on_answer)
    : question_(std::move(question)) {
  OnModalResult = std::move(on_answer);
  ShouldPreventClose = true;
  ShouldDestroyOnClose = true;
  SetPopupTitle(question_.Title);
  ToggleCloseButton(false);
}

void AccountSyncPopupScreen::OnGameScreenLoaded() {
  const PopupConfirmSocialElements& elements = GetElements();
  const TarvoShared::AccountDetails* account = question_.Account.get();
  // Exactly one of the two layouts is visible, so the body text can be set in both.
  elements.GetAccountDetectedElement().SetVisible(account != nullptr);
  elements.GetConfirmRestartElement().SetVisible(account == nullptr);
  elements.GetRestartTextLabel().SetText(question_.Body);
  elements.GetAccountTextLabel().SetText(question_.Body);
  if (account) {
    elements.GetAccountNameLabel().SetText(account->Name.value_or(""));
    elements.GetAccountLevelLabel().SetText(std::to_string(account->Level));
    ArenaClientUtils::SetAvatar(
        account->CurrentAvatar.value_or(""),
        elements.GetAccountIconTemplate().GetInstance().GetProfilePicPicBgCellPicImage());
  }
  IButton& cancel = SetUpButton(elements.GetButtonLeftTemplate(), question_.CancelText,
                                [this] { CloseWithResult(false); });
  IButton& confirm = SetUpButton(elements.GetButtonRightTemplate(), question_.ConfirmText,
                                 [this] { CloseWithResult(true); });
  // The second half of a double click elsewhere must not cost the player his game.
  const auto set_enabled = [&cancel, &confirm](bool is_enabled) {
    cancel.SetEnabled(is_enabled);
    confirm.SetEnabled(is_enabled);
  };
  constexpr float kDoubleClick = 0.5F;
  set_enabled(false);
  pause_.Start(kDoubleClick, [set_enabled] { set_enabled(true); });
}

bool AccountSyncPopupScreen::OnBackButton() {
  // Drops the press while there are no widgets yet or the buttons are still disabled.
  if (!IsInstantiated() || pause_.IsRunning()) return true;
  // Without a callback, closing gives no answer. In the first question of `AccountSyncController`,
  // false would mean keeping the current game, which is not the same as deciding later.
  if (question_.CanWait) OnModalResult = {};
  CloseWithResult(false);
  return true;
}

}  // namespace Vantor
