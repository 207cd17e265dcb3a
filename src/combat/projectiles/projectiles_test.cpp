/*
 * Checks the flight, damage, shielding, reuse, selection and preloading of projectiles, and the
 * hit rate of AI shooters, against a simulated world. The fixture supplies two enemies and a plain
 * projectile row, and the tests change single columns of that row before shooting. Shots go
 * through the projectile manager directly or through a fire action; the world is then stepped, and
 * the result is read from health losses, events and error logs. State persists between the cases
 * of a loop, so cases that measure damage heal the fighters first.
 */
#include <gtest/gtest.h>

#include "combat/destructibles/damageable_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "combat/projectiles/projectile_actions.h"
#include "combat/projectiles/projectile_manager.h"
#include "combat/projectiles/projectile_protection.h"
#include "combat/timelines/timeline_parameters.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/device_sheets.h"
#include "content/schema/world_sheets.h"
#include "entities/characters/dynamic_object_component.h"
#include "entities/entity_create_info.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "game/game_service.h"
#include "teams/character_utils.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

using Dart = ProjectilesColumnId;
using Names = std::vector<std::string>;

/// Shooter and target stand ten units apart. By default, projectiles move one unit per step and
/// deal 100 damage.
class ProjectileTest : public testing::Test {
 protected:
  ProjectileTest() {
    // A speed of 20 units per second and one unit per step mean that a step lasts 0.05 seconds.
    // The step counts in the tests are derived from this. The environmental formulas set the
    // damage to objects, from 10 to 12.
    TestWorld::AddRow("dart", {{Dart::ProjectileSpeed, 20.0F},
                               {Dart::NoHitDistance, 30.0F},
                               {Dart::StandardDamageRankFormula, std::string("10000")},
                               {Dart::EnvironmentalMinDamageFormula, std::string("10")},
                               {Dart::EnvironmentalMaxDamageFormula, std::string("12")}});
    TestWorld::AddRow("ball", {{VolumesColumnId::VolumeType, std::string("Sphere")},
                               {VolumesColumnId::Radius, 3.0F}});
  }

  static Entity& AddClerk(char team, const Vector3& position, const TestFighter& fighter = {}) {
    return TestWorld::AddFighter("charTollClerk", team, position, fighter);
  }
  // Measures the loss since the last full heal, not since the last shot, so shots add up. The
  // entity must have a health component, because the pointer isn't checked.
  static int GetLoss(const Entity& entity) {
    const auto& health = *entity.Get<HealthSimComponent>();
    return health.GetMaxHealth() - health.GetCurrentHealth();
  }
  /// A shot from the shooter's chest to the target's.
  ProjectileShot MakeShot() const {
    // The end position is on the ground at the target's feet. The hit offset raises it by one
    // unit, to the same height as the start, so the default shot flies level.
    return {.StartPosition = Vector3::Up(),
            .EndPosition = target_.Get<LocationSimComponent>()->GetPosition(),
            .HitOffset = Vector3::Up(),
            .Source = &shooter_,
            .Target = &target_};
  }
  void Protect(const ProjectileProtection& protection) {
    protections_.AddProtection(target_, protection);
  }

  // Must stay the first member. Members are initialized in the order of their declaration, and the
  // ones below already look up services and add fighters.
  TestWorld world_{TestWorld::SAMPLE_CONTENT};
  ProjectileManager& manager_ = *GameService::Get().ProjectileManager;
  ProjectileProtectionController& protections_ =
      *GameService::GetSim().ProjectileProtectionController;
  Entity& shooter_ = AddClerk('a', {});
  Entity& target_ = AddClerk('b', {0, 0, 10}, {.PlayerNumber = 1});
};

