#pragma once

#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "battle/battle_sim_systems.h"
#include "combat/limbs/character_limbs.h"
#include "content/sheet_writer.h"
#include "core/events/event_manager.h"
#include "entities/entity.h"
#include "entities/nodes/node_network.h"
#include "entities/system.h"
#include "game/event_id.h"
#include "platform/math/vector.h"
#include "testing/test_framework.h"

namespace Vantor {

class MapDatabase;
class SimMap;

// Nodes and links for `TestWorld::SetNetwork`.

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

struct TestHero {
  const char* Uid;         // A row of the sheet `Characters`.
  const char* SpawnPoint;  // Of the map.
};

/// Options of `TestWorld::AddFighter`.
struct TestFighter {
  /// Degrees about the vertical; 0 faces along z.
  float Facing = 0;
  /// A player's character has no AI: the test controls it.
  bool IsPlayer = true;
  /// The number of the player who owns the character; -1 for none.
  int PlayerNumber = -1;
  int Level = 1;
  int Rank = 1;
  /// The tier of all slots that are open at this level. If `Slot` is set, only that slot gets it,
  /// and the others get 1.
  int Upgrades = 1;
  int Slot = -1;
};

/// A battle simulation, stepped manually by 50 ms each time:
///
///     TestWorld world("map_quay", {{"charRook", "team_a_1"}, {"charEmber", "team_b_1"}});
///     world.Step(100);
///
/// Or on a bare floor:
///
///     TestWorld world(TestWorld::SAMPLE_CONTENT);
///     Entity& rook = world.AddFighter("charRook", 'a', {0, 0, 0});
///     world.Shoot(rook, world.AddFighter("charEmber", 'b', {0, 0, 10}));
///     world.Step(20);
class TestWorld {
 public:
  /// Creates an empty world without content, in the client's simulation or the server's. This
  /// simulation stays the current one.
  explicit TestWorld(bool in_server = false);
  /// Creates a world with the sample game's content and scripts, and a floor at the height 0 that
  /// reaches 1000 units each way. The simulation's random generator has a fixed seed.
  enum SampleContent { SAMPLE_CONTENT };
  explicit TestWorld(SampleContent, bool in_server = false);
  /// Creates a world with the sample game's content and one of its maps, but without the map's
  /// objects and scripts.
  TestWorld(std::string_view map_uid, std::initializer_list<TestHero> heroes,
            bool in_server = false);
  ~TestWorld();

  /// Replaces the current map, with its walls and node networks.
  static void LoadMap(const MapDatabase& map);
  /// One of the heroes given to the constructor, in their order.
  Entity& GetHero(size_t index) const { return *heroes_.at(index); }

  /// Adds a complete character of the content, as a battle spawns it, on the side 'a' or 'b'.
  static Entity& AddFighter(std::string_view uid, char team, const Vector3& position,
                            const TestFighter& fighter = {});
  /// Adds an object by its row of the sheet `DynamicObjects`.
  static Entity& AddObject(std::string_view uid, const Vector3& position);
  /// Makes the shooter look at a point, or at the middle of a character's limb. He has his target
  /// after the next step.
  static void Aim(Entity& shooter, const Vector3& point);
  static void Aim(Entity& shooter, const Entity& target, LimbId limb = LimbId::Body);
  /// Aims, and steps until the weapon has fired once, fully charged if the weapon charges. Throws
  /// if it doesn't fire within ten seconds.
  void Shoot(Entity& shooter, const Entity& target, LimbId limb = LimbId::Body);
  static int GetHealth(const Entity& entity);

  /// Adds a living entity that can only move and levitate.
  Entity& AddBody(const Vector3& position, float speed = 5);
  /// Like `AddBody`; the entity also walks on the network, turns, looks and takes cover.
  Entity& AddWalker(const Vector3& position, float speed = 5);
  /// Replaces the map's node networks by one that consists of these nodes and links.
  void SetNetwork(std::span<const TestNode> nodes, std::span<const TestLink> links);
  void SetNetwork(std::initializer_list<TestNode> nodes, std::initializer_list<TestLink> links) {
    SetNetwork(std::span(nodes.begin(), nodes.size()), std::span(links.begin(), links.size()));
  }
  NodePoint& GetNode(std::string_view id) const;
  /// Like `AddBody`; the entity also uses the map's interactable objects and trigger zones.
  Entity& AddCharacter(const Vector3& position, float speed = 5);
  /// Removes the entity from all systems, then destroys it.
  void Destroy(Entity& entity);
  /// Adds a sphere around the body, on layer 0, so that queries find it.
  static void AddCollider(Entity& body, float radius);
  void Step(int steps = 1);

  using Cells = std::initializer_list<std::pair<Column, SheetSource::Cell>>;
  /// Adds a row to the game's content, or cells to an existing one.
  static void AddRow(std::string_view uid, Cells cells);
  /// The current simulation's map, which may be empty.
  static SimMap& GetMap();

  const std::vector<std::string>& GetErrors() const { return framework_.GetErrors(); }

  // For tests that set up a simulation themselves.
  static void LoadSampleContent();
  static void LoadSampleScriptsAndTrees();
  static std::unique_ptr<MapDatabase> ReadSampleMap(std::string_view uid);

 private:
  TestFramework framework_;
  std::optional<BattleSimSystems> systems_;
  std::vector<Entity*> heroes_;
};

/// Records the entity of each event with the given id, in order; null for events without an entity.
class EventLog final : public IEventObserver {
 public:
  explicit EventLog(EventId id);
  ~EventLog();

  int GetCount() const { return static_cast<int>(Entities.size()); }
  std::vector<Entity*> Entities;
  /// Called for each event that has an entity.
  std::function<void(Entity&)> OnSent;

 private:
  EatResponse OnEvent(int id, Object* cookie) override;

  EventManager& events_;
  EventId id_;
};

}  // namespace Vantor
