#pragma once

#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "content/sheet_writer.h"
#include "core/events/event_manager.h"
#include "entities/entity.h"
#include "entities/event_id.h"
#include "entities/nodes/node_network.h"
#include "entities/system.h"
#include "platform/vector.h"
#include "testing/test_framework.h"

namespace Vantor {

class SimMap;

// What the network of a test is made of.

struct TestNode {
  const char* Id;
  NodePointType Type;
  Vector3 Position;
  float Facing = 0;
};

struct TestLink {
  const char* Source;
  NodeLinkType Type;
  const char* Destination;
  NodeLink::Tags RestrictionTags = {};
  bool IsReversible = true;
};

/// A world of bodies that moves only when told, one step of 50 ms after the other.
class TestWorld {
 public:
  /// In the client's simulation or the server's, which stays the current one.
  explicit TestWorld(bool in_server = false);
  ~TestWorld();

  /// Alive, on the ground, and in all systems that move bodies.
  Entity& AddBody(const Vector3& position, float speed = 5);
  /// Also walks on the network, turns, looks, aims and takes cover.
  Entity& AddWalker(const Vector3& position, float speed = 5);
  /// Gives the map a network, once, on which walkers can walk.
  void SetNetwork(std::span<const TestNode> nodes, std::span<const TestLink> links);
  void SetNetwork(std::initializer_list<TestNode> nodes, std::initializer_list<TestLink> links) {
    SetNetwork(std::span(nodes.begin(), nodes.size()), std::span(links.begin(), links.size()));
  }
  NodePoint& GetNode(std::string_view id) const;
  /// A body with all that meets things of the map, and the systems for it.
  Entity& AddCharacter(const Vector3& position, float speed = 5);
  /// Out of all systems, then out of the world.
  void Destroy(Entity& entity);
  /// Lets queries find the body: a sphere around its place, on layer 0.
  static void AddCollider(Entity& body, float radius);
  void Step(int steps = 1);

  /// Adds a row to the game's content, or cells to one that is there.
  using Cells = std::initializer_list<std::pair<Column, SheetSource::Cell>>;
  static void AddRow(std::string_view uid, Cells cells);
  /// Empty at first.
  static SimMap& GetMap();

  /// What buffs were asked to do, such as "apply shield".
  std::vector<std::string> Calls;

  const std::vector<std::string>& GetErrors() const { return framework_.GetErrors(); }

 private:
  TestFramework framework_;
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