TEST_F(ProjectileTest, HeadshotsAndChargeIncreaseTheDamage) {
  // Changes two columns only. The expected damages rely on the speed and damage set by the fixture
  // remaining in the row.
  TestWorld::AddRow("dart", {{Dart::HeadshotMod, 0.5F}, {Dart::ChargeMod, 0.2F}});
  // The bonuses are added to each other before they are applied: a fully charged headshot deals
  // 100 * (1 + 0.5 + 0.2) = 170, not 100 * 1.5 * 1.2 = 180. Half a charge gives half the charge
  // bonus, hence 110.
  const struct {
    bool IsHeadshot;
    float Charge;
    int Damage;
  } kCases[] = {
      {false, 0, 100}, {false, 0.5F, 110}, {false, 1, 120}, {true, 0, 150}, {true, 1, 170}};
  // Starts out empty, so the first case fails if no damage event arrives at all, instead of
  // passing with a default of false.
  std::optional<bool> was_headshot;
  EventObservers events;
  events.OnSim(EventId::EntityDamaged,
               [&](const EntityDamagedEventInfo& info) { was_headshot = info.IsHeadshot; });
  for (const auto& test : kCases) {
    target_.Get<HealthSimComponent>()->SetPercentHealth(1);
    ProjectileShot shot = MakeShot();
    shot.IsHeadshot = test.IsHeadshot;
    shot.ChargePct = test.Charge;
    manager_.ShootProjectile("dart", shot);
    // Ten units take ten steps; the other two are a margin.
    world_.Step(12);
    EXPECT_EQ(GetLoss(target_), test.Damage);
    EXPECT_EQ(was_headshot, test.IsHeadshot);
  }
}

TEST_F(ProjectileTest, DealsDamageAfterItsHitDelayAndIsReusedTwoSecondsLater) {
  // With a speed of 0, the distance doesn't matter and the hit delay alone sets the moment of
  // impact: 0.3 seconds are six steps of 0.05 seconds.
  TestWorld::AddRow("dart", {{Dart::ProjectileSpeed, 0.0F},
                             {Dart::HitDelay, 0.3F},
                             {Dart::HitSpawnId, std::string("obj_barricade")}});
  Names calls;
  std::vector<const ProjectileEntity*> used;
  EventObservers events;
  events.OnSim(EventId::ProjectileCreated,
               [&](const ProjectileCreateInfo& info) { used.push_back(&info.Projectile); });
  events.OnSim(EventId::DynamicObjectSetupFinished, [&](Entity& object) {
    EXPECT_EQ(object.Get<DynamicObjectComponent>()->SourceSpawner.Get(), &shooter_);
    calls.emplace_back("spawn");
  });
  ProjectileShot shot = MakeShot();
  shot.OnHit = [&](const Vector3&) { calls.emplace_back("hit"); };
  shot.OnReachDestination = [&] { calls.emplace_back("over"); };
  manager_.ShootProjectile("dart", shot);

  // Five steps are 0.25 seconds, just short of the delay. The sixth step must bring the hit, the
  // spawned object and the end of the flight, in this order.
  world_.Step(5);
  EXPECT_EQ(calls, Names());
  world_.Step();
  EXPECT_EQ(calls, (Names{"hit", "spawn", "over"}));
  EXPECT_EQ(GetLoss(target_), 100);
  // The two seconds count from the hit in step 6, so they end around step 46. After 6 + 39 = 45
  // steps the projectile is still live, and after 47 it is gone.
  world_.Step(39);
  EXPECT_EQ(manager_.GetLiveCount(), 1);
  world_.Step(2);
  EXPECT_EQ(manager_.GetLiveCount(), 0);
  manager_.ShootProjectile("dart", MakeShot());
  // Compares addresses: the second shot must get the very object that the first one gave back.
  EXPECT_EQ(used[0], used[1]);
}

