/*
 * Counts the holds on each capability and switches the capability only when its count leaves or
 * reaches zero.
 */
#include "combat/health/incapacitated_component.h"

#include "core/logging/debug.h"
#include "entities/presence.h"
#include "entities/state_hash.h"
#include "game/event_id.h"

namespace Vantor {

void IncapacitatedComponent::SetIncapacitate(Capability capability, bool should_set) {
  if (!IsAttached()) return;
  RefCount& holds = holds_.at(static_cast<size_t>(capability));
  // Checked first, so that a surplus release can't take the count below zero and swallow a later
  // hold.
  if (!should_set && holds.GetCount() == 0) {
    Debug::LogWarningFormat("Incapacitate RefCount Released Too Many Times: {0}", capability);
    return;
  }
  if (should_set ? holds.AddRef() > 1 : holds.Release() > 0) return;

  // Created before SetDisabled and tested after it, because that call may affect this component.
  const Presence presence(*this);
  Capabilities::SetDisabled(*GetAttachedEntity(), capability, should_set);
  if (presence) SendEvent(EventId::IncapacitateStateChanged);
}

void IncapacitatedComponent::AddState(StateHash& hash) const {
  for (const RefCount& holds : holds_) hash.Add(holds.GetCount());
}

}  // namespace Vantor
