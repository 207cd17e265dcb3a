/*
 * Checks how map sheets become a running simulation and what loading does with bad input. In the
 * fixture cases, cells go through `MakeSheet` and `Read` into a `MapDatabase`, `Load` puts it into
 * the test world, and the assertions query the map's managers and the warnings collected from the
 * console. The other cases start worlds on sample maps, follow a long chain of projectiles, or
 * drive the asynchronous loader by stepping the framework until the callbacks have run.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

#include "camera_input/camera_layer.h"
#include "combat/motion/node_movement_system.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "content/schema/map_sheets.h"
#include "content/schema/missions_sheets.h"
#include "content/schema/shape_sheets.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "game/game_service.h"
#include "loaders/map_database_loader.h"
#include "platform/shapes/shapes.h"
#include "platform/system/folders.h"
#include "presentation/map/battle_needs.h"
#include "presentation/map/map_assets_view_loader.h"
#include "script/script_component.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

using Texts = std::vector<std::string>;
using Floats = std::vector<float>;
using Ints = std::vector<int32_t>;
using Cells = std::vector<std::pair<Column, SheetSource::Cell>>;
using Net = NetworkColumnId;

// Put into a single cell to show that the place, node or collider that holds it is dropped, and
// not the whole map.
constexpr float kNan = std::numeric_limits<float>::quiet_NaN();

/// Makes the sheet to which the cells' columns belong. If a row sets a column twice, the last cell
/// counts.
SheetSource MakeSheet(Schema schema, const std::vector<std::pair<const char*, Cells>>& rows) {
  // The sheet is found through the first cell of the first row, so `rows` must not be empty and
  // its first row needs at least one cell.
  const SheetSpec& spec = schema[static_cast<size_t>(rows[0].second[0].first.Sheet.Value)];
  SheetSource sheet{.Name = std::string(spec.Name), .Columns = {}, .Rows = {}};
  for (const ColumnSpec& column : spec.Columns) {
    sheet.Columns.push_back({std::string(column.Name), column.Type.Holds, column.Type.IsList});
  }
  for (const auto& [uid, cells] : rows) {
    // The row starts with a default cell for each column, so columns that no cell names keep that
    // default. Position 0 holds the uid.
    auto& row = sheet.Rows.emplace_back(sheet.Columns.size());
    row[0] = std::string(uid);
    for (const auto& [column, cell] : cells) row[static_cast<size_t>(column.Position)] = cell;
  }
  return sheet;
}

/// Loads maps directly from cells, so that the content builder can't reject them.
class MapLoaderTest : public testing::Test {
 protected:
  using Rows = std::vector<std::pair<const char*, Cells>>;

  // Writes the sheets into the file format and parses them again, so that a case starts from file
  // data instead of hand-made objects.
  static std::unique_ptr<MapDatabase> Read(const std::vector<Rows>& sheets) {
    std::vector<SheetSource> sources;
    for (const Rows& rows : sheets) sources.push_back(MakeSheet(GetMapSchema(), rows));
    return MapDatabase::Read(WriteSheetFile(sources));
  }
  // The database is a temporary that dies at the end of this statement, so whatever a case checks
  // afterwards must have been copied out of it.
  static void Load(const std::vector<Rows>& sheets) { TestWorld::LoadMap(*Read(sheets)); }
  /// A network of two endpoints, linked in both directions. `changes` replaces cells.
  static Rows Street(const Cells& changes = {}) {
    // Changes go behind these defaults, and `MakeSheet` lets the last cell win. Node a lies at (0,
    // 0, 0) and b at (4, 0, 0).
    Cells cells = {
        {Net::NodeUids, Texts{"a", "b"}},    {Net::NodeTypes, Texts{"Endpoint", "Endpoint"}},
        {Net::PosX, Floats{0, 4}},           {Net::PosY, Floats{0, 0}},
        {Net::PosZ, Floats{0, 0}},           {Net::Rotation, Floats{0, 0}},
        {Net::LinkTypes, Ints{0, 0}},        {Net::LinkNames, Texts{"Right", "Left"}},
        {Net::LinkOrigins, Texts{"a", "b"}}, {Net::LinkDestinations, Texts{"b", "a"}}};
    cells.insert(cells.end(), changes.begin(), changes.end());
    return {{"street", cells}};
  }
  static NodeNetworkManager& GetNetworks() { return *NodeNetworkManager::GetCurrent(); }
  bool HasWarned(std::string_view text) const { return warnings_.find(text) != std::string::npos; }

  TestWorld world_;
  std::string warnings_;
  // Must stay below `warnings_`, which the callback writes to: members are destroyed in reverse
  // order, so the string outlives the subscription. Warnings from the construction of `world_`
  // come too early to be collected.
  const Subscription console_ =
      Console::Subscribe([this](const std::string& message, const std::string&, ConsoleType type) {
        if (type == ConsoleType::Warning) warnings_ += message + "\n";
      });
};

// Gives one hero per team 100 steps to settle. Each must then stand exactly on its destination
// spot and have a way out in at least one of three directions.
TEST(SampleMaps, PlaceTheirHeroesAtSpotsThatTheyCanLeave) {
  for (const char* map : {"map_quay", "vexpvp1"}) {
    TestWorld world(map, {{"charRook", "team_a_1"}, {"charEmber", "team_b_1"}});
    world.Step(100);
    for (const Entity* hero : {&world.GetHero(0), &world.GetHero(1)}) {
      const auto& nodes = *hero->Get<NodeMovementComponent>();
      // Ends the test before the next lines would dereference a null spot.
      ASSERT_NE(nodes.GetNodeDestinationSpot(), nullptr) << map;
      EXPECT_EQ(hero->Get<LocationSimComponent>()->GetPosition(),
                nodes.GetNodeDestinationSpot()->Position);
      EXPECT_TRUE(nodes.IsDirectionAvailable(NodeLinkType::Forward) ||
                  nodes.IsDirectionAvailable(NodeLinkType::Left) ||
                  nodes.IsDirectionAvailable(NodeLinkType::Right))
          << map;
    }
    EXPECT_TRUE(world.GetErrors().empty());
  }
}

TEST(SampleMaps, PlaceTroopsAndHeroesOnSeparateNodeNetworks) {
  for (const char* map : {"map_quay", "vexpvp1"}) {
    const TestWorld world(map, {});
    for (const ActionPoint& point : TestWorld::GetMap().GetActionPointManager().GetAll()) {
      // The nearest endpoint must belong to a network whose id starts with `troops_` exactly if
      // the point's uid contains `_npc_`. Comparing the two booleans catches a mismatch in either
      // direction.
      const NodePoint* start =
          NodeNetworkManager::GetCurrent()->GetNearestEndpoint(point.GetPosition());
      const bool is_for_troops = point.GetUid().find("_npc_") != std::string::npos;
      EXPECT_EQ(start->Network.Id.starts_with("troops_"), is_for_troops)
          << point.GetUid() << " on " << map;
    }
  }
}

TEST_F(MapLoaderTest, GivesLinksTheirTagsAndDirections) {
  // Link type 7 has a row that names a tag, while 8 has none and must give no tags without a
  // warning. The value 2 shows that a link can be reversible with a value other than 1.
  Load({Street({{Net::LinkTypes, Ints{7, 8}}, {Net::LinkReversibles, Ints{0, 2}}}),
        {{"7", {{NetworkLinkTypeColumnId::LinkNames, Texts{"swims"}}}}}});
  const auto links = GetNetworks().GetNodeLinks();
  ASSERT_EQ(links.size(), 2);
  EXPECT_TRUE(links[0]->HasSameTags({"swims"}));
  EXPECT_TRUE(links[1]->HasSameTags({}));
  EXPECT_FALSE(links[0]->IsReversible);
  EXPECT_TRUE(links[1]->IsReversible);
  EXPECT_EQ(warnings_, "");
}

// Each case damages one column of the street and states what remains. An empty rotation or link
// type column costs the whole network, a bad entry just a node or a link. Both links join a and b,
// so losing one node takes both along: with `PosY` cut to one value, one point and no links are
// left.
TEST_F(MapLoaderTest, KeepsTheValidNodesAndLinksOfANetwork) {
  struct Case {
    Cells changes;
    size_t points, links;
    const char* warning;
  };
  for (const Case& c : std::vector<Case>{
           {{{Net::Rotation, {}}}, 0, 0, "Null node array entry for network named: street"},
           {{{Net::LinkTypes, {}}}, 0, 0, "Null link array entry for network named: street"},
           {{{Net::PosY, Floats{0}}},
            1,
            0,
            "Mismatching array lengths in node info for network: street."},
           {{{Net::LinkReversibles, Ints{1}}}, 2, 1, "Mismatching array lengths in link info"},
           {{{Net::LinkNames, Texts{"Right", "left"}}},
            2,
            1,
            "does not support this link yet: left"},
           {{{Net::LinkOrigins, Texts{"a", "c"}}}, 2, 1, "The link from c to a is left out"},
           {{{Net::NodeUids, Texts{"a", "a"}}}, 1, 0, "its id is taken"},
           {{{Net::NodeTypes, Texts{"Endpoint", "Pond"}}}, 1, 0, "its type is unknown"},
           {{{Net::PosZ, Floats{0, kNan}}}, 1, 0, "its place is no number"},
           {{{Net::Rotation, Floats{0, kNan}}}, 1, 0, "its place is no number"},
       }) {
    SCOPED_TRACE(c.warning);
    // Otherwise a warning from an earlier case could satisfy the check of a later one.
    warnings_.clear();
    Load({Street(c.changes)});
    EXPECT_EQ(GetNetworks().GetNodePoints().size(), c.points);
    EXPECT_EQ(GetNetworks().GetNodeLinks().size(), c.links);
    EXPECT_TRUE(HasWarned(c.warning)) << warnings_;
  }
}

TEST_F(MapLoaderTest, CharactersOnlyMoveAlongLinks) {
  // The second link becomes a loop from a to a, so no link leads back from b.
  Rows networks = Street({{Net::LinkNames, Texts{"Right", "Forward"}},
                          {Net::LinkOrigins, Texts{"a", "a"}},
                          {Net::LinkDestinations, Texts{"b", "a"}}});
  // A second network, 50 units away. `Street` returns a single row, of which just the cells are
  // needed here.
  const Cells island = Street({{Net::NodeUids, Texts{"c", "d"}},
                               {Net::PosZ, Floats{50, 50}},
                               {Net::LinkOrigins, Texts{"c", "d"}},
                               {Net::LinkDestinations, Texts{"d", "c"}}})[0]
                           .second;
  networks.emplace_back("island", island);
  Load({networks});
  Entity& walker = world_.AddWalker({});
  // The 30 steps before each order let the previous move finish, so that `GetCurrentNode` gives
  // the node at which the walker has arrived.
  const auto order = [&](NodeLinkType direction, const char* target = "a") {
    world_.Step(30);
    return NodeMovementSystem::OrderNodeMoveTo(
        walker, {.Direction = direction,
                 .StartNode = walker.Get<NodeMovementComponent>()->GetCurrentNode(),
                 .TargetNode = &world_.GetNode(target)});
  };
  EXPECT_FALSE(order(NodeLinkType::Forward)) << "a link that ends where it begins";
  EXPECT_FALSE(order(NodeLinkType::Ai, "c")) << "another network";
  // Leads from a to b although the order names a as its target, so the direction picks the link.
  // The two refused orders that follow leave the walker at b, which is (4, 0, 0).
  EXPECT_TRUE(order(NodeLinkType::Right));
  EXPECT_FALSE(order(NodeLinkType::Left)) << "one way";
  EXPECT_FALSE(order(NodeLinkType::Ai, "a"));
  EXPECT_EQ(walker.Get<LocationSimComponent>()->GetPosition(), (Vector3{4, 0, 0}));
}

TEST_F(MapLoaderTest, SkipsPlacesWithoutAValidPosition) {
  using Zone = TriggerZoneColumnId;
  // Three sheets have a row named lost with one unusable number: in a rotation, in one of three
  // zone points and in a height. That one number drops the whole row. The last sheet lists keg as
  // dynamic, so the lost object would otherwise turn up in the spawn data.
  Load({{{"lost", {{ActionPointColumnId::RotY, kNan}}},
         {"start", {{ActionPointColumnId::PosX, 1.0F}}}},
        {{"lost",
          {{Zone::PosX, Floats{0, kNan, 0}},
           {Zone::PosY, Floats{0, 0, 0}},
           {Zone::PosZ, Floats{0, 0, 1}}}},
         {"yard",
          {{Zone::PosX, Floats{1, 3, 2, 9}},
           {Zone::PosY, Floats{5, 9, 0}},
           {Zone::PosZ, Floats{1, 1, 4}}}}},
        {{"lost", {{MapObjectColumnId::Name, "keg"}, {MapObjectColumnId::PosY, kNan}}}},
        {{"obj_keg", {{DynamicTypesColumnId::DynamicObjects, Texts{"keg"}}}}}});
  SimMap& map = TestWorld::GetMap();
  EXPECT_EQ(map.GetActionPointManager().GetAll().size(), 1);
  ASSERT_EQ(map.GetTriggerZoneManager().GetAll().size(), 1);
  // The lists hold 4, 3 and 3 values, so the fourth x, 9, is dropped. The points (1, 5, 1), (3, 9,
  // 1) and (2, 0, 4) give x = (1 + 3 + 2) / 3 = 2 and z = (1 + 1 + 4) / 3 = 2. The expected height
  // is 0, not the mean of the heights.
  EXPECT_EQ(map.GetTriggerZoneManager().Find("yard")->GetCenter(), (Vector3{2, 0, 2}));
  EXPECT_TRUE(map.GetDynamicObjectManager().TakeSpawnData().empty());
  for (const char* warning : {"SpawnPoints lost is left out", "TriggerZones lost is left out",
                              "LevelObjects lost is left out", "yard length mismatch 4,3,3"}) {
    EXPECT_TRUE(HasWarned(warning)) << warnings_;
  }
}

TEST_F(MapLoaderTest, RunsTheScriptsOfTheLevelAndOfItsWaypoints) {
  // Both script rows below claim the waypoint set tour. The first one keeps it and the second
  // claim ends in a warning, so `second` needs no script here.
  TestScript::Provide("level", "");
  TestScript::Provide("first", "");
  // The empty `PosX` cells give `MakeSheet` a column by which to find the sheet, and show that a
  // waypoint set without points is still loaded.
  Load({{{"0", {{MetadataColumnId::Script, "level"}}}},
        {{"first", {{ScriptColumnId::ScriptedObjects, Texts{"tour"}}}},
         {"second", {{ScriptColumnId::ScriptedObjects, Texts{"tour"}}}}},
        {{"tour", {{WaypointColumnId::PosX, {}}}}, {"plain", {{WaypointColumnId::PosX, {}}}}}});
  world_.Step();
  SimMap& map = TestWorld::GetMap();
  for (const Entity* entity :
       {map.GetEntity(), map.GetWaypointSetManager().Find("tour")->GetEntity()}) {
    EXPECT_TRUE(entity->Get<ScriptComponent>()->IsRunning(ScriptId::GENERAL));
  }
  // No script claims this set, so it has no entity.
  EXPECT_EQ(map.GetWaypointSetManager().Find("plain")->GetEntity(), nullptr);
  EXPECT_TRUE(HasWarned("tour stays with first"));
}

TEST_F(MapLoaderTest, RotatesCollidersWithTheirMapObjectAndSkipsInvalidColliders) {
  using Shape = CollidersColumnId;
  const Floats zeros(4, 0), ones(4, 1);
  // The lists describe four colliders side by side. Index 0 is usable, 1 has an unsupported type,
  // 2 has a centre that is no number, and 3 has no height because `SizeY` holds three values for
  // four names.
  const SheetSource shapes =
      MakeSheet(GetSimDataSchema(), {{"crane",
                                      {{Shape::Name, Texts{"arm", "blob", "lost", "short"}},
                                       {Shape::Type, Ints{1, 9, 3, 3}},
                                       {Shape::CenterX, zeros},
                                       {Shape::CenterY, zeros},
                                       {Shape::CenterZ, Floats{5, 0, kNan, 0}},
                                       {Shape::RotationX, Floats{90, 0, 0, 0}},
                                       {Shape::RotationY, zeros},
                                       {Shape::RotationZ, zeros},
                                       {Shape::SizeX, ones},
                                       {Shape::SizeY, Floats{4, 1, 1}},
                                       {Shape::SizeZ, ones}}}});
  ASSERT_TRUE(GameService::Get().AssetSimContentDatabase->ApplyPatch(WriteSheetFile({&shapes, 1})));
  using Object = MapObjectColumnId;
  // Both objects use the same art. The first is scenery; the second is dynamic through its name,
  // so it must become spawn data and add no collider to the scenery layer.
  Load({{{"art", {{Object::MongoId, "crane"}, {Object::PosX, 10.0F}, {Object::RotY, 90.0F}}},
         {"dynamic", {{Object::MongoId, "crane"}, {Object::Name, "keg"}}}},
        {{"obj_keg", {{DynamicTypesColumnId::DynamicObjects, Texts{"keg"}}}}}});

  const uint32_t scenery = CameraLayer::ToMask(CameraLayer::STATICENVIRONMENT);
  RayHit hit;
  ASSERT_TRUE(Shapes::CastNearest({}, Vector3::Right(), 100, scenery, hit));
  // The object's turn of 90 degrees about y carries the collider's centre from (0, 0, 5) to (5, 0,
  // 0), so it lies at x = 10 + 5 = 15. Together the two rotations lay the height of 4 along the
  // ray, which puts the near end at 15 - 4 / 2 = 13.
  EXPECT_NEAR(hit.Distance, 13, 1e-4F);
  EXPECT_EQ(Shapes::FindInSphere({}, 100, scenery).size(), 1);
  EXPECT_EQ(world_.GetErrors(), Texts{"Unsupported collider type for blob"});
  EXPECT_TRUE(HasWarned("Collider 2 of crane") && HasWarned("Collider 3 of crane"));
  EXPECT_EQ(TestWorld::GetMap().GetDynamicObjectManager().TakeSpawnData().at(0).Uid, "obj_keg");

  // Loading a map without art must still clear the colliders of the map before it.
  Load({Street()});
  EXPECT_TRUE(Shapes::FindInSphere({}, 100, scenery).empty());
}

TEST_F(MapLoaderTest, CountsAMapWithoutArtAsLoaded) {
  // No step runs between construction and check, so a loader with nothing to fetch must be ready
  // at once.
  EXPECT_TRUE(MapAssetsViewLoader(*Read({Street()}), "street").IsLoaded());
}

TEST(BattleNeeds, IncludeAChainOfProjectilesTooLongForRecursion) {
  const TestWorld world;
  // Long enough that one nested call per projectile would exhaust a usual stack.
  constexpr int kLength = 100'000;
  SheetSource projectiles = {.Name = "Projectiles",
                             .Columns = {{"Uid"}, {"HitActions"}, {"ProjectileAssetName"}},
                             .Rows = {}};
  SheetSource actions = {.Name = "ActionFire", .Columns = {{"Uid"}, {"Projectile"}}, .Rows = {}};
  // The initialisers above set just the column names, so the list flag has to follow before the
  // sheet is written.
  projectiles.Columns[1].IsList = true;
  for (int i = 0; i < kLength; i++) {
    const std::string action = Format("act_fire_{0}", i);
    projectiles.Rows.push_back({Format("p{0}", i), Texts{action}, std::string()});
    // Projectile i hits with action i, which fires projectile i + 1. The last action names
    // p100000, which has no row but still counts, hence `kLength + 1` below.
    actions.Rows.push_back({action, Format("p{0}", i + 1)});
  }
  ASSERT_TRUE(Service::GetContentDatabase().ApplyPatch(WriteSheetFile({{projectiles, actions}})));
  struct Needs : BattleNeeds {
    size_t Count() { return projectiles_.Take().size(); }
  } needs;
  needs.RegisterProjectile("p0");
  EXPECT_EQ(needs.Count(), kLength + 1);
}

TEST(MapDatabaseLoader, ReportsAFailedLoadToEveryCaller) {
  TestFramework framework;
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  Service::GetAssetManager().SetContentManager(std::make_unique<ContentManager>(
      ContentManagerOptions{.ContentBaseUrl = Folders::GetShipped()}));
  TestWorld::AddRow("gone", {{MapsColumnId::AssetName, "no_such_file"}});
  // Covers two ways to fail: a uid without a row, and a row whose asset doesn't exist.
  for (const auto& [uid, error] :
       {std::pair("unknown", "Could not find an asset name for map unknown"),
        std::pair("gone", "Map gone failed to load")}) {
    MapDatabaseLoader loader;
    int failures = 0;
    for (int i = 0; i < 2; i++) {
      // A null map means failure. Each callback throws after counting, so a count of 2 shows that
      // one caller's exception doesn't keep the other from being told.
      loader.LoadMap(uid, [&](const MapDatabase* map) {
        failures += !map;
        throw Exception("A broken caller");
      });
    }
    ASSERT_TRUE(framework.StepUntil([&] { return failures == 2; }));
    EXPECT_GT(std::ranges::count(framework.GetErrors(), error), 0);
  }
}

TEST(MapDatabaseLoader, RetriesAFailedLoadAndACallbackMayDestroyIt) {
  TestFramework framework;
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  AssetManager& assets = Service::GetAssets();
  assets.SetContentManager(std::make_unique<ContentManager>(ContentManagerOptions{}));
  TestWorld::AddRow("quay", {{MapsColumnId::AssetName, "vexquay"}});
  // An optional lets a callback destroy the loader while the loader is still reporting its result.
  std::optional<MapDatabaseLoader> loader(std::in_place);
  // The load fails in the first folder and succeeds in the second. Both rounds use the same
  // loader, so an earlier failure must not stick.
  for (const std::string& folder : {Folders::GetShipped(), GetSampleContent() + "/content/"}) {
    assets.GetContentManager()->GetOptions().ContentBaseUrl = folder;
    // Has no value until the second callback runs, which tells a failed load, false, from one that
    // is still pending.
    std::optional<bool> has_nodes;
    // Destroys the loader on success, yet the second callback must still run. The second request
    // needs the loader alive, so this relies on callbacks arriving during the steps and not within
    // `LoadMap`. After a failure the loader stays for the next round.
    loader->LoadMap("quay", [&](const MapDatabase* map) {
      if (map) loader.reset();
    });
    loader->LoadMap("quay", [&](const MapDatabase* map) {
      has_nodes = map && !map->GetContent().GetRows(MapSheetId::Networks).empty();
    });
    ASSERT_TRUE(framework.StepUntil([&] { return has_nodes.has_value(); }));
    EXPECT_EQ(has_nodes, folder != Folders::GetShipped());
  }
}

}  // namespace
}  // namespace Vantor
