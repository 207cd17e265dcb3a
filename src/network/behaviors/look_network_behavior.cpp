#include "network/behaviors/look_network_behavior.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/player_orders.h"
#include "combat/weapons/target_sim_component.h"
#include "content/configs/constants.h"
#include "entities/movement/look_sim_component.h"
#include "game/game_utils.h"

namespace Vantor {

void LookNetworkBehavior::OnStartServer() {
  // The eye is where the aim begins: far from the hero it would see behind walls.
  eye_reach_ = 2 * GameUtils::GetGameConstantAsFloat(Constants::CAM_FOLLOW_DISTANCE);
}

void LookNetworkBehavior::FixedUpdate(float dt) {
  auto* look = GetEntity().Get<LookSimComponent>();
  if (!look) return;
  if (!IsLocalPlayer() && std::exchange(has_come_, false) &&
      (IsClient() || PlayerOrders::CanAct(GetEntity()))) {
    look->FollowPeer(eye_offset_, point_of_interest_);
    if (GetEntity().Has<TargetSimComponent>()) ArenaTargetingSimSystem::FindTarget(GetEntity());
    look = GetEntity().Get<LookSimComponent>();
    if (!look) return;
  }
  if (IsRemote()) return;
  if (std::exchange(last_sim_version_, look->GetVersion()) != look->GetVersion()) {
    rest_timer_ = REST_TIME;
    Tell(Channels::DefaultUnreliable);
  } else if (rest_timer_ > 0) {
    rest_timer_ -= dt;
    if (rest_timer_ <= 0) Tell(Channels::DefaultReliable);
  }
}

void LookNetworkBehavior::Tell(Channels channel) {
  const auto* look = GetEntity().Get<LookSimComponent>();
  if (!look) return;
  if (IsServer()) {
    CallOn<&LookNetworkBehavior::RpcLook>(channel, look->GetEyeOffset(),
                                          look->GetPointOfInterest());
  } else {
    CallOn<&LookNetworkBehavior::CmdLook>(channel, look->GetEyeOffset(),
                                          look->GetPointOfInterest());
  }
}

void LookNetworkBehavior::CmdLook(Vector3 eye_offset, Vector3 point_of_interest) {
  const float distance = Length(eye_offset);
  if (distance > eye_reach_) eye_offset = eye_offset * (eye_reach_ / distance);
  Keep(eye_offset, point_of_interest);
}

void LookNetworkBehavior::RpcLook(Vector3 eye_offset, Vector3 point_of_interest) {
  if (IsRemote()) Keep(eye_offset, point_of_interest);
}

void LookNetworkBehavior::Keep(const Vector3& eye_offset, const Vector3& point_of_interest) {
  const auto is_sound = [](const Vector3& v) {
    const float greatest = std::max({std::abs(v.X), std::abs(v.Y), std::abs(v.Z)});
    return IsFinite(v) && greatest <= MAX_COORDINATE;
  };
  if (!is_sound(eye_offset) || !is_sound(point_of_interest)) return;
  eye_offset_ = eye_offset;
  point_of_interest_ = point_of_interest;
  has_come_ = true;
}

}  // namespace Vantor
