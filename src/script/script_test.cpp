/*
 * Checks scripts from reading their content to running, stopping and outliving their entities.
 * Most tests describe a graph as text, which `TestScript` builds and starts; they then fire ports,
 * read values and look at what was logged. `Build` instead goes through real sheets, to reach
 * errors in the content. Small node classes and the functions in `kFunctions` record or throw, and
 * `SetUpTestSuite` registers them under "Test." names. `ScriptSystemTest` adds an entity and a
 * script system of its own, for scripts that are queued or started by events.
 */
#include "script/script.h"

#include <gtest/gtest.h>

#include "content/content_database.h"
#include "content/sheet_writer.h"
#include "core/host/service.h"
#include "entities/entity_asset_manager.h"
#include "entities/system_manager.h"
#include "platform/shapes/colliders.h"
#include "script/internal_event_node.h"
#include "script/nodes/node_kit.h"
#include "script/script_component.h"
#include "script/script_manager.h"
#include "script/script_sheets.h"
#include "script/script_sim_manager.h"
#include "script/script_sim_system.h"
#include "script_source.h"
#include "testing/allocation_counter.h"
#include "testing/error_of.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// Calls `Action`, which the test sets.
class ActNode final : public ScriptNode {
 public:
  // Static, because graphs create their nodes from a type name and the test has no node to set it
  // on. It keeps its value from one test to the next, so each test that uses it sets its own.
  static inline std::function<void()> Action;

 private:
  void Act(Flow flow) {
    Action();
    out_.Call(flow);
  }

  ScriptInput<&ActNode::Act> trigger_{this, "Trigger"};
  ScriptOutput out_{this, "Out"};
};

// Throws at three points where a script calls into a node: the start hook, an incoming flow and
// the reading of a value. Each message is different, so that the log tells which one was caught.
class FaultyNode final : public ScriptNode {
  void OnGraphStarted() override { throw Exception("start"); }

  void Trigger(Flow) { throw Exception("flow"); }
  int32_t GetValue() { throw Exception("value"); }

  ScriptInput<&FaultyNode::Trigger> trigger_{this, "Trigger"};
  ValueOutput<&FaultyNode::GetValue> value_{this, "Value"};
};

/// Records the calls of its hooks.
class HooksNode final : public ScriptNode {
  // The number is what the input yields at that stage. With a connected value of 5, the first
  // start records "starting0" but "pre5".
  void Preload() override { Add("preload" + std::to_string(in_.GetValue())); }
  void OnGraphStarting() override { Add("starting" + std::to_string(in_.GetValue())); }
  void OnGraphPreStarted() override { Add("pre" + std::to_string(in_.GetValue())); }
  void OnGraphStarted() override { Add("started"); }
  void OnGraphPaused() override { Add("paused"); }
  void OnGraphStopped() override { Add("stopped"); }
  void OnCleanup() override { Add("cleanup"); }
  void OnCancel(bool cancel) override { Add(cancel ? "cancel" : "uncancel"); }

  // The text is kept in an output port, so a test can read it as "n.Hooks" like any other value.
  void Add(const std::string& hook) {
    hooks_.Value = TextValue(std::string(hooks_.Value.Get()) + hook + " ");
  }
  void Pass(Flow flow) { out_.Call(flow); }

  ScriptInput<&HooksNode::Pass> trigger_{this, "Trigger"};
  ValueInput<int32_t> in_{this, "In"};
  ScriptOutput out_{this, "Out"};
  StoredOutput<TextValue> hooks_{this, "Hooks"};
};

class OnBuffNode final : public OnInternalEventNode {
 public:
  OnBuffNode() : OnInternalEventNode(InternalScriptEventId::BuffApplied) {}
};

struct Parcel {
  int32_t Weight = 0;
};

/// Gives the test a callback, which may outlive the script.
class LateNode final : public ScriptNode {
 public:
  static inline std::function<void(int)> Callback;
  static inline int Sum = 0;

 private:
  // Hands out a plain function that the test can still call when the script is gone; what such a
  // call does then is up to the `WeakCallback`.
  void OnGraphStarted() override { Callback = on_call_.Get(); }
  void OnCall(int number) {
    if (number < 0) throw Exception("late");
    Sum += number;
  }

  WeakCallback<&LateNode::OnCall> on_call_{this};
};

std::string preloaded;

