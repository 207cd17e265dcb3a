/*
 * Links the signed-in game services account with the player's game, starting from the sign-in
 * event. The backend is first asked which player id belongs to the credentials, and its answer
 * decides: this game's own id needs nothing, no id leads to a link request, and another id opens a
 * chain of questions to the player. `player_id_`, `secret_` and `details_` hold that answer for
 * the later steps. Replies pass through `Await`, which ties them to the current sign-in, and
 * `Forget` cuts that tie.
 */
#include "screens/settings/account_sync_controller.h"

#include <utility>

#include "backend/client/command.h"
#include "backend/results/login_results.h"
#include "content/configs/pref_constants.h"
#include "content/configs/settings.h"
#include "content/lang.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "platform/system/preferences.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/account_details.h"
#include "player_model/model/player_model.h"
#include "screens/base/choice_popups.h"
#include "screens/settings/game_services_controller.h"

namespace Vantor {

using Corvane::Tarvo::CommandCallResult;
using TarvoShared::View;

static IGameServicesManager& GetGameServices() {
  return GameService::Get().GameServicesController->GetManager();
}

static std::string GetNetwork() { return GetGameServices().GetExternalNetworkCode(); }

// An object without members means that nobody has signed in, so there is nothing to send to the
// backend.
static bool HasCredentials() {
  const Corvane::Tarvo::JsonObject credentials = GetGameServices().GetAuthToken();
  return credentials.begin() != credentials.end();
}

/// False after an unexpected status. Skips the error, which would otherwise stop the request queue.
static bool Accept(CommandCallResult& reply) {
  if (!reply.HasFailed()) return true;
  try {
    // Called for its exception, whose text explains the refusal in the log.
    reply.Consume();
  } catch (const std::exception& refusal) {
    Debug::LogWarningFormat("The account of the game services stays as it is: {0}", refusal.what());
  }
  reply.Skip();
  return false;
}

AccountSyncController::AccountSyncController() {
  events_.OnClient(EventId::GameServicesSignedIn, [this] {
    // Allows one repeated look-up per sign-in. Setting this inside the look-up itself would let a
    // refused link and a look-up that finds nothing call each other without end.
    may_look_again_ = true;
    RetrievePlayerIdBasedOnSocialAccountInfo();
  });
  events_.OnClient(EventId::GameServicesSignedOut, [this] { Forget(); });
}

void AccountSyncController::Forget() {
  // Replies that were bound before this point are dropped, so they can't fill the fields cleared
  // below.
  signed_in_.Renew();
  // The question is about the account that was signed in.
  question_.Reset();
  // No value means "not known yet", whereas an empty string means that the backend has answered
  // and found no linked game.
  player_id_.reset();
  secret_.clear();
  details_.reset();
}

std::function<void(AccountSyncController::Reply&)> AccountSyncController::Await(
    std::function<void(Reply&)> on_success) const {
  // Just the handler is bound to the sign-in. `Accept` runs for outdated replies too, because even
  // an ignored failure has to be skipped to keep the request queue going.
  return [on_success = signed_in_.Bind(std::move(on_success))](Reply& reply) {
    if (Accept(reply)) on_success(reply);
  };
}

void AccountSyncController::RetrievePlayerIdBasedOnSocialAccountInfo() {
  // Must come before `Await`: the handler has to be bound to the renewed lifetime, or the reply to
  // this very request would be dropped. It also drops the reply to an earlier look-up.
  Forget();
  PlayerCommandUtils::SendGetPlayerIdForSocialAccountCommand(
      GetNetwork(), GetGameServices().GetAuthToken(),
      Await([this](Reply& reply) { OnPlayerIdRetrieved(reply); }));
}

void AccountSyncController::OnPlayerIdRetrieved(Reply& reply) {
  const auto found = reply.Consume<TarvoShared::SocialAccountPlayerIdResult>();
  player_id_ = found ? View(found->PlayerId) : "";
  if (found) {
    secret_ = View(found->PlayerSecret);
    details_ = found->AccountDetails;
    // The Android manager adds this token to its credentials, so the link requests that follow
    // carry it as well.
    GetGameServices().SetAccountToken(View(found->PlayerAuthToken));
  }
  AttemptRegisterGameServicesAccount();
}

// Needs a value in `player_id_`, which is dereferenced below; `OnPlayerIdRetrieved` sets it just
// before. For a player with id "A", a linked "A" ends here, a linked "B" asks the player, and an
// empty id links the account to "A".
void AccountSyncController::AttemptRegisterGameServicesAccount() {
  if (player_id_ == PlayerCommandUtils::GetPlayerId()) return;
  if (!player_id_->empty()) return ShowAccountSyncPrompt();
  if (!HasCredentials()) return;
  PlayerCommandUtils::SendAssociateSocialAccountCommand(
      GetNetwork(), GetGameServices().GetAuthToken(),
      Await([this](Reply& reply) { OnAccountRegisterResponse(reply); }));
}

void AccountSyncController::OnAccountRegisterResponse(Reply& reply) {
  switch (reply.GetStatus()) {
    case 0:
      // The link now exists, so the id is noted here without another look-up.
      // `UnregisterGameServicesAccount` depends on it.
      player_id_ = PlayerCommandUtils::GetPlayerId();
      break;
    case SOCIAL_ACCOUNT_ASSOCIATED_WITH_OTHER_PLAYER:
      // Another device has just linked the account. Finds out to which game, then asks the player.
      if (std::exchange(may_look_again_, false)) RetrievePlayerIdBasedOnSocialAccountInfo();
      break;
    // Here it is the player's game that already has another account. `player_id_` stays empty, and
    // the player is merely told.
    case ASSOCIATED_WITH_DIFFERENT_ACCOUNT_FOR_NETWORK: {
      const Lang& lang = Service::GetLang();
      CreateScreen<AlertSingleButtonPopupScreen>(
          lang.Get(StringId::UI_ACCT_SYNC_ERROR_ALREADY_ASSOCIATED_TITLE),
          lang.Get(StringId::UI_ACCT_SYNC_ERROR_ALREADY_ASSOCIATED_BODY), lang.Get(StringId::OK),
          /*destroy_on_close=*/true)
          ->Open(ScreenMode::Overlay);
      break;
    }
    default:
      break;
  }
}

std::string AccountSyncController::NameGames(std::string_view text_id) const {
  using TarvoShared::AccountDetails;
  // Without details the text gets the values of a default `AccountDetails`.
  const AccountDetails other = details_ ? *details_ : AccountDetails();
  const AccountDetails own = *PlayerMetaUtils::GetPlayer()->AccountDetails;
  return Service::GetLang().Get(text_id, View(other.Name), other.Level, View(own.Name), own.Level);
}

// The first question, to which both confirmations return when they are declined. As it can wait,
// the back button gives no answer at all and leaves both games and the link as they are.
void AccountSyncController::ShowAccountSyncPrompt() {
  const Lang& lang = Service::GetLang();
  question_ = AccountSyncPopupScreen::ShowAccountSyncPromptPlayerPopup(
      {lang.Get(StringId::UI_ACCT_SYNC_PROMPT_TITLE), NameGames(StringId::UI_ACCT_SYNC_PROMPT_BODY),
       lang.Get(StringId::UI_ACCT_SYNC_PROMPT_LOAD_BTN),
       lang.Get(StringId::UI_ACCT_SYNC_PROMPT_KEEP_BTN), details_, /*CanWait=*/true},
      [this](bool loads_other) {
        loads_other ? ShowAccountSyncConfirm() : ShowAccountKeepConfirm();
      });
}

void AccountSyncController::ShowAccountSyncConfirm() {
  const Lang& lang = Service::GetLang();
  question_ = AccountSyncPopupScreen::ShowAccountSyncPromptPlayerPopup(
      {lang.Get(StringId::UI_ACCT_SYNC_CONFIRM_TITLE),
       NameGames(StringId::UI_ACCT_SYNC_CONFIRM_BODY), lang.Get(StringId::CONFIRM),
       lang.Get(StringId::CANCEL), details_},
      [this](bool is_sure) { is_sure ? LoadPlayerAccountFromSocial() : ShowAccountSyncPrompt(); });
}

// Passes no account, so the popup shows its plain layout without the other player's name, level
// and picture.
void AccountSyncController::ShowAccountKeepConfirm() {
  const Lang& lang = Service::GetLang();
  question_ = AccountSyncPopupScreen::ShowAccountSyncPromptPlayerPopup(
      {lang.Get(StringId::UI_ACCT_SYNC_KEEP_TITLE), NameGames(StringId::UI_ACCT_SYNC_KEEP_BODY),
       lang.Get(StringId::CONFIRM), lang.Get(StringId::CANCEL)},
      [this](bool is_sure) { is_sure ? KeepCurrentAccount() : ShowAccountSyncPrompt(); });
}

void AccountSyncController::LoadPlayerAccountFromSocial() const {
  Settings& settings = Settings::GetInstance();
  // Empty both for an unknown link and for none, so one test below covers the two cases.
  const std::string id = GetAccountProviderPlayerId();
  // Storing an incomplete identity would lose both games.
  if (id.empty() || (settings.TarvoRealAuth && secret_.empty())) {
    return Debug::LogError(
        "The other game cannot be loaded: the backend has not told its identity");
  }
  settings.PlayerId = id;
  settings.PlayerSecret = secret_;
  Preferences::SetText(PrefConstants::GetPlayerIdPref(), id);
  // Without real authentication the secret may be empty, and the stored one is left alone.
  if (settings.TarvoRealAuth) Preferences::SetText(PrefConstants::GetPlayerSecretPref(), secret_);
  Preferences::Save();
  // Sent last, when the settings and the saved preferences both hold the new identity.
  SendClientEvent(EventId::PlayerLoginUpdatedBySocial);
}

// Moves the link from the other game, whose id is sent along, to this one. The new id is noted
// after the backend has agreed; until then, or after a failure, the old link stays on record.
void AccountSyncController::KeepCurrentAccount() {
  if (!HasCredentials()) return;
  PlayerCommandUtils::SendReassociateSocialAccountCommand(
      GetNetwork(), GetGameServices().GetAuthToken(), GetAccountProviderPlayerId(),
      Await([this](Reply&) { player_id_ = PlayerCommandUtils::GetPlayerId(); }));
}

void AccountSyncController::UnregisterGameServicesAccount() {
  if (GetAccountProviderPlayerId().empty()) return;
  // Forgetting waits for the reply, so that after a failure the link is still known and can be
  // removed by another try.
  PlayerCommandUtils::SendDisassociateSocialAccountCommand(GetNetwork(),
                                                           Await([this](Reply&) { Forget(); }));
}

}  // namespace Vantor
