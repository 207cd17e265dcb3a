/*
 * Plays whole fights in a simulated world with the sample content, and checks their results:
 * deaths, damage, facing, allocations, the state hash and the removal of fighters at awkward
 * moments. Simple cases place fighters in a `TestWorld` by hand and advance it with `Step`. The
 * others use `Firefight`, which owns its world and makes opponents aim and fire before each step.
 * Observers are registered before the steps they have to watch, and several tests also check that
 * something happened, so that an idle fight can't pass.
 */
#include <gtest/gtest.h>

#include "battle/cinematics/pause_info.h"
#include "battle/flow/battle_sim.h"
#include "battle/sim_state_hash.h"
#include "combat/buffs/buff_controller.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "combat/projectiles/projectile_manager.h"
#include "combat/timelines/timeline_sim_manager.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/host/service.h"
#include "core/utils/sim_rand.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/movement_view_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "presentation/timelines/action_factory.h"
#include "teams/character_utils.h"
#include "testing/allocation_counter.h"
#include "testing/sample_files.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(Fighters, EachCharacterCanKillAnEnemyByShooting) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  float lane = 0;
  for (const Row& row : Service::GetContentDatabase().GetRows(SheetId::Characters)) {
    // Characters without weapons can't shoot, so they are left out.
    if (row.GetStringArray(CharactersColumnId::WeaponIds).empty()) continue;
    SCOPED_TRACE(row.GetUid());
    // Earlier fighters stay in the world. With lanes 50 apart and a victim at a distance of 10,
    // the nearest fighter of another lane is much farther away than the victim.
    lane += 50;
    Entity& shooter = world.AddFighter(row.GetUid(), 'a', {lane, 0, 0});
    Entity& victim = world.AddFighter("charTollClerk", 'b', {lane, 0, 10});
    // A new log for each character, so that it holds only the deaths of this round. The comparison
    // below therefore also fails if the shooter or an earlier fighter dies.
    EventLog deaths(EventId::CharacterDeathTriggered);
    for (int shot = 0; shot < 30 && !CharacterUtils::IsCharacterDead(victim); shot++) {
      world.Shoot(shooter, victim);
      world.Step(40);
    }
    EXPECT_EQ(deaths.Entities, std::vector{&victim});
  }
  // Fails if no character had a weapon, in which case the loop would have checked nothing.
  EXPECT_GT(lane, 0);
  EXPECT_EQ(world.GetErrors(), std::vector<std::string>());
}

// Three shots in a row must hurt more and more. After a wait of 200 steps, the fourth must deal
// the same damage as the first, which shows that the increase has been lost.
TEST(Fighters, TheAuditorsDamageIncreasesWithEachShot) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& auditor = world.AddFighter("charAuditor", 'b', {});
  Entity& debtor = world.AddFighter("charRook", 'a', {0, 0, 10});
  std::vector<int> blows;
  EventObservers events;
  events.OnSim(EventId::EntityDamaged,
               [&](const EntityDamagedEventInfo& info) { blows.push_back(info.DamageDealt); });
  for (int shot = 0; shot < 3; shot++) world.Shoot(auditor, debtor);
  world.Step(200);
  world.Shoot(auditor, debtor);
  world.Step(20);
  // This is an assertion that ends the test, because the lines below would otherwise read past the
  // end of the vector.
  ASSERT_EQ(blows.size(), 4);
  EXPECT_LT(blows[0], blows[1]);
  EXPECT_LT(blows[1], blows[2]);
  EXPECT_EQ(blows[3], blows[0]);
}

// The runner heads for positive Z while its enemy stands at negative Z, so it has to turn around
// to face the enemy once it is stopped.
TEST(Fighters, ACharacterThatIsStoppedTurnsTowardItsTarget) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& runner = world.AddFighter("charRook", 'a', {});
  Entity& enemy = world.AddFighter("charEmber", 'b', {0, 0, -8});
  // `IsEntityMoving` asks about the visible model, so the runner needs view components in addition
  // to those of the simulation.
  auto& location = runner.Attach<LocationViewComponent>();
  auto& view = runner.Attach<MovementViewComponent>();
  auto& movement = *runner.Get<MovementSimComponent>();
  movement.StartMovingTo({}, {0, 0, 20});
  world.Step(10);
  view.Update(movement, location, 0.5F);
  EXPECT_TRUE(EntityUtils::IsEntityMoving(runner));

  GameService::GetSim().BuffController->ApplyBuffStack({}, runner, "buff_hooked");
  for (int step = 0; step < 30; step++) {
    TestWorld::Aim(runner, enemy);
    runner.Get<WeaponSimComponent>()->OnTriggerWeapon();
    world.Step();
  }
  EXPECT_FALSE(EntityUtils::IsEntityMoving(runner));
  // For a direction of length 1, a Z below -0.9 means at most about 26 degrees away from the
  // enemy, so the turn needn't be complete.
  EXPECT_LT(runner.Get<RotationSimComponent>()->GetCurrentFacingDir().Z, -0.9F);
}