TEST_F(ProjectileTest, TheContentRowDefinesWhomAProjectileDamages) {
  const struct {
    const char *Type, *Location;
    int ShooterLoss, TargetLoss;
  } kCases[] = {{"Target", "Target", 0, 100},
                {"Target", "Self", 100, 0},
                {"Target", "WorldLocation", 0, 0},
                {"Scripted", "Target", 0, 0}};
  for (const auto& test : kCases) {
    const std::string uid = std::string(test.Type) + test.Location;
    TestWorld::AddRow(uid, {{Dart::StandardDamageRankFormula, std::string("10000")},
                            {Dart::DamageType, std::string(test.Type)},
                            {Dart::DamageLocation, std::string(test.Location)}});
    for (Entity* clerk : {&shooter_, &target_}) {
      clerk->Get<HealthSimComponent>()->SetPercentHealth(1);
    }
    manager_.ShootProjectile(uid, MakeShot());
    // These rows set neither speed nor delay, and the damage is expected within a single step.
    world_.Step();
    EXPECT_EQ(GetLoss(shooter_), test.ShooterLoss) << uid;
    EXPECT_EQ(GetLoss(target_), test.TargetLoss) << uid;
  }

  // An unknown row must not abort the step, but has to be logged under its name. The count of 1
  // also proves that the cases above logged nothing.
  manager_.ShootProjectile("misspelt", MakeShot());
  world_.Step();
  EXPECT_EQ(GetLoss(target_), 0);
  ASSERT_EQ(world_.GetErrors().size(), 1);
  EXPECT_NE(world_.GetErrors()[0].find("misspelt"), std::string::npos);
}

TEST_F(ProjectileTest, AreaDamageHitsEnemiesAndObjectsButNotAllies) {
  // The headshot bonus would double the damage to 200. The expected 100 shows that area damage
  // ignores it, although the shot is marked as a headshot.
  TestWorld::AddRow("dart", {{Dart::DamageType, std::string("Aoe")},
                             {Dart::AoeVolumeId, std::string("ball")},
                             {Dart::HeadshotMod, 1.0F}});
  // The ball has a radius of 3 around the impact at the target. The bystander is 2 units away and
  // is hit, the far enemy is 4 units away and isn't. The ally and the benched enemy are just 1
  // unit away, so their team and their inactivity must spare them, not the distance.
  Entity& bystander = AddClerk('b', {2, 0, 10});
  Entity& far_enemy = AddClerk('b', {4, 0, 10});
  Entity& ally = AddClerk('a', {-1, 0, 10});
  Entity& benched = AddClerk('b', {0, 0, 11});
  CharacterUtils::DeactivateCharacter(benched);
  // The health belongs to a piece of the barrel, not to the barrel object itself.
  Entity& barrel = *world_.AddObject("obj_powder_barrel", {0, 0, 12})
                        .Get<DamageableSimComponent>()
                        ->GetAllPieces()[0];
  ProjectileShot shot = MakeShot();
  // Without a target, the shot flies to its end position. The fighter standing there can then only
  // be hurt by the area.
  shot.Target = nullptr;
  shot.IsHeadshot = true;
  manager_.ShootProjectile("dart", shot);
  world_.Step(12);

  EXPECT_EQ(GetLoss(target_), 100);
  EXPECT_EQ(GetLoss(bystander), 100);
  EXPECT_NEAR(GetLoss(barrel), 11, 1);
  for (const Entity* spared : {&shooter_, &far_enemy, &ally, &benched}) {
    EXPECT_EQ(GetLoss(*spared), 0);
  }
}

// The target floats 3 units up and is hit about 1 unit above its feet, so the dart must arrive at
// a height of about 4, whether it seeks its target or flies straight.
TEST_F(ProjectileTest, HitsAFlyingTargetWhereTheShooterAims) {
  TestWorld::AddRow("act_fire_test", {{ActionFireColumnId::Projectile, std::string("dart")}});
  for (const bool seeks : {false, true}) {
    TestWorld::AddRow("dart", {{Dart::SeekTarget, seeks}});
    target_.Get<LocationSimComponent>()->SetHeightOffset(3);
    world_.Aim(shooter_, target_);
    world_.Step();
    // Declared inside the loop, so that a hit of the first case can't stand in for a missing hit
    // of the second. The observers are declared later and therefore destroyed earlier than the
    // variable they write to.
    std::optional<float> height;
    EventObservers events;
    events.OnSim(EventId::ProjectileHit, [&](const ProjectileEntity& dart) {
      height = dart.GetEntity().Get<LocationSimComponent>()->GetPosition().Y;
    });
    ActionFire::Trigger(shooter_, "act_fire_test", {});
    world_.Step(20);
    ASSERT_TRUE(height);
    EXPECT_NEAR(*height, 4, 0.5F);
  }
}

