/*
 * Runs the nodes that hurt, heal, equip, steer and regroup fighters in a world with sample
 * content. The fixture provides the world, a hero on team a and observers for the events of the
 * simulation. Run fires a script of one node and returns the ports that fired; tests that trigger
 * one script repeatedly, or connect several nodes, keep a TestScript of their own. The checks then
 * compare health, components and errors with expected values. Losses of health add up within a
 * test, so later numbers include earlier hits.
 */
#include <gtest/gtest.h>

#include "ai/behavior_trees/behavior_tree_component.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff_controller.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/destructibles/damageable_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/projectiles/projectile_entity.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/schema/combat_sheets.h"
#include "content/schema/world_sheets.h"
#include "core/collections/tuples.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/characters/group_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/mission_loader.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// Ember fights Ember, so that no role has an advantage.
class CombatActions : public testing::Test {
 protected:
  // On team b, against the hero's a, so that damage with a source reaches it.
  Entity& AddEnemy(const Vector3& place) { return world.AddFighter("charEmber", 'b', place); }
  // Counts from full health, so healing lowers it and 0 means unhurt.
  static int GetLoss(const Entity& entity) {
    const auto& health = *entity.Get<HealthSimComponent>();
    return health.GetMaxHealth() - health.GetCurrentHealth();
  }
  /// Triggers the node that `node` describes, in a script of `entity` or else of the hero.
  std::string Run(const std::string& node, Entity* entity = nullptr) {
    // The script is destroyed when this returns, so what a later Run sees must be stored in the
    // world. An empty result means that the node stopped or failed.
    return TestScript("n: " + node, entity ? entity : &hero).Fire("n.Trigger");
  }
  static AnyValue MakeTags(std::initializer_list<const char*> tags) {
    const auto list = ListValue<TextValue>::Create();
    for (const char* tag : tags) list->emplace_back(tag);
    return list;
  }

  // Must be declared before the hero, which is created in it; members are initialised in this
  // order and destroyed in reverse.
  TestWorld world{TestWorld::SAMPLE_CONTENT};
  Entity& hero = world.AddFighter("charEmber", 'a', {}, {.PlayerNumber = 0});
  EventObservers events;
};

TEST_F(CombatActions, AScriptEnablesOnlyWhatItHasDisabledItself) {
  constexpr const char* kText = R"(
all: EnableDisableNode
  Movement = true
  Weapon = true
off: DisableWeaponNode
on: EnableWeaponNode
)";
  const auto& weapon = *hero.Get<WeaponSimComponent>();
  // Both scripts belong to the hero, so what tells them apart is the script and not its entity.
  TestScript first(kText, &hero);
  TestScript second(kText, &hero);
  EXPECT_EQ(first.Fire("all.Disable"), "all.Out");
  first.Fire("off.Trigger");
  second.Fire("on.Trigger");
  // The second script has disabled nothing yet, so its attempt to enable the weapon changes
  // nothing.
  EXPECT_FALSE(weapon.IsEnabled());
  second.Fire("off.Trigger");
  first.Fire("on.Trigger");
  // The first script has now let go, after a single enable for two disables, but the second still
  // holds the weapon.
  EXPECT_FALSE(weapon.IsEnabled());
  second.Fire("all.Enable");
  // EnableDisableNode releases what DisableWeaponNode of the same script has disabled, so the
  // kinds of node share their memory.
  EXPECT_TRUE(weapon.IsEnabled());
  // The first script alone disabled movement, so the second script's Enable cannot restore it.
  // Looking was not among the ticked parts and stayed enabled throughout.
  EXPECT_FALSE(hero.Get<MovementSimComponent>()->IsEnabled());
  EXPECT_TRUE(hero.Get<LookSimComponent>()->IsEnabled());
}

