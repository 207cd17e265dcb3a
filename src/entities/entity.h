#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <type_traits>
#include <vector>

#include "entities/component_base.h"
#include "entities/instance_id.h"
#include "platform/scenes/type.h"

namespace Pellix {

inline namespace Services {
class Sim;
}

/// The pools that entities take their components from, one for each class.
class ComponentPools {
 public:
  static constexpr int DEFAULT_CAPACITY = 32;

  template <class T>
  ObjectPool<T>& Get() {
    Entry& entry = GetEntry<T>();
    if (!entry.Pool) {
      entry.Pool = std::make_unique<ObjectPool<T>>(
          entry.InitialCapacity.value_or(default_initial_capacity_));
    }
    return static_cast<ObjectPool<T>&>(*entry.Pool);
  }

  // How many components a pool makes at once when it is first used.

  template <class T>
  void SetInitialCapacity(int capacity) {
    GetEntry<T>().InitialCapacity = capacity;
  }
  void SetDefaultInitialCapacity(int capacity) { default_initial_capacity_ = capacity; }

 private:
  struct Entry {
    std::unique_ptr<IPool> Pool;
    std::optional<int> InitialCapacity;
  };

  template <class T>
  Entry& GetEntry() {
    static const size_t place = class_count_++;
    if (place >= entries_.size()) entries_.resize(place + 1);
    return entries_[place];
  }

  static inline size_t class_count_ = 0;
  std::vector<Entry> entries_;
  int default_initial_capacity_ = DEFAULT_CAPACITY;
};

/// A character, projectile, place of a map or the like: an identity that owns at most one component
/// of each family. Entities are pooled: to keep one beyond the current call, use an `EntityHandle`.
class Entity final : public Object, public IPoolable {
 public:
  explicit Entity(ComponentPools& pools) : pools_(pools) {}

  /// Identifies the pooled object: a small number, which stays the same when the object is reused.
  /// -1 before its first use.
  int GetId() const { return id_; }
  InstanceId GetInstanceId() const { return instance_id_; }

  /// The simulation to which the entity belongs: that of its creation or last `EnterCurrentSim`.
  const Sim& GetSim() const { return *sim_; }
  /// Moves the entity to the current simulation. For projectiles, which both simulations reuse.
  void EnterCurrentSim();

  /// Throws if a component of the family is attached already.
  template <class T>
  T& Attach() {
    if (components_[T::CLASS_TYPE_ID]) RefuseSecond(Type::Of<T>());
    T& component = *pools_.Get<T>().GetFromPool();
    AttachComponent(component);
    return component;
  }
  /// Attaches a component that isn't pooled, and must exist until it is detached. Throws if it is
  /// attached already, or if the entity has another component of its family.
  void Attach(ComponentBase& component);
  template <class T>
  T& GetOrAttach() {
    T* component = Get<T>();
    return component ? *component : Attach<T>();
  }

  /// Null if the entity has no component of the family, or one that isn't a `T`.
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
  /// The result of the component's query, as in `Is(&StanceSimComponent::IsReady)`; false without
  /// the component.
  template <class T, class... Details>
  bool Is(bool (T::*question)(Details...) const, std::type_identity_t<Details>... details) const {
    const auto* component = Get<typename T::Family>();
    return component && (component->*question)(details...);
  }

  /// Another entity may then reuse the component. False if the entity has no `T`.
  template <class T>
  bool Detach() {
    T* component = Get<T>();
    if (component) DetachComponent(*component);
    return component != nullptr;
  }
  /// False if the component isn't attached to this entity.
  bool Detach(ComponentBase& component);
  void DetachAll();

  /// The components by their family's index; null for missing ones.
  std::span<ComponentBase* const> GetComponents() const { return components_; }

  std::string ToText() const override;

 private:
  friend class EntityAssetManager;

  void OnReturnToPool() override { DetachAll(); }
  [[noreturn]] void RefuseSecond(const Type& type) const;
  void AttachComponent(ComponentBase& component);
  void DetachComponent(ComponentBase& component);

  int id_ = -1;
  InstanceId instance_id_;
  const Sim* sim_ = nullptr;
  ComponentPools& pools_;
  std::array<ComponentBase*, ComponentBase::TYPE_COUNT> components_ = {};
};

/// Points to an entity until it is destroyed, and then reads as null, even if the object is reused.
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
  /// Null if the entity was destroyed or has no such component. Call it again after each event,
  /// since observers may have destroyed the entity.
  template <class T>
  T* Find() const {
    const Entity* entity = Get();
    return entity ? entity->Get<T>() : nullptr;
  }
  explicit operator bool() const { return Get() != nullptr; }
  InstanceId GetInstanceId() const { return instance_id_; }

 private:
  Entity* entity_ = nullptr;
  InstanceId instance_id_;
};

}  // namespace Pellix
