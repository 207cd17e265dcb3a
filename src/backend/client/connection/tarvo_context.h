#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace Vantor {

/// Who is logged in, and what the login told: `GameService::Get().TarvoContext`. It is there from
/// the moment the player is known; a battle server has one without id and secret.
class TarvoContext {
 public:
  TarvoContext(std::string player_id, std::string player_secret)
      : PlayerId(std::move(player_id)), PlayerSecret(std::move(player_secret)) {}

  std::string PlayerId;
  /// Secret: never logged.
  std::string PlayerSecret;
  /// Lets the player into arena battles. Secret: never logged.
  std::string BattleToken;
  /// Until the home has asked for what follows a login: a new day's comes in the middle of a game.
  bool IsNewLogin = false;
  /// Until the player has been shown them.
  bool HasLoginRewards = false;
  int32_t DailyLoginCount = 0;
  /// The account was made in this run.
  bool IsNewPlayer = false;
};

}  // namespace Vantor
