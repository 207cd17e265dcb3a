#pragma once

#include <cstdint>
#include <optional>

#include "core/host/timers.h"
#include "entities/enable_disable_component.h"
#include "game/event_id.h"

namespace Vantor {

struct TagTeamInfo;

/// Whom the player wants in the place of this character, and what holds such a swap back.
class TagTeamSwapComponent final
    : public EnableDisableComponent<TagTeamSwapComponent, EventId::TagTeamSwapEnabledOrDisabled> {
 public:
  /// How long somebody who has come in cannot be sent anywhere, in milliseconds.
  static constexpr uint32_t TAG_TEAM_POST_SWAP_RECOVERY_DURATION = 500;

  /// The character has become the active one.
  void Init(int active_character_index, bool should_run_cooldown);

  /// Whether the character, who is in play, may ask for somebody to take his place.
  bool IsSwapAllowed() const;
  /// The next step carries it out. Refused for a dead member; and while the active one lives, also
  /// where no swap is allowed.
  bool MakeSwapRequest(const TagTeamInfo& team, int desired_index);
  /// For the player of this device, who sees it at once.
  void CommandSwapRequest(TagTeamInfo& team, int desired_index);
  /// From a peer. It waits until `MakeSwapRequest` takes it, since the peer has swapped already.
  void ProcessSwapRequest(int desired_index) { peer_request_ = desired_index; }

  /// The active index while nothing is asked for.
  int GetDesiredCharacterIndex() const { return desired_character_index_; }
  /// Grows with every request that is taken; peers follow it.
  int GetVersion() const { return version_; }
  bool IsOnCooldown() const { return cooldown_timer_.IsRunning(); }

  // For `TagTeamSimManager` and `TagTeamSwapSystem`.

  /// False if a peer's request has been refused: the peer has to take his swap back. That happens
  /// when one of both has fallen. Nobody comes in sooner for a request.
  [[nodiscard]] bool RetryPeerRequest(const TagTeamInfo& team);
  /// This character comes in for `previous`.
  void SendCharacterSwapStartedEvent(Entity& previous, bool is_autoswap) const;
  void StartPostSwapRecovery();
  /// Not before its time is over and the swap has been confirmed.
  void TryEndPostSwapRecovery();

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  int desired_character_index_ = 0;
  int version_ = 0;
  std::optional<int> peer_request_;
  bool is_recovering_ = false;
  SimTimer cooldown_timer_;
  SimTimer post_swap_timer_;
};

}  // namespace Vantor
