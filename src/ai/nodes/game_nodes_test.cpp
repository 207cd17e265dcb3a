/*
 * Plays small behavior trees in a test world and checks the signals, places and events that come
 * of them. A tree is either ticked by hand, through `Play` or `TestTree`, or given to `AddAI` and
 * run by the world's own steps. In the first case the entity's own tree does nothing by default,
 * so the played tree alone decides what happens. Several tests depend on exact numbers of steps,
 * so an added or removed step changes their results.
 */
#include <gtest/gtest.h>

#include "ai/behavior_trees/behavior_node_factory.h"
#include "ai/behavior_trees/behavior_node_type.h"
#include "ai/behavior_trees/behavior_tree_component.h"
#include "ai/nodes/decision_manager.h"
#include "combat/motion/rotation_behaviors.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/system_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "platform/text/format.h"
#include "testing/error_of.h"
#include "testing/test_tree.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

class GameNodesTest : public testing::Test {
 protected:
  static Entity& AddAI(std::string_view uid, std::string_view tree = "DebugLogNode") {
    // Shared by all tests of the process, so each call provides its tree under a new name.
    static int count = 0;
    const std::string name = Format("tree{0}", count++);
    TestTree::Provide(name, tree);
    Entity& entity = TestWorld::AddFighter(uid, 'a', {});
    CharacterSimLoader::SetUpAI(entity, name);
    return entity;
  }
  /// The tree's results until it ends, 200 at most, a letter for each step: "RRS".
  std::string Play(std::string_view text, Entity& entity) {
    const auto tree = TestTree::Build(text);
    std::string signals;
    // The world steps only after a tick that returned "R". A tree that ends on its first tick
    // therefore takes no simulated time, and the next one starts in the same state.
    for (; signals.size() < 200; world_.Step()) {
      signals += TestTree::Tick(*tree, entity);
      if (signals.back() != 'R') break;
    }
    // A tree may still be running after 200 ticks. Cancelling it lets its nodes clean up, such as
    // by releasing a trigger.
    tree->Cancel();
    return signals;
  }

  TestWorld world_{TestWorld::SAMPLE_CONTENT};
};

TEST_F(GameNodesTest, NodesReportTheFightersStateAndFailIfItsComponentIsMissing) {
  Entity& rook = AddAI("charRook");
  // The lines below depend on this place: it is 10 away, as 6 * 6 + 8 * 8 = 100, and about 36.9
  // degrees off the direction that Rook faces.
  world_.AddFighter("charEmber", 'b', {6, 0, 8});
  // Lacks the components that the nodes need, so each line must fail for it.
  Entity& bare = world_.AddBody({});
  // Ten steps bring the time in combat to exactly 450, between the limits 450 and 451 below.
  world_.Step(10);
  // The order matters, since all lines act on the same fighter. The first ones need him without a
  // target, until `SetTargetNode Weapon` finds one. Later the stance check fails before the weapon
  // is raised and passes after it, and the ability can be used once before its cooldown refuses
  // it. Each line ends on its first tick, so the time in combat stays at 450.
  for (const auto& [line, signal] : std::initializer_list<std::pair<const char*, const char*>>{
           {"HasTargetCheckNode", "F"},
           {"InRangeCheckNode Infinite", "F"},
           {"TryAimAtTargetNode true", "F"},
           {"SetTargetWithFilterNode Infinite true true [tagBoss]", "F"},
           {"SetTargetWithFilterNode Infinite false true []", "F"},
           {"SetTargetNode Weapon", "S"},
           {"CanSeeTargetNode", "S"},
           {"InRangeCheckNode Vision", "S"},
           {"InRangeConstCheckNode 10", "F"},
           {"InRangeConstCheckNode 10.01", "S"},
           {"IsFacingTargetCheckNode 36", "F"},
           {"IsFacingTargetCheckNode 37", "S"},
           {"TimeInCombatCheckNode 450", "S"},
           {"TimeInCombatCheckNode 451", "F"},
           {"IsHitRecentlyCheckNode 60000", "F"},
           {"HasSwappedRecentlyCheckNode 4294967295", "S"},
           {"CanFireWeaponCheckNode", "S"},
           {"IsWeaponOnCooldownCheckNode", "F"},
           {"InCombatCheckNode", "S"},
           {"IsRotatingCheckNode", "F"},
           {"HasMovementLinkNode Left", "F"},
           {"HasMeleeAttackCheckNode", "S"},
           {"IsMeleeAttackOnCooldownCheckNode", "F"},
           {"CanUseMeleeAttackCheckNode", "F"},
           {"HasMeleeDefenseCheckNode", "F"},
           {"IsInCoverCheckNode Target", "F"},
           {"FlagToTakeCoverNode", "F"},
           {"IsInReadyStanceCheckNode", "F"},
           {"FlagToReadyWeaponNode", "S"},
           {"IsInReadyStanceCheckNode", "S"},
           {"MoveInReverseNode", "F"},
           {"CanSwapCheckNode", "F"},
           {"TagTeamSwapNode false 7", "F"},
           {"HasAbilityCheckNode", "S"},
           {"IsAbilityActiveCheckNode", "F"},
           {"IsAbilityOnCooldownCheckNode", "F"},
           {"UseAbilityNode", "S"},
           {"IsAbilityOnCooldownCheckNode", "S"},
           {"UseAbilityNode", "F"},
       }) {
    EXPECT_EQ(Play(line, rook), signal) << line;
    // Holds even for nodes whose function returns nothing or just true, since they fail before it
    // is called.
    EXPECT_EQ(Play(line, bare), "F") << line;
  }
  // A missing component is an ordinary failure and must not be logged.
  EXPECT_TRUE(world_.GetErrors().empty());
}