// Each entry covers another form of function: results that are shared records, a list changed in
// place, several outputs, a branch, a node for clients only with a preloaded input, the script's
// own entity, and functions that run when triggered.
const NodeFunction kFunctions[] = {
    {"Pack", {"Weight"}, [](int32_t weight) { return std::make_shared<Parcel>(weight); }},
    {"Weigh", {"Parcel"}, [](const std::shared_ptr<Parcel>& p) { return p ? p->Weight : -1; }},
    {"Turn", {"List"}, [](const AnyList& list) { list->MoveItem(2, 0), list->Shorten(2); }},
    NodeFunction::Several("Halves", {"Of"}, [](Vector2 v) { return std::tuple(v.X, v.Y); },
                          {"X", "Y"}),
    NodeFunction::Branch(
        "IsOwn", {"Who"}, [](Script& s, Entity* e) { return s.GetEntity() == e; }, "Yes", "No"),
    NodeFunction("Show", {"Id"}, [](const TextValue&) { throw Exception("shown"); })
        .ClientOnly()
        .GoingOnAt("Then")
        .Preloading("Id", [](Script&, std::string_view id) { preloaded = id; }),
    {"IsSelf", {"Who", "Other"}, [](Self who, Entity* other) { return who.Entity == other; }, "Is"},
    NodeFunction::Callable("Twice", {"A"}, [](int32_t a) { return 2 * a; }),
    NodeFunction::Callable("Sum", {"A", "B"}, [](int32_t a, int32_t b) { return a + b; }),
    NodeFunction::Spawn("Clone", {"Of", "X", "Z"}, [](Self of, float, float) { return of.Entity; }),
};

class ScriptTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    NodeTypes& types = NodeTypes::Get();
    // The registry is shared by the whole process, and `SetUpTestSuite` runs again for the derived
    // `ScriptSystemTest`. One known type shows that all of them were added.
    if (types.Create("Test.ActNode")) return;
    types.Add<ActNode>("Test.ActNode");
    types.Add<FaultyNode>("Test.FaultyNode");
    types.Add<HooksNode>("Test.HooksNode");
    types.Add<LateNode>("Test.LateNode");
    types.Add<OnBuffNode>("Test.OnBuffNode");
    types.AddFunctions("Test.{0}", kFunctions);
  }

  bool HasLogged(std::string_view part) const {
    return std::ranges::any_of(World.GetErrors(), [&](const std::string& error) {
      return error.find(part) != std::string::npos;
    });
  }

  TestWorld World;
};

// Reading content

constexpr const char* kCounter = "Pellix.Script.Nodes.Utilities.Flows.CounterNode";
constexpr const char* kSplit = "Pellix.Script.Nodes.Utilities.Flows.SplitNode";

/// Rows may lack their last columns, which `Build` leaves empty.
struct Rows {
  std::vector<std::vector<SheetSource::Cell>> Nodes;
  std::vector<std::vector<SheetSource::Cell>> Connections;
};

// Writes the rows to a sheet file and reads that back through a database, so that `Deserialize`
// sees content as it would come from disk. The first cell of a row is its uid. `is_complete`
// receives whether all was read without an error.
std::shared_ptr<Script> Build(const Rows& rows, bool* is_complete = nullptr) {
  std::vector<SheetSource> sheets = MakeScriptSheets();
  sheets[0].Rows = rows.Nodes;
  sheets[1].Rows = rows.Connections;
  for (SheetSource& sheet : sheets) {
    for (auto& row : sheet.Rows) row.resize(sheet.Columns.size());
  }
  ContentDatabase database(GetSchemaOf<ScriptSheetId>());
  // The file itself must be valid; the errors that the tests look for are in its cells.
  EXPECT_TRUE(database.ApplyPatch(WriteSheetFile(sheets)));
  std::shared_ptr<Script> script = Script::Create();
  const bool result = script->Deserialize(&database, "built");
  if (is_complete) *is_complete = result;
  return script;
}

TEST_F(ScriptTest, ReportsErrorsInItsContent) {
  using Texts = std::vector<std::string>;
  const std::string flow(kFlowConnection);
  struct Case {
    const char* Error;
    Rows Content;
  };
  // Ids are compared as numbers, so "7" and "07" collide. The connection that needs node 0 ends
  // after its source port: its empty target reads as 0. In the last case, the value list is left
  // empty while names and types have one entry each.
  for (const Case& c : std::vector<Case>{
           {"There is no node type \"Nothing\", used by node 1", {{{"1", "Nothing"}}, {}}},
           {"There is no node type \"Pellix.Script.Nodes.Math.FloatAdd\"",
            {{{"1", "Pellix.Script.Nodes.Math.FloatAdd"}}, {}}},
           {"Two nodes have the id 7", {{{"7", kCounter}, {"07", kCounter}}, {}}},
           {"Counter Node 1 can't have 2 ports", {{{"1", kCounter, 2}}, {}}},
           {"Split Node 1 can't have 2000000000 ports", {{{"1", kSplit, 2000000000}}, {}}},
           {"Switch String Node 1 can't have 2 ports",
            {{{"1", "Pellix.Script.Nodes.Utilities.Switches.SwitchStringNode", 2}}, {}}},
           {"A connection needs node 0", {{{"1", kCounter}}, {{"1", flow, 1, "Out"}}}},
           {"There is no connection type \"Wire\"",
            {{{"1", kCounter}}, {{"1", "Wire", 1, "Out", 1}}}},
           {"Unknown type for node input param (X,Strange,1)",
            {{{"1", kCounter, {}, {}, Texts{"X"}, Texts{"Strange"}, Texts{"1"}}}, {}}},
           {"\"1\" is no bool",
            {{{"1", kCounter, {}, {}, Texts{"X"}, Texts{"bool"}, Texts{"1"}}}, {}}},
           {"more params than values",
            {{{"1", kCounter, {}, {}, Texts{"X"}, Texts{"bool"}, {}}}, {}}},
       }) {
    SCOPED_TRACE(c.Error);
    bool is_complete = true;
    const std::shared_ptr<Script> script = Build(c.Content, &is_complete);
    EXPECT_FALSE(is_complete);
    EXPECT_TRUE(HasLogged(c.Error)) << (World.GetErrors().empty() ? "" : World.GetErrors().back());
    // The script can still be used.
    script->StartGraph(nullptr);
    // Even a script with rejected rows must survive a start and a stop.
    script->Stop(true);
  }
}

