#include "platform/device/game_services_wrapper.h"

#include "platform/device/plugin_receiver.h"
#include "platform/system/crypto.h"
#include "platform/text/format.h"

namespace Pellix::inline Platform {

static void CallGame(const char* method, std::string text) {
  PluginReceiver::Send("Game Services Manager", method, std::move(text));
}

void GameServicesWrapper::SignIn() {
  is_connected_ = !Password.empty();
  if (!is_connected_) return CallGame("GameServicesSignInFailedCallback", "0");
  // Everybody may know the account's id. It follows from the token, so that whoever is shown both
  // can tell that the player has a right to it.
  const std::string token = Crypto::ToHex(Crypto::Sha256(AsBytes("game services " + Password)));
  CallGame("GameServicesUserIdCallback", Crypto::ToHex(Crypto::Sha256(AsBytes(token))));
  CallGame("GameServicesAuthTokenCallback", token);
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
