#include "network/behaviors/stance_network_behavior.h"

#include "entities/movement/stance_sim_component.h"

namespace Vantor {

template <CombatOrder order>
void StanceNetworkBehavior::TellOrder(uint32_t version) {
  if (IsServer()) {
    Call<&StanceNetworkBehavior::Rpc<order>>(version);
  } else {
    Call<&StanceNetworkBehavior::Cmd<order>>(version);
  }
}

void StanceNetworkBehavior::TellAtRest(float dt) {
  const auto* stance = GetEntity().Get<StanceSimComponent>();
  if (!stance) return;
  const CombatOrder order = GetOrderFor(*stance);
  rest_timer_ = order == last_told_ ? 0 : rest_timer_ + dt;
  if (rest_timer_ > REST_TIME) Tell(order, 0);
}

void StanceNetworkBehavior::Tell(CombatOrder order, uint32_t version) {
  last_told_ = order;
  if (order == CombatOrder::Idle) TellOrder<CombatOrder::Idle>(version);
  if (order == CombatOrder::Deflect) TellOrder<CombatOrder::Deflect>(version);
  if (order == CombatOrder::Ready) TellOrder<CombatOrder::Ready>(version);
}

}  // namespace Vantor
