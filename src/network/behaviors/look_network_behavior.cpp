#include "network/behaviors/look_network_behavior.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "combat/player_orders.h"
#include "combat/weapons/target_sim_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "game/game_utils.h"

namespace Vantor {

void LookNetworkBehavior::OnStartServer() {
  const auto number = GameUtils::GetGameConstantAsFloat;
  eye_reach_ = number("CAM_PLAYER_HEIGHT") + number("CAM_LATERAL_OFFSET");
}

void LookNetworkBehavior::FixedUpdate(float dt) {
  auto* look = GetEntity().Get<LookSimComponent>();
  if (!look) return;
  if (!IsLocalPlayer() && std::exchange(has_received_, false) &&
      (IsClient() || PlayerOrders::CanAct(GetEntity()))) {
    look->FollowPeer(eye_offset_, point_of_interest_);
    if (GetEntity().Has<TargetSimComponent>()) ArenaTargetingSimSystem::FindTarget(GetEntity());
    look = GetEntity().Get<LookSimComponent>();
    if (!look) return;
  }
  if (IsRemote()) return;
  if (HasNewVersion(*look)) {
    rest_timer_ = REST_TIME;
    Send(Channels::DefaultUnreliable);
  } else if (rest_timer_ > 0) {
    rest_timer_ -= dt;
    if (rest_timer_ <= 0) Send(Channels::DefaultReliable);
  }
}

void LookNetworkBehavior::Send(Channels channel) {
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
  const auto* location = GetEntity().Get<LocationSimComponent>();
  if (!location) return;
  // Corrects the received camera position if it is ahead of the hero, or too far above or beside
  // the hero. From such positions, a modified device could aim past walls.
  const Vector3 direction = Normalized(point_of_interest - location->GetPosition());
  const float ahead = Dot(eye_offset, direction);
  const Vector3 aside = eye_offset - direction * ahead;
  const float distance = Length(aside);
  if (ahead > 0) eye_offset = aside;
  if (distance > eye_reach_) eye_offset = eye_offset - aside * (1 - eye_reach_ / distance);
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
  has_received_ = true;
}

}  // namespace Vantor
