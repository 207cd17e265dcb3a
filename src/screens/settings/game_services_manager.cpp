/*
 * Keeps the Android sign-in state and passes achievements to the platform while it is connected.
 * The user id and the tokens arrive in separate callbacks and gather in `credentials_`, which the
 * backend requests read through `GetAuthToken`. Sign-in events tell the rest of the game, while a
 * preference remembers refusals beyond the current run.
 */
#include "screens/settings/game_services_manager.h"

#include <algorithm>

#include "backend/args/account_args.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "platform/system/preferences.h"
#include "screens/settings/account_sync_controller.h"
#include "screens/settings/game_services_controller.h"

namespace Vantor {

static void NoteDeclined(bool has_declined) {
  Preferences::SetInt(AndroidGameServicesManager::HAS_DECLINED_GOOGLE_SIGNIN, has_declined ? 1 : 0);
}

static void TellOfSignIn(EventId id) { SendClientEvent(id, Boxed(AccountProvider::GOOGLEPLAY)); }

void AndroidGameServicesManager::OnReady() {
  const auto& account = GameService::Get().AccountSyncCtrl;
  if (account && !account->GetAccountProviderPlayerId().empty()) SignIn();
}

void AndroidGameServicesManager::SignOut() {
  wrapper_.SignOut();
  user_id_.clear();
  credentials_.clear();
  // Keeps `AttemptAutomaticSignInPrompt` from undoing the player's choice at the next start.
  NoteDeclined(true);
  // Sent after the clearing, so that listeners already find empty credentials.
  TellOfSignIn(EventId::GameServicesSignedOut);
}

void AndroidGameServicesManager::ShowAchievements() {
  if (IsUserAuthenticated()) wrapper_.ShowAchievements();
}

void AndroidGameServicesManager::UnlockAchievement(std::string_view id) {
  if (IsUserAuthenticated()) wrapper_.UnlockAchievement(id);
}

void AndroidGameServicesManager::IncrementAchievement(std::string_view id, int32_t progress) {
  if (IsUserAuthenticated()) wrapper_.IncrementAchievement(id, progress);
}

void AndroidGameServicesManager::SetAchievementSteps(std::string_view id, int32_t steps) {
  if (IsUserAuthenticated()) wrapper_.SetAchievementSteps(id, steps);
}

// Clears an earlier refusal but sends no event, as the sign-in counts as complete when the token
// arrives.
void AndroidGameServicesManager::HandleUserIdCallback(std::string_view user_id) {
  NoteDeclined(false);
  user_id_ = user_id;
  SetAuthToken(PLAYER_ACCOUNT_ID, user_id);
}

void AndroidGameServicesManager::HandleAuthTokenCallback(std::string_view token) {
  // Must precede the event: `AccountSyncController` reads the credentials as soon as it hears of
  // the sign-in.
  SetAuthToken(AUTH_TOKEN, token);
  TellOfSignIn(EventId::GameServicesSignedIn);
}

void AndroidGameServicesManager::HandleSignInFailedCallback() {
  NoteDeclined(true);
  // A failure is announced like a sign-out, which makes `AccountSyncController` forget the
  // account.
  TellOfSignIn(EventId::GameServicesSignedOut);
}

bool AndroidGameServicesManager::HasBeenPromptedForSignIn() const {
  return Preferences::GetInt(HAS_DECLINED_GOOGLE_SIGNIN) > 0;
}

std::string AndroidGameServicesManager::GetExternalNetworkCode() const {
  return TarvoShared::SocialAccountArgs::GAME_SERVICES;
}

Corvane::Tarvo::JsonObject AndroidGameServicesManager::GetAuthToken() const {
  Corvane::Tarvo::JsonObject credentials;
  for (const auto& [key, token] : credentials_) {
    // An empty token is sent as a default JSON value, not as an empty string.
    credentials.Add(key, token.empty() ? Corvane::Tarvo::JsonValue() : token);
  }
  return credentials;
}

// Keeps each key once. If a user id, a token and an account token are stored and a new token
// arrives, there are still three entries, with the new token in second place.
void AndroidGameServicesManager::SetAuthToken(std::string_view key, std::string_view token) {
  const auto known = std::ranges::find(credentials_, key, [](const auto& c) { return c.first; });
  if (known == credentials_.end()) {
    credentials_.emplace_back(key, token);
  } else {
    known->second = token;
  }
}

}  // namespace Vantor
