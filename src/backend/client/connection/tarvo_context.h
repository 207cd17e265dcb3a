#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace Vantor {

/// The logged-in player, and the login's results: `GameService::Get().TarvoContext`. Exists once
/// the player is known; a battle server has one without id and secret.
class TarvoContext {
 public:
  TarvoContext(std::string player_id, std::string player_secret)
      : PlayerId(std::move(player_id)), PlayerSecret(std::move(player_secret)) {}

  std::string PlayerId;
  /// Secret: never logged.
  std::string PlayerSecret;
  /// Lets the player into arena battles. Secret: never logged.
  std::string BattleToken;
  /// True until the home has sent the requests that follow a login, which may also be that of a new
  /// day in a running game.
  bool IsNewLogin = false;
  /// Until the player has been shown them.
  bool HasLoginRewards = false;
  int32_t DailyLoginCount = 0;
  /// The account was made in this run.
  bool IsNewPlayer = false;
};

}  // namespace Vantor