TEST_F(CombatActions, AReusedEntityCanBeDisabledAgain) {
  // One script acts on both enemies. Its memory of having disabled the first must not make it skip
  // the second, which may reuse the same entity. The register passes on whichever enemy was saved
  // last.
  TestScript script("n: DisableAimNode\n Entity <- who.Value\nwho: EntityRegisterNode");
  for (int life = 0; life < 2; life++) {
    Entity& enemy = AddEnemy({0, 0, 5});
    script.Set("who.Input", &enemy);
    script.Fire("who.Save");
    script.Fire("n.Trigger");
    EXPECT_FALSE(enemy.Get<LookSimComponent>()->IsEnabled());
    world.Destroy(enemy);
  }
}

TEST_F(CombatActions, GameEventsFromScriptsCarryBoxedValues) {
  std::string heard;
  // The listeners' types show how the text of Cookie is read: false as a bool, 7 as an integer and
  // bells as a string.
  events.OnSim(EventId::OptionsButtonDisabled,
               [&](const Boxed<bool>& b) { heard += b.Value ? "on " : "off "; });
  events.OnSim(EventId::BossDefeated,
               [&](const Boxed<int32_t>& b) { heard += std::to_string(b.Value); });
  events.OnSim(EventId::BossDefeated, [&](const Boxed<std::string>& b) { heard += b.Value; });
  // Disabling the options button sends true, the source of the first "on".
  TestScript("n: EnableDisableUserInputNode\n Options = true").Fire("n.Disable");
  Run("SendGameEventNode\n EventId = OptionsButtonDisabled\n Cookie = false");
  Run("SendGameEventNode\n EventId = BossDefeated\n Cookie = 7");
  Run("SendGameEventNode\n EventId = BossDefeated\n Cookie = bells");
  EXPECT_EQ(heard, "on off 7bells");
  // Both BossDefeated events reach a listener for the other type too, which gives one error each.
  EXPECT_EQ(world.GetErrors().size(), 2) << "nobody is deaf in silence";
  // Event names are case-sensitive, and an unknown one stops the node.
  EXPECT_EQ(Run("SendGameEventNode\n EventId = bossDefeated"), "");
}

TEST_F(CombatActions, DamageFallOffUsesTheSquaredDistance) {
  constexpr const char* kApply =
      "ApplyAreaDamageNode\n InnerRadius = 2\n OuterRadius = 4\n Damage = 100\n FallOffType = ";
  constexpr const char* kDeal =
      "DealAreaDamageNode\n Inner Radius = 2\n Outer Radius = 4\n Standard Damage = 100\n Fall Off "
      "Type = ";
  // Between the radii the linear share is (outer² - distance²) / (outer² - inner²). At a distance
  // of 3 this is (16 - 9) / (16 - 4) = 0.583, so 58 of 100. Quadratic squares the share to 0.340,
  // so 34. At 1 the enemy is within the inner radius and takes everything, and None gives full
  // damage up to the outer radius.
  for (const auto& [node, type, distance, loss] : {
           std::tuple(kApply, "Linear", 1.F, 100),
           {kApply, "Linear", 3.F, 58},
           {kApply, "Quadratic", 3.F, 34},
           {kApply, "None", 3.9F, 100},
           {kDeal, "Linear", 3.F, 58},
           {kDeal, "None", 3.9F, 100},
       }) {
    SCOPED_TRACE(std::string(node) + type);
    Entity& enemy = AddEnemy({20, 0, distance});
    int told = 0;
    events.OnSim(EventId::EntityDamaged,
                 [&](const EntityDamagedEventInfo& info) { told += info.DamageDealt; });
    Run(std::string(node) + type + "\n Position = 20, 0, 0");
    EXPECT_EQ(GetLoss(enemy), loss);
    // The damage that events report must equal the health lost, and so must not be rounded
    // differently.
    EXPECT_EQ(told, loss);
    // The observer refers to `told`, which ends with this round, so it must go before the next
    // one.
    events.Clear();
    world.Destroy(enemy);
  }
  // Only the head is in the sphere: the damage curve must not rise again beyond the edge.
  const Entity& below = AddEnemy({40, -5.5F, 0});
  // At a distance of 5.5 the share would be (16 - 30.25) / 12 = -1.19, and its square 1.41, so
  // without a limit the enemy would take 141 damage.
  Run(std::string(kApply) + "Quadratic\n Position = 40, 0, 0");
  EXPECT_EQ(GetLoss(below), 0);
}

