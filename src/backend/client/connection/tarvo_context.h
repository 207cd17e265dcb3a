#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

namespace Vantor {

namespace TarvoShared {
struct ArenaEndResult;
}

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
  /// True after each login, also that of a new day in a running game, until the home has sent its
  /// follow-up requests.
  bool IsNewLogin = false;
  /// Whether the login has brought rewards that the player hasn't seen yet.
  bool HasLoginRewards = false;
  /// The result of a lost arena match, if the player hasn't seen it, for instance because the game
  /// was closed; else null.
  std::shared_ptr<TarvoShared::ArenaEndResult> MissedDefeat;
  int32_t DailyLoginCount = 0;
  /// Whether this start of the game has created the account.
  bool IsNewPlayer = false;
};

}  // namespace Vantor
