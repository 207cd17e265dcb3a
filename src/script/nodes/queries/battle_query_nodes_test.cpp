/*
 * Runs small scripts of event and query nodes against test worlds and compares what they give as
 * text. A test builds a world, then a script, causes events or sets inputs, and reads the results:
 * TakeFired lists the flow outputs that fired since it was last called, and Read gives an output's
 * present value. The world comes first, since the script works in its simulation. Several checks
 * join a few outputs into one string, so the expected text is their values in that order.
 */
#include <gtest/gtest.h>

#include "combat/buffs/buff_controller.h"
#include "combat/motion/node_movement_system.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "core/collections/tuples.h"
#include "entities/characters/group_component.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/movement/look_sim_component.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "script/nodes/node_types.h"
#include "script/nodes/queries/payload_event_nodes.h"
#include "testing/error_of.h"
#include "testing/test_fight.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(EntityEventNodes, FireOnlyForTheirOwnKindOfEntityAndEvent) {
  TestWorld world;
  TestScript script(R"(
died: OnDiedEventNode
summon: OnSummonDiedEventNode
aim: OnAimDisabledEventNode
melee: OnMeleeEventNode
)");
  Entity& hero = world.AddWalker({});
  Entity& summoned = world.AddWalker({});
  // The tag makes this walker count as a summon, so its death must fire "summon" and not "died".
  summoned.Attach<TagSimComponent>().AddTag("tagSpawn");
  for (Entity* entity : {&hero, &world.AddBody({}), &summoned}) {
    SendSimEvent(EventId::CharacterDeathTriggered, *entity);
  }
  // Three deaths give two flows: the hero's and the summon's. The plain body is neither and fires
  // nothing.
  EXPECT_EQ(script.TakeFired(), "died.Died, summon.Died");

  // Disabling and enabling the aim again must give one flow, for the disabling only.
  hero.Get<LookSimComponent>()->HookToDisable();
  hero.Get<LookSimComponent>()->UnhookToEnable();
  EXPECT_EQ(script.TakeFired(), "aim.AimDisabled");

  // The landing is sent before "Enable" and must not be reported, since this node waits to be
  // enabled, unlike the others in the script.
  SendSimEvent(EventId::MeleeAttackerLanded, hero);
  script.Fire("melee.Enable");
  SendSimEvent(EventId::MeleeAttackerReachedMidAirBack, hero);
  EXPECT_EQ(script.TakeFired(), "melee.mid air back");
  // The attack that starts after "Disable" must leave no trace.
  script.Fire("melee.Disable");
  SendSimEvent(EventId::MeleeAttackStarted, hero);
  EXPECT_EQ(script.TakeFired(), "");

  // The new body may get the memory of the destroyed hero. A node that kept a bare pointer would
  // then report the body as the one that died.
  world.Destroy(hero);
  world.AddBody({});
  EXPECT_EQ(script.Read("died.Entity"), "") << "nor whoever has its memory now";
}

TEST(EntityEventNodes, ReportTheTagsOfEachDamage) {
  const TestWorld world;
  TestScript script("n: OnDamagedEventNode");
  const std::string_view tags[] = {"fire", "blast"};
  EntityDamagedEventInfo blow;
  blow.DamageDealt = 12;
  blow.DamageTags = tags;
  SendSimEvent(EventId::EntityDamaged, blow);
  EXPECT_EQ(script.Read("n.Damage Amount") + script.Read("n.Damage Tags"), "12[fire, blast]");
  // An event without tags must replace the former list by an empty one, not leave "[fire, blast]"
  // standing.
  SendSimEvent(EventId::EntityDamaged, EntityDamagedEventInfo());
  EXPECT_EQ(script.Read("n.Damage Tags"), "[]");
}

