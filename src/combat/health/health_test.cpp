/*
 * Checks damage, health, invulnerability, incapacitation and formulas in test worlds built from
 * sample content. Many tests run a table of cases through the same calls and compare the results
 * with the events sent or the errors logged. AddPatient supplies characters with a fixed maximum
 * health, so that the expected numbers can be worked out by hand. Deaths and time limits are
 * handled by the simulation's steps, so these tests must step the world before they look at the
 * outcome.
 */
#include <gtest/gtest.h>

#include "combat/entity_utils.h"
#include "combat/health/damage_manager.h"
#include "combat/health/formula_evaluator.h"
#include "combat/health/health_sim_component.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/projectiles/projectile_info.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/schema/world_sheets.h"
#include "entities/characters/entity_tag_utils.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "player_model/context/game_constants.h"
#include "teams/character_utils.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

constexpr auto kBlow = HealthModifierType::Default;

/// Adds a character with a maximum health of 1000.
HealthSimComponent& AddPatient(int health) {
  Entity& entity = TestWorld::AddFighter("charTollClerk", 'b', {});
  auto& component = *entity.Get<HealthSimComponent>();
  // The constant formula makes the maximum independent of the character's content. It must be
  // evaluated before a test calls SetMinimumHealth or SetHealth, as both compare with the maximum.
  component.SetMaxHealthFormula("1000");
  component.ComputeMaxHealth();
  // This value isn't limited, so a test can start with a dead character at -20.
  component.SetCurrentHealth(health);
  return component;
}

// Looks at the body only. That is enough because SetCollidersEnabled switches all limbs together.
// The character must have limbs and a body, as nothing here checks for null.
bool CanBeHit(const HealthSimComponent& health) {
  return health.GetAttachedEntity()
      ->Get<CharacterLimbSimComponent>()
      ->GetBody()
      ->IsColliderEnabled();
}

TEST(Damage, DecreasesAsTheDamageRatingIncreases) {
  const TestWorld world(TestWorld::SAMPLE_CONTENT);
  // For positive ratings, the expected points are 1,000,000 divided by the rating, rounded up:
  // 3000 gives 333.3, so 334. For zero and below, the table expects at least 2000, and INT_MIN
  // ends at INT_MAX instead of overflowing.
  constexpr std::pair<int, int> kCases[] = {{1000, 1000},   {2000, 500},  {3000, 334},
                                            {1, 1'000'000}, {0, 2000},    {-999, 2000},
                                            {-1500, 3000},  {INT_MAX, 1}, {INT_MIN, INT_MAX}};
  for (const auto& [rating, points] : kCases) {
    EXPECT_EQ(GameService::Get().DamageManager->CalculateBaseDamage(rating), points) << rating;
  }
}

TEST(Damage, IncludesCriticalDamageAndAlwaysSendsAnEvent) {
  const TestWorld world(TestWorld::SAMPLE_CONTENT);
  // The critical part is rounded by itself, with halves going to the even neighbour, and then
  // added. 15 * 0.5 = 7.5 becomes 8, so 23 in total; 13 * 0.5 = 6.5 becomes 6, so 19. Rounding the
  // sums 22.5 and 19.5 instead would give 22 and 20. The last case must saturate.
  const struct {
    int Damage;
    float Critical;
    int Dealt;
  } kCases[] = {{15, 0.5F, 23}, {13, 0.5F, 19}, {100, 0, 100}, {0, 1, 0}, {INT_MAX, 1, INT_MAX}};
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.Damage);
    Entity& victim = *AddPatient(1000).GetAttachedEntity();
    // Stays empty until the event arrives, so an event with zero damage can be told from no event.
    std::optional<EntityDamagedEventInfo> told;
    EventObservers events;
    events.OnSim(EventId::EntityDamaged, [&](EntityDamagedEventInfo& info) { told.emplace(info); });
    EXPECT_EQ(DamageManager::DamageEntity(test.Damage, victim, {.CriticalModifier = test.Critical}),
              test.Dealt);
    EXPECT_EQ(TestWorld::GetHealth(victim), 1000 - test.Dealt);
    ASSERT_TRUE(told);
    EXPECT_EQ(told->DamageDealt, test.Dealt);
    EXPECT_GT(told->MaxPossibleDamage, 0);
    EXPECT_EQ(told->IsCritical, test.Critical > 0);
  }
}