TEST_F(GameNodesTest, ChargeUpWeaponNodeChargesToItsPercentageOrUntilCancelled) {
  Entity& vesper = AddAI("charVesper");
  const auto& weapon = *vesper.Get<WeaponSimComponent>();
  // The lowest charge that a shot needs. The last two lines must end near it: -10 is raised to 0,
  // which lies below what the weapon demands.
  const float least = weapon.GetInfo().MinChargePct;
  const EventLog shots(EventId::WeaponShotFired);
  for (const auto& [line, charge] : {std::pair{"ChargeUpWeaponNode 80 80", 0.8F},
                                     {"ChargeUpWeaponNode -10 0", least},
                                     {"FlagToAttackNode", least}}) {
    // At least one "R" shows that the node waited for the charge and didn't skip the shot because
    // of a cooldown.
    EXPECT_TRUE(Play(line, vesper).ends_with("RS")) << line;
    // Allows for the charge gained within the last tick: for 0.8 the result may lie between 0.799
    // and 0.861.
    EXPECT_NEAR(weapon.GetChargePct(), charge + 0.03F, 0.031F) << line;
    // Gives the weapon time to cool down; otherwise the next node would succeed without a shot.
    world_.Step(100);
  }
  EXPECT_EQ(shots.GetCount(), 3);
  // The timer ends before the weapon is fully charged, and the parallel node then cancels its
  // other child. The weapon must have let go of its charge by the end.
  Play("ParallelNode 1 1\n ChargeUpWeaponNode 100 100\n TimerNode Open 150", vesper);
  EXPECT_FALSE(weapon.IsChargingUp());
}

