/*
 * The local player's device sends each newly seen path as a command from `Update`. Received paths
 * wait in `pending_` until a fixed step may apply them, on the server and on remote clients alike.
 * The server then sends its own new path to the clients.
 */
#include "network/behaviors/movement_network_behavior.h"

#include <algorithm>
#include <utility>

#include "combat/player_orders.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"

namespace Vantor {

void MovementNetworkBehavior::Update() {
  const auto* movement = GetEntity().Get<MovementSimComponent>();
  if (!movement || !IsLocalPlayer() || !HasNewVersion(*movement)) return;
  Call<&MovementNetworkBehavior::CmdMove>(movement->GetLeg().GetDestination(),
                                          movement->GetDestinations());
}

void MovementNetworkBehavior::FixedUpdate(float) {
  auto* movement = GetEntity().Get<MovementSimComponent>();
  const auto* location = GetEntity().Get<LocationSimComponent>();
  if (!movement || !location || IsLocalPlayer()) return;
  if (pending_ && PlayerOrders::CanApplyYet(GetEntity(), IsServer())) {
    // Emptied before `CanAct` is asked, so a refused path isn't tried again.
    const Way way = *std::exchange(pending_, std::nullopt);
    if (IsClient() || PlayerOrders::CanAct(GetEntity())) {
      movement->StartFollowingPath(location->GetGroundPosition(), way.Destination, way.Waypoints);
    }
  }
  movement = GetEntity().Get<MovementSimComponent>();
  if (!movement || !IsServer() || !HasNewVersion(*movement)) return;
  Call<&MovementNetworkBehavior::RpcMove>(movement->GetLeg().GetDestination(),
                                          movement->GetDestinations());
}

void MovementNetworkBehavior::CmdMove(Vector3 destination, std::vector<Vector3> waypoints) {
  const bool is_sound =
      IsFinite(destination) &&
      std::ranges::all_of(waypoints, [](const Vector3& v) { return IsFinite(v); });
  // The newest path replaces a waiting one, but one with a NaN or infinite coordinate is dropped
  // whole and leaves the waiting path in place.
  if (is_sound) pending_ = {destination, std::move(waypoints)};
}

void MovementNetworkBehavior::RpcMove(Vector3 destination, std::vector<Vector3> waypoints) {
  // `FixedUpdate` returns early for the local player, so a path stored there would never be
  // applied.
  if (IsRemote()) CmdMove(destination, std::move(waypoints));
}

}  // namespace Vantor