// "x" is no number, so its node is left out, while " 10" is accepted with its space. The list
// keeps the order of the rows, but the new ids don't follow it: 30 becomes 1, 20 becomes 3 and 10
// becomes 2, just as the connections mention them first.
TEST_F(ScriptTest, RenumbersItsNodesIfAConnectionFitsNoPort) {
  const std::string flow(kFlowConnection);
  const std::shared_ptr<Script> script =
      Build({{{"30", kCounter}, {"x", kCounter}, {"20", kCounter}, {" 10", kSplit}},
             {{"1", flow, 30, "Out", 10, "Trigger"},
              {"2", flow, 10, "0", 20, "Gone"},
              {"3", flow, 30, "Count", 10, "Trigger"},
              {"4", flow + "<float>", 30, "Count", 20, "Trigger"}}});
  ASSERT_EQ(script->GetNodes().size(), 3U);
  EXPECT_EQ(script->GetNodes()[0]->GetId(), 1);
  EXPECT_EQ(script->GetNodes()[1]->GetId(), 3);
  EXPECT_EQ(script->GetNodes()[2]->GetId(), 2);
  EXPECT_TRUE(HasLogged("Missing port: Gone in"));
}

// An assembly name after the comma is ignored, and arrays and lists of entities are the same type.
// A list of lists has no type, so the search gives null.
TEST_F(ScriptTest, FindsValueTypesByShortAndFullNames) {
  for (const char* name : {"float", "Single", "System.Single", "System.Single, mscorlib"}) {
    EXPECT_EQ(ValueType::Find(name), &ValueType::Of<float>()) << name;
  }
  for (const char* name : {"Pellix.Entities.Entity[]", "System.Collections.Generic.List<Entity>",
                           "System.List`1[[Pellix.Entities.Entity, Game]]"}) {
    EXPECT_EQ(ValueType::Find(name), &ValueType::Of<ListValue<Entity*>>()) << name;
  }
  EXPECT_EQ(ValueType::Find("System.IComparable"), &ValueType::Of<AnyValue>());
  EXPECT_EQ(ValueType::Find("List<List<int>>"), nullptr);
  // The name inside the brackets selects the node, with or without a namespace before the wrapper.
  // Without the wrapper the same name is unknown, as `ReportsErrorsInItsContent` checks.
  const std::string kAdd = "SimplexNodeWrapper`1[[Pellix.Script.Nodes.Math.FloatAdd, Game]]";
  EXPECT_TRUE(NodeTypes::Get().Create(kAdd));
  EXPECT_TRUE(NodeTypes::Get().Create("Pellix.Script.Nodes.Base.Simplexes." + kAdd));
}

TEST_F(ScriptTest, ConvertsValuesOrThrows) {
  // Halves go to the even neighbour: 2.5 becomes 2, but 3.5 becomes 4.
  EXPECT_EQ(ValueTraits<int32_t>::From(2.5F), 2);
  EXPECT_EQ(ValueTraits<int32_t>::From(3.5F), 4);
  EXPECT_EQ(ValueTraits<int32_t>::From(TextValue(" -7")), -7);
  EXPECT_EQ(ValueTraits<bool>::From(TextValue("TRUE")), true);
  EXPECT_EQ(ValueTraits<TextValue>::From(Vector3{1, 2.5F, -3}).Get(), "(1.0, 2.5, -3.0)");
  // 3e9 is above the largest `int32_t`, 2147483647. Such a value, like NaN, must throw, because
  // the plain cast would be undefined.
  EXPECT_THROW(ValueTraits<int32_t>::From(3e9F), ArgumentException);
  EXPECT_THROW(ValueTraits<int32_t>::From(std::nanf("")), ArgumentException);
  EXPECT_THROW(ValueTraits<float>::From(TextValue("x")), ArgumentException);
  EXPECT_FALSE(ValueType::Of<bool>().CanRead(ValueType::Of<Entity*>()));
  EXPECT_FALSE(ValueType::Of<TextValue>().CanRead(ValueType::Of<Flow>()));
}

