#pragma once

#include <cstdint>
#include <optional>

#include "core/host/timers.h"
#include "entities/enable_disable_component.h"
#include "game/event_id.h"

namespace Vantor {

struct TagTeamInfo;

/// Handles the player's requests to replace this character by another hero of the team, and the
/// cooldown between swaps.
class TagTeamSwapComponent final
    : public EnableDisableComponent<TagTeamSwapComponent, EventId::TagTeamSwapEnabledOrDisabled> {
 public:
  /// The new hero refuses orders to move for at least this many milliseconds after a swap.
  static constexpr uint32_t TAG_TEAM_POST_SWAP_RECOVERY_DURATION = 500;

  /// Discards earlier requests for a swap, and starts the cooldown between swaps if
  /// `should_run_cooldown` is true. Call this when the character has become active.
  void Init(int active_character_index, bool should_run_cooldown);

  bool IsSwapAllowed() const;
  /// Requests a swap, without carrying it out. Returns false if the desired hero is dead, or if the
  /// active one is alive and can't be swapped now.
  bool MakeSwapRequest(const TagTeamInfo& team, int desired_index);
  /// Requests a swap for the player of this device. The swap is carried out immediately, before the
  /// server confirms it.
  void CommandSwapRequest(TagTeamInfo& team, int desired_index);
  /// Stores the request of a remote player, whose device has already shown the swap. The request is
  /// retried until `MakeSwapRequest` accepts it, or the active or the requested hero has died.
  void ProcessSwapRequest(int desired_index) { peer_request_ = desired_index; }

  /// The index of the hero that the player has requested. If there is no request, the index of the
  /// active hero.
  int GetDesiredCharacterIndex() const { return desired_character_index_; }
  /// Incremented with every accepted request, so that `SwapNetworkBehavior` notices new requests.
  int GetVersion() const { return version_; }
  bool IsOnCooldown() const { return cooldown_timer_.IsRunning(); }

  // Only `TagTeamSimManager` and `TagTeamSwapSystem` call these.

  /// Retries the stored request of a remote player. Returns false if the active or the requested
  /// hero has died. The player's device must then undo the swap.
  [[nodiscard]] bool RetryPeerRequest(const TagTeamInfo& team);
  /// Sends `EventId::CharacterSwapStarted`, which reports that this character replaces `previous`.
  void SendCharacterSwapStartedEvent(Entity& previous, bool is_autoswap) const;
  void StartPostSwapRecovery();
  /// Lets the new hero accept orders to move again if the recovery time after the swap is over and
  /// the server has confirmed the swap.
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