TEST_F(GameNodesTest, MoveAndRotateNodesRunUntilTheMovementOrRotationEnds) {
  // Point b lies 4 to the right of a, and the crate beside b offers cover. Only b has a link to
  // the left, so the first move below must fail.
  world_.SetNetwork({{"a", NodePointType::Endpoint, {}},
                     {"b", NodePointType::Endpoint, {4, 0, 0}},
                     {"crate", NodePointType::CoverCrouching, {4, 0, 1}}},
                    {{"a", NodeLinkType::Right, "b"},
                     {"b", NodeLinkType::Left, "a"},
                     {"b", NodeLinkType::Spot, "crate"}});
  Entity& rook = AddAI("charRook");
  const auto get_place = [&] { return rook.Get<NodeMovementComponent>()->GetCurrentNode()->Id; };
  world_.Step(2);
  EXPECT_EQ(Play("MoveUsingLinkNode Left", rook), "F");
  EXPECT_EQ(Play("HasMovementLinkNode Right", rook), "S");
  EXPECT_TRUE(Play("MoveToAdjacentEndpointNode Any true false", rook).ends_with("RS"));
  EXPECT_EQ(get_place(), "b");
  // The crate hangs on b by a `Spot` link, so the cover counts although the current node is b.
  EXPECT_EQ(Play("SequenceNode\n FlagToTakeCoverNode\n IsInCoverCheckNode Self", rook), "S");
  // The timer breaks off the walk to a, and the reverse move must then lead back to b.
  // `MemSequenceNode` is needed to go on with the second child and not walk left again.
  EXPECT_TRUE(Play(R"(MemSequenceNode Open
                        ParallelNode 1 1
                          MoveUsingLinkNode Left
                          TimerNode Open 300
                        MoveInReverseNode)",
                   rook)
                  .ends_with("RS"));
  EXPECT_EQ(get_place(), "b");
  // The same interrupted walk, but now the fighter must stop where he is, between the two points.
  Play(R"(MemSequenceNode Open
            ParallelNode 1 1
              MoveUsingLinkNode Left
              TimerNode Open 300
            StopMoveNode)",
       rook);
  EXPECT_FALSE(rook.Is(&MovementSimComponent::IsMoving));
  // Point a lies at X = 0, so a positive X shows that he hasn't arrived there.
  EXPECT_GT(rook.Get<LocationSimComponent>()->GetGroundPosition().X, 0) << "on its way to a";

  // Has rotation but no means to walk or fight, which shows that the rotate nodes need neither.
  Entity& turret = world_.AddBody({});
  auto& rotation = turret.Attach<RotationSimComponent>();
  rotation.Initialize(600, Vector3::Forward(), true, nullptr);
  // Without this the world's steps wouldn't turn a component that was attached by hand, and the
  // nodes would run until the limit of 200.
  Service::GetSim().GetSimSystems().AddEntity(SystemId::RotationSim, turret);
  // Positive angles turn from Z toward X, so 90 degrees from forward end at X = 1.
  EXPECT_TRUE(Play("RotateAnglesNode 90", turret).ends_with("RS"));
  EXPECT_NEAR(rotation.GetCurrentFacingDir().X, 1, 0.001F);
  // The position lies straight above the turret. No direction on the ground leads there, so the
  // node succeeds without turning.
  EXPECT_EQ(Play("RotateTowardPositionNode 0 9 0", turret), "S");
  // Now there is a direction, and only its ground part counts: the height of 9 is ignored and the
  // turret turns to Z = -1.
  EXPECT_TRUE(Play("RotateTowardPositionNode 0 9 -3", turret).ends_with("RS"));
  EXPECT_NEAR(rotation.GetCurrentFacingDir().Z, -1, 0.001F);
  EXPECT_TRUE(Play("RotateTowardNetworkPointNode b", turret).ends_with("RS"));
  EXPECT_NEAR(rotation.GetCurrentFacingDir().X, 1, 0.001F);
  world_.GetMap().GetActionPointManager().Add("door", Vector3(0, 0, 9), Vector3());
  EXPECT_TRUE(Play("RotateTowardActionPointNode door", turret).ends_with("RS"));
  EXPECT_NEAR(rotation.GetCurrentFacingDir().Z, 1, 0.001F);
  // Checked before the next line, so that the single error counted at the end must come from the
  // unknown point.
  EXPECT_TRUE(world_.GetErrors().empty());
  // An unknown action point is logged, but the node succeeds, so a tree isn't held up by it.
  EXPECT_EQ(Play("RotateTowardActionPointNode window", turret), "S");
  EXPECT_EQ(world_.GetErrors().size(), 1U);
}