// `CanRead` judges by type alone, so a box collider port accepts any scene object. Whether there
// is a box is known only when the value is converted, and the result is null if there is none.
TEST_F(ScriptTest, ConvertsBetweenSceneObjectsAndTheirComponents) {
  const Ref<SceneObject> object = SceneObject::Create("ball");
  object->SetPosition({1, 2, 3});
  const Ref<SphereCollider> sphere = object->Add<SphereCollider>();
  EXPECT_TRUE(ValueType::Of<Vector3>().CanRead(ValueType::Of<Ref<SphereCollider>>()));
  EXPECT_TRUE(ValueType::Of<Ref<BoxCollider>>().CanRead(ValueType::Of<Ref<SceneObject>>()));
  EXPECT_EQ(ValueTraits<Vector3>::From(sphere), object->GetPosition());
  EXPECT_EQ(ValueTraits<Ref<SceneObject>>::From(sphere), object);
  EXPECT_EQ(ValueTraits<Ref<SphereCollider>>::From(object), sphere);
  EXPECT_FALSE(ValueTraits<Ref<BoxCollider>>::From(sphere));
  Destroy(object);
  // A component whose object is destroyed converts to the zero vector, instead of throwing.
  EXPECT_EQ(ValueTraits<Vector3>::From(sphere), Vector3());
}

// `Time` is a float input fed by an int output, and is still found as a float: ports are sought by
// their own type, not by that of their source. A port without a connection gives null.
TEST_F(ScriptTest, FindsPortsByTypeAndConnectionsByPort) {
  const auto script = TestScript::Build("a: WaitNode\n Time <- b.Count\nb: CounterNode");
  const ScriptNode& wait = *script->GetNodes()[0];
  EXPECT_EQ(wait.GetFirstInputOfType(ValueType::Of<int32_t>()), nullptr);
  EXPECT_EQ(wait.GetFirstOutputOfType(ValueType::Of<AnyValue>())->GetId(), "Time Left");
  const Port& time = *wait.GetFirstInputOfType(ValueType::Of<float>());
  EXPECT_EQ(script->FindConnection(time)->Source->GetId(), "Count");
  EXPECT_EQ(script->FindConnection(*wait.FindInput("Trigger")), nullptr);
}

TEST(Blackboard, KeepsTheTypeOfAVariable) {
  Blackboard blackboard;
  // The default is used only to create the variable. The call returns a reference, so the
  // assignment stays, and the next call gives false although its default is true.
  blackboard.GetVariable("lit", true) = false;
  EXPECT_FALSE(blackboard.GetVariable("lit", true));
  EXPECT_EQ(ErrorOf([&] { blackboard.GetVariable("lit", 5); }),
            "<b>Blackboard:</b> Can't cast value '5' to blackboard variable of name 'lit' and type "
            "'bool'");
}

// Life cycle

TEST_F(ScriptTest, IsKnownToItsSimulationWhileItRuns) {
  // A reference to the live list, so each check below sees the current state.
  const std::vector<Script*>& running = Service::GetSim().GetScriptSimManager().RunningGraphs;
  std::shared_ptr<Script> script = Script::Create();
  script->StartGraph(nullptr);
  EXPECT_EQ(running, std::vector{script.get()});
  script->Pause();
  EXPECT_TRUE(running.empty());
  // Running again, so that the script is still in the list when its last owner goes.
  script->StartGraph(nullptr);
  script.reset();
  Service::GetScriptManager()->ReleaseRetired();
  EXPECT_TRUE(running.empty());
}

// `TestScript` has started the graph already. The second `Pause` and the second `Stop` add
// nothing, as the script is in that state by then. Resuming calls only the starting hook, now with
// 5, and neither the pre-start nor the started hook.
TEST_F(ScriptTest, CallsTheHooksOfItsNodes) {
  TestScript script("n: HooksNode\n In <- five.Value\nfive: IntValueNode\n = 5");
  EXPECT_EQ(script.Read("n.Hooks"), "starting0 pre5 started ");
  script->Pause();
  script->Pause();
  script->StartGraph(nullptr);
  script->Stop(true);
  script->Stop(true);
  script->Preload();
  script->Cleanup();
  EXPECT_EQ(script.Read("n.Hooks"),
            "starting0 pre5 started paused starting5 stopped preload5 cleanup ");
}

TEST_F(ScriptTest, CallsBackOnceWhenItEnds) {
  TestScript script("n: PassthroughNode");
  std::string calls;
  const auto note = [&](char name) {
    // Adds the name on success and '-' on failure, so the text shows order and result together.
    return [&calls, name](bool success) { calls += success ? name : '-'; };
  };
  script->StartGraph(nullptr, note('a'));
  // The script runs already, yet both callbacks are kept until it ends. This one restarts the
  // script from within its own end: 'b' must wait for the next end, and be called neither now nor
  // twice.
  script->StartGraph(nullptr, [&](bool) { script->StartGraph(nullptr, note('b')); });
  script->Stop(true);
  EXPECT_EQ(calls, "a");
  EXPECT_TRUE(script->IsRunning());
  script->Stop(false);
  EXPECT_EQ(calls, "a-");
}

