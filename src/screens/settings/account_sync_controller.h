#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "game/event_observers.h"
#include "platform/system/lifetime.h"
#include "player_model/model/record_fields.h"
#include "screens/settings/account_sync_popup_screen.h"

namespace Corvane::Tarvo::inline Client {
class CommandCallResult;
}

namespace Vantor {

/// Links the player's game with his account of the platform's game services, each time he signs in
/// there. If that account has another game, he chooses which one to continue.
class AccountSyncController {
 public:
  // The statuses with which the backend refuses to link an account.
  static constexpr int32_t SOCIAL_ACCOUNT_ASSOCIATED_WITH_OTHER_PLAYER = 768;
  static constexpr int32_t ASSOCIATED_WITH_DIFFERENT_ACCOUNT_FOR_NETWORK = 769;

  AccountSyncController();

  /// The player id that is linked to the signed-in account; empty if none, or not yet known.
  std::string GetAccountProviderPlayerId() const { return player_id_.value_or(""); }
  /// Unlinks the account; does nothing if none is linked.
  void UnregisterGameServicesAccount();

 private:
  using Reply = Corvane::Tarvo::CommandCallResult;

  /// Forgets the signed-in account, and ignores pending replies.
  void Forget();
  /// Wraps a handler for a request about the signed-in account. The handler isn't called after an
  /// unexpected status, or if the account has signed out or changed meanwhile.
  std::function<void(Reply&)> Await(std::function<void(Reply&)> on_success) const;
  void RetrievePlayerIdBasedOnSocialAccountInfo();
  void OnPlayerIdRetrieved(Reply& reply);
  void AttemptRegisterGameServicesAccount();
  void OnAccountRegisterResponse(Reply& reply);

  /// The text `text_id`, with the name and level of the other game and of this one.
  std::string NameGames(std::string_view text_id) const;
  // Questions to the player, whose answers can open another question.
  void ShowAccountSyncPrompt();
  void ShowAccountSyncConfirm();
  void ShowAccountKeepConfirm();
  /// Replaces this game's identity by that of the other game, and restarts.
  void LoadPlayerAccountFromSocial() const;
  void KeepCurrentAccount();

  std::optional<std::string> player_id_;
  std::string secret_;
  std::shared_ptr<const TarvoShared::AccountDetails> details_;
  bool may_look_again_ = false;
  OwnedScreen<AccountSyncPopupScreen> question_;
  EventObservers events_;
  /// Renewed by `Forget`, so that pending replies are ignored.
  Lifetime signed_in_;
};

}  // namespace Vantor
