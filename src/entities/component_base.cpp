#include "entities/component_base.h"

#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "entities/entity.h"

namespace Pellix {

void ComponentBase::SendEvent(Vantor::EventId id) const {
  Service::GetSim().GetEventManager().SendEvent(id, attached_entity_);
}

}  // namespace Pellix