TEST_F(ProjectileTest, ASeekingProjectileHitsThePartnerIfTheTargetIsSwappedOut) {
  TestWorld::AddRow("dart", {{Dart::SeekTarget, true}});
  // Shares the player number of the target, which makes the two partners of one player.
  Entity& partner = AddClerk('b', {5, 0, 10}, {.PlayerNumber = 1});
  CharacterUtils::DeactivateCharacter(partner);
  Vector3 hit_position;
  ProjectileShot shot = MakeShot();
  shot.OnHit = [&](const Vector3& position) { hit_position = position; };
  manager_.ShootProjectile("dart", shot);
  world_.Step(3);
  CharacterUtils::DeactivateCharacter(target_);
  CharacterUtils::ActivateCharacter(partner);
  // After three steps the dart is at z = 3. The partner is then sqrt(5 * 5 + 7 * 7), or about 8.6
  // units away, so 15 steps are enough.
  world_.Step(15);
  EXPECT_EQ(std::pair(GetLoss(target_), GetLoss(partner)), std::pair(0, 100));
  // The hit offset of the shot is kept for the partner: its position (5, 0, 10) plus one unit
  // upwards.
  EXPECT_EQ(hit_position, (Vector3{5, 1, 10}));
}

TEST_F(ProjectileTest, AProjectileFrozenByAShieldLosesItsTarget) {
  TestWorld::AddRow("dart", {{Dart::SeekTarget, true}});
  const EventLog frozen(EventId::ProjectileFrozen), freed(EventId::ProjectileUnFrozen),
      hits(EventId::ProjectileHit);
  Protect({.Key = "gate", .VolumeId = "ball"});
  manager_.ShootProjectile("dart", MakeShot());
  // The flight would take ten steps. The long wait shows that a frozen dart neither gets through
  // later nor is frozen a second time.
  world_.Step(100);
  EXPECT_EQ(std::tuple(frozen.GetCount(), freed.GetCount(), hits.GetCount()), std::tuple(1, 0, 0));

  // The protection (shield) moves with its owner.
  target_.Get<LocationSimComponent>()->MoveTo({20, 0, 10});
  // The dart stopped about three units before its destination, so ten steps are enough for the
  // rest. It still reports a hit where the target used to be, but doesn't follow the target to x =
  // 20.
  world_.Step(10);
  EXPECT_EQ(std::tuple(frozen.GetCount(), freed.GetCount(), hits.GetCount()), std::tuple(1, 1, 1));
  EXPECT_EQ(GetLoss(target_), 0);
}

TEST_F(ProjectileTest, AShieldStopsEvenFastProjectiles) {
  // At this speed a dart covers 4.5 units per step, while the post is 1.2 units thick, from z =
  // 6.4 to 7.6. A dart that starts at 0.5 is at 5 and then at 9.5, so checking the end points of
  // its steps would miss the post.
  TestWorld::AddRow("dart", {{Dart::ProjectileSpeed, 90.0F}});
  TestWorld::AddRow("post", {{VolumesColumnId::VolumeType, std::string("Cylinder")},
                             {VolumesColumnId::Radius, 0.6F},
                             {VolumesColumnId::Height, 3.0F}});
  protections_.AddProtection(AddClerk('b', {0, 0, 7}), {.Key = "gate", .VolumeId = "post"});
  const EventLog frozen(EventId::ProjectileFrozen);
  for (int shots = 1; shots <= 9; shots++) {
    ProjectileShot shot = MakeShot();
    // The nine starts from 0.5 to 4.5 are spread over the length of one step, so the steps end at
    // different places relative to the post.
    shot.StartPosition.Z = 0.5F * static_cast<float>(shots);
    manager_.ShootProjectile("dart", shot);
    world_.Step(10);
    // The count is cumulative. It must grow by exactly one per shot, so darts that are already
    // frozen must not be reported again.
    EXPECT_EQ(frozen.GetCount(), shots);
  }
  EXPECT_EQ(GetLoss(target_), 0);
}