/// A fight in which each hero and an enemy of the same kind fire continuously at each other.
class Firefight {
 public:
  // `World` is a member and thus exists before this body runs. The seed is set before the first
  // fighter is added, so that it also covers random numbers drawn while adding them.
  explicit Firefight(uint32_t seed) {
    Service::GetSim().GetSimRand().SetSeed({seed, seed});
    float lane = 0;
    for (const std::string& hero : GetHeroes()) {
      lane += 4;
      // Opponents are stored as neighbours, the hero at an even index and its enemy at the next
      // odd one. `Step` relies on this: `i ^ 1` turns 4 into 5 and 5 into 4.
      Fighters.emplace_back(&World.AddFighter(hero, 'a', {lane, 0, 0}));
      Fighters.emplace_back(&World.AddFighter(hero, 'b', {lane, 0, 12}, {.Facing = 180}));
      World.AddObject("obj_barricade", {lane + 1.5F, 0, 11});
    }
  }

  void Step(int steps) {
    for (; steps > 0; steps--) {
      for (size_t i = 0; i < Fighters.size(); i++) {
        // The handle of a destroyed fighter finds no component, so fights can go on after deaths.
        if (!Fighters[i].Find<WeaponSimComponent>()) continue;
        // If only the opponent is gone, the fighter keeps firing without aiming anew.
        if (Fighters[i ^ 1].Find<WeaponSimComponent>()) {
          World.Aim(*Fighters[i].Get(), *Fighters[i ^ 1].Get());
        }
        if (IsEndless) Fighters[i].Find<HealthSimComponent>()->SetPercentHealth(1);
        auto& weapon = *Fighters[i].Find<WeaponSimComponent>();
        // A weapon that charges is triggered on each step until its charge is full, and then
        // released once to fire. Other weapons are simply triggered.
        if (weapon.IsChargingUp() && weapon.GetChargePct() >= 1) {
          weapon.OnWeaponReleased();
        } else {
          weapon.OnTriggerWeapon();
        }
      }
      World.Step();
    }
  }

  // Declared before the handles, so that it is destroyed after them.
  TestWorld World{TestWorld::SAMPLE_CONTENT};
  std::vector<EntityHandle> Fighters;
  bool IsEndless = false;
};

TEST(Fighters, NeedNoMemoryAllocationsDuringAFight) {
  Firefight fight(1);
  fight.IsEndless = true;
  // Fires several shots at once, so that the object pools reach their maximum size before
  // allocations are counted.
  for (const EntityHandle& fighter : fight.Fighters) {
    for (int shot = 0; shot < 4; shot++) {
      GameService::GetSim().TimelineManager->TriggerTimelineAction(
          *fighter.Get(), fighter.Find<WeaponSimComponent>()->GetInfo().FireAction);
    }
  }
  // Lets pools and containers grow to their final size. Only the 1000 steps after this count.
  fight.Step(2000);
  int hits = 0;
  EventObservers events;
  events.OnSim(EventId::EntityDamaged, [&] { hits++; });
  // Created after the observer, because registering one may allocate memory itself.
  const AllocationCounter allocations;
  fight.Step(1000);
  EXPECT_EQ(allocations.GetCount(), 0);
  // Makes sure that there was a real fight, since fighters who don't fire wouldn't allocate
  // anything either.
  EXPECT_GT(hits, 300);
}

