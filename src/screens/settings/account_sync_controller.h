#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "game/event_observers.h"
#include "player_model/model/record_fields.h"
#include "screens/settings/account_sync_popup_screen.h"

namespace Corvane::Tarvo::inline Client {
class CommandCallResult;
}

namespace Vantor {

/// Links the player's game with his account of the platform's game services, each time that he
/// signs in there. If that account has another game, he chooses which one goes on.
class AccountSyncController {
 public:
  // Refusals of the link.
  static constexpr int32_t SOCIAL_ACCOUNT_ASSOCIATED_WITH_OTHER_PLAYER = 768;
  static constexpr int32_t ASSOCIATED_WITH_DIFFERENT_ACCOUNT_FOR_NETWORK = 769;

  AccountSyncController();

  /// Whose game the account has; empty if that is nobody's, or not known yet.
  std::string GetAccountProviderPlayerId() const { return player_id_.value_or(""); }
  /// Does nothing without a link.
  void UnregisterGameServicesAccount();

 private:
  using Reply = Corvane::Tarvo::CommandCallResult;

  /// Also whatever is on its way.
  void Forget();
  /// A handler for the answer to a question about the account that is signed in now. It hears
  /// neither a refusal nor what comes once that has changed.
  std::function<void(Reply&)> Await(std::function<void(Reply&)> on_success) const;
  void RetrievePlayerIdBasedOnSocialAccountInfo();
  void OnPlayerIdRetrieved(Reply& reply);
  void AttemptRegisterGameServicesAccount();
  void OnAccountRegisterResponse(Reply& reply);

  // The questions, which lead to each other.
  void ShowAccountSyncPrompt();
  void ShowAccountSyncConfirm();
  void ShowAccountKeepConfirm();
  /// Stores the other game's identity in the place of this one's, and begins anew.
  void LoadPlayerAccountFromSocial() const;
  void KeepCurrentAccount();

  std::optional<std::string> player_id_;
  std::string secret_;
  std::shared_ptr<const TarvoShared::AccountDetails> details_;
  /// Of the account that is signed in.
  int changes_ = 0;
  bool may_look_again_ = false;
  OwnedScreen<AccountSyncPopupScreen> question_;
  EventObservers events_;
};

}  // namespace Vantor
