/*
 * Sends events about a component's entity, either to the current simulation or to the client.
 */
#include "entities/component_base.h"

#include <cassert>

#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "entities/entity.h"

namespace Pellix {

void ComponentBase::SendEvent(Vantor::EventId id) const {
  // The component must be attached, and its entity must belong to the current simulation.
  assert(&attached_entity_->GetSim() == &Service::GetSim());
  Service::GetSim().GetEventManager().SendEvent(id, attached_entity_);
}

bool ComponentBase::Refuse(Vantor::EventId reason) const {
  Service::GetClientEventManager().SendEvent(reason, attached_entity_);
  return false;
}

}  // namespace Pellix