TEST_F(GameNodesTest, AWalkerWithoutTargetArrivesBeforeHeLooksAround) {
  world_.SetNetwork({{"a", NodePointType::Endpoint, {}}, {"b", NodePointType::Endpoint, {0, 0, 8}}},
                    {{"a", NodeLinkType::Forward, "b"}});
  Entity& clerk = AddAI("charTollClerk", "MoveUsingLinkNode Forward");
  world_.Step(10);
  // Replaces the tree while the clerk is on his way. The new tree must not cut the walk short: he
  // has to stand exactly on b and only then turn away from his first direction.
  clerk.Get<BehaviorTreeComponent>()->SetMainBehavior("look_around");
  world_.Step(100);
  EXPECT_EQ(clerk.Get<LocationSimComponent>()->GetGroundPosition(), world_.GetNode("b").Position);
  EXPECT_NE(clerk.Get<RotationSimComponent>()->GetCurrentFacingDir(), Vector3::Forward());
}

TEST_F(GameNodesTest, AListenerRunsItsChildAfterAShotOfItsEntityUntilCancelled) {
  Entity& rook = AddAI("charRook");
  const auto tree = TestTree::Build("ListenForActionFireExecutedNode\n DebugLogNode");
  // Sends the event before the tick, so a listener can only react if it was listening already. The
  // child ran in this tick if its frame number equals the tree's count.
  const auto has_child_run_after = [&](Entity& shooter) {
    SendSimEvent(EventId::ActionFireExecuted, shooter);
    TestTree::Tick(*tree, rook);
    return tree->GetRoot().GetChild().GetProcessFrame() == tree->GetProcessFrameCount();
  };
  // The node begins to listen on its first tick, so it misses the shot sent just before.
  EXPECT_FALSE(has_child_run_after(rook));
  EXPECT_TRUE(has_child_run_after(rook));
  // A shot by another entity must not count.
  EXPECT_FALSE(has_child_run_after(world_.AddBody({})));
  tree->Cancel();
  // Cancelling ends the listening. As at the start, this shot comes before the tick that would
  // begin it again.
  EXPECT_FALSE(has_child_run_after(rook));
}

TEST_F(GameNodesTest, ConsultDeciderNodeReleasesTheDecisionWhenItsChildEndsOrIsCancelled) {
  // The first entity that asks holds the decision, and others wait until it is released. A release
  // by anyone but the holder changes nothing, as `IDecider` demands.
  struct OneAtATime final : IDecider {
    ProcessSignal Consult(Entity& entity) override {
      if (!Holder) Holder = &entity;
      return Holder == &entity ? ProcessSignal::Success : ProcessSignal::Running;
    }
    void Release(Entity& entity) override {
      if (Holder == &entity) Holder = nullptr;
    }
    Entity* Holder = nullptr;
  };
  // Built by hand, since the content builder refuses this node: the game has no decider.
  const auto make_tree = [] {
    // `Count` is the only enumerator of `DeciderType`, so it has to serve as the type here.
    auto root = BehaviorNodeFactory::GetNodeType("ConsultDeciderNode")->Make({{"Count"}});
    BehaviorNode::List children;
    // The built tree is a temporary that owns its root, so the child must be a clone.
    children.push_back(TestTree::Build("TimerNode Open 100")->GetRoot().Clone());
    root->Initialize("", std::move(children));
    return BehaviorTree("", std::move(root));
  };
  BehaviorTree first = make_tree();
  BehaviorTree second = make_tree();
  Entity& one = world_.AddBody({});
  Entity& other = world_.AddBody({});
  DecisionManager& manager = GameService::GetSim().DecisionManager.Create();
  // Comes before `AddDecider`, since a manager without a decider must throw.
  EXPECT_EQ(ErrorOf([&] { TestTree::Tick(first, one); }), "Decider to consult doesn't exist!");

  manager.AddDecider(DeciderType::Count, std::make_unique<OneAtATime>());
  TestTree::Tick(first, one);
  // The first tree holds the decision while its timer runs, so the second one keeps waiting.
  EXPECT_EQ(TestTree::Tick(second, other, 3), "RRR");
  first.Cancel();
  EXPECT_EQ(TestTree::Tick(second, other, 2), "RS");
  // Nobody cancelled the second tree. The first one can go on only because the end of the second
  // one's child released the decision.
  EXPECT_EQ(TestTree::Tick(first, one, 2), "RS");
}

