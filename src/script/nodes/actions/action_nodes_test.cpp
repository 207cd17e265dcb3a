/*
 * Runs nodes that send events, let entities fall and toggle movement links, and checks which ports
 * fired and what changed in the world. A test first makes a world or framework, then a script from
 * a short text in which "->" and "<-" connect ports. It sets further inputs by name, fires an
 * input, and compares the fired ports, listed in order. An empty result means that the node
 * stopped before calling an exit.
 */
#include <gtest/gtest.h>

#include "entities/movement/location.h"
#include "entities/zones/interactables.h"
#include "script/script_node.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(SendScriptEventNode, ReachesAllScriptsUnlessItIsCancelled) {
  TestWorld world;
  TestScript listener("n: OnScriptEventNode\n Event = ring");
  TestScript script(R"(
before: PassthroughNode
  Out -> n.Trigger
n: SendScriptEventNode
  Event = ring
)");
  script.Set("n.Entity", &world.AddBody({}));
  for (const bool is_cancelled : {true, false}) {
    // The index relies on `before` standing first in the text. `n` depends on it through Out, so
    // cancelling reaches the sender: it still calls Out, but the listener hears nothing.
    script->GetNodes()[0]->CancelDependents(is_cancelled);
    EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
    EXPECT_EQ(listener.TakeFired(), is_cancelled ? "" : "n.Received");
  }
  // The receiving node passes on the entity that the event was sent with.
  EXPECT_NE(listener.Read("n.Entity"), "");
}

/// Nodes start in the script's order, so the event is sent before the receiving node starts.
TEST(SendScriptEventNode, ReachesTheSendingScriptEvenDuringItsStart) {
  const TestFramework framework;
  TestScript script(R"(
start: OnAwakeEventNode
  Awake -> send.Trigger
send: SendScriptEventNode
  Event = ring
hear: OnScriptEventNode
  Event = ring
)");
  // The receiver stands last in the text and still gets the event, though after the sender has
  // called Out.
  EXPECT_EQ(script.TakeFired(), "send.Out, hear.Received");
}

TEST(SendInteractableGameEventNode, SetsTheInteractableThatACharacterHasReached) {
  TestWorld world;
  Entity& character = world.AddCharacter({});
  const auto& interactions = *character.Get<InteractableSimComponent>();
  TestScript script(
      "n: SendInteractableGameEventNode\n Has Entered = true\n Interactable UID = wheel",
      &character);
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
  EXPECT_FALSE(interactions.GetCurrent()) << "it does not stand for the script's own entity";

  script.Set("n.Entity", &character);
  script.Fire("n.Trigger");
  ASSERT_TRUE(interactions.GetCurrent());
  EXPECT_EQ(interactions.GetCurrent()->GetId(), "wheel");
  script.Set("n.Has Entered", false);
  script.Fire("n.Trigger");
  // Leaving clears the interactable, though the UID is still set.
  EXPECT_FALSE(interactions.GetCurrent());
}

TEST(EntityApplyGravityNode, LetsAnEntityFallToItsFinalHeight) {
  TestWorld world;
  Entity& body = world.AddBody({0, 5, 0});
  TestScript script("n: EntityApplyGravityNode\n Final Y = 1\n Acceleration = 10", &body);
  const auto get_height = [&] { return body.Get<LocationSimComponent>()->GetGroundPosition().Y; };
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
  // A second trigger must not add to the fall. The drop of 0.4 expected below is 10 / 2 * t * t
  // for t of about 0.28 seconds; twice the acceleration would give 0.8 and miss the tolerance.
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
  world.Step(5);
  EXPECT_NEAR(get_height(), 4.6, 0.1);
  world.Step(20);
  // An exact comparison, since the fall must stop at Final Y and not somewhere near it.
  EXPECT_EQ(get_height(), 1);

  world.Destroy(body);
  // Without its entity the node reports an error and does not call Out.
  EXPECT_EQ(script.Fire("n.Trigger"), "");
  EXPECT_EQ(world.GetErrors().size(), 1U);
}

TEST(MovementLinkNodes, ToggleOnlyTheLinkWithExactlyTheGivenTags) {
  struct Case {
    const char* Ports;
    const char* Closed;
    const char* Fired = "close.Out";
  };
  // Two left links leave "a": the one to "b" has the tags big and wet, the one to "c" has none. No
  // tags therefore close "c", both tags close "b" in whatever order, and wet alone closes nothing.
  // An unknown node goes on at Out even with a senseless link type, but for a known node "left" in
  // lower case stops the flow.
  for (const Case& c : {
           Case{"MovementNode Id = a\n LinkType = Left", "c"},
           Case{"MovementNode Id = a\n LinkType = Left\n RestrictionTags <- both.list", "b"},
           Case{"MovementNode Id = a\n LinkType = Left\n RestrictionTags <- one.list", ""},
           Case{"MovementNode Id = a\n LinkType = Right", ""},
           Case{"MovementNode Id = nowhere\n LinkType = sideways", ""},
           Case{"MovementNode Id = a\n LinkType = left", "", ""},
       }) {
    SCOPED_TRACE(c.Ports);
    TestWorld world;
    constexpr auto kEnd = NodePointType::Endpoint;
    world.SetNetwork(
        {{"a", kEnd, {}}, {"b", kEnd, {1, 0, 0}}, {"c", kEnd, {2, 0, 0}}},
        {{"a", NodeLinkType::Left, "b", {"big", "wet"}}, {"a", NodeLinkType::Left, "c"}});
    const auto get_closed = [&] {
      std::string closed;
      for (const NodeLink* link : world.GetNode("a").OutgoingLinks) {
        if (!link->IsEnabled()) closed += link->Destination.Id;
      }
      return closed;
    };
    TestScript script(Format(R"(
close: DeactivateMovementLinkNode
 {0}
open: ActivateMovementLinkNode
 {0}
both: StringListValueNode(2)
 Value 1 = wet
 Value 2 = big
one: StringListValueNode
 Value 1 = wet
)",
                             c.Ports));
    EXPECT_EQ(script.Fire("close.Trigger"), c.Fired);
    EXPECT_EQ(get_closed(), c.Closed);
    // The same ports must find the same link again to reopen it.
    script.Fire("open.Trigger");
    EXPECT_EQ(get_closed(), "");
  }
}

}  // namespace
}  // namespace Vantor
