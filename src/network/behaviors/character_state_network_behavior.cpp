#include "network/behaviors/character_state_network_behavior.h"

#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "game/game_utils.h"
#include "match/running_battle.h"
#include "network/behaviors/desync_detection_network_behavior.h"
#include "teams/character_utils.h"

namespace Vantor {

void CharacterStateNetworkBehavior::ReadConstants() {
  heartbeat_duration_ = GameUtils::GetGameConstantAsFloat("PVP_SYNC_TICK_DURATION");
  heartbeat_timer_ = heartbeat_duration_;
  desync_tick_threshold_ = GameUtils::GetGameConstantAsInt("PVP_SYNC_TICK_THRESHOLD");
}

void CharacterStateNetworkBehavior::OnStartServer() {
  ReadConstants();
  Capture();
}

void CharacterStateNetworkBehavior::OnStartClient() { ReadConstants(); }

void CharacterStateNetworkBehavior::Capture() {
  if (const auto* location = GetEntity().Get<LocationSimComponent>()) {
    SetSyncVar(position_, location->GetPosition(), POSITION_DIRTY_BIT);
  }
  if (const auto* character = GetEntity().Get<CharacterComponent>()) {
    SetSyncVar(is_active_, character->IsActive(), ACTIVE_DIRTY_BIT);
  }
}

void CharacterStateNetworkBehavior::FixedUpdate(float dt) {
  if (!IsServer()) {
    // Differences don't matter after the end of the mission.
    if (TakeReceived(READY_DIRTY_BIT) && !RunningBattle::HasMissionEnded()) Compare();
    return;
  }
  if (heartbeat_duration_ <= 0 || CharacterUtils::IsCharacterDead(GetEntity())) return;
  heartbeat_timer_ -= dt;
  if (heartbeat_timer_ >= 0) return;
  heartbeat_timer_ += heartbeat_duration_;
  SetDirtyBit(READY_DIRTY_BIT);
  Capture();
}

void CharacterStateNetworkBehavior::Compare() {
  const auto* location = GetEntity().Get<LocationSimComponent>();
  const auto* character = GetEntity().Get<CharacterComponent>();
  if (!location || !character) return;
  // The positions on client and server normally differ a little while a character moves.
  // Differences are therefore only counted while the server's position stays the same.
  if (TakeReceived(POSITION_DIRTY_BIT)) position_desync_ticks_ = 0;
  if (TakeReceived(ACTIVE_DIRTY_BIT)) is_active_desync_ticks_ = 0;
  const Vector3 difference = location->GetPosition() - position_;
  // Positions aren't compared while the character is on its way, even if it is stunned. The stun
  // may have stopped it at slightly different positions on client and server.
  const auto* movement = GetEntity().Get<MovementSimComponent>();
  const bool is_on_the_way = movement && movement->IsEnrouteToDestination();
  const bool is_elsewhere = !is_on_the_way && CharacterUtils::IsCharacterActive(GetEntity()) &&
                            Dot(difference, difference) >= DESYNC_POSITION_VALUE_THRESHOLD;
  position_desync_ticks_ = is_elsewhere ? position_desync_ticks_ + 1 : 0;
  is_active_desync_ticks_ = character->IsActive() != is_active_ ? is_active_desync_ticks_ + 1 : 0;

  const bool is_position_desynced = position_desync_ticks_ >= desync_tick_threshold_;
  const bool is_active_desynced = is_active_desync_ticks_ >= desync_tick_threshold_;
  const bool is_desynced = is_position_desynced || is_active_desynced;
  if (!std::exchange(has_logged_desync_, is_desynced) && is_desynced) {
    DesyncDetectionNetworkBehavior::Report(GetIdentity().NetId, is_position_desynced,
                                           is_active_desynced);
  }
}

}  // namespace Vantor
