#include <gtest/gtest.h>

#include "combat/destructibles/damageable_sim_component.h"
#include "combat/health/damage_manager.h"
#include "combat/weapons/target_sim_component.h"
#include "core/collections/tuples.h"
#include "entities/entity_asset_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/payloads/mission_payloads.h"
#include "loaders/mission_loader.h"
#include "teams/battle_events_tracker.h"
#include "teams/battle_results_tracker.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_swap_component.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

PlayerManagerComponent& AddPlayer() {
  const std::array heroes = {&TestWorld::AddFighter("charRook", 'a', {}, {.PlayerNumber = 0}),
                             &TestWorld::AddFighter("charEmber", 'a', {}, {.PlayerNumber = 0})};
  PlayerManagerLoader::SetUpPlayerManager(Service::GetAssetManager().CreateEntity(), 0, "", 'a',
                                          heroes, "", /*has_auto_revive=*/false);
  return *PlayerManagerComponent::Find(0);
}

TEST(BattleResults, StatisticsAreCountedForEachHeroUntilTheMissionEnds) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  PlayerManagerComponent& player = AddPlayer();
  TagTeamInfo& team = player.TagTeamInfo;
  Entity& rook = *team.GetCharacterAt(0);
  Entity& ember = *team.GetCharacterAt(1);
  Entity& clerk = TestWorld::AddFighter("charTollClerk", 'b', {0, 0, 30}, {.IsPlayer = false});

  // Shots at objects count as hits, like shots at characters. Shots without a target don't.
  Entity& booth = *TestWorld::AddObject("obj_tollbooth", {0, 0, 40})
                       .Get<DamageableSimComponent>()
                       ->FindPiece("piece_booth_walls");
  for (Entity* target : {&clerk, &booth, static_cast<Entity*>(nullptr)}) {
    rook.Get<TargetSimComponent>()->SetTarget(target);
    SendSimEvent(EventId::WeaponShotFired, rook);
  }
  const int scratch = DamageManager::DamageEntity(7, clerk, {.Source = rook.GetInstanceId()});
  DamageManager::DamageEntity(5, rook, {.Source = clerk.GetInstanceId()});
  world.Step(10);
  rook.Get<TagTeamSwapComponent>()->CommandSwapRequest(team, 1);
  world.Step(4);
  const int blow = DamageManager::DamageEntity(TestWorld::GetHealth(clerk), clerk,
                                               {.Source = ember.GetInstanceId()});
  world.Step();
  SendSimEvent(EventId::HudCountdownTimerUpdated, Boxed(9));
  SendSimEvent(EventId::HudCountdownTimerToggled, Boxed(false));
  SendSimEvent(EventId::MissionCompleted, MissionCompleteEventInfo());
  world.Step(20);

  const TarvoShared::BattleResult& result = *player.GetBattleResultsTracker().GetBattleResults();
  EXPECT_EQ(result.UnitsDefeated, 1);
  EXPECT_EQ(result.TimeRemaining, -1) << "the countdown is hidden";
  const auto describe = [&](size_t hero) {
    const TarvoShared::BattleCharacterStats& stats = *result.Stats->at(hero);
    return std::vector<int64_t>{stats.DamageDealt, stats.EnemiesDefeated, stats.TimeUsed,
                                stats.ShotsFired, stats.ShotsHit};
  };
  EXPECT_EQ(describe(0), (std::vector<int64_t>{scratch, 0, 500, 3, 2}));
  EXPECT_EQ(describe(1), (std::vector<int64_t>{blow, 1, 250, 0, 0}));
}

TEST(BattleEventsTracker, ForgetsOldEvents) {
  TestWorld world(TestWorld::SAMPLE_CONTENT, /*in_server=*/true);
  const BattleEventsTracker tracker;
  Entity& rook = TestWorld::AddFighter("charRook", 'a', {});
  const int size = GameUtils::GetGameConstantAsInt("PVP_GAME_EVENT_QUEUE_SIZE");
  SendSimEvent(EventId::CharacterDeathTriggered, rook);
  EXPECT_NE(tracker.GetAllSavedEvents().find("CharacterDeathTriggered"), std::string::npos);
  for (int i = 0; i < size; i++) SendSimEvent(EventId::WeaponShotFired, rook);
  EXPECT_EQ(tracker.GetAllSavedEvents().find("CharacterDeathTriggered"), std::string::npos);
}

}  // namespace
}  // namespace Vantor