TEST(Health, DamageReducesHealthOnlyOnTheServerButTriggersEventsOnClientsToo) {
  // `Decides` is true for the authoritative simulation. There, 30 - 50 leaves -20; a client keeps
  // 30 but reports the same damage and event. 95 damage to 100 would leave 5, below the floor of
  // 10, so both sides stop at 10 and deal 0. 90 damage lands exactly on the floor and counts in
  // full.
  const struct {
    const char* Name;
    bool Decides;
    int Health, Floor, Damage;
    int Left, Dealt, Events;
  } kCases[] = {
      {"overkill", true, 30, 0, 50, -20, 50, 1},      {"foreseen", false, 30, 0, 50, 30, 50, 1},
      {"stopped", true, 100, 10, 95, 10, 0, 1},       {"stopped too", false, 100, 10, 95, 10, 0, 1},
      {"to the floor", true, 100, 10, 90, 10, 90, 1}, {"nothing", true, 100, 0, 0, 100, 0, 0},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.Name);
    // Each case needs its own world, because the role is chosen when the world is created.
    const TestWorld world(TestWorld::SAMPLE_CONTENT, !test.Decides);
    HealthSimComponent& health = AddPatient(test.Health);
    health.SetMinimumHealth(test.Floor);
    // Created after the setup, so that only the damage below is counted.
    const EventLog decreases(EventId::HealthDecreased);
    EXPECT_EQ(health.ApplyDamage(test.Damage, kBlow), test.Dealt);
    EXPECT_EQ(health.GetCurrentHealth(), test.Left);
    EXPECT_EQ(decreases.GetCount(), test.Events);
    // The colliders follow the health that this simulation holds. They go off only in the overkill
    // case; the client's character can still be hit at 30.
    EXPECT_EQ(CanBeHit(health), test.Left > 0);
  }
}

TEST(Health, CannotBeSetBeyondItsLimits) {
  const TestWorld world(TestWorld::SAMPLE_CONTENT);
  // Covers both directions and the dead. 400 to 5000 heals up to the maximum, and 400 to -5 takes
  // 400 damage and ends at 0. A character at -20 stays there without `revive`; with it, healing by
  // 520 gives 500.
  const struct {
    int Health, Wanted;
    bool Revive;
    int Result;
  } kCases[] = {{400, 5000, false, 1000},
                {400, 100, false, 100},
                {400, -5, false, 0},
                {-20, 500, false, -20},
                {-20, 500, true, 500}};
  for (const auto& test : kCases) {
    HealthSimComponent& health = AddPatient(test.Health);
    health.SetHealth(test.Wanted, test.Revive);
    EXPECT_EQ(health.GetCurrentHealth(), test.Result) << test.Health << " to " << test.Wanted;
  }
  HealthSimComponent& health = AddPatient(400);
  health.Heal(-1, kBlow, true);
  health.SetMinimumHealth(1001);
  // Both calls must be refused without an effect: the healing because it is negative, the minimum
  // because 1001 exceeds the maximum of 1000.
  EXPECT_EQ(std::pair(health.GetCurrentHealth(), health.GetMinimumHealth()), std::pair(400, 0));
  // One error for each refused call. The count covers the whole test, so the table above must not
  // have logged any.
  EXPECT_EQ(world.GetErrors().size(), 2);
}

TEST(Health, SendsOneEventForEachDeathEvenAfterARevival) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  HealthSimComponent& health = AddPatient(10);
  Entity& entity = *health.GetAttachedEntity();
  EventLog deaths(EventId::CharacterDeathTriggered);
  EntityTagUtils::AddTag(entity, EntityTagUtils::TAG_PREVENT_DEATH);
  // Brings the health to exactly 0. The tag keeps IsDead false, so no death is sent until the tag
  // is removed.
  health.ApplyDamage(10, kBlow);
  world.Step(2);
  EXPECT_EQ(deaths.GetCount(), 0);

  EntityTagUtils::RemoveTag(entity, EntityTagUtils::TAG_PREVENT_DEATH);
  // Revives the character to 500 from inside the death event. The flag is set before the event is
  // sent, so this revival clears it and the next death counts again.
  deaths.OnSent = [&](Entity&) { health.SetPercentHealth(0.5F); };
  world.Step(2);
  EXPECT_EQ(deaths.GetCount(), 1);
  EXPECT_TRUE(CanBeHit(health));

  // Without the observer, the character stays dead through all five steps. A count of 2 therefore
  // also shows that a lasting death isn't sent again at each step.
  deaths.OnSent = {};
  health.ApplyDamage(500, kBlow);
  world.Step(5);
  EXPECT_EQ(deaths.GetCount(), 2);

  // Must come before the revival: OnHealthReturned enables the colliders only for an active
  // character.
  CharacterUtils::DeactivateCharacter(entity);
  EntityUtils::ReviveEntity(&entity);
  EXPECT_EQ(health.GetCurrentHealth(), 1000);
  EXPECT_FALSE(CanBeHit(health)) << "it is on the bench";
}

TEST(Health, InvulnerabilityEndsAfterItsTimeLimitIfThereIsOne) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  HealthSimComponent& health = AddPatient(100);
  health.SetTimedInvulnerability(1);
  // The limit of one second is still running after step 19 and has run out after step 20, so the
  // two checks enclose the moment it ends.
  world.Step(19);
  EXPECT_EQ(health.ApplyDamage(5, kBlow), 0);
  world.Step();
  EXPECT_EQ(health.ApplyDamage(5, kBlow), 5);
  health.SetTimedInvulnerability(1);
  // Replaces the limit set just before. If the timer were kept, the 100 steps would outlast it and
  // the damage would get through.
  health.SetInvulnerable(true);
  world.Step(100);
  EXPECT_EQ(health.ApplyDamage(5, kBlow), 0);
}