TEST_F(CombatActions, AreaDamageObeysTagFiltersAndSparesAllies) {
  const Entity& enemy = AddEnemy({0, 0, 2});
  const Entity& machine = world.AddFighter("charTollClerk", 'b', {2, 0, 0});
  const Entity& piece = *world.AddObject("obj_tollbooth", {0, 0, -2})
                             .Get<DamageableSimComponent>()
                             ->FindPiece("piece_booth_barrier");
  TestScript script(
      "n: DealAreaDamageNode\n Outer Radius = 6\n Standard Damage = 20\n Environmental Damage = 1");
  // Returns the losses of hero, enemy and machine so far, and for the piece 1 once it has been
  // hurt at all.
  const auto fire = [&] {
    script.Fire("n.Trigger");
    return std::vector{GetLoss(hero), GetLoss(enemy), GetLoss(machine), GetLoss(piece) > 0 ? 1 : 0};
  };
  script.Set("n.Include Filters", MakeTags({"tagLocal", "tagCommando"}));
  // Both fighters match the included tags and lose 20, while the machine and the piece do not
  // match.
  EXPECT_EQ(fire(), (std::vector{20, 20, 0, 0}));
  // The include filter has to be emptied first, or it would go on sparing the machine and the
  // piece.
  script.Set("n.Include Filters", MakeTags({}));
  script.Set("n.Exclude Filters", MakeTags({"tagLocal"}));
  // The fighters are now excluded and stay at 20, and the other two are hit for the first time.
  EXPECT_EQ(fire(), (std::vector{20, 20, 20, 1}));
  // With a source, only its enemies are hurt, and roles count: a commando beats a gunslinger.
  script.Set("n.Exclude Filters", MakeTags({}));
  script.Set("n.Source", &hero);
  // The hero, as the source, is spared. The enemy takes another 20, and the machine 23 with the
  // advantage of the role, which makes 43.
  EXPECT_EQ(fire(), (std::vector{20, 40, 43, 1}));
}

TEST_F(CombatActions, DamageReachesOnlyEntitiesInsideTheRotatedVolume) {
  // The polygon lists pairs of X and Z: a lane 2 wide that runs from Z = 2 to Z = 9, so it starts
  // ahead of the origin.
  TestWorld::AddRow(
      "vol_lane", {{VolumesColumnId::VolumeType, "Prism"},
                   {VolumesColumnId::Height, 4.F},
                   {VolumesColumnId::PolygonVerts, std::vector<float>{-1, 2, 1, 2, 1, 9, -1, 9}}});
  const Entity& ahead = AddEnemy({0, 0, 5});
  const Entity& beside = AddEnemy({5, 0, 0});
  TestScript script("n: DealDamageInVolumeNode\n Volume Uid = vol_lane\n Standard Damage = 10");
  script.Fire("n.Trigger");
  script.Set("n.Rotation", Vector3{0, 90, 0});
  script.Fire("n.Trigger");
  // Unrotated, the lane covers the enemy at Z = 5. Turned by 90 degrees about Y it points along X
  // and covers the one at X = 5. Had either volley reached both, a loss would be 20.
  EXPECT_EQ(std::pair(GetLoss(ahead), GetLoss(beside)), std::pair(10, 10));

  // A square around the enemy at X = 5, which alone takes 5 and then 2 on top of its 10.
  const std::vector<Vector3> corners = {{4, 0, -1}, {6, 0, -1}, {6, 0, 1}, {4, 0, 1}};
  world.GetMap().GetWaypointSetManager().Add("yard", corners);
  Run("ApplyCustomAreaDamageNode\n Area Waypoint Set UID = yard\n Height = 2\n Damage = 5");
  Run("DealCustomAreaDamageNode\n Area Waypoint Set UID = yard\n Height = 2\n Standard Damage = 2");
  EXPECT_EQ(std::pair(GetLoss(ahead), GetLoss(beside)), std::pair(10, 17));
  // An unknown set of waypoints stops the node before Out.
  EXPECT_EQ(Run("DealCustomAreaDamageNode\n Area Waypoint Set UID = nowhere"), "");
}