TEST_F(GameNodesTest, AnOverridePausesTheMainTreeAndAllTreesPauseWhenTheMissionEnds) {
  Entity& rook = AddAI("charRook");
  auto& behavior = *rook.Get<BehaviorTreeComponent>();
  // Counts the ticks of whichever tree is active, so the same call reads the override first and
  // the main tree later.
  const auto get_ticks = [&] { return behavior.GetActiveBehavior()->GetProcessFrameCount(); };
  world_.Step(2);
  behavior.SetOverrideBehavior("take_cover");
  world_.Step(5);
  EXPECT_EQ(get_ticks(), 5);
  behavior.ClearOverrideBehavior();
  world_.Step();
  SendSimEvent(EventId::MissionCompleted);
  world_.Step();
  // Two ticks before the override and one after it make 3. The five steps of the override and the
  // step after the mission's end add nothing.
  EXPECT_EQ(get_ticks(), 3);
}

TEST_F(GameNodesTest, ATreeMayBeReplacedOrDestroyedByItsOwnNodes) {
  // From mild to severe: the tree is replaced, the AI is removed, the whole character is torn
  // down, and at last the entity is destroyed and another fighter added while the old tree is
  // still in its tick.
  const std::function<void(Entity&)> mishaps[] = {
      [](Entity& entity) { entity.Get<BehaviorTreeComponent>()->SetMainBehavior("take_cover"); },
      CharacterSimLoader::TearDownAI, CharacterSimLoader::TearDownCharacter,
      [this](Entity& entity) {
        CharacterSimLoader::TearDownCharacter(entity);
        world_.Destroy(entity);
        world_.AddFighter("charVesper", 'a', {});
      }};
  for (const auto& mishap : mishaps) {
    // A handle instead of a reference, because the entity may be gone afterwards. The weapon
    // begins to charge before `FlagToReadyWeaponNode` raises the event, and two more nodes follow
    // it, so the mishap strikes with a trigger pressed and part of the tick still to come.
    const EntityHandle vesper = &AddAI("charVesper", R"(ParallelNode 9 9
        ListenForActionFireExecutedNode
          DebugLogNode
        ChargeUpWeaponNode 100 100
        FlagToReadyWeaponNode
        SetTargetNode Vision
        MoveUsingLinkNode Left)");
    EventLog raised(EventId::StanceTransitionToReadyStarted);
    // Runs inside the node that changes the stance, and so in the middle of the tree's tick.
    raised.OnSent = mishap;
    world_.Step(5);
    // Shows that the mishap really happened, and that no remains of the tree raised the weapon
    // again in the other steps.
    EXPECT_EQ(raised.GetCount(), 1);
    const auto* weapon = vesper.Find<WeaponSimComponent>();
    // The weapon may be gone, but if it still exists, the end of the tree must have released its
    // trigger.
    EXPECT_FALSE(weapon && weapon->IsChargingUp());
  }
  EXPECT_TRUE(world_.GetErrors().empty());
}

TEST_F(GameNodesTest, ATreeThatThrowsIsRemovedAndLoggedOnce) {
  // Stands for a tree that throws while it runs. The second fighter shows that the others aren't
  // affected.
  Entity& broken = AddAI("charRook", "RepeaterNode 2000000000\n DebugLogNode");
  Entity& sound = AddAI("charRook");
  world_.Step(3);
  // Three steps but one error: the tree is removed after its first exception and isn't run again.
  EXPECT_EQ(world_.GetErrors().size(), 1);
  EXPECT_FALSE(broken.Get<BehaviorTreeComponent>()->GetActiveBehavior());
  EXPECT_EQ(sound.Get<BehaviorTreeComponent>()->GetActiveBehavior()->GetProcessFrameCount(), 3);
}

}  // namespace
}  // namespace Vantor
