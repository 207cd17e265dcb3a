#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "backend/json/json_value.h"
#include "core/vantor.h"
#include "platform/device/game_services_wrapper.h"

namespace Vantor {

/// One platform's sign-in and achievements. The defaults are for a platform without game services.
class IGameServicesManager {
 public:
  virtual ~IGameServicesManager() = default;

  /// Signs in again if the backend has linked the platform's account to a game.
  virtual void OnReady() {}
  virtual void SignIn() {}
  virtual void SignOut() {}
  virtual void ShowAchievements() {}
  // These three do nothing while not signed in.
  virtual void UnlockAchievement(std::string_view /*id*/) {}
  virtual void IncrementAchievement(std::string_view /*id*/, int32_t /*progress*/) {}
  virtual void SetAchievementSteps(std::string_view /*id*/, int32_t /*steps*/) {}

  // The platform's callbacks.
  virtual void HandleUserIdCallback(std::string_view /*user_id*/) {}
  virtual void HandleAuthTokenCallback(std::string_view /*token*/) {}
  virtual void HandleSignInFailedCallback() {}

  virtual bool IsUserAuthenticated() const { return true; }
  /// Whether signing in was refused or failed, or the player has signed out. He isn't asked again.
  virtual bool HasBeenPromptedForSignIn() const { return true; }
  virtual std::string GetUserId() const { return ""; }
  virtual std::string GetUserDomain() const { return ""; }
  /// The platform's name at the backend.
  virtual std::string GetExternalNetworkCode() const { return ""; }
  /// Secret credentials with which the backend verifies the account; empty before signing in.
  virtual Corvane::Tarvo::JsonObject GetAuthToken() const { return {}; }
  /// The backend's token for the account that is signed in.
  virtual void SetAccountToken(std::string_view /*token*/) {}
};

/// For a platform without game services.
class DefaultGameServicesManager final : public IGameServicesManager {};

class AndroidGameServicesManager final : public IGameServicesManager {
 public:
  static constexpr const char* HAS_DECLINED_GOOGLE_SIGNIN = "hasDeniedGoogleSigninManually";
  static constexpr const char* GAME_SERVICE_USER_DOMAIN = "gp";
  static constexpr const char* AUTH_TOKEN = "authToken";
  static constexpr const char* ACCOUNT_TOKEN = "accountToken";
  static constexpr const char* PLAYER_ACCOUNT_ID = "playerAcctId";

  explicit AndroidGameServicesManager(GameServicesWrapper wrapper) : wrapper_(std::move(wrapper)) {}

  void OnReady() override;
  void SignIn() override { wrapper_.SignIn(); }
  void SignOut() override;
  void ShowAchievements() override;
  void UnlockAchievement(std::string_view id) override;
  void IncrementAchievement(std::string_view id, int32_t progress) override;
  void SetAchievementSteps(std::string_view id, int32_t steps) override;

  void HandleUserIdCallback(std::string_view user_id) override;
  void HandleAuthTokenCallback(std::string_view token) override;
  void HandleSignInFailedCallback() override;

  bool IsUserAuthenticated() const override { return wrapper_.IsConnected(); }
  bool HasBeenPromptedForSignIn() const override;
  std::string GetUserId() const override { return user_id_; }
  std::string GetUserDomain() const override { return GAME_SERVICE_USER_DOMAIN; }
  std::string GetExternalNetworkCode() const override;
  Corvane::Tarvo::JsonObject GetAuthToken() const override;
  void SetAccountToken(std::string_view token) override { SetAuthToken(ACCOUNT_TOKEN, token); }

 private:
  void SetAuthToken(std::string_view key, std::string_view token);

  GameServicesWrapper wrapper_;
  std::string user_id_;
  std::vector<std::pair<std::string, std::string>> credentials_;  // In the order of arrival.
};

}  // namespace Vantor