TEST_F(ProjectileTest, AnEndlesslyHighArcDoesNotBlockTheGame) {
  // An arc this high makes the path within a single step extremely long. A shield check that walks
  // along it in small pieces would hardly ever return, so reaching the expectation at all is the
  // main point.
  TestWorld::AddRow("dart", {{Dart::MovementType, std::string("Arc")}, {Dart::ArcHeight, 1e9F}});
  Protect({.Key = "gate", .VolumeId = "ball"});
  manager_.ShootProjectile("dart", MakeShot());
  world_.Step(20);
  EXPECT_EQ(manager_.GetLiveCount(), 1);
}

TEST_F(ProjectileTest, ADeflectedProjectileFliesToTheShooterOrToTheDeflectorsTarget) {
  // Belongs to the shooter's team and is thus an enemy of the deflecting target, which can aim at
  // it.
  Entity& third = AddClerk('a', {10, 0, 10});
  TestWorld::AddRow("dart", {{Dart::HeadshotMod, 0.5F}});
  const struct {
    const char* Name;
    bool UseTargeting, Aims;
    int ShooterLoss, ThirdLoss;
    const char* Way = "Linear";
  } kCases[] = {{"back", false, true, 100, 0},
                {"aimed", true, true, 0, 150},
                {"away", true, false, 0, 0},
                {"aimed, thrown", true, true, 0, 150, "Arc"}};
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.Name);
    TestWorld::AddRow("dart", {{Dart::MovementType, std::string(test.Way)}});
    for (Entity* clerk : {&shooter_, &third}) clerk->Get<HealthSimComponent>()->SetPercentHealth(1);
    test.Aims ? world_.Aim(target_, third, LimbId::Head) : world_.Aim(target_, {0, 50, 50});
    Protect({.Key = "desk",
             .VolumeId = "ball",
             .Type = ProjectileProtectionType::Deflector,
             .UseTargeting = test.UseTargeting});
    const EventLog deflections(EventId::ProjectileDeflected), hits(EventId::ProjectileHit);
    manager_.ShootProjectile("dart", MakeShot());
    // Leaves time for the way to the shield and for the second flight. The dart that is deflected
    // into the void also has to end within these steps, and its end counts as a hit.
    world_.Step(60);
    EXPECT_EQ(std::pair(deflections.GetCount(), hits.GetCount()), std::pair(1, 1));
    EXPECT_EQ(std::tuple(GetLoss(target_), GetLoss(shooter_), GetLoss(third)),
              std::tuple(0, test.ShooterLoss, test.ThirdLoss));
  }
}

