#pragma once

#include <cstdint>
#include <optional>

#include "core/host/timers.h"
#include "entities/enable_disable_component.h"
#include "game/event_id.h"

namespace Vantor {

struct TagTeamInfo;

/// The player's request to swap this character, and its cooldown.
class TagTeamSwapComponent final
    : public EnableDisableComponent<TagTeamSwapComponent, EventId::TagTeamSwapEnabledOrDisabled> {
 public:
  /// How long a member can't be moved after coming in, in milliseconds.
  static constexpr uint32_t TAG_TEAM_POST_SWAP_RECOVERY_DURATION = 500;

  /// The character has become the active one.
  void Init(int active_character_index, bool should_run_cooldown);

  /// Whether the character, who is in play, may be swapped.
  bool IsSwapAllowed() const;
  /// Executed in the next step. Refused for a dead member; and while the active one lives, also if
  /// no swap is allowed.
  bool MakeSwapRequest(const TagTeamInfo& team, int desired_index);
  /// For the player of this device: predicted at once.
  void CommandSwapRequest(TagTeamInfo& team, int desired_index);
  /// For a peer's request. Kept until `MakeSwapRequest` accepts it, since the peer has swapped
  /// already.
  void ProcessSwapRequest(int desired_index) { peer_request_ = desired_index; }

  /// The active index if there is no request.
  int GetDesiredCharacterIndex() const { return desired_character_index_; }
  /// Grows with every request that is taken; peers follow it.
  int GetVersion() const { return version_; }
  bool IsOnCooldown() const { return cooldown_timer_.IsRunning(); }

  // For `TagTeamSimManager` and `TagTeamSwapSystem`.

  /// False if a peer's request was refused because one of both members has died: the peer has to
  /// undo its swap. A request doesn't shorten the wait for a successor.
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
