#include "match/mission_component.h"

#include <gtest/gtest.h>

#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "loaders/spawn_manager.h"
#include "match/loading_sim.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(MissionComponent, SendsTheLoadedEventOnceAndKeepsTheFirstWinner) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  SpawnManager& spawner = GameService::Get().SpawnManager.Create();
  spawner.Initialize();
  spawner.SpawnGlobalEntities();
  auto& loading = *TestWorld::AddFighter("charRook", 'a', {}).Get<LoadingSimComponent>();
  int told = 0;
  EventObservers events;
  events.OnSim(EventId::AllPlayersFinishedLoading, [&] { told++; });

  loading.SetCurrentProgress(LoadingSimComponent::LOADED - 1);
  world.Step(5);
  EXPECT_EQ(told, 0);
  loading.SetCurrentProgress(LoadingSimComponent::LOADED);
  world.Step(5);
  EXPECT_EQ(told, 1);

  MissionCompleteEventInfo info;
  for (const char winner : {'a', 'b'}) {
    info.WinTeam = winner;
    MissionSimSystem::GetCurrent().EndMission(info);
  }
  EXPECT_EQ(MissionComponent::GetCurrent()->WinningTeam, 'a');
}

}  // namespace
}  // namespace Vantor