TEST_F(CombatActions, AProcThatDealsDamageDoesNotTriggerItself) {
  TestScript::Provide("script_thorns", R"(
proc: OnBuffProcInternalEventNode
  Received -> sting.Trigger
sting: DealDamageNode
  Entity <- proc.Attacker
  Source <- proc.Defender
  Standard Damage = 7
)");
  TestWorld::AddRow("thorns", {{BuffsColumnId::Modifier, "Defense"},
                               {BuffsColumnId::DurationFormula, "-1"},
                               {BuffsColumnId::ApplyScriptId, "script_thorns"}});
  Entity& enemy = AddEnemy({0, 0, 5});
  // Both fighters carry the buff, so that the damage dealt by one proc would set off the other's
  // if procs counted as blows.
  for (Entity* both : {&hero, &enemy}) {
    GameService::GetSim().BuffController->ApplyBuffStack({}, *both, "thorns");
  }
  world.Step();
  TestScript blow("n: DealDamageNode\n Standard Damage = 50");
  blow.Set("n.Entity", &enemy);
  blow.Set("n.Source", &hero);
  blow->SetLaunchParameters({.Rng = std::make_shared<SimRand>()});
  blow.Fire("n.Trigger");
  // The enemy takes the blow of 50 and its buff stings the hero for 7. A further 7 on the enemy
  // would mean that the sting had triggered the hero's buff in turn.
  EXPECT_EQ(std::pair(GetLoss(hero), GetLoss(enemy)), std::pair(7, 50));
  EXPECT_TRUE(world.GetErrors().empty());
}

TEST_F(CombatActions, HealthStaysWithinItsLimits) {
  const Entity& enemy = AddEnemy({0, 0, 2});
  TestScript limits("floor: SetMinimumHealthNode\n Health = 600\nguard: SetVulnerabilityNode",
                    &hero);
  limits.Set("floor.Entity", &hero);
  limits.Fire("floor.Trigger");
  Run("ApplyAreaDamageNode\n OuterRadius = 5\n Damage = 800");
  Run("ApplyAreaHealNode\n Radius = 5\n Heal = 50");
  // The floor stops the hero's fall at 600, and the heal lifts him to 650. The enemy has no floor
  // and loses the full 800, of which the heal returns 50.
  EXPECT_EQ(std::pair(TestWorld::GetHealth(hero), GetLoss(enemy)), std::pair(650, 750));
  limits.Fire("guard.Invulnerable");
  Run("SetEntityHealthNode\n Health = 2000");
  Run("ApplyDamageNode\n Damage = 10");
  // Two limits at once: setting 2000 stops at the maximum, and the invulnerable hero then takes no
  // damage.
  EXPECT_EQ(GetLoss(hero), 0);

  Entity& fallen = AddEnemy({9, 0, 0});
  // Without a value for Health it is set to zero, which kills the fighter.
  Run("SetEntityHealthNode", &fallen);
  Run("ApplyHealNode\n Heal = 10", &fallen);
  // Healing does not bring back the dead; that takes the revive node, which restores full health.
  EXPECT_TRUE(CharacterUtils::IsCharacterDead(fallen));
  Run("ReviveEntityNode", &fallen);
  EXPECT_EQ(GetLoss(fallen), 0);
}