TEST_F(ScriptTest, CanPauseItselfDuringItsStart) {
  TestScript script("start: OnEnabledEventNode\n Enabled -> act.Trigger\nact: ActNode");
  // Ends the run that `TestScript` began, so that the next start is a fresh one and sends
  // `Enabled` with the new action in place.
  script->Stop(true);
  ActNode::Action = [&] { script->Pause(); };
  script->StartGraph(nullptr);
  EXPECT_TRUE(script->IsPaused());
  // Resuming must not send `Enabled` again, or the action would pause the script once more.
  script->StartGraph(nullptr);
  EXPECT_TRUE(script->IsRunning());
}

TEST_F(ScriptTest, CancelsEachNodeOfALoopOnce) {
  TestScript script(R"(
a: HooksNode
  Out -> b.Trigger
b: HooksNode
  Out -> c.Trigger
c: HooksNode
  Out -> a.Trigger
)");
  // The walk goes from a to b and c and comes back to a, where it must end. The first node is
  // cancelled too, since the loop makes it depend on itself.
  script->GetNodes()[0]->CancelDependents(true);
  for (const char* node : {"a.Hooks", "b.Hooks", "c.Hooks"}) {
    EXPECT_EQ(script.Read(node), "starting0 pre0 started cancel ");
  }
}

TEST_F(ScriptTest, CancelsANodeOnceForEachPathToIt) {
  // Static, since the member functions of a local class can't use the automatic variables around
  // it.
  static std::string order;
  struct CancelledNode final : ScriptNode {
    void OnCancel(bool) override { order += std::to_string(GetId()); }
    void Pass(Flow) {}
    ScriptInput<&CancelledNode::Pass> In{this, "In"};
    ScriptOutput Left{this, "Left"}, Right{this, "Right"};
  };
  const auto script = Script::Create();
  const auto add = [&](int id) {
    return &static_cast<CancelledNode&>(script->AddNode(std::make_unique<CancelledNode>(), id));
  };
  CancelledNode *top = add(1), *left = add(2), *right = add(3), *bottom = add(4);
  script->Connect(&top->Left, &left->In);
  script->Connect(&top->Right, &right->In);
  script->Connect(&left->Left, &bottom->In);
  script->Connect(&right->Left, &bottom->In);
  top->CancelDependents(true);
  // The nodes form a diamond, and what depends on a node is cancelled before the node itself: 4
  // and 2 by the left path, then 4 and 3 by the right one. Node 1 is only the starting point, and
  // no path leads back to it.
  EXPECT_EQ(std::exchange(order, {}), "4243");
}

TEST_F(ScriptTest, PortsPassRecordsAndListsWithoutCopyingThem) {
  TestScript script(R"(
pack: Pack
  Weight = 7
weigh: Weigh
  Parcel <- pack.Value
list: IntListRegisterNode
turn: Turn
  List <- list.List
)");
  EXPECT_EQ(script.Read("weigh.Value"), "7");
  const auto numbers = ListValue<int32_t>::Create();
  *numbers = {1, 2, 3};
  script.Set("list.Input", numbers);
  script.Fire("list.Save");
  script.Fire("turn.Trigger");
  // Turn moves the item at index 2 to the front, {3, 1, 2}, and cuts the list to two items. The
  // test sees this in its own list, so the register and the ports passed the same object on.
  EXPECT_EQ(*numbers, (std::vector{3, 1}));
  // A record doesn't fit a list port, which already shows when the graph is built.
  EXPECT_THROW(TestScript("p: Pack\nt: Turn\n List <- p.Value"), Exception);
}

TEST_F(ScriptTest, FunctionNodesCanHaveBranchesAndSeveralResultsAndPreloadAssets) {
  TestScript script("h: Halves\n Of = 1, 2\nown: IsOwn", &World.AddBody({}));
  // The outputs X and Y give "1" and "2", joined to "12".
  EXPECT_EQ(script.Read("h.X") + script.Read("h.Y"), "12");
  // `Who` is unset, hence null, and differs from the body that owns the script.
  EXPECT_EQ(script.Fire("own.Trigger"), "own.No");
  script.Set("own.Who", script->GetEntity());
  EXPECT_EQ(script.Fire("own.Trigger"), "own.Yes");

  constexpr const char* kShow = "show: Show\n Id = bell";
  TestScript::Build(kShow)->Preload();
  EXPECT_EQ(std::exchange(preloaded, {}), "bell");
  // The world's simulation is the client's, and it must be left before the server's can be
  // entered. The client's is entered again at the end, for the fixture's teardown.
  Service::LeaveSim();
  {
    const SimScope server(true);
    TestScript::Build(kShow)->Preload();
    EXPECT_EQ(preloaded, "");
    // The function would throw if it were called. On the server it is skipped, as is its
    // preloading, but the flow still goes on at `Then`.
    EXPECT_EQ(TestScript(kShow).Fire("show.Trigger"), "show.Then");
  }
  Service::EnterSim(false);
}

