/*
 * Derives accounts from passwords, answers sign-ins with messages to the game, and turns
 * achievements into lines for `Output`. The password gives the token and the token gives the id,
 * so the same password always leads to the same account.
 */
#include "platform/device/game_services_wrapper.h"

#include "platform/device/plugin_receiver.h"
#include "platform/system/crypto.h"
#include "platform/text/format.h"

namespace Pellix::inline Platform {

static std::string Hash(const std::string& text) {
  return Crypto::ToHex(Crypto::Sha256(AsBytes(text)));
}

// `Id` is hashed from `Token`, so `Token` must stay declared first: members are initialized in the
// order of their declaration, not of this list.
GameServicesAccount::GameServicesAccount(std::string_view password)
    : Token(Hash(Format("game services {0}", password))), Id(Hash(Token)) {}

std::string GameServicesAccount::Harden(std::string_view id) {
  // Stored account links depend on these values, so they can't change.
  constexpr std::string_view kSalt = "game services";
  // 16 << 10 is 16384.
  constexpr uint64_t kCost = 16 << 10;
  return Crypto::ToHex(Crypto::DeriveKeySlowly(id, AsBytes(kSalt), kCost));
}

static void CallGame(const char* method, std::string text) {
  PluginReceiver::Send("Game Services Manager", method, std::move(text));
}

// `IsConnected` changes at once, but the messages arrive in a later frame. The game can therefore
// see a connection before it knows the id and the token.
void GameServicesWrapper::SignIn() {
  is_connected_ = !Password.empty();
  if (!is_connected_) return CallGame("GameServicesSignInFailedCallback", "0");
  const GameServicesAccount account(Password);
  CallGame("GameServicesUserIdCallback", account.Id);
  CallGame("GameServicesAuthTokenCallback", account.Token);
}

void GameServicesWrapper::IncrementAchievement(std::string_view id, int32_t progress) const {
  Put("increment", Format("{0} {1}", id, progress));
}

void GameServicesWrapper::SetAchievementSteps(std::string_view id, int32_t steps) const {
  Put("steps", Format("{0} {1}", id, steps));
}

void GameServicesWrapper::Put(std::string_view what, std::string_view details) const {
  if (Output) Output(Format("{0} {1}", what, details));
}

}  // namespace Pellix::inline Platform
