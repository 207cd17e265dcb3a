#pragma once

#include <cstdint>
#include <vector>

#include "core/collections/passes.h"
#include "entities/entity.h"
#include "entities/system_id.h"
#include "platform/scenes/object.h"

namespace Pellix {

/// Steps the entities that it was given, in the order in which it got them. They may be added and
/// removed at any time, also by the steps: whoever was there at the start of a pass and stays is
/// stepped once.
class SystemBase : public Object {
 public:
  SystemBase(const SystemBase&) = delete;
  SystemBase& operator=(const SystemBase&) = delete;

  Vantor::SystemId GetId() const { return id_; }

  /// Refuses an entity that it has. Remove entities before they are destroyed.
  void AddEntity(Entity& entity);
  /// False if the system does not have it.
  bool RemoveEntity(Entity& entity);
  bool ContainsEntity(const Entity& entity) const;

  /// Calls back with each, also in the middle of a pass.
  template <class Call>
  void PeekEntities(Call&& call) {
    VisitEntities([&](const Member& member) {
      if (!member.IsStale()) call(*member.Entity);
    });
  }

  /// Its members in their order, and whatever a derived class keeps beside them.
  virtual void AddState(StateHash& hash) const;

  // Registration with the manager.

  virtual void OnSystemRegistered() {}
  virtual void OnSystemUnregistered() {}

 protected:
  explicit SystemBase(Vantor::SystemId id) : id_(id) {}

  virtual void OnEntityAdded(Entity& entity) { static_cast<void>(entity); }
  virtual void OnEntityRemoved(Entity& entity) { static_cast<void>(entity); }
  // Around each pass.
  virtual void OnSystemIterBegin() {}
  virtual void OnSystemIterEnd() {}

  template <class Step>
  void StepEntities(Step&& step) {
    OnSystemIterBegin();
    VisitEntities([&](const Member& member) {
      if (member.IsStale()) {
        DropStale(*member.Entity);
      } else {
        step(*member.Entity);
      }
    });
    OnSystemIterEnd();
  }

 private:
  struct Member {
    Pellix::Entity* Entity;
    Pellix::InstanceId InstanceId;

    /// The entity has been destroyed, and perhaps lives again as somebody else.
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
  /// The instance that is a member, by the entity's id; empty for none.
  std::vector<InstanceId> instances_;
  Passes passes_;
};

/// Steps with a simulation.
class SimSystem : public SystemBase {
 public:
  virtual void OnSimTime(uint32_t dt) {
    StepEntities([this, dt](Entity& entity) { OnSystemSimTime(dt, entity); });
  }

 protected:
  using SystemBase::SystemBase;
  virtual void OnSystemSimTime(uint32_t dt, Entity& entity) = 0;
};

/// Steps with scaled time.
class ViewSystem : public SystemBase {
 public:
  void OnViewFrameTime(float dt) {
    StepEntities([this, dt](Entity& entity) { OnSystemViewFrameTime(dt, entity); });
  }

 protected:
  using SystemBase::SystemBase;
  virtual void OnSystemViewFrameTime(float dt, Entity& entity) = 0;
};

/// Steps with real time.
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
