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

/// A part of an entity: state of one kind, which systems step. Components are pooled and used again
/// for other entities.
class ComponentBase : public Object, public IPoolable {
 public:
  static constexpr int TYPE_COUNT = Vantor::ComponentFamilies::COUNT;

  /// The place of the component's family in an entity.
  int GetTypeId() const { return type_id_; }
  /// Null while the component is not attached.
  Entity* GetAttachedEntity() const { return attached_entity_; }
  bool IsAttached() const { return attached_entity_ != nullptr; }

  /// Everything of it that can make a difference to later steps of its simulation. What belongs to
  /// the view has nothing to add.
  virtual void AddState(StateHash& hash) const { static_cast<void>(hash); }

 protected:
  explicit ComponentBase(int type_id) : type_id_(type_id) {}

  /// About the component's entity, to the observers in the current simulation. They may do anything
  /// to the entity.
  void SendEvent(Vantor::EventId id) const;
  /// Tells the player of this device why an order to the entity comes to nothing, if he leads it.
  /// Returns false.
  bool Refuse(Vantor::EventId reason) const;

  // The entity has the component in both calls.

  virtual void OnAttached(Entity& entity) { static_cast<void>(entity); }
  /// Must leave the component as it was made: the next entity gets it like this.
  virtual void OnDetached(Entity& entity) { static_cast<void>(entity); }

 private:
  friend class Entity;

  const int type_id_;
  Entity* attached_entity_ = nullptr;
  bool is_detaching_ = false;
};

/// Base of a component family, which must stand in `component_families.h`. Classes below `T` belong
/// to the same family: an entity has only one of them.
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
