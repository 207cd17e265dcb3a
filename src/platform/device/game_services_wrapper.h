#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// An account of the game services. Whoever knows the password owns it.
struct GameServicesAccount {
  explicit GameServicesAccount(std::string_view password);

  /// Give this instead of `Id` to receivers that could use `Id` to guess the password offline: each
  /// guess then takes tens of milliseconds, and so does this call.
  std::string Harden() const { return Harden(Id); }
  static std::string Harden(std::string_view id);

  /// Secret.
  std::string Token;
  /// Derived from the token, so that a service that gets both can verify that the player owns the
  /// account.
  std::string Id;
};

/// Stands in for the game services of a phone: accounts and achievements. The result of `SignIn` is
/// sent in a later frame, to the `PluginReceiver` on the object "Game Services Manager".
class GameServicesWrapper {
 public:
  void SignIn();
  void SignOut() { is_connected_ = false; }
  bool IsConnected() const { return is_connected_; }

  void UnlockAchievement(std::string_view id) const { Put("unlock", id); }
  void IncrementAchievement(std::string_view id, int32_t progress) const;
  void SetAchievementSteps(std::string_view id, int32_t steps) const;
  void ShowAchievements() const { Put("show", ""); }

  /// The account's password. If empty, `SignIn` fails.
  std::string Password;
  /// Called with a line for everything that the services would store or show.
  std::function<void(std::string_view line)> Output;

 private:
  void Put(std::string_view what, std::string_view details) const;

  bool is_connected_ = false;
};

}  // namespace Pellix::inline Platform
