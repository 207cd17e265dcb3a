/*
 * Checks when event nodes listen, which events they accept and what their outputs hold afterwards.
 * `Send` hands a payload to the simulation's event manager, and the tests then ask the script
 * which outputs fired and which values it stored. Each test creates its `TestWorld` before its
 * scripts.
 */
#include <gtest/gtest.h>

#include "core/host/service.h"
#include "entities/characters/group_component.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/map/sim_map.h"
#include "entities/zones/interaction.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

// Takes a temporary that is gone once the sending statement ends, so a listener has to copy what
// it wants to keep.
void Send(EventId id, Object&& payload) {
  Service::GetSim().GetEventManager().SendEvent(id, &payload);
}

TEST(EventNodes, ListenFromEachScriptStartUntilDisabled) {
  const TestWorld world;
  TestScript script("n: OnEnterEventNode\n TriggerZone ID = hall");
  const auto enter = [&] {
    Send(EventId::TriggerZoneEntered, TriggerEventData("hall", nullptr));
    return script.TakeFired();
  };
  // Enabling a node that already listens must not make it fire twice.
  script.Fire("n.Enable");
  EXPECT_EQ(enter(), "n.Entered");
  script.Fire("n.Disable");
  EXPECT_EQ(enter(), "");
  script.Fire("n.Enable");
  script->Pause();
  EXPECT_EQ(enter(), "n.Entered");
  script.Fire("n.Disable");
  // A restart undoes `Disable`: the node listens again without `Enable`.
  script->Stop(true);
  script->StartGraph(nullptr);
  EXPECT_EQ(enter(), "n.Entered");

  Send(EventId::TriggerZoneEntered, Object());
  EXPECT_EQ(script.TakeFired(), "") << "a payload of another class";
}

TEST(TriggerZoneEventNodes, ListenToTheNamedZoneOrElseToTheScriptsOwnZone) {
  TestWorld world;
  const Vector3 corners[] = {{0, 0, 0}, {1, 0, 0}, {0, 0, 1}};
  TestScript::Provide("empty", "");
  TriggerZoneManager& zones = TestWorld::GetMap().GetTriggerZoneManager();
  zones.Add("yard", corners);
  constexpr const char* kText =
      "own: OnExitEventNode\nnamed: OnExitEventNode\n TriggerZone ID = yard";
  TestScript of_hall(kText, zones.Add("hall", corners, "empty").GetEntity());
  TestScript of_nobody(kText);

  // `own` hears the hall only in the script that belongs to it; `named` hears the yard in both
  // scripts.
  Send(EventId::TriggerZoneExited, TriggerEventData("hall", &world.AddBody({})));
  Send(EventId::TriggerZoneExited, TriggerEventData("yard", nullptr));
  EXPECT_EQ(of_hall.TakeFired(), "own.Exited, named.Exited");
  // The later event for the yard has a null entity, but `own` rejected it and so kept the body
  // from the hall.
  EXPECT_NE(of_hall.Read("own.Entity"), "");
  EXPECT_EQ(of_nobody.TakeFired(), "named.Exited");
}

TEST(InteractableEventNodes, OutputTheObjectAndTimeOfTheirLastEvent) {
  TestWorld world;
  TestScript script(R"(
done: OnInteractionTimerCompletedEventNode
  Timer Completed -> first.Trigger
first: DoOnceNode
  Out -> kept.Save
kept: StringRegisterNode
  Input <- done.Interaction UID
half: OnInteractionTimerIntervalCompletedEventNode
)");
  Entity* character = &world.AddBody({});
  Send(EventId::InteractionTimeIntervalCompleted, InteractionEventInfo(character, "wheel", 2000));
  EXPECT_EQ(script.TakeFired(), "half.Timer Interval Completed");
  EXPECT_EQ(script.Read("half.Interval"), "2000");
  EXPECT_NE(script.Read("half.Entity"), "");
  // `DoOnceNode` passes only the first event on, so `kept` holds `wheel` while `done` moves on to
  // `bell`.
  for (const char* uid : {"wheel", "bell"}) {
    Send(EventId::InteractionTimerCompleted, InteractionEventInfo(character, std::string(uid)));
  }
  EXPECT_EQ(script.Read("done.Interaction UID"), "bell");
  EXPECT_EQ(script.Read("kept.Value"), "wheel");
}

TEST(EntityQueryNodes, ReadTeamsAndTags) {
  TestWorld world;
  Entity& character = world.AddCharacter({});
  TestScript script("team: GetCharacterTeamNode\ntag: GetEntityHasTagNode\n Tag = wet", &character);
  character.Attach<TagSimComponent>().AddTag("wet");
  // The character has no membership yet, so the node gives its default team.
  EXPECT_EQ(script.Read("team.Team"), "team_x");
  EXPECT_EQ(script.Read("tag.HasTag"), "False") << "it does not stand for the script's own entity";
  character.Get<GroupComponent>()->AddMembership("team_b");
  script.Set("tag.Entity", &character);
  EXPECT_EQ(script.Read("team.Team"), "team_b");
  EXPECT_EQ(script.Read("tag.HasTag"), "True");
}

}  // namespace
}  // namespace Vantor