TEST_F(ProjectileTest, AnActiveShieldStopsProjectilesWithAMatchingTag) {
  TestWorld::AddRow("dart", {{Dart::Tags, Names{"metal", "sharp"}}});
  // Reports whether a fresh dart gets frozen. All projectiles are unloaded afterwards, so that a
  // dart from one check can't affect the next one.
  const auto is_stopped = [this] {
    const EventLog frozen(EventId::ProjectileFrozen);
    manager_.ShootProjectile("dart", MakeShot());
    world_.Step(12);
    manager_.UnloadAll();
    return frozen.GetCount() > 0;
  };
  constexpr std::string_view kTags[] = {"fire", "sharp"};
  // One common tag is enough: the dart is "metal" and "sharp", the shield lists "fire" and
  // "sharp".
  Protect({.Key = "gate", .VolumeId = "ball", .Tags = kTags});
  EXPECT_TRUE(is_stopped());
  // The same key replaces the previous protection. If both existed side by side, the old one would
  // still stop the dart by the tag "sharp".
  Protect({.Key = "gate", .VolumeId = "ball", .Tags = std::span(kTags).first(1)});
  EXPECT_FALSE(is_stopped());

  using Action = ActionProjectileProtectionColumnId;
  // This row lists no tags, and such a shield stops the dart regardless of its tags. The row below
  // leaves out the activation, which turns the protection with the same key off.
  TestWorld::AddRow(
      "act_projProtect_gate_up",
      {{Action::Activate, true}, {Action::Key, "gate"}, {Action::VolumeId, "vol_gate"}});
  TestWorld::AddRow("act_projProtect_gate_down", {{Action::Key, "gate"}});
  ActionProjectileProtection::Trigger(target_, "act_projProtect_gate_up", {});
  EXPECT_TRUE(is_stopped());
  ActionProjectileProtection::Trigger(target_, "act_projProtect_gate_down", {});
  EXPECT_FALSE(is_stopped());

  Protect({.Key = "gate", .VolumeId = "no such volume"});
  EXPECT_FALSE(is_stopped());
  // The dart is in flight for several steps, yet the invalid volume may be logged just once.
  EXPECT_EQ(world_.GetErrors().size(), 1);
}

TEST_F(ProjectileTest, AReusedShieldFacesInTheDirectionOfItsNewOwner) {
  // The polygon lies between 1 and 2 units ahead of its origin and 1 unit to either side. A point
  // 1.5 units ahead is thus in the middle of the wall, and the same distance behind is clearly
  // outside.
  TestWorld::AddRow(
      "wall", {{VolumesColumnId::VolumeType, std::string("Prism")},
               {VolumesColumnId::Height, 4.0F},
               {VolumesColumnId::PolygonVerts, std::vector<float>{-1, 1, 1, 1, 1, 2, -1, 2}}});
  for (const auto& [facing, ahead] :
       {std::pair(90.0F, Vector3::Right()), {180.0F, -Vector3::Forward()}}) {
    // Uses the angle as the x coordinate as well, simply to keep the two owners far apart.
    const Vector3 feet = {facing, 0, 0};
    Entity& owner = AddClerk('b', feet, {.Facing = facing});
    protections_.AddProtection(owner, {.Key = "wall", .VolumeId = "wall"});
    EXPECT_TRUE(protections_.GetProtectionFromPosition(feet + ahead * 1.5F, nullptr, {}));
    EXPECT_FALSE(protections_.GetProtectionFromPosition(feet - ahead * 1.5F, nullptr, {}));
    // Destroying the owner must end its protection. The second owner then gets the reused shield,
    // which must not keep the angle of 90 degrees.
    world_.Destroy(owner);
    EXPECT_FALSE(protections_.GetProtectionFromPosition(feet + ahead * 1.5F, nullptr, {}));
  }
}

TEST_F(ProjectileTest, TheTargetsTagOrTheShotsChargeDecidesWhichProjectileIsFired) {
  using Fire = ActionFireColumnId;
  for (const char* uid : {"half", "full", "special"}) {
    TestWorld::AddRow(uid, {{Dart::OffsetY, 0.0F}});
  }
  // Charge values and projectiles are paired by index: 1.0 with "full" and 0.5 with "half". The
  // highest value that the charge reaches wins, so 0.99 still fires "half" and 0.4 fires the plain
  // dart.
  TestWorld::AddRow("act_fire_test", {{Fire::Projectile, std::string("dart")},
                                      {Fire::ChargeOverrideValue, std::vector{1.0F, 0.5F}},
                                      {Fire::ProjectileChargeOverride, Names{"full", "half"}},
                                      {Fire::OverrideTags, Names{"team_b"}},
                                      {Fire::ProjectileOverride, std::string("special")}});
  std::string fired;
  EventObservers events;
  events.OnSim(EventId::ProjectileCreated, [&](const ProjectileCreateInfo& info) {
    fired = info.Projectile.GetInfo().ProjectileId;
  });
  // A missing charge counts as a full one. If there is a target, its tag decides instead of the
  // charge: a full charge fires "special" at team b, but the plain dart at the shooter, not
  // "full".
  const struct {
    std::optional<float> Charge;
    Entity* Target;
    const char* Fired;
  } kCases[] = {{0.4F, nullptr, "dart"}, {0.5F, nullptr, "half"},  {0.99F, nullptr, "half"},
                {{}, nullptr, "full"},   {1, &target_, "special"}, {1, &shooter_, "dart"}};
  for (const auto& test : kCases) {
    ActionFire::Trigger(shooter_, "act_fire_test",
                        {.ChargePct = test.Charge, .Target = EntityHandle(test.Target)});
    // No step is needed in between, because the projectile is created while the action is
    // triggered.
    EXPECT_EQ(fired, test.Fired);
  }

  const EventLog executed(EventId::ActionFireExecuted);
  // A dead shooter must not fire, so the action may not even report that it was executed.
  shooter_.Get<HealthSimComponent>()->SetHealth(0, false);
  ActionFire::Trigger(shooter_, "act_fire_test", {});
  EXPECT_EQ(executed.GetCount(), 0);
}

