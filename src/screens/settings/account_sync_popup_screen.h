#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/host/timers.h"
#include "core/vantor.h"
#include "screens/base/popup_screen.h"
#include "ui/bindings/popup_confirm_social_elements.h"

namespace Vantor {

namespace TarvoShared {
struct AccountDetails;
}

/// Asks which of two games the player wants to keep, if his account with the device's platform has
/// another game. The back button declines, or postpones a question that can wait. Closing destroys
/// the popup.
class AccountSyncPopupScreen final : public PopupScreen<PopupConfirmSocialElements> {
 public:
  struct Question {
    std::string Title;
    std::string Body;
    std::string ConfirmText;
    std::string CancelText;
    /// The account of the other game; null for a question that shows none.
    std::shared_ptr<const TarvoShared::AccountDetails> Account = {};
    /// Whether the back button postpones the question to the next sign-in.
    bool CanWait = false;
  };

  /// Opens over everything. `on_answer` may be empty.
  static Ref<AccountSyncPopupScreen> ShowAccountSyncPromptPlayerPopup(
      Question question, std::function<void(bool is_confirmed)> on_answer);

  AccountSyncPopupScreen(Question question, std::function<void(bool)> on_answer);

  bool OnBackButton() override;

 private:
  void OnGameScreenLoaded() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_MEDIUM; }

  const Question question_;
  TrueTimer pause_;
};

}  // namespace Vantor