TEST(MovementEventNodes, FireAtAMoveOrderAndAtEachPointAndAtTheDestination) {
  TestWorld world;
  // Point "b" lies two units from "a" and is linked as its right neighbor, so one order to the
  // right covers the whole way.
  world.SetNetwork({{"a", NodePointType::Endpoint, {}}, {"b", NodePointType::Endpoint, {2, 0, 0}}},
                   {{"a", NodeLinkType::Right, "b"}});
  Entity& walker = world.AddWalker({});
  world.Step(2);
  TestScript script(
      "order: OnNodeMoveOrderEventNode\npoint: OnArrivedEventNode\nend: "
      "OnDestinationReachedEventNode");
  NodeMovementSystem::OrderNodeMoveTo(
      walker, {.Direction = NodeLinkType::Right, .StartNode = &world.GetNode("a")});
  world.Step(20);
  // The destination is reported before the arrival at the same point. "Arrived" occurs once, for
  // "b", so the starting point isn't reported.
  EXPECT_EQ(script.TakeFired(), "order.Node Move Ordered, end.Destination Reached, point.Arrived");
  // The parts are "a" as the source, "b" as the destination, "b" as the point reached last, and
  // "Right" as the direction.
  EXPECT_EQ(script.Read("order.Source MovementNode Id") +
                script.Read("order.Destination MovementNode Id") +
                script.Read("point.MovementNode Id") + script.Read("end.Movement Direction"),
            "abbRight");
}

TEST(ExpectedIdEventNodes, CanReportAnUnexpectedIdAsATutorialFailure) {
  // The arguments after the name go to the constructor, which gives the ports the names "Out",
  // "Id" and "Expected". The table lasts as long as the program, so no other test may register
  // this name.
  NodeTypes::Get().Add<OnExpectedIdBaseEventNode>("Test.OnIdNode", EventId::WeaponCooled, "Out",
                                                  "Id", "Expected", nullptr);
  const TestWorld world;
  // The log must exist before the events are sent, or it would miss their failures.
  const EventLog failures(EventId::TutorialCriticalFailureOccurred);
  TestScript script(R"(
any: OnIdNode
shop: OnIdNode
  Expected = shop
home: OnIdNode
  Expected = home
  Error on Invalid ID = true
)");
  // "any" expects no particular ID and takes each one. "shop" refuses "home" silently, because its
  // error input isn't set, so no failure is counted.
  SendSimEvent(EventId::WeaponCooled, Boxed<std::string>("home"));
  EXPECT_EQ(script.TakeFired(), "any.Out, home.Out");
  EXPECT_EQ(failures.GetCount(), 0);
  // Now "home" gets an ID it doesn't expect, with its error input set. That makes exactly one
  // failure, and its flow still doesn't fire.
  SendSimEvent(EventId::WeaponCooled, Boxed<std::string>("shop"));
  EXPECT_EQ(script.TakeFired(), "any.Out, shop.Out");
  EXPECT_EQ(failures.GetCount(), 1);
  // A refused event must not overwrite the output, so the ID of the last accepted one remains.
  EXPECT_EQ(script.Read("home.Id"), "home");
}

TEST(ContentQueryNodes, ReadAnotherCellWhenTheirInputsChange) {
  const TestWorld world;
  // The row is added before the script reads it. Its three columns have different types: two
  // numbers for the float node and a list for the array node.
  TestWorld::AddRow("charA", {{CharactersColumnId::AimSpeed, 2.5F},
                              {CharactersColumnId::VisionRange, 40.0F},
                              {CharactersColumnId::Tags, std::vector<std::string>{"x", "y"}}});
  TestScript script(R"(
number: CMSFloatValueNode
  Sheet = Characters
  Column = AimSpeed
  Row = charA
tags: CMSStringArrayValueNode
  Sheet = Characters
  Column = Tags
  Row = charA
all: CMSAllUidsNode
  Sheet = Characters
)");
  EXPECT_EQ(script.Read("number.value") + script.Read("tags.value") + script.Read("all.uids"),
            "2.5[x, y][charA]");
  // This differs from "AimSpeed" only in the case of one letter, so it shows that column names
  // must match exactly. Setting the input is no error by itself; reading the output is.
  script.Set("number.Column", TextValue("Aimspeed"));
  EXPECT_EQ(ErrorOf([&] { script.Read("number.value"); }), "Characters has no column \"Aimspeed\"");
  script.Set("number.Column", TextValue("VisionRange"));
  EXPECT_EQ(script.Read("number.value"), "40");
  // A missing row is no error, unlike a missing column, and gives 0.
  script.Set("number.Row", TextValue("charB"));
  EXPECT_EQ(script.Read("number.value"), "0");
}

