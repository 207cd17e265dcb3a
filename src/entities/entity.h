#pragma once

#include <array>
#include <memory>
#include <typeindex>
#include <unordered_map>

#include "entities/component_base.h"
#include "entities/instance_id.h"
#include "platform/type.h"

namespace Pellix {

/// The pools that entities take their components from, one for each class.
class ComponentPools {
 public:
  static constexpr int DEFAULT_CAPACITY = 32;

  template <class T>
  ObjectPool<T>& Get() {
    std::unique_ptr<IPool>& pool = pools_[typeid(T)];
    if (!pool) pool = std::make_unique<ObjectPool<T>>(GetInitialCapacity(typeid(T)));
    return static_cast<ObjectPool<T>&>(*pool);
  }

  // How many components a pool makes at once when it is first used.

  template <class T>
  void SetInitialCapacity(int capacity) {
    initial_capacities_[typeid(T)] = capacity;
  }
  void SetDefaultInitialCapacity(int capacity) { default_initial_capacity_ = capacity; }

 private:
  int GetInitialCapacity(std::type_index type) const;

  std::unordered_map<std::type_index, std::unique_ptr<IPool>> pools_;
  std::unordered_map<std::type_index, int> initial_capacities_;
  int default_initial_capacity_ = DEFAULT_CAPACITY;
};

/// Anything that takes part in a battle: an identity that owns at most one component of each
/// family. Entities are pooled: who keeps one beyond the current call keeps an `EntityHandle`.
class Entity final : public Object, public IPoolable {
 public:
  explicit Entity(ComponentPools& pools) : pools_(pools) {}

  /// Names the object: small, and the same in all its lives. -1 before the first.
  int GetId() const { return id_; }
  InstanceId GetInstanceId() const { return instance_id_; }

  /// Refused while a component of the family is attached.
  template <class T>
  T& Attach() {
    if (components_[T::CLASS_TYPE_ID]) RefuseSecond(Type::Of<T>());
    T& component = *pools_.Get<T>().GetFromPool();
    AttachComponent(component);
    return component;
  }
  template <class T>
  T& GetOrAttach() {
    T* component = Get<T>();
    return component ? *component : Attach<T>();
  }

  /// Null if the family's component is no `T`.
  template <class T>
  T* Get() const {
    ComponentBase* component = components_[T::CLASS_TYPE_ID];
    if constexpr (std::is_same_v<T, typename T::Family>) {
      return static_cast<T*>(component);
    } else {
      return dynamic_cast<T*>(component);
    }
  }
  template <class T>
  bool Has() const {
    return Get<T>() != nullptr;
  }

  /// The component goes back to its pool. False if there is none.
  template <class T>
  bool Detach() {
    T* component = Get<T>();
    if (component) DetachComponent(*component);
    return component != nullptr;
  }
  void DetachAll();

  std::string ToText() const override;

 private:
  friend class EntityAssetManager;

  void OnReturnToPool() override { DetachAll(); }
  [[noreturn]] void RefuseSecond(const Type& type) const;
  void AttachComponent(ComponentBase& component);
  void DetachComponent(ComponentBase& component);

  int id_ = -1;
  InstanceId instance_id_;
  ComponentPools& pools_;
  std::array<ComponentBase*, ComponentBase::TYPE_COUNT> components_ = {};
};

/// Points at one life of an entity, and reads as null when that is over.
class EntityHandle {
 public:
  EntityHandle() = default;
  EntityHandle(Entity* entity) : entity_(entity) {
    if (entity) instance_id_ = entity->GetInstanceId();
  }

  Entity* Get() const {
    return entity_ && entity_->GetInstanceId() == instance_id_ && !entity_->IsInPool() ? entity_
                                                                                       : nullptr;
  }
  explicit operator bool() const { return Get() != nullptr; }
  InstanceId GetInstanceId() const { return instance_id_; }

 private:
  Entity* entity_ = nullptr;
  InstanceId instance_id_;
};

}  // namespace Pellix
