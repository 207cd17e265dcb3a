#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <vector>

#include "core/collections/observer_list.h"
#include "core/time/time_observers.h"
#include "entities/system.h"

namespace Pellix {

/// Creates one system of each class in `Systems`, in their order.
template <class System, class... Systems>
std::vector<std::unique_ptr<System>> MakeSystems() {
  std::vector<std::unique_ptr<System>> systems;
  (systems.push_back(std::make_unique<Systems>()), ...);
  return systems;
}

/// Systems that are stepped together, at most one for each `SystemId`, in the order in which they
/// were added. They can be added and removed at any time, even during a step, and must be removed
/// before they are destroyed.
template <class System>
class SystemManager {
 public:
  // These functions do nothing if the manager has no system with this id.

  void AddEntity(Vantor::SystemId id, Entity& entity) const {
    if (System* system = Get(id)) system->AddEntity(entity);
  }
  void AddEntity(std::initializer_list<Vantor::SystemId> ids, Entity& entity) const {
    for (const Vantor::SystemId id : ids) AddEntity(id, entity);
  }
  void RemoveEntity(Vantor::SystemId id, Entity& entity) const {
    if (System* system = Get(id)) system->RemoveEntity(entity);
  }
  /// Removes the entity from all systems.
  void RemoveEntity(Entity& entity) const {
    for (System* system : by_id_) {
      if (system) system->RemoveEntity(entity);
    }
  }

 protected:
  SystemManager() = default;

  /// Throws if there is another system with the same id.
  void Add(System& system);
  /// Ignores systems that weren't added.
  void Remove(System& system);
  System* Get(Vantor::SystemId id) const { return by_id_[static_cast<size_t>(id)]; }

  ObserverList<System> systems_;

 private:
  std::array<System*, static_cast<size_t>(Vantor::SystemId::Count)> by_id_ = {};
};

extern template class SystemManager<SimSystem>;
extern template class SystemManager<ViewSystem>;
extern template class SystemManager<TrueSystem>;

class SimSystemManager final : public SystemManager<SimSystem>, public ISimTimeObserver {
 public:
  void AddSimSystem(SimSystem& system) { Add(system); }
  void RemoveSimSystem(SimSystem& system) { Remove(system); }
  SimSystem* GetSimSystem(Vantor::SystemId id) const { return Get(id); }

  void OnSimTime(uint32_t dt) override {
    systems_.Dispatch([dt](SimSystem& system) { system.OnSimTime(dt); });
  }
};

class ViewSystemManager final : public SystemManager<ViewSystem>, public IViewFrameTimeObserver {
 public:
  void AddViewSystem(ViewSystem& system) { Add(system); }
  void RemoveViewSystem(ViewSystem& system) { Remove(system); }
  ViewSystem* GetViewSystem(Vantor::SystemId id) const { return Get(id); }

  void OnViewFrameTime(float dt) override {
    systems_.Dispatch([dt](ViewSystem& system) { system.OnViewFrameTime(dt); });
  }
};

class TrueSystemManager final : public SystemManager<TrueSystem>, public ITrueFrameTimeObserver {
 public:
  void AddTrueSystem(TrueSystem& system) { Add(system); }
  void RemoveTrueSystem(TrueSystem& system) { Remove(system); }
  TrueSystem* GetTrueSystem(Vantor::SystemId id) const { return Get(id); }

  void OnTrueFrameTime(float dt) override {
    systems_.Dispatch([dt](TrueSystem& system) { system.OnTrueFrameTime(dt); });
  }
};

}  // namespace Pellix
