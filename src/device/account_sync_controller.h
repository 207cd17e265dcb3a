#pragma once

#include <cstdint>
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
  int lookups_ = 0;  // The answers to all but the last come too late.
  bool may_look_again_ = false;
  OwnedScreen<AccountSyncPopupScreen> question_;
  EventObservers events_;
};

}  // namespace Vantor
