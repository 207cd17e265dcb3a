/*
 * Keeps two records of each system in step: a slot indexed by its id, for lookups, and the list
 * through which the managers step their systems.
 */
#include "entities/system_manager.h"

#include "platform/scenes/type.h"
#include "platform/text/format.h"

namespace Pellix {

template <class System>
void SystemManager<System>::Add(System& system) {
  System*& place = by_id_[static_cast<size_t>(system.GetId())];
  if (place == &system) return;
  if (place) {
    throw Exception(Format("{0} id ({1}) must be unique", Type::Of(system).GetShortName(),
                           std::to_string(static_cast<int>(system.GetId()))));
  }
  place = &system;
  system.OnSystemRegistered();
  systems_.Add(&system);
}

template <class System>
void SystemManager<System>::Remove(System& system) {
  System*& place = by_id_[static_cast<size_t>(system.GetId())];
  if (place != &system) return;
  // The system is still in its slot during this callback, so a lookup by its id still finds it;
  // slot and list are cleared afterwards.
  system.OnSystemUnregistered();
  place = nullptr;
  systems_.Remove(&system);
}

template class SystemManager<SimSystem>;
template class SystemManager<ViewSystem>;
template class SystemManager<TrueSystem>;

}  // namespace Pellix
