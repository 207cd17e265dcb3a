#pragma once

#include <cstdint>
#include <vector>

#include "core/collections/passes.h"
#include "core/logging/debug.h"
#include "entities/entity.h"
#include "entities/system_id.h"
#include "platform/scenes/object.h"

namespace Pellix {

/// Steps its entities in the order in which they were added. They can be added and removed at any
/// time, even during a step; the system steps new ones from its next step on.
class SystemBase : public Object {
 public:
  SystemBase(const SystemBase&) = delete;
  SystemBase& operator=(const SystemBase&) = delete;

  Vantor::SystemId GetId() const { return id_; }

  /// Throws if the system already has the entity. Remove entities before they are destroyed.
  void AddEntity(Entity& entity);
  /// False if the system doesn't contain the entity.
  bool RemoveEntity(Entity& entity);
  bool ContainsEntity(const Entity& entity) const;

  /// Calls `call` with each entity. Also works while the system steps its entities.
  template <class Call>
  void PeekEntities(Call&& call) {
    VisitEntities([&](const Member& member) {
      if (!member.IsStale()) call(*member.Entity);
    });
  }

  /// Adds the entities to the hash, in their order. Overrides also add their own state.
  virtual void AddState(StateHash& hash) const;

  // Called when the system is added to its manager, and when it is removed.

  virtual void OnSystemRegistered() {}
  virtual void OnSystemUnregistered() {}

 protected:
  explicit SystemBase(Vantor::SystemId id) : id_(id) {}

  virtual void OnEntityAdded(Entity& entity) { static_cast<void>(entity); }
  virtual void OnEntityRemoved(Entity& entity) { static_cast<void>(entity); }
  // Called before and after the system steps its entities.
  virtual void OnSystemIterBegin() {}
  virtual void OnSystemIterEnd() {}

  template <class Step>
  void StepEntities(Step&& step) {
    OnSystemIterBegin();
    VisitEntities([&](const Member& member) {
      if (member.IsStale()) {
        DropStale(*member.Entity);
      } else {
        // An entity that throws, perhaps in every step, must not stop those after it.
        Debug::Guard([&] { step(*member.Entity); });
      }
    });
    OnSystemIterEnd();
  }

 private:
  struct Member {
    Pellix::Entity* Entity;
    Pellix::InstanceId InstanceId;

    /// Whether the entity has been destroyed, and perhaps reused.
    bool IsStale() const { return Entity->GetInstanceId() != InstanceId || Entity->IsInPool(); }
  };

  template <class Visit>
  void VisitEntities(Visit&& visit) {
    Passes::Pass pass(passes_, static_cast<int>(members_.size()));
    for (; pass.Cursor.IsActive(); pass.Cursor.Next()) {
      visit(Member(members_[pass.Cursor.GetIndex()]));
    }
  }
  void DropStale(Entity& entity);

  const Vantor::SystemId id_;
  std::vector<Member> members_;
  /// For each entity's id, the instance that was added; empty if none.
  std::vector<InstanceId> instances_;
  Passes passes_;
};

/// A system that steps with a simulation.
class SimSystem : public SystemBase {
 public:
  virtual void OnSimTime(uint32_t dt) {
    StepEntities([this, dt](Entity& entity) { OnSystemSimTime(dt, entity); });
  }

 protected:
  using SystemBase::SystemBase;
  virtual void OnSystemSimTime(uint32_t dt, Entity& entity) = 0;
};

/// A system that steps with each frame, in scaled time.
class ViewSystem : public SystemBase {
 public:
  void OnViewFrameTime(float dt) {
    StepEntities([this, dt](Entity& entity) { OnSystemViewFrameTime(dt, entity); });
  }

 protected:
  using SystemBase::SystemBase;
  virtual void OnSystemViewFrameTime(float dt, Entity& entity) = 0;
};

/// A system that steps with each frame, in real time.
class TrueSystem : public SystemBase {
 public:
  void OnTrueFrameTime(float dt) {
    StepEntities([this, dt](Entity& entity) { OnSystemTrueFrameTime(dt, entity); });
  }

 protected:
  using SystemBase::SystemBase;
  virtual void OnSystemTrueFrameTime(float dt, Entity& entity) = 0;
};

}  // namespace Pellix
