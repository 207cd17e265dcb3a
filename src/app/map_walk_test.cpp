/*
 * Runs the main scene on the sample content and checks, through logged events, that the heroes'
 * walk sets off the mechanisms it is meant to.
 */
#include "app/map_walk.h"

#include <gtest/gtest.h>

#include "app/game_service.h"
#include "app/main_scene.h"
#include "app/sim_walk.h"
#include "platform/scene.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(MapWalk, HeroesTakeCoverTripZonesAndOpenTheGate) {
  TestApplication application({.ShippedFolder = GetSampleContent()});
  RegisterScenes();
  Scene::Load("MainScene");
  ASSERT_TRUE(application.StepUntil([] {
    return Service::HasInstance() && GameService::Get().MapWalk &&
           GameService::Get().MapWalk->IsRunning();
  }));
  // The logs begin only once the walk is running.
  const EventLog cover(EventId::EntityEnteredCover), zones(EventId::TriggerZoneEntered),
      turns(EventId::InteractionTimerCompleted), aims(EventId::StanceTransitionToReadyStarted),
      links(EventId::NodeLinkActivatedOrDeactivated);
  // 2400 steps of 0.05 s make two minutes of game time.
  for (int step = 0; step < 2400; step++) application.Step(0.05);
  for (const EventLog* log : {&cover, &zones, &turns, &aims, &links}) {
    EXPECT_GT(log->GetCount(), 0);
  }
  EXPECT_TRUE(application.GetErrors().empty());
}

}  // namespace
}  // namespace Vantor