TEST(BuffNodes, ReportStacksAndSources) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& rook = world.AddFighter("charRook", 'a', {});
  Entity& ember = world.AddFighter("charEmber", 'b', {0, 0, 9});
  // The script belongs to rook, who also receives the buff. "any" counts stacks from whatever
  // source, while "own" is given a source below.
  TestScript script(R"(
on: OnBuffAppliedEventNode
off: OnBuffRemovedEventNode
giver: GetCharacterIdNode
  Entity <- on.Source
any: GetBuffStacksNode
  Buff Uid = buff_singed
own: HasBuffNode
  Buff Uid = buff_singed
)",
                    &rook);
  // With rook as the source, only buffs that rook gave should count. The buff comes from ember, so
  // "own" must say False although "any" counts one stack.
  script.Set("own.Source", &rook);
  GameService::GetSim().BuffController->ApplyBuffStack(ember.GetInstanceId(), rook, "buff_singed");
  EXPECT_EQ(script.TakeFired(), "on.OnBuffApplied");
  EXPECT_EQ(
      script.Read("giver.Character Id") + script.Read("any.Stacks") + script.Read("own.Has Buff"),
      "charEmber1False");
  // These steps outlast the buff, so its removal fires without another call.
  world.Step(200);
  EXPECT_EQ(script.TakeFired(), "off.OnBuffRemoved");
  EXPECT_EQ(script.Read("off.Buff Uid"), "buff_singed");
}

/// The first application happens before the script starts, but must still be reported to it.
TEST(BuffNodes, ReportEachApplicationToTheBuffsOwnScript) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  // The damage goes to the source of the buff, ember, and not to rook, who carries it. Each run of
  // the flow thus costs ember 10 health, which makes the runs countable.
  TestScript::Provide("script_itch", R"(
on: OnBuffAppliedInternalEventNode
  Received -> sting.Trigger
sting: ApplyDamageNode
  Entity <- on.Source
  Damage = 10
)");
  // The row ties the buff to the script above by its ID, so applying the buff is what starts the
  // script.
  TestWorld::AddRow("itch", {{BuffsColumnId::Modifier, "Defense"},
                             {BuffsColumnId::DurationFormula, "-1"},
                             {BuffsColumnId::ApplyScriptId, "script_itch"}});
  Entity& rook = world.AddFighter("charRook", 'a', {});
  Entity& ember = world.AddFighter("charEmber", 'b', {0, 0, 9});
  const int health = TestWorld::GetHealth(ember);
  // Losses are measured from the first health value, so they add up: 10, 20, 30. If the first
  // application were missed, the first loss would be 0; if one were reported twice, a loss would
  // be 10 too high.
  for (const int loss : {10, 20, 30}) {
    GameService::GetSim().BuffController->ApplyBuffStack(ember.GetInstanceId(), rook, "itch");
    world.Step();
    EXPECT_EQ(health - TestWorld::GetHealth(ember), loss);
  }
}

TEST(AimQueryNodes, FindAnEnemyNearTheAim) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& rook = world.AddFighter("charRook", 'a', {});
  // The offset of 10 to the side and 17.32 ahead puts ember 30 degrees from the forward axis,
  // since 10 / 17.32 is about tan 30.
  Entity& ember = world.AddFighter("charEmber", 'b', {10, 0, 17.32F});
  // The limits lie close around those 30 degrees. A range of 31 to either side includes ember and
  // 29 doesn't, while the cone's width of 59 allows only 29.5 to a side.
  TestScript script(R"(
wide: AimAssistForReticleNode
  DegreeRange = 31
narrow: EnemyClosestToReticleNode
  DegreeRange = 29
head: GetUpperCenterOffsetNode
  Source <- wide.Target
cone: IsWithinRangeOfAimNode
  Target = 10, 1.6, 17.32
  DegreeRange = 59
)",
                    &rook);
  world.Step(11);
  EXPECT_EQ(script.Read("narrow.Target"), "");
  EXPECT_NE(script.Read("wide.Target"), "");
  // An enemy found by the search is to be hit at its upper core, so both nodes must give the same
  // vector.
  EXPECT_EQ(script.Read("wide.HitOffset"), script.Read("head.Upper Center"));
  EXPECT_EQ(script.Read("wide.Is Under Reticle") + script.Read("cone.Within Range"), "FalseFalse");
  // Aiming straight at ember makes it the direct target and brings the point into the cone, which
  // turns both answers around.
  world.Aim(rook, ember);
  world.Step();
  EXPECT_EQ(script.Read("wide.Is Under Reticle") + script.Read("cone.Within Range"), "TrueTrue");
}