// Only the 2 is added. The -1 throws inside the node, which is logged and doesn't reach the
// caller. The 3 comes when the script has lost its owner but may not be released yet, and the 4
// after its release; both do nothing.
TEST_F(ScriptTest, ALateCallbackReachesOnlyAScriptThatStillHasAnOwner) {
  LateNode::Sum = 0;
  {
    const TestScript script("n: LateNode");
    LateNode::Callback(2);
    LateNode::Callback(-1);
    EXPECT_TRUE(HasLogged("'late'"));
  }
  LateNode::Callback(3);
  Service::GetScriptManager()->ReleaseRetired();
  LateNode::Callback(4);
  EXPECT_EQ(LateNode::Sum, 2);
}

TEST_F(ScriptTest, NoFlowRunsWhileTheEntityIsDestroyed) {
  Entity& body = World.AddBody({});
  auto& scripts = body.Attach<ScriptComponent>();
  const auto script =
      TestScript::Build("end: OnDisabledEventNode\n Disabled -> a.Trigger\na: ActNode");
  scripts.AddScript("key", script, false);
  scripts.StartScript("key");
  // Destroying the entity ends its script, which would normally send `Disabled` to the node. Any
  // such flow fails the test.
  ActNode::Action = [] { ADD_FAILURE(); };
  World.Destroy(body);
  EXPECT_FALSE(script->IsRunning());
}

// Faults

TEST_F(ScriptTest, ContinuesAfterAFaultyNode) {
  TestScript script(R"(
split: SplitNode(2)
  0 -> bad.Trigger
bad: FaultyNode
read: IntRegisterNode
  Input <- bad.Value
)");
  EXPECT_TRUE(HasLogged("'Faulty Node' in script test - 'start'"));
  // The first output leads to the node that throws. The split still goes on to its second output,
  // so the error ends one path and not the whole flow.
  EXPECT_EQ(script.Fire("split.Trigger"), "split.1");
  EXPECT_TRUE(HasLogged("'Faulty Node' in script test - 'flow'"));
  script.Fire("read.Save");
  // A value that can't be computed counts as the default of its type, here 0.
  EXPECT_EQ(script.Read("read.Value"), "0");
  EXPECT_TRUE(HasLogged("'Faulty Node' in script test - 'value'"));
  EXPECT_TRUE(script->IsRunning());
}

/// These graphs branch: ending one path isn't enough, the script must stop.
TEST_F(ScriptTest, StopsWhenItCallsItselfEndlessly) {
  // Each of the 40 stages splits the flow in two and merges it again, which doubles the number of
  // paths: 2^40 at the end, though no path is deep.
  std::string wide;  // No loop, but an exponential number of paths.
  for (int i = 0; i < 40; i++) {
    wide += Format("a{0}: SplitNode(2)\n 0 -> b{0}.0\n 1 -> b{0}.1\nb{0}: ORMergeNode\n", i);
    if (i < 39) wide += Format(" Out -> a{0}.Trigger\n", i + 1);
  }
  struct Case {
    std::string Text;
    std::function<void(TestScript&)> Begin;
  };
  // The first graph loops by flow, the second by values that need each other, and the third is the
  // wide one. In each, every level starts two more calls, so a limit on depth alone would leave
  // far too many paths to walk.
  for (const Case& c : {
           Case{"a: SplitNode(2)\n 0 -> b.0\n 1 -> b.1\nb: ORMergeNode\n Out -> a.Trigger",
                [](TestScript& script) { script.Fire("a.Trigger"); }},
           Case{"a: IntegerAdd\n A <- b.Value\n B <- b.Value\n"
                "b: IntegerAdd\n A <- a.Value\n B <- a.Value",
                [](TestScript& script) { script.Read("a.Value"); }},
           Case{wide, [](TestScript& script) { script.Fire("a0.Trigger"); }},
       }) {
    // Waits in the same simulation, to show that stopping the endless script leaves others alone.
    TestScript other("n: WaitNode\n Time = 0.1");
    other.Fire("n.Trigger");
    TestScript script(c.Text);
    c.Begin(script);
    EXPECT_TRUE(HasLogged("infinite recursion in script: test, at node"));
    World.Step(2);
    EXPECT_FALSE(script->HasStarted());
    EXPECT_EQ(other.TakeFired(), "n.End");
  }
}