TEST(Incapacitation, ACapabilityDisabledTwiceMustBeEnabledTwice) {
  const TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& entity = TestWorld::AddFighter("charRook", 'a', {});
  const EventLog changes(EventId::IncapacitateStateChanged);
  // The count of holds goes 1, 2, 1, 0, 0, 1. Events come only when it leaves or reaches 0. The
  // second release at 0 is ignored and doesn't drive the count negative, so the last step disables
  // the weapon at once.
  const struct {
    bool Holds, IsEnabled;
    int Changes;
  } kSteps[] = {{true, false, 1}, {true, false, 1}, {false, false, 1},
                {false, true, 2}, {false, true, 2}, {true, false, 3}};
  for (const auto& step : kSteps) {
    entity.Get<IncapacitatedComponent>()->SetIncapacitate(Capability::Weapon, step.Holds);
    EXPECT_EQ(entity.Get<WeaponSimComponent>()->IsEnabled(), step.IsEnabled);
    EXPECT_EQ(changes.GetCount(), step.Changes);
  }
}

TEST(Formulas, ReadValuesOfAttackerAndTargetAndReturnZeroOnErrors) {
  const TestWorld world(TestWorld::SAMPLE_CONTENT);
  namespace Constants = TarvoShared::GameConstants;
  const auto read = [](const auto& constant) { return TarvoShared::ConstantUtils::Get(constant); };
  // The offset just above 3 tests the rounding of the distance: 3.0001 is expected as 3001, which
  // is 3000.1 rounded up.
  Entity& source = TestWorld::AddFighter("charRook", 'a', {0, 0, 3.0001F},
                                         {.Level = 7, .Rank = 2, .Upgrades = 3});
  Entity& target = *AddPatient(123).GetAttachedEntity();
  // The minimum formula calls another method, to test nested evaluation. The maximum formula calls
  // itself, which must end in an error instead of endless recursion.
  TestWorld::AddRow("stone", {{ProjectilesColumnId::EnvironmentalMinDamageFormula,
                               std::string("entity.getProjectileChargePct->() + 1")},
                              {ProjectilesColumnId::EnvironmentalMaxDamageFormula,
                               std::string("entity.getProjectileEnvironmentalMaxDamage->()")}});
  const ProjectileInfo stone("stone");
  const FormulaVariables variables = {source.GetInstanceId(), target.GetInstanceId(), &stone,
                                      0.125F};
  // Uses the same level, rank and upgrades as the fighter above, with the factors read from the
  // constants, so the test holds if those change.
  const int power = 7 * read(Constants::POWER_LEVEL_MODIFIER) +
                    2 * read(Constants::POWER_RANK_MODIFIER) +
                    3 * read(Constants::POWER_UPGRADE_MODIFIER);

  // The factors of 10 keep two values apart in one result: level 7 and rank 2 give 72. The charge
  // of 0.125 is 12.5 percent, expected as 12, and the nested case is 12 + 1 + 123 = 136.
  const struct {
    const char* Formula;
    int Value;
    size_t Errors = 0;
  } kCases[] = {
      {"const.baseHealth", 1000},
      {"character.getLevelValue->() * 10 + character.getRankValue->()", 72},
      {"character.getPassiveUpgradeValue->() * 10 + character.getDestinyUpgradeValue->()", 30},
      {"entity.getSourceWeaponRating->()", power},
      {"entity.getTargetCurHealth->() + entity.getTargetMaxHealth->()", 1123},
      {"entity.distanceToTarget->()", 3001},
      {"entity.getProjectileChargePct->()", 12},
      // This method evaluates another formula. The outer formula must keep its source and target.
      {"entity.getProjectileEnvironmentalMinDamage->() + entity.getTargetCurHealth->()", 136},
      {"entity.getProjectileEnvironmentalMaxDamage->()", 0, 1},
      {"entity.getNothing->()", 0, 1},
      {"1 > 0", 0, 1},
      {"", 0, 1},
  };
  FormulaEvaluator& formulas = *GameService::Get().FormulaEvaluator;
  for (const auto& test : kCases) {
    // The world's errors add up over the cases, so only the increase belongs to this one.
    const size_t errors = world.GetErrors().size();
    EXPECT_EQ(formulas.EvaluateFormula(test.Formula, variables), test.Value) << test.Formula;
    EXPECT_EQ(world.GetErrors().size() - errors, test.Errors) << test.Formula;
  }

  CharacterSimLoader::TearDownCharacter(source);
  EXPECT_EQ(formulas.EvaluateFormula("entity.getSourceWeaponRating->()", variables), power)
      << "a shot is as strong when its shooter is gone";
  // In contrast to the weapon rating, the health of the removed character can no longer be read,
  // and the result is 0.
  EXPECT_EQ(formulas.EvaluateFormula("entity.getCurHealth->()", variables), 0);
}

}  // namespace
}  // namespace Vantor
