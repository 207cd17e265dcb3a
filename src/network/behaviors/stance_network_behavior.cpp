/*
 * Each stance order has its own registered call, so the order is a template argument and `Send`
 * picks the matching instantiation at run time. `SendAtRest` takes the same path once a difference
 * has lasted long enough.
 */
#include "network/behaviors/stance_network_behavior.h"

#include "entities/movement/stance_sim_component.h"

namespace Vantor {

template <CombatOrder order>
void StanceNetworkBehavior::SendOrder(uint32_t version) {
  if (IsServer()) {
    Call<&StanceNetworkBehavior::Rpc<order>>(version);
  } else {
    Call<&StanceNetworkBehavior::Cmd<order>>(version);
  }
}

void StanceNetworkBehavior::SendAtRest(float dt) {
  const auto* stance = GetEntity().Get<StanceSimComponent>();
  if (!stance) return;
  const CombatOrder order = GetOrderFor(*stance);
  // With a `dt` of 0.2 the timer reads 0.2, 0.4 and 0.6, so the third update sends. `Send` records
  // the order, which resets the timer next time.
  rest_timer_ = order == last_sent_ ? 0 : rest_timer_ + dt;
  if (rest_timer_ > REST_TIME) Send(order, 0);
}

void StanceNetworkBehavior::Send(CombatOrder order, uint32_t version) {
  last_sent_ = order;
  if (order == CombatOrder::Idle) SendOrder<CombatOrder::Idle>(version);
  if (order == CombatOrder::Deflect) SendOrder<CombatOrder::Deflect>(version);
  if (order == CombatOrder::Ready) SendOrder<CombatOrder::Ready>(version);
}

}  // namespace Vantor