/// `starter` triggers the endless script, which sends events to `listener`.
TEST_F(ScriptTest, OnlyTheEndlessScriptIsStopped) {
  // The faulty script begins by an event instead of being fired directly, so that it runs within
  // the flow of another script.
  const std::string begin = "go: OnScriptEventNode\n Event = go\n Received -> a0.Trigger\n";
  std::string wide = begin;
  // Both outputs lead to the same next node, so the last node would be reached 2^40 times, sending
  // "ping" each time.
  for (int i = 0; i < 40; i++) {
    wide += Format("a{0}: SplitNode(2)\n 0 -> a{1}.Trigger\n 1 -> a{1}.Trigger\n", i, i + 1);
  }
  wide += "a40: SendScriptEventNode\n Event = ping";
  // Sends "ping" in a plain loop, so here the depth grows without end instead of the number of
  // paths.
  const std::string deep = begin +
                           "a0: SendScriptEventNode\n Event = ping\n Out -> b.In\n"
                           "b: PassthroughNode\n Out -> a0.Trigger";
  for (const std::string& text : {deep, wide}) {
    TestScript starter("n: SendScriptEventNode\n Event = go");
    TestScript listener(R"(
ping: OnScriptEventNode
  Event = ping
  Received -> a.Trigger
a: CounterNode
  Out -> b.Trigger
b: CounterNode
  Out -> c.Save
c: IntRegisterNode
)");
    const std::shared_ptr<Script> faulty = TestScript::Build(text);
    faulty->StartGraph(nullptr);
    // Three scripts are nested here: the starter's flow calls the endless one, whose events call
    // the listener. The limit may be hit while the listener's nodes run, but the blame must fall
    // on the script in the middle. The starter then continues to its own output.
    EXPECT_EQ(starter.Fire("n.Trigger"), "n.Out");
    World.Step();
    EXPECT_FALSE(faulty->HasStarted());
    EXPECT_TRUE(starter->IsRunning());
    EXPECT_TRUE(listener->IsRunning());
  }
}

// A long chain without a loop is legal, and must not be mistaken for endless recursion. It bounds
// from below how low the limit on depth may be set.
TEST_F(ScriptTest, SupportsFlowsThrough990Nodes) {
  std::string flows;
  for (int i = 0; i < 990; i++) {
    flows += Format("n{0}: PassthroughNode\n", i);
    if (i + 1 < 990) flows += Format(" Out -> n{0}.In\n", i + 1);
  }
  TestScript script(flows);
  EXPECT_EQ(script.Fire("n0.In"), "n989.Out");
}

/// The script has no owner any more while its flow continues.
TEST_F(ScriptTest, MayDestroyItsOwnEntity) {
  Entity& entity = World.AddBody({});
  auto& scripts = entity.Attach<ScriptComponent>();
  scripts.AddScript(ScriptId::GENERAL, TestScript::Build(R"(
event: OnScriptEventNode
  Event = go
  Received -> split.Trigger
split: SplitNode(2)
  0 -> first.Trigger
  1 -> second.Trigger
first: ActNode
second: ActNode
)"),
                    false);
  scripts.StartScript(ScriptId::GENERAL);
  int calls = 0;
  // The first node destroys the entity while the split has yet to call its second output.
  ActNode::Action = [&] {
    calls++;
    Service::GetAssetManager().DestroyEntity(entity);
  };
  Service::GetSim().GetScriptEventManager().SendEvent("go");
  Service::GetSim().GetScriptEventManager().SendEvent("go");
  // The flow must not reach the second node after that, nor may the second event reach the script.
  // Either would raise the count.
  EXPECT_EQ(calls, 1);
  // The script had to stay in memory until its flow had returned; from here on it can be freed.
  Service::GetScriptManager()->ReleaseRetired();
}

// Scripts of entities

class ScriptSystemTest : public ScriptTest {
 protected:
  ScriptSystemTest() {
    // Replaces the world's own system, which already starts scripts.
    SimSystemManager& systems = Service::GetSim().GetSimSystems();
    systems.RemoveSimSystem(*systems.GetSimSystem(SystemId::ScriptSim));
    systems.AddSimSystem(system_);
    // The members are initialised before this body runs, so the entity already has its component
    // when the system gets it.
    system_.AddEntity(entity_);
  }
  // The system is destroyed before the world, which belongs to the base class, so the world's
  // simulation must have let go of it by then.
  ~ScriptSystemTest() override {
    system_.RemoveEntity(entity_);
    Service::GetSim().GetSimSystems().RemoveSimSystem(system_);
  }

  // The caller shares the script with the component, and can still ask for its state after it was
  // removed.
  std::shared_ptr<Script> Add(std::string_view key, bool should_start) {
    const std::shared_ptr<Script> script = Script::Create();
    script->AddNode(NodeTypes::Get().Create("Test.ActNode"), 1);
    scripts_.AddScript(key, script, should_start);
    return script;
  }

  ScriptSimSystem system_;
  Entity& entity_ = World.AddBody({});
  // Must be declared after `entity_`, since members are initialised in the order of their
  // declaration.
  ScriptComponent& scripts_ = entity_.Attach<ScriptComponent>();
};