TEST(MatchQueryNodes, FindPlayersAndTheObjectsOfTheMap) {
  // Side A has one hero and side B a tag team of two, so there are two players, numbered 0 and 1,
  // but three heroes.
  const TestFight fight({.A = {{"charRook"}}, .B = {{"charOsric", "charTansy"}}});
  // Player 1 is the one with the tag team. Player 5 doesn't exist and shows what the nodes give
  // then: "team_x" and a size of 0, not an error. List indexes start at 0, so index 1 is the
  // second member, charTansy, while charOsric is the active one.
  TestScript script(R"(
players: GetNumberOfPlayersNode
numbers: GetAllPlayerNumbersNode
local: GetLocalPlayerNumberNode
is_local: IsLocalPlayerNumberNode
  Player Number = -1
side: GetPlayerTeamNode
  Player Number = 1
nobodys_side: GetPlayerTeamNode
  Player Number = 5
size: PlayerTagTeamSizeNode
  Player Number = 1
nobodys_size: PlayerTagTeamSizeNode
  Player Number = 5
team: PlayerTagTeamCharactersNode
  Player Number = 1
second: GetEntityFromListNode
  List <- team.Team Members
  Index = 1
second_id: GetCharacterIdNode
  Entity <- second.Element
active: GetActiveTagTeamMemberNode
  Player Number = 1
id: GetCharacterIdNode
  Entity <- active.Entity
level: GetAverageTeamLevelNode
  Source <- active.Entity
number: CMSIntValueNode
  Sheet = CharacterLevelTable
  Column = Level
  Row <- level.Average Level Id
barrel: FindRootDamageableByIdNode
  Root Object Id = barrel_a
pieces: GetAllDamageablePiecesNode
  Root Damageable Object <- barrel.Root Damageable Object
time: GetMissionTimeLeftNode
  Time Limit = 90
objects: GetAllDynamicObjectsNode
object_count: ListLengthQueryNode
  List <- objects.Entities
points: GetAllActionPointsNode
point_count: ListLengthQueryNode
  List <- points.Entities
)");
  // There is no local player here, which reads as -1. Asking whether -1 is local must still give
  // False, although the numbers are equal. No step has been run by this test, so the whole limit
  // of 90 is left.
  for (const auto& [output, value] : std::initializer_list<std::pair<const char*, const char*>>{
           {"players.Player Count", "2"},
           {"numbers.Player Numbers", "[0, 1]"},
           {"local.Player Number", "-1"},
           {"is_local.Local Player Number", "False"},
           {"side.Team", "team_b"},
           {"nobodys_side.Team", "team_x"},
           {"size.Team Size", "2"},
           {"nobodys_size.Team Size", "0"},
           {"second_id.Character Id", "charTansy"},
           {"id.Character Id", "charOsric"},
           {"number.value", "10"},
           {"time.Mission Time Left", "90"},
           {"point_count.Length", "13"},
           {"object_count.Length", "7"},
       }) {
    EXPECT_EQ(script.Read(output), value) << output;
  }
  EXPECT_NE(script.Read("pieces.Piece Entities"), "[]");
  script.Set("objects.Include Destructible Pieces", true);
  // The pieces add nine entities to the seven counted above.
  EXPECT_EQ(script.Read("object_count.Length"), "16") << "each barricade has two";
}

TEST(MovementQueryNodes, FindTheGroundOnlyWithinTheMaximumDistance) {
  const TestWorld world(TestWorld::SAMPLE_CONTENT);
  TestScript script("n: CheckForGroundNode\n Raycast Source Point = 3, 5, 4");
  struct Case {
    float Reach;
    bool TakesLowest;
    const char* Found;
  };
  // The ray starts at height 5 above ground at height 0. A reach of 8 finds it at distance 5. A
  // reach of 2 doesn't, and the point stays at the source with distance 0, or with the lowest
  // point asked for, at height 5 - 2 = 3 with distance 2. "Found Ground" is False in both of these
  // cases.
  for (const auto& [reach, takes_lowest, found] :
       std::initializer_list<Case>{{8, false, "True (3.0, 0.0, 4.0) 5"},
                                   {2, false, "False (3.0, 5.0, 4.0) 0"},
                                   {2, true, "False (3.0, 3.0, 4.0) 2"}}) {
    script.Set("n.Max Raycast Distance", reach);
    script.Set("n.Return Lowest Point If No Ground", takes_lowest);
    // The inputs must be set before the trigger. The flow goes on through "Out" even when no
    // ground is found.
    EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
    EXPECT_EQ(script.Read("n.Found Ground") + " " + script.Read("n.Ground Hit Point") + " " +
                  script.Read("n.Distance"),
              found);
  }
}

