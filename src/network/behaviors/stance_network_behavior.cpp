#include "network/behaviors/stance_network_behavior.h"

namespace Vantor {

template <CombatOrder order>
void StanceNetworkBehavior::TellOrder(uint32_t version) {
  if (IsServer()) {
    Call<&StanceNetworkBehavior::Rpc<order>>(version);
  } else {
    Call<&StanceNetworkBehavior::Cmd<order>>(version);
  }
}

void StanceNetworkBehavior::Tell(const CombatOrderWatch::Change& change) {
  if (change.Order == CombatOrder::Idle) TellOrder<CombatOrder::Idle>(change.Version);
  if (change.Order == CombatOrder::Deflect) TellOrder<CombatOrder::Deflect>(change.Version);
  if (change.Order == CombatOrder::Ready) TellOrder<CombatOrder::Ready>(change.Version);
}

}  // namespace Vantor
