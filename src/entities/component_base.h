#pragma once

#include <cstdint>

#include "core/collections/pool.h"
#include "core/vantor.h"
#include "entities/component_families.h"
#include "platform/scenes/object.h"

namespace Vantor {
enum class EventId : int32_t;
}

namespace Pellix {

class Entity;
class StateHash;

/// A part of an entity: one aspect of its state, which systems update. Most components are pooled
/// and reused for other entities.
class ComponentBase : public Object, public IPoolable {
 public:
  static constexpr int TYPE_COUNT = Vantor::ComponentFamilies::COUNT;

  /// The index of the component's family in `Entity::GetComponents`.
  int GetTypeId() const { return type_id_; }
  /// Null while the component is not attached.
  Entity* GetAttachedEntity() const { return attached_entity_; }
  bool IsAttached() const { return attached_entity_ != nullptr; }

  /// Adds everything that can affect later steps of the simulation. Components of the view add
  /// nothing.
  virtual void AddState(StateHash& hash) const { static_cast<void>(hash); }

 protected:
  explicit ComponentBase(int type_id) : type_id_(type_id) {}

  /// Sends an event about the component's entity to the observers in the current simulation. They
  /// may change or even destroy the entity.
  void SendEvent(Vantor::EventId id) const;
  /// Sends the client an event that says why the entity can't carry out an order. Returns false.
  bool Refuse(Vantor::EventId reason) const;

  // These functions are called while the component is attached.

  virtual void OnAttached(Entity& entity) { static_cast<void>(entity); }
  /// Must reset the component to its initial state, since another entity may reuse it.
  virtual void OnDetached(Entity& entity) { static_cast<void>(entity); }

 private:
  friend class Entity;

  const int type_id_;
  Entity* attached_entity_ = nullptr;
  bool is_detaching_ = false;
};

/// Base of a component family, which must be listed in `component_families.h`. Classes derived from
/// `T` belong to the same family: an entity has only one of them.
template <class T>
class CustomComponent : public ComponentBase {
 public:
  using Family = T;
  static constexpr int CLASS_TYPE_ID = Vantor::ComponentFamilies::Find<T>();
  static_assert(CLASS_TYPE_ID < TYPE_COUNT, "the family is missing in component_families.h");

 protected:
  CustomComponent() : ComponentBase(CLASS_TYPE_ID) {}
};

}  // namespace Pellix