TEST_F(CombatActions, TheContentRowDefinesWhereAbilityShotsEnd) {
  struct Case {
    const char* Location;
    const char* Movement;
    float ArcHeight;
    bool ToGround, HasTarget;
    Vector3 End;
  };
  Entity& enemy = AddEnemy({6, 2, 8});
  // The look direction is (0, 0.6, 0.8), so a shot that follows it covers 0.8 of its length along
  // Z.
  world.Aim(hero, Vector3{0, 30, 40});
  // The distance from the hero at the origin to the enemy: 6² + 2² + 8² = 104. The plain arc flies
  // this far where the hero looks and ends at the enemy's height of 2, while the TargetArc ends at
  // the enemy.
  const float distance = std::sqrt(104.F);
  Vector3 end;
  // Records where the latest shot is headed as soon as it is created, so the check need not wait
  // for the flight.
  events.OnSim(EventId::ProjectileCreated,
               [&](const ProjectileCreateInfo& info) { end = info.Shot.EndPosition; });
  int number = 0;
  for (const Case& c : {
           Case{"Self", "Linear", 0, false, true, {}},
           Case{"Target", "Linear", 0, false, true, {6, 2, 8}},
           Case{"Target", "Linear", 0, true, true, {6, 0, 8}},
           Case{"Target", "Arc", 1, false, true, {0, 2, 0.8F * distance}},
           Case{"Target", "TargetArc", 1, false, true, {6, 2, 8}},
           Case{"Target", "Linear", 0, true, false, {0, 0, 0.8F * 12}},
       }) {
    using Id = ProjectilesColumnId;
    const std::string uid = "shot" + std::to_string(number++);
    TestWorld::AddRow(uid, {{Id::DamageType, "Scripted"},
                            {Id::DamageLocation, c.Location},
                            {Id::MovementType, c.Movement},
                            {Id::ArcHeight, c.ArcHeight},
                            {Id::GoToGround, c.ToGround},
                            {Id::NoHitDistance, 12.F},
                            {Id::ProjectileSpeed, 30.F}});
    TestScript script("n: AbilityFireProjectileNode\n Projectile Id = " + uid, &hero);
    if (c.HasTarget) script.Set("n.Target", &enemy);
    EXPECT_EQ(script.Fire("n.Trigger"), "n.Fire Success");
    // The last case has no target and goes 12 far: 0.8 * 12 = 9.6 along Z, with the height lost by
    // going to the ground.
    EXPECT_LT(Length(end - c.End), 0.001F) << uid;
    // Every other shot outlives its script.
    if (number % 2 == 0) continue;
    // Gives the shot time to arrive, so that both callbacks fire in the script that is still
    // alive.
    world.Step(30);
    EXPECT_EQ(script.TakeFired(), "n.On Hit, n.On Destination") << uid;
  }
  // Lets the shots of scripts that are gone arrive too; the check for errors below shows that
  // their callbacks do no harm.
  world.Step(30);
  // This script has no entity and thus no source, which is an ordinary failure and logs no error.
  EXPECT_EQ(TestScript("n: AbilityFireProjectileNode").Fire("n.Trigger"), "n.Fire Fail");
  EXPECT_TRUE(world.GetErrors().empty());

  TestWorld::AddRow("lost", {{ProjectilesColumnId::DamageLocation, "WorldLocation"}});
  TestScript script("n: AbilityFireProjectileNode\n Projectile Id = lost", &hero);
  // A missing location is an error in the log but not for the script: the shot goes to the origin.
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Fire Success");
  EXPECT_EQ(end, Vector3());
  EXPECT_EQ(world.GetErrors(),
            std::vector<std::string>{
                "ActionFire Sim - No world location in parameters. Required for lost"});
  hero.Detach<AbilitySimComponent>();
  // Without an ability the node throws, so neither exit is called and a second error is logged.
  EXPECT_EQ(script.Fire("n.Trigger"), "");
  EXPECT_EQ(world.GetErrors().size(), 2U);
}

