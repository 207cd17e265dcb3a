#pragma once

#include <memory>
#include <vector>

#include "core/events/event_manager.h"
#include "entities/entity.h"
#include "entities/event_id.h"
#include "entities/system.h"
#include "platform/vector.h"
#include "testing/test_framework.h"

namespace Vantor {

/// A world of bodies that moves only when told, one step of 50 ms after the other.
class TestWorld {
 public:
  /// In the client's simulation or the server's, which stays the current one.
  explicit TestWorld(bool in_server = false);
  ~TestWorld();

  /// Alive, on the ground, and in all systems that move bodies.
  Entity& AddBody(const Vector3& position, float speed = 5);
  void Step(int steps = 1);

  const std::vector<std::string>& GetErrors() const { return framework_.GetErrors(); }

 private:
  TestFramework framework_;
  bool in_server_;
  std::vector<std::unique_ptr<SimSystem>> systems_;
};

/// The entities that an event was sent with, in order.
class EventLog final : public IEventObserver {
 public:
  explicit EventLog(EventId id);
  ~EventLog();

  int GetCount() const { return static_cast<int>(Entities.size()); }
  std::vector<Entity*> Entities;
  /// Called at each event.
  std::function<void(Entity&)> OnSent;

 private:
  EatResponse OnEvent(int id, Object* cookie) override;

  EventManager& events_;
  EventId id_;
};

}  // namespace Vantor
