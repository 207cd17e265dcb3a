/*
 * On the server, a change in either generator's count restarts a countdown, and its end marks both
 * counts for sending. A client moves its generators to the received counts.
 */
#include "network/behaviors/passive_network_behavior.h"

#include "combat/abilities/passive_sim_component.h"

namespace Vantor {

void PassiveNetworkBehavior::Awake() {
  const auto* passives = GetEntity().Get<PassiveSimComponent>();
  if (!passives) return;
  passive_.Track(passives->GetPassiveRng());
  destiny_.Track(passives->GetDestinyRng());
}

void PassiveNetworkBehavior::FixedUpdate(float dt) {
  if (!IsServer()) {
    if (!TakeReceived(RNG_UPDATE_DIRTY_BIT)) return;
    passive_.Follow(passive_count_);
    destiny_.Follow(destiny_count_);
  } else if (passive_.GetCount() != passive_count_ || destiny_.GetCount() != destiny_count_) {
    passive_count_ = passive_.GetCount();
    destiny_count_ = destiny_.GetCount();
    // Restarting the countdown means that a series of draws leads to one update, after the last
    // draw.
    idle_timer_ = RNG_IDLE_TIME;
  } else if (idle_timer_ > 0) {
    idle_timer_ -= dt;
    if (idle_timer_ <= 0) SetDirtyBit(RNG_UPDATE_DIRTY_BIT);
  }
}

}  // namespace Vantor