TEST_F(CombatActions, AScriptRemovesOnlyTheBuffsOfItsOwnSource) {
  Entity& enemy = AddEnemy({0, 0, 5});
  const auto& buffs = *enemy.Get<BuffSimComponent>();
  constexpr const char* kText = R"(
who: EntityRegisterNode
give: ApplyBuffNode
  Entity <- who.Value
  Buff Uid = buff_singed
take: RemoveBuffNode
  Entity <- who.Value
  Buff Uid = buff_singed
)";
  // Both scripts are built from the same text and act on the same enemy. What differs is their
  // owner, from which the source of a buff is taken.
  TestScript theirs(kText, &hero);
  TestScript own(kText, &enemy);
  for (TestScript* script : {&theirs, &own}) {
    script->Set("who.Input", &enemy);
    script->Fire("who.Save");
  }
  theirs.Fire("give.Trigger");
  own.Fire("take.Trigger");
  // The enemy's script found no buff of its own, so the hero's stack survived.
  EXPECT_EQ(buffs.GetTotalStacks(hero.GetInstanceId(), "buff_singed"), 1U);
  theirs.Fire("take.Trigger");
  EXPECT_EQ(buffs.GetTotalStacks({}, "buff_singed"), 0U);
  EXPECT_TRUE(world.GetErrors().empty());
}

TEST_F(CombatActions, ScriptsSetAimAndPositionOnlyWhileAimingAndMovingAreDisabled) {
  const auto& look = *hero.Get<LookSimComponent>();
  // Tries both nodes and tells which of them had an effect. Run's result is ignored, since the
  // state is what counts.
  const auto steer = [&] {
    Run("AimAtNode\n Position = 1, 2, 3");
    Run("SetEntityPositionNode\n Position = 4, 0, 4");
    return std::pair(look.GetPointOfInterest() == Vector3{1, 2, 3},
                     hero.Get<LocationSimComponent>()->GetPosition() == Vector3{4, 0, 4});
  };
  EXPECT_EQ(steer(), std::pair(false, false));
  Run("DisableAimNode");
  Run("DisableMovementNode");
  // The scripts that disabled aim and movement no longer exist, yet both stay disabled and the
  // same calls now take effect.
  EXPECT_EQ(steer(), std::pair(true, true));
}

TEST_F(CombatActions, EachNodeChangesItsPartOfTheFightersState) {
  const auto& weapon = *hero.Get<WeaponSimComponent>();
  // The cases share the hero and build on each other: the tag must have been added by "Add" before
  // "add", which counts as removing, can take it away. The last check advances the world by two
  // steps, enough to rise 2 at a speed of 50.
  const std::pair<const char*, std::function<bool()>> cases[] = {
      {"SetWeaponHeatNode\n Heat Value = 100", [&] { return weapon.IsCoolingFromHeat(); }},
      {"ChangeWeaponNode\n Weapon Id = wpn_harpoon",
       [&] { return weapon.GetWeaponId() == "wpn_harpoon"; }},
      {"ChangeStanceNode\n Ready or Idle = true",
       [&] { return !hero.Get<StanceSimComponent>()->IsIdle(); }},
      {"AbilityTagNode\n Function = Add\n Tag = wet",
       [&] { return EntityTagUtils::HasTag(hero, "wet"); }},
      {"AbilityTagNode\n Function = add\n Tag = wet",
       [&] { return !EntityTagUtils::HasTag(hero, "wet"); }},
      {"SetAbilityCooldownNode\n Pct = 1",
       [&] { return hero.Get<AbilitySimComponent>()->IsInCooldown(); }},
      {"AbilitySetCollidableNode",
       [&] { return !hero.Get<CharacterLimbSimComponent>()->GetBody()->IsColliderEnabled(); }},
      {"SetEntityGroupNode\n Group Id = group_b",
       [&] { return CharacterUtils::IsOnTeam(hero, 'b'); }},
      {"AbilityLevitateNode\n Height = 2\n Speed = 50",
       [&] { return world.Step(2), hero.Get<LocationSimComponent>()->GetHeightOffset() == 2; }},
  };
  for (const auto& [node, is_done] : cases) {
    // Must be false beforehand, or the check after the node would prove nothing.
    EXPECT_FALSE(is_done()) << node;
    EXPECT_EQ(Run(node), "n.Out") << node;
    EXPECT_TRUE(is_done()) << node;
  }
  EXPECT_EQ(Run("SetCharacterLevelNode\n LevelId = level_9"), "n.Out") << "deprecated";
}