TEST(Fighters, TheSameSeedGivesTheSameFightAndAllStateIsHashed) {
  // Each call builds its own world, and takes the hash while that world still exists.
  const auto play = [](uint32_t seed) {
    Firefight fight(seed);
    fight.Step(300);
    return HashSimState();
  };
  EXPECT_EQ(play(1), play(1));
  // Without this check, a hash that ignores the fight would pass.
  EXPECT_NE(play(1), play(2));

  Firefight fight(1);
  Entity& rook = *fight.Fighters[0].Get();
  // Each entry changes one piece of state, and a hash that omits this piece stays the same. Even
  // drawing a random number counts, as it advances the generator. The changes add up, so the order
  // matters: the "off" action comes after "on" to have something to undo.
  const std::function<void()> kChanges[] = {
      [&] { rook.Get<HealthSimComponent>()->SetTimedInvulnerability(1); },
      [&] { rook.Get<WeaponSimComponent>()->SetHeatValue(5); },
      [&] { rook.Get<WeaponSimComponent>()->GetRng()->Range(0, 9); },
      [&] { rook.Get<TargetSimComponent>()->SetHitOffset(Vector3::Up()); },
      [&] { CharacterUtils::EnableCharacterColliders(rook, false); },
      [&] { ActionFactory::OnSimActionTriggered(rook, "act_projProtect_rejected_on"); },
      [&] { ActionFactory::OnSimActionTriggered(rook, "act_projProtect_rejected_off"); },
      [&] { ActionFactory::OnSimActionTriggered(rook, "act_fire_slam"); },
  };
  for (size_t i = 0; i < std::size(kChanges); i++) {
    const uint64_t before = HashSimState();
    kChanges[i]();
    EXPECT_NE(HashSimState(), before) << i;
  }
}

// The pause still remembers the fighter when it is destroyed. Resuming must not put it back into
// the movement system.
TEST(Fighters, DoNotMoveAgainAfterBeingDestroyedDuringAPause) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& fighter = world.AddFighter("charRook", 'b', {});
  PauseInfo pause;
  pause.PrepareEntityForPause(fighter);
  pause.PauseEntities();
  BattleSim::DestroyEntity(fighter);
  pause.ResumeEntities();
  world.Step(5);
  EXPECT_FALSE(Service::GetSim()
                   .GetSimSystems()
                   .GetSimSystem(SystemId::MovementSim)
                   ->ContainsEntity(fighter));
}

TEST(Fighters, CanBeDestroyedDuringAnyEventOfAShot) {
  using enum EventId;
  for (const EventId id :
       {StanceTransitionToReadyStarted, WeaponStartChargingUp, OnTimelineActionTriggered,
        ProjectileCreated, ActionFireExecuted, WeaponShotFired, WeaponChanged, WeaponOverHeated,
        WeaponCooled, WeaponHeatUpdated, TargetChanged, TargetHit, HealthDecreased, EntityDamaged,
        ProjectileHit}) {
    SCOPED_TRACE(EnumTable<EventId>::GetName(id));
    Firefight fight(1);
    fight.IsEndless = true;
    bool has_happened = false;
    EventObservers events;
    events.OnSim(id, [&] {
      // The flag is set before anything is destroyed, so events sent by the removal itself, or
      // later ones of the same kind, return here at once.
      if (std::exchange(has_happened, true)) return;
      // This removes even the fighters whose shot is being processed, so the code that continues
      // after the event has to cope with their absence.
      for (const EntityHandle& fighter : fight.Fighters) {
        BattleSim::TearDownBattleComponents(*fighter.Get());
        Service::GetAssetManager().DestroyEntity(*fighter.Get());
      }
      // The new characters reuse the entities and components of removed ones.
      for (size_t i = 0; i < fight.Fighters.size(); i++) {
        fight.World.AddFighter("charTollClerk", 'b', {100, 0, 0});
      }
    });
    // The newcomers aren't in `Fighters` and don't shoot. The remaining steps give delayed effects
    // of the old fight time to show up.
    fight.Step(500);
    // Fails if the event never occurs in this fight, as nothing would have been tested then.
    EXPECT_TRUE(has_happened);
    EXPECT_EQ(fight.World.GetErrors(), std::vector<std::string>());
    EXPECT_EQ(GameService::Get().ProjectileManager->GetLiveCount(), 0);
    for (const EntityHandle& newcomer :
         GameService::GetSim().BattleContext->GetPlayerCharacters()) {
      // Full health and an untouched attack counter show that nothing left over from the old
      // fighters has reached the components now used by the new ones.
      EXPECT_EQ(newcomer.Find<HealthSimComponent>()->GetPercentHealth(), 1);
      EXPECT_EQ(newcomer.Find<WeaponSimComponent>()->GetAttackVersion(), 0);
    }
  }
}

}  // namespace
}  // namespace Vantor