TEST_F(ProjectileTest, PreloadingWaitsForAllProjectileModelsAndReportsAnyFailure) {
  std::vector<bool> results;
  const auto note = [&](bool is_loaded) { results.push_back(is_loaded); };
  manager_.Preload("proj_rivet", note);
  EXPECT_EQ(results, std::vector{true}) << "nobody listens";

  std::vector<ProjectilePreloadInfo::Callback> answers;
  EventObservers events;
  events.OnClient(EventId::ProjectilePreloaded, [&](const ProjectilePreloadInfo& info) {
    answers.push_back(info.AwaitAnswer());
  });
  manager_.Preload("proj_spark", note);
  // A single preload asks for 30 models, and each request has to be answered separately.
  ASSERT_EQ(answers.size(), 30);
  for (size_t i = 0; i < answers.size(); i++) {
    // Checked before each answer: the failure of the fourth model must not end the wait early, and
    // the result may only arrive with the last answer.
    EXPECT_EQ(results.size(), 1);
    answers[i](i != 3);
  }
  // The second request for the same projectile reports success at once, without waiting for new
  // answers, even though a model failed before.
  manager_.Preload("proj_spark", note);
  EXPECT_EQ(results, (std::vector{true, false, true}));
}

TEST_F(ProjectileTest, TheAIHitRateDecreasesWithDistanceAndMovement) {
  for (const auto& [key, value] : {std::pair("MIN", "0.1"),
                                   {"MAX", "0.9"},
                                   {"DISTANCE_SAFE", "10"},
                                   {"DISTANCE_FACTOR", "0.01"},
                                   {"PENALTY_TARGET_MOVING", "0.5"}}) {
    TestWorld::AddRow(std::string("HIT_RATE_") + key,
                      {{GameConstantsColumnId::Value, std::string(value)}});
  }
  TestWorld::AddRow("charAuditor", {{CharactersColumnId::HitRateSizeModifier, 0.3F}});
  const struct {
    const char* Target;
    float Distance;
    bool IsMoving;
    float Rate;
  } kCases[] = {{"charRook", 10, false, 0.8F},    {"charRook", 20, false, 0.4F},
                {"charRook", 20, true, 0.2F},     {"charRook", 90, false, 0.1F},
                {"charAuditor", 20, false, 0.7F}, {"charAuditor", 5, false, 0.9F}};
  for (const auto& test : kCases) {
    const Vector3 position = {test.Distance, 0, 0};
    Entity& target = world_.AddFighter(test.Target, 'b', position);
    // Moving to the place where it already stands marks the target as moving without changing its
    // distance.
    if (test.IsMoving) target.Get<MovementSimComponent>()->StartMovingTo(position, {});
    EXPECT_FLOAT_EQ(manager_.CalculateHitRate(0.8F, shooter_, target), test.Rate);
  }
}

}  // namespace
}  // namespace Vantor