TEST_F(CombatActions, SettingAnEntitysTeamKeepsItsOtherTeams) {
  Entity& enemy = AddEnemy({0, 0, 5});
  const auto& groups = *enemy.Get<GroupComponent>();
  // Counted before the script runs, since the content already gives the enemy teams of its own.
  const size_t members = groups.GetMemberships().GetItems().size();
  const size_t enemies = groups.GetEnemies().GetItems().size();
  TestScript script("n: SetEntityTeamNode\n Team Id = gulls", &hero);
  EXPECT_EQ(script.Fire("n.Trigger"), "") << "it does not stand for the script's own entity";
  script.Set("n.Entity", &enemy);
  script.Set("n.Enemy Team Ids", MakeTags({"geese", "rats"}));
  // Triggered twice to show that repeating it adds no duplicates: the counts grow by one team and
  // two enemies.
  for (int i = 0; i < 2; i++) EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
  EXPECT_TRUE(groups.IsMember("gulls"));
  EXPECT_EQ(groups.GetMemberships().GetItems().size(), members + 1);
  EXPECT_TRUE(groups.GetEnemies().Contains("geese") && groups.GetEnemies().Contains("rats"));
  EXPECT_EQ(groups.GetEnemies().GetItems().size(), enemies + 2);
}

TEST_F(CombatActions, AnAICanBeRemovedAndAssignedAgain) {
  // Not a player's character: for one of those the node would override the behaviour instead of
  // removing or replacing the main one.
  Entity& clerk = world.AddFighter("charTollClerk", 'b', {0, 0, 9}, {.IsPlayer = false});
  Run("SetMainBehaviorNode", &clerk);
  EXPECT_FALSE(clerk.Has<BehaviorTreeComponent>());
  // No AI is left at this point, so this goes the way that sets one up anew, while the override
  // needs the AI to exist already.
  Run("SetMainBehaviorNode\n Behavior UID = npc_mortar", &clerk);
  Run("SetOverrideBehaviorNode\n Behavior UID = npc_rifleman", &clerk);
  // Taken after the new setup, since the earlier component is gone.
  const auto& behavior = *clerk.Get<BehaviorTreeComponent>();
  EXPECT_EQ(behavior.GetMainBehaviorName() + behavior.GetOverrideBehaviorName(),
            "npc_mortarnpc_rifleman");
  Run("ClearOverrideBehaviorNode", &clerk);
  EXPECT_EQ(behavior.GetOverrideBehaviorName(), "");
}

TEST_F(CombatActions, ScriptsCanSwapHeroesAndBreakAStreakOfBadRolls) {
  Entity& partner = world.AddFighter("charRook", 'a', {}, {.PlayerNumber = 0});
  Entity* const team[] = {&hero, &partner};
  // Both the swap and the streak counters need a player manager. The order of the team sets the
  // indices, so the partner is number 1.
  PlayerManagerLoader::SetUpPlayerManager(Service::GetAssetManager().CreateEntity(), 0, "", 'a',
                                          team, "", false);
  TestScript swap("n: TagTeamSwapNode");
  swap.Set("n.Swap To Entity", &partner);
  EXPECT_EQ(swap.Fire("n.Trigger"), "n.Output");
  EXPECT_EQ(PlayerManagerComponent::Find(0)->GetActiveCharacterIndex(), 1);

  std::string rolls;
  // A roll of 30 misses a probability of 25. Each round uses a new script, so a success can come
  // only from the misses counted in the player manager.
  for (int i = 0; i < 6; i++) {
    const std::string fired = Run(
        "AbilityTryStreakBreakNode\n AbilityUid = abl_ember\n Probability = 25\n RandomRoll = 30");
    rolls += fired == "n.RollSuccess" ? '+' : '-';
  }
  // The fifth roll succeeds after four misses, and the sixth fails again because the streak has
  // ended.
  EXPECT_EQ(rolls, "----+-");
}

}  // namespace
}  // namespace Vantor