// Three steps pass without a start, then a single one is enough. A key can be used only once until
// its script is removed, and removing it also ends the run.
TEST_F(ScriptSystemTest, KeepsScriptsQueuedUntilStartScriptsIsCalled) {
  const std::shared_ptr<Script> script = Add("a", true);
  World.Step(3);
  EXPECT_FALSE(script->HasStarted());
  system_.StartScripts();
  World.Step();
  EXPECT_TRUE(script->IsRunning());
  EXPECT_THROW(Add("a", true), ArgumentException);
  scripts_.RemoveScript("a");
  EXPECT_FALSE(script->HasStarted());
  EXPECT_FALSE(scripts_.HasLoaded("a"));
}

// The ability event concerns the same entity but another key, so it leaves the weapon script idle.
// The shot starts the script within the call, without a step of the world.
TEST_F(ScriptSystemTest, StartsTheWeaponScriptWhenAShotIsFired) {
  const std::shared_ptr<Script> script = Add(ScriptId::WEAPON, false);
  Service::GetSim().GetEventManager().SendEvent(EventId::AbilityActivated, &entity_);
  EXPECT_FALSE(script->IsRunning());
  Service::GetSim().GetEventManager().SendEvent(EventId::WeaponShotFired, &entity_);
  EXPECT_TRUE(script->IsRunning());
}

TEST_F(ScriptSystemTest, SendsABuffsEventToItsOwnScriptOnly) {
  TestScript script("n: OnBuffNode");
  // The component becomes a second owner, next to `TestScript`.
  scripts_.AddScript("buff", script->shared_from_this(), false);
  // Right key but wrong event, then right event but unknown key: neither fires the node, and the
  // unknown key is no error.
  scripts_.SendInternalScriptEvent("buff", InternalScriptEventId::BuffProcced);
  scripts_.SendInternalScriptEvent("none", InternalScriptEventId::BuffApplied);
  EXPECT_EQ(script.TakeFired(), "");
  scripts_.SendInternalScriptEvent("buff", InternalScriptEventId::BuffApplied);
  EXPECT_EQ(script.TakeFired(), "n.Received");
}

// Allocations

TEST_F(ScriptTest, AllocatesNothingWhileItRuns) {
  // The graph keeps itself busy: `End` leads back to the wait, whose time is computed as 0.1 +
  // 0.1. Each update counts, walks a list, sends an event and formats a log text. The event's name
  // is long, so that copying it would need an allocation and be noticed.
  TestScript script(R"(
start: OnEnabledEventNode
  Enabled -> wait.Trigger
wait: WaitNode
  Time <- sum.Value
  Tick Duration = 0.05
  Start -> save.Save
  Update -> count.Trigger
  End -> again.In
sum: FloatAdd
  A = 0.1
  B = 0.1
save: FloatRegisterNode
  Input <- count.Count
again: PassthroughNode
  Out -> wait.Trigger
count: CounterNode
  Out -> each.Trigger
each: IterateOverStringsNode
  Elements <- texts.list
  Out -> send.Trigger
  OnFinish -> end.Save
texts: StringListValueNode
  Value 1 = an event whose name is too long for a small string
send: SendScriptEventNode
  Event <- each.Element
  Out -> end.Save
hear: OnScriptEventNode
  Event = an event whose name is too long for a small string
  Received -> log.Trigger
log: LogFormatStringNode
  Object 1 <- team.Team
  Out -> end.Save
team: GetCharacterTeamNode
end: BoolRegisterNode
)");
  // Lets everything that grows on first use reach its size before the counting begins.
  World.Step(50);
  const AllocationCounter allocations;
  World.Step(50);
  EXPECT_EQ(allocations.GetCount(), 0);
  // One count for each of the 100 steps, so the graph really was at work while allocations were
  // counted.
  EXPECT_EQ(script.Read("count.Count"), "100");
}

// Functions as nodes

TEST_F(ScriptTest, TriggeredFunctionsKeepTheirResult) {
  TestScript script("twice: Twice\n A = 4\nsum: Sum\n A = 1\n B = 2\nclone: Clone",
                    &World.AddBody({}));
  // Before its first trigger the node has no result and gives 0. The trigger computes 2 * 4 = 8,
  // and changing A to 5 doesn't alter that until the node is triggered again.
  EXPECT_EQ(script.Read("twice.Value"), "0");
  EXPECT_EQ(script.Fire("twice.Trigger"), "twice.Out");
  script.Set("twice.A", 5);
  EXPECT_EQ(script.Read("twice.Value"), "8");
  EXPECT_EQ(script.Fire("sum.Trigger"), "sum. Out");
  EXPECT_EQ(script.Fire("clone.Trigger"), "clone.Out");
  EXPECT_NE(script.Read("clone.Entity"), "");
}

// `Who` is left unset and then stands for the script's own entity, while an unset `Other` is null.
// They are equal only once the test sets `Other` to that entity.
TEST_F(ScriptTest, FunctionsCanTakeTheScriptsOwnEntity) {
  Entity& self = World.AddBody({});
  TestScript script("n: IsSelf", &self);
  EXPECT_EQ(script.Read("n.Is"), "False");
  script.Set("n.Other", &self);
  EXPECT_EQ(script.Read("n.Is"), "True");
}

}  // namespace
}  // namespace Vantor