TEST(MovementQueryNodes, PlaceSummonedAlliesAtTheSummonPoint) {
  TestWorld world;
  // The summon point is linked to "a" and has its own position and an angle of 45.
  world.SetNetwork(
      {{"a", NodePointType::Endpoint, {}}, {"call", NodePointType::Summon, {2, 0, 1}, 45}},
      {{"a", NodeLinkType::Spot, "call"}});
  TestScript script(R"(
from: MovementNode
  MovementNode Id = a
n: GetSummonOrientationNode
  Entity <- from.Entity
  Offset = 5, 0, 0
)");
  // Position and angle are exactly those of the summon point, so the offset of 5 in the script has
  // no effect on the result here.
  EXPECT_EQ(script.Read("n.Position") + script.Read("n.Angle"), "(2.0, 0.0, 1.0)45");
}

TEST(BattleQueryNodes, DistinguishEnemiesFromAllies) {
  TestWorld world("map_quay", {{"charRook", "team_a_1"}, {"charEmber", "team_b_1"}});
  Entity& rook = world.GetHero(0);
  // Each hero gets a group of its own, so that neither can pass for the other's ally.
  rook.Get<GroupComponent>()->Initialize("group_a");
  world.GetHero(1).Get<GroupComponent>()->Initialize("group_b");
  // Inputs left open, such as the entity of "alive", fall back to the script's owner, rook.
  // "closest" starts from the position of team_b_1 and should find that same point, where ember
  // stands.
  TestScript script(R"(
all: GetAllCharactersNode
sides: FilterTeamEntitiesNode
  Input Entities <- all.Entities
enemy: GetEntityFromListNode
  List <- sides.Enemy Entities
enemy_id: GetCharacterIdNode
  Entity <- enemy.Element
is_enemy: IsEnemyNode
  Target <- enemy.Element
near: EntityWithinRangeOfEntityNode
  Target <- enemy.Element
  Range = 3
start: ActionPointPositionNode
  ActionPoint Id = team_b_1
facing: ActionPointRotation3DNode
  ActionPoint Id = team_b_1
closest: ClosestActionPointNode
  World Position <- start.Position
at_start: EntityWithinRangeOfEntityNode
  Source <- closest.Entity
  Target <- enemy.Element
  Range = 0.1
alive: IsAliveNode
dead: IsDeadNode
  Entity <- closest.Entity
not_alive: IsAliveNode
  Entity <- closest.Entity
weapon: WeaponIdNode
heat: GetWeaponHeatNode
local: IsLocalPlayerCharacterNode
)",
                    &rook);
  // Rook isn't listed as its own ally. The action point found by "closest" is neither alive nor
  // dead: both "dead" and "not_alive" read False, so one answer can't be had by negating the
  // other.
  for (const auto& [output, value] : std::initializer_list<std::pair<const char*, const char*>>{
           {"enemy_id.Character Id", "charEmber"},
           {"sides.Ally Entities", "[]"},
           {"is_enemy.Is Enemy", "True"},
           {"near.Target in Range", "False"},
           {"facing.Rotation", "(0.0, 180.0, 0.0)"},
           {"at_start.Target in Range", "True"},
           {"alive.Alive", "True"},
           {"dead.Dead", "False"},
           {"not_alive.Alive", "False"},
           {"heat.Heat Value", "0"},
           {"local.Local Player Character", "False"},
       }) {
    EXPECT_EQ(script.Read(output), value) << output;
  }
  // Only the prefix is compared, so the test doesn't depend on which weapon the hero carries.
  EXPECT_TRUE(script.Read("weapon.Weapon Id").starts_with("wpn_"));
}

}  // namespace
}  // namespace Vantor
