/*
 * Builds small scripts from text, fires their inputs, and compares the outputs that fire and the
 * values that can be read with expected text. Ports are addressed as "node.port", and the node
 * under test is usually called `n`. Each test creates its TestFramework or TestWorld before its
 * TestScript, so the script is destroyed first. Tests that depend on time, entities or script
 * events use a TestWorld, whose steps move the timers on. State stays in a script between calls,
 * so the order of the calls in a test is part of what it checks.
 */
#include <gtest/gtest.h>

#include <array>

#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/utils/sim_rand.h"
#include "entities/entity_asset_manager.h"
#include "platform/system/console.h"
#include "script/script_event_manager.h"
#include "testing/test_script.h"
#include "testing/test_world.h"
#include "ui/framework/degenerate_elements.h"
#include "ui/framework/element.h"

namespace Vantor {
namespace {

/// An input, and the outputs that fire in response.
struct Step {
  // Port name without the "n." that ExpectSteps puts in front.
  const char* Input;
  // Full port names in the order of firing, joined by ", ", or empty if nothing is to fire.
  const char* Fired;
};

// All steps run on the same script, so what one step leaves behind decides the next: a second
// "Trigger" of DoOnceNode gives nothing until "Reset" has come. The input is added to a failure's
// message because the steps share one line of code.
void ExpectSteps(TestScript& script, const std::vector<Step>& steps) {
  for (const Step& step : steps) {
    EXPECT_EQ(script.Fire("n." + std::string(step.Input)), step.Fired) << step.Input;
  }
}

// The ANDMergeNode case shows when a merge counts: a repeated "0" adds nothing, "2" completes the
// set and fires, and then all three inputs are needed again, in any order. MultiToggleNode wraps
// around, as "-" from output 0 leads to 3 and "+" leads back to 0. SwitchIntNode fires nothing for
// an index without an output, here 4 and -1. SwitchStringNode ignores case and the space after a
// name, and fires each output that matches, so RED gives 0 and 2.
TEST(FlowNodes, ChooseOutputsByTheirInputsAndState) {
  const TestFramework framework;
  struct Case {
    const char* Node;
    std::vector<Step> Steps;
  };
  for (const Case& c : std::vector<Case>{
           {"PassthroughNode", {{"In", "n.Out"}, {"In", "n.Out"}}},
           {"DoOnceNode",
            {{"Trigger", "n.Out"}, {"Trigger", ""}, {"Reset", ""}, {"Trigger", "n.Out"}}},
           {"FlipFlopNode", {{"Trigger", "n.Flip"}, {"Trigger", "n.Flop"}, {"Trigger", "n.Flip"}}},
           {"SequenceNode(2)", {{"Trigger", "n.0"}, {"Trigger", "n.1"}, {"Trigger", "n.0"}}},
           {"SequenceNode", {{"Trigger", "n.0"}, {"Reset", ""}, {"Trigger", "n.0"}}},
           {"SplitNode(3)", {{"Trigger", "n.0, n.1, n.2"}}},
           {"EntityComparisonNode", {{"Trigger", "n.=="}}},
           {"EntityExistsFlowNode", {{"Trigger", "n.Entity Does Not Exist"}}},
           {"SwitchBoolNode\n Condition = true", {{"Trigger", "n.True"}}},
           {"SwitchIntNode\n Index = 3", {{"Trigger", "n.3"}}},
           {"SwitchIntNode\n Index = 4", {{"Trigger", ""}}},
           {"SwitchIntNode\n Index = -1", {{"Trigger", ""}}},
           {"SwitchStringNode(Red, blue, red )\n Value = RED", {{"Trigger", "n.0, n.2"}}},
           {"SwitchStringNode(Red, )", {{"Trigger", "n.1"}}},
           {"ANDMergeNode(3)",
            {{"0", ""},
             {"0", ""},
             {"1", ""},
             {"2", "n.Out"},
             {"2", ""},
             {"1", ""},
             {"0", "n.Out"}}},
           {"ORMergeNode", {{"0", "n.Out"}, {"1", "n.Out"}}},
           {"ToggleNode", {{"Trigger", "n.On"}, {"Toggle", ""}, {"Trigger", "n.Off"}}},
           {"MultiToggleNode",
            {{"Trigger", "n.0"}, {"-", "n.3"}, {"+", "n.0"}, {"+", "n.1"}, {"Trigger", "n.1"}}},
           {"RandomPortNode(1)", {{"Trigger", "n.0"}}},
           {"TimerBaseNode\n Time = 1", {{"Trigger", ""}}},
           {"LogFormatStringNode(2)", {{"Trigger", "n.Out"}}},
           {"LogTextNode", {{"Trigger", "n.Out"}}},
           {"LogEntityNode", {{"Trigger", "n.Out"}}},
       }) {
    SCOPED_TRACE(c.Node);
    // A new script for each case keeps the state of one node from reaching the next case.
    TestScript script("n: " + std::string(c.Node));
    ExpectSteps(script, c.Steps);
  }
}

// A case can fire two outputs, with "!=" ahead of "<" or ">". Null equals null and differs from 1,
// but has no order relative to it. The number 1 and the text "1" fire nothing at all, not even
// "!=". NaN is ordered below 1.
TEST(FlowNodes, CompareOnlyValuesOfTheSameType) {
  const TestFramework framework;
  struct Case {
    AnyValue A;
    AnyValue B;
    const char* Fired;
  };
  for (const Case& c : std::vector<Case>{
           {3, 5, "n.!=, n.<"},
           {5, 5, "n.=="},
           {2.5F, 1.0F, "n.!=, n.>"},
           {TextValue("a"), TextValue("b"), "n.!=, n.<"},
           {std::nanf(""), 1.0F, "n.!=, n.<"},
           {{}, {}, "n.=="},
           {1, {}, "n.!="},
           {1, TextValue("1"), ""},
       }) {
    SCOPED_TRACE(c.A.ToText() + " and " + c.B.ToText());
    TestScript script("n: SwitchComparisonNode");
    // The inputs are set as values, not written into the script's text, so that 1 and the text "1"
    // keep their different types.
    script.Set("n.A", c.A);
    script.Set("n.B", c.B);
    EXPECT_EQ(script.Fire("n.Trigger"), c.Fired);
  }
}

TEST(FlowNodes, StopComparingWhenAnOutputEndsTheirScript) {
  const TestFramework framework;
  // Both inputs are 1, so "==" fires and runs `end`, which stops the script while the comparison
  // node is still handling its trigger. Input A is linked to `one`, a node of the script that has
  // just stopped.
  TestScript script(
      "n: SwitchComparisonNode\n A <- one.Value\n B = 1\n == -> end.Finish\n"
      "one: IntValueNode\n = 1\nend: FinishNode");
  script.Fire("n.Trigger");
  EXPECT_FALSE(script->HasStarted());
  // Stopping in the middle of the comparison must not leave an error behind either.
  EXPECT_TRUE(framework.GetErrors().empty());
}

TEST(FlowNodes, CanStopTheirScriptInTheMiddleOfAFlow) {
  const TestFramework framework;
  TestScript script(R"(
split: SplitNode(2)
  0 -> finish.Finish
finish: FinishNode
  Success = true
)");
  bool success = false;
  // The script already runs once it is constructed, so it has to stop before it can start again
  // with a callback for its result.
  script->Stop(false);
  script->StartGraph(nullptr, [&](bool result) { success = result; });
  // Outputs that have a link are not listed, so "split.0" would not show here in any case. The
  // empty text proves that "split.1" stayed silent after output 0 had finished the script.
  EXPECT_EQ(script.Fire("split.Trigger"), "");
  EXPECT_TRUE(success);
  EXPECT_FALSE(script->HasStarted());
}

TEST(ValueNodes, ComputeTheirValueFromTheirInputs) {
  const TestFramework framework;
  struct Case {
    const char* Node;
    const char* Value;
  };
  // The least 32-bit integer, which is where 2147483647 + 1 wraps to. Its negation does not fit
  // into 32 bits and wraps back to itself.
  constexpr const char* kLeast = "-2147483648";
  for (const Case& c : std::vector<Case>{
           {"IsNotNull", "False"},
           {"IsNotNull\n Obj = x", "True"},
           {"AnyEqual\n A = x\n B = x", "True"},
           {"AnyNotEqual\n A = x", "True"},
           {"AnyGreaterThan\n A = b\n B = a", "True"},
           {"AnyGreaterEqualThan\n A = a\n B = a", "True"},
           {"AnyGreaterThan\n A = 10\n B = 9", "True"},
           {"AnyLessThan\n A = b\n B = a", "False"},
           {"AnyLessEqualThan\n A = a\n B = b", "True"},
           {"AND\n A = true", "False"},
           {"OR\n A = true", "True"},
           {"XOR\n A = true\n B = true", "False"},
           {"NOT", "True"},
           {"BooleanEqual", "True"},
           {"BooleanNotEqual\n B = true", "True"},
           {"FloatAdd\n A = 1.5\n B = 2", "3.5"},
           {"FloatSubtract\n A = 1.5\n B = 2", "-0.5"},
           {"FloatMultiply\n A = 1.5\n B = 2", "3"},
           {"FloatDivide\n A = 3\n B = 2", "1.5"},
           {"FloatModulo\n Value = -7.5\n Mod = 2", "-1.5"},
           {"FloatMin\n A = 1\n B = 2", "1"},
           {"FloatMax\n A = 1\n B = 2", "2"},
           {"FloatInvert\n Value = 2", "-2"},
           {"FloatLerp\n End = 10\n Pct = 0.25", "2.5"},
           {"FloatLerp\n End = 10\n Pct = 1.5", "10"},
           {"FloatEqual\n A = 1\n B = 1", "True"},
           {"FloatNotEqual\n A = 1\n B = 1", "False"},
           {"FloatGreaterThan\n A = 1\n B = 1", "False"},
           {"FloatGreaterEqualThan\n A = 1\n B = 1", "True"},
           {"FloatLessThan\n A = 1\n B = 1", "False"},
           {"FloatLessEqualThan\n A = 1\n B = 1", "True"},
           {"IntegerAdd\n A = 2147483647\n B = 1", kLeast},
           {"IntegerSubtract\n A = 1\n B = 3", "-2"},
           {"IntegerMultiply\n A = 3\n B = -2", "-6"},
           {"IntegerDivide\n A = -7\n B = 2", "-3"},
           {"IntegerDivide\n A = 7", "0"},
           {"IntegerDivide\n A = -2147483648\n B = -1", kLeast},
           {"IntegerModulo\n Value = -7\n Mod = 3", "-1"},
           {"IntegerModulo\n Value = 7", "0"},
           {"IntegerModulo\n Value = -2147483648\n Mod = -1", "0"},
           {"IntegerMin\n A = 1\n B = 2", "1"},
           {"IntegerMax\n A = 1\n B = 2", "2"},
           {"IntegerInvert\n Value = -2147483648", kLeast},
           {"IntegerEqual\n A = 1", "False"},
           {"IntegerNotEqual\n A = 1", "True"},
           {"IntegerGreaterThan\n A = 1", "True"},
           {"IntegerGreaterEqualThan", "True"},
           {"IntegerLessThan\n A = 1", "False"},
           {"IntegerLessEqualThan", "True"},
           {"Vector3Add\n A = 1,2,3\n B = 1,1,1", "(2.0, 3.0, 4.0)"},
           {"Vector3Subtract\n A = 1,2,3\n B = 1,1,1", "(0.0, 1.0, 2.0)"},
           {"Vector3RotatedBy\n Direction = 0,0,2\n Euler Angles = 0,90,0", "(2.0, 0.0, 0.0)"},
           {"Vector3Multiply\n A = 1,2,3\n B = 2", "(2.0, 4.0, 6.0)"},
           {"Vector3Normalize\n A = 3,0,4", "(0.6, 0.0, 0.8)"},
           {"Vector3EulerToDirection\n Euler Angles = 0,90,0", "(1.0, 0.0, 0.0)"},
           {"Vector3Angle\n Rotation = 10,270,5", "270"},
           {"Vector3AngleBetween\n V1 = 1,0,0\n V2 = -2,0,0", "180"},
           {"Vector3Dot\n A = 1,2,3\n B = 1,1,1", "6"},
           {"Vector3Distance\n Origin = 1,0,0\n Destination = 1,3,4", "5"},
           {"Vector3Lerp\n Destination = 2,4,6\n Pct = 0.5", "(1.0, 2.0, 3.0)"},
           {"Vector3Equal\n B = 0.000005,0,0", "True"},
           {"Vector3NotEqual\n B = 0.00002,0,0", "True"},
           {"BoolValueNode", "False"},
           {"IntValueNode\n = 5", "5"},
           {"FloatValueNode\n = 0.1", "0.1"},
           {"StringValueNode\n = text", "text"},
           {"VectorValueNode\n = 1,2,3", "(1.0, 2.0, 3.0)"},
           {"VectorValueFromFloatsNode\n Y = 2", "(0.0, 2.0, 0.0)"},
           {"Vector3ArcLerpNode\n Destination = 10,0,0\n Relative Apex Height = 2\n Pct = 0.5",
            "(5.0, 2.0, 0.0)"},
           {"Vector3ArcLerpNode\n Destination = 10,0,0\n Relative Apex Height = 2\n Pct = 1.7",
            "(10.0, 0.0, 0.0)"},
           {"Vector3ArcLerpNode\n Origin = 0,9,0\n Relative Apex Height = 2\n Pct = 1",
            "(0.0, 0.0, 0.0)"},
           {"Vector3ArcLerpNode\n Relative Apex Height = 2\n Pct = 0.5", "(0.0, 0.0, 0.0)"},
           {"Vector3ArcLerpNode\n Destination = 1,0,0\n Relative Apex Height = 1e30",
            "(0.0, 0.0, 0.0)"},
           {"RandomIntValueNode\n Min = 5\n Max = 2", "2"},
           {"RandomIntValueNode\n Max = 1", "0"},
           {"RandomFloatValueNode\n Min = 0.001\n Max = 0.009", "0"},
       }) {
    TestScript script("n: " + std::string(c.Node));
    EXPECT_EQ(script.Read("n.Value"), c.Value) << c.Node;
  }
}

TEST(ValueNodes, AChangedEaseMethodAppliesOnlyAfterAStop) {
  const TestFramework framework;
  TestScript script("n: FloatEaseNode\n Ease Method = Linear\n Start Value = 10\n End Value = 5");
  script.Set("n.Pct", 2.0F);
  // "End Value" acts as the change and not as the target, and Pct is not limited to 1: 10 + 5 * 2
  // = 20.
  EXPECT_EQ(script.Read("n.Eased Value"), "20");
  script.Set("n.Ease Method", TextValue("linear"));
  // The node still eases with the method it has already looked up, so the new name has no effect
  // yet.
  EXPECT_EQ(script.Read("n.Eased Value"), "20");
  script->Stop(true);
  // After the stop the name is looked up again. It is case-sensitive, so "linear" is refused where
  // "Linear" was accepted.
  EXPECT_THROW(script.Read("n.Eased Value"), ArgumentException);
}

TEST(ValueNodes, GiveThePositionOfTheScriptsEntity) {
  TestWorld world;
  Entity& body = world.AddBody({1, 2, 3});
  // No entity is linked to `n`, so it takes the one that the script was given, here `body`.
  TestScript script(
      "n: EntityTransformNode\nself: SelfNode\nv: VectorMembersNode\n Vector <- n.Position", &body);
  EXPECT_EQ(script.Read("n.Position"), "(1.0, 2.0, 3.0)");
  EXPECT_EQ(script.Read("v.z"), "3");
  EXPECT_EQ(script.Read("self.Entity"), "Pellix.Entities.Entity");
  Service::GetAssetManager().DestroyEntity(body);
  // Once the entity is destroyed, the position reads as zero instead of failing.
  EXPECT_EQ(script.Read("n.Position"), "(0.0, 0.0, 0.0)");
}

TEST(ValueNodes, UseTheRandomGeneratorOfTheirScript) {
  const TestFramework framework;
  TestScript script("n: RandomIntValueNode\n Max = 1000000");
  const auto own = std::make_shared<SimRand>();
  // Copied before the script draws any number, so both generators are in the same state and give
  // the same sequence.
  SimRand same = *own;
  script->SetLaunchParameters({own, {}});
  for (int i = 0; i < 3; i++) {
    // Each read draws one new number from the script's generator, in step with the copy. An extra
    // read of "n.Value" in this loop would put the two out of step.
    EXPECT_EQ(script.Read("n.Value"), std::to_string(same.Range(0, 1000000)));
  }
}

TEST(ValueNodes, RegistersTakeTheirInputOnlyWhenSaveIsTriggered) {
  const TestFramework framework;
  for (const auto& [type, text, value] : std::initializer_list<std::array<const char*, 3>>{
           {"Bool", "true", "True"},
           {"Int", "5", "5"},
           {"Float", "1.5", "1.5"},
           {"String", "salt", "salt"},
           {"Vector", "1, 2, 3", "(1.0, 2.0, 3.0)"}}) {
    TestScript script(Format("n: {0}RegisterNode\n Input = {1}", type, text));
    // Before the first save a register holds the default of its type, so each value in the table
    // must differ from that default. This is why the Bool case uses true.
    EXPECT_NE(script.Read("n.Value"), value);
    script.Fire("n.Save");
    EXPECT_EQ(script.Read("n.Value"), value);
  }
}

TEST(ListNodes, StoreAndIterateLists) {
  const TestFramework framework;
  // "Value 2" is left out and becomes 0, which is the element that breaks the iteration: output 0
  // of `compare` leads back to "visit.Break". The switch has 8 outputs so that the last element,
  // 7, would show as "compare.7" if it were visited.
  TestScript script(R"(
three: IntListValueNode(3)
  Value 1 = 5
  Value 3 = 7
kept: IntListRegisterNode
  Input <- three.list
visit: IterateOverIntsNode
  Elements <- kept.List
  Out -> compare.Trigger
compare: SwitchIntNode(8)
  Index <- visit.Element
  0 -> visit.Break
sum: IntRegisterNode
  Input <- visit.Element
)");
  EXPECT_EQ(script.Read("kept.List"), "[]");
  // The register is still empty, so no element is visited, but the end is reported all the same.
  EXPECT_EQ(script.Fire("visit.Trigger"), "visit.OnFinish");
  script.Fire("kept.Save");
  script.Set("three.Value 1", 6);
  EXPECT_EQ(script.Read("three.list"), "[6, 0, 7]");
  // The saved list is not touched when its source changes or is read again.
  EXPECT_EQ(script.Read("kept.List"), "[5, 0, 7]");
  // The elements are 5, 0 and 7. The first fires "compare.5", the second breaks, and 7 is skipped.
  // "OnFinish" also fires after a break.
  EXPECT_EQ(script.Fire("visit.Trigger"), "compare.5, visit.OnFinish");
  EXPECT_EQ(script.Read("sum.Value"), "0");
  script.Fire("sum.Save");
  // The element stays at the last one visited, the 0 that caused the break, and not at 7.
  EXPECT_EQ(script.Read("sum.Value"), "0");
}

TEST(ListNodes, ReadDestroyedUIElementsAsNull) {
  const TestFramework framework;
  TestScript script(R"(
visit: IterateOverUIElements
  Out -> kept.Save
kept: UIElementRegisterNode
  Input <- visit.Element
has: IsNotNull
  Obj <- kept.Value
)");
  // The test owns the button, while the list and later the register hold only a reference to it.
  auto button = std::make_unique<DegenerateElement<>>();
  const auto elements = ListValue<Ref<IElement>>::Create();
  elements->emplace_back(button.get());
  script.Set("visit.Elements", elements);
  script.Fire("visit.Trigger");
  EXPECT_EQ(script.Read("has.Value"), "True");
  // The register is not saved again after this, so the change from true to false comes from the
  // destroyed element alone.
  button.reset();
  EXPECT_EQ(script.Read("has.Value"), "False");
}

TEST(ListNodes, SelectAndIterateValuesOfAllTypes) {
  const TestFramework framework;
  struct Case {
    // Put in front of "SelectionNode" to form the node's name.
    const char* Type;
    // Used in the names of the list and iteration nodes, or null to skip that part of the test.
    const char* List;
    std::array<const char*, 3> Values;
    // How the second of `Values` reads back, which can differ from how it is written: "true"
    // becomes "True".
    const char* Second;
    // What a selection gives when none of its conditions holds.
    const char* None;
  };
  for (const auto& [type, list, values, second, none] :
       std::initializer_list<Case>{{"Bool", "Bool", {"false", "true", "false"}, "True", "False"},
                                   {"Int", "Int", {"4", "5", "6"}, "5", "0"},
                                   {"Float", "Float", {"0.5", "1.5", "2.5"}, "1.5", "0"},
                                   {"String", "String", {"a", "b", "c"}, "b", ""},
                                   {"Vector3",
                                    nullptr,
                                    {"1, 0, 0", "0, 2, 0", "0, 0, 3"},
                                    "(0.0, 2.0, 0.0)",
                                    "(0.0, 0.0, 0.0)"}}) {
    // Conditions 2 and 3 both hold, so the result shows that the earlier one wins. Condition 1
    // keeps its default, false.
    TestScript choice(
        Format("n: {0}SelectionNode(3)\n Value 1 = {1}\n Value 2 = {2}\n Value 3 = {3}\n"
               " Condition 2 = true\n Condition 3 = true",
               type, values[0], values[1], values[2]));
    EXPECT_EQ(choice.Read("n.Selected Value"), second) << type;
    for (const char* condition : {"n.Condition 2", "n.Condition 3"}) choice.Set(condition, false);
    EXPECT_EQ(choice.Read("n.Selected Value"), none) << type;

    if (!list) continue;
    TestScript visit(
        Format("both: {0}ListValueNode(2)\n Value 1 = {1}\n Value 2 = {2}\n"
               "n: IterateOver{0}sNode\n Elements <- both.list",
               list, values[0], values[1]));
    EXPECT_EQ(visit.Fire("n.Trigger"), "n.Out, n.Out, n.OnFinish") << type;
    // The list has two values, so the element that remains after the flow is the second.
    EXPECT_EQ(visit.Read("n.Element"), second) << type;
  }
}

TEST(ListNodes, SelectAndIterateEntities) {
  TestWorld world;
  Entity* const bodies[] = {&world.AddBody({1, 0, 0}), &world.AddBody({2, 0, 0})};
  TestScript script(R"(
n: EntitySelectionNode
  Condition 2 = true
chosen: EntityTransformNode
  Entity <- n.Selected Value
both: EntityListValueNode(2)
visit: IterateOverEntitiesNode
  Elements <- both.list
visited: EntityTransformNode
  Entity <- visit.Element
)");
  for (const int i : {0, 1}) {
    for (const char* node : {"n", "both"}) {
      // Ports are numbered from 1, so bodies[0] goes to "Value 1".
      script.Set(Format("{0}.Value {1}", node, i + 1), bodies[i]);
    }
  }
  // Only condition 2 is set, which selects the body at x = 2. The transform node shows by its
  // position which entity it received.
  EXPECT_EQ(script.Read("chosen.Position"), "(2.0, 0.0, 0.0)");
  EXPECT_EQ(script.Fire("visit.Trigger"), "visit.Out, visit.Out, visit.OnFinish");
  EXPECT_EQ(script.Read("visited.Position"), "(2.0, 0.0, 0.0)");
}

TEST(TimerNodes, TickAndEndInSimulationTime) {
  TestWorld world;
  TestScript script("n: WaitNode\n Time = 1\n Tick Duration = 0.3");
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Start");
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Start, n.End");  // Triggered while it runs.
  // A step lasts 0.05 seconds, so five make 0.25, just short of the first tick at 0.3.
  world.Step(5);
  EXPECT_EQ(script.TakeFired(), "");
  EXPECT_EQ(script.Read("n.Time Left"), "0.75");
  EXPECT_EQ(script.Read("n.Pct Complete"), "0.25");
  world.Step();
  // The sixth step reaches 0.3.
  EXPECT_EQ(script.TakeFired(), "n.Update");
  world.Step(13);
  // Now 19 steps or 0.95 seconds have passed, and with them the ticks at 0.6 and 0.9.
  EXPECT_EQ(script.TakeFired(), "n.Update, n.Update");
  world.Step();
  // Step 20 reaches the full second. The 0.1 seconds since the tick at 0.9 are carried over.
  EXPECT_EQ(script.TakeFired(), "n.End");
  // The next wait continues the last one's unfinished tick.
  script.Fire("n.Trigger");
  world.Step(4);
  // The 0.1 seconds carried over and four steps of 0.05 make a full tick of 0.3.
  EXPECT_EQ(script.TakeFired(), "n.Update");
  world.Step(5);
  script.Fire("n.Interrupt");
  world.Step(30);
  // Five steps brought the tick to 0.25 before the interruption. After it neither an update nor
  // the end may fire, although 30 steps are longer than the whole wait.
  EXPECT_EQ(script.TakeFired(), "");
  EXPECT_EQ(script.Read("n.IsInterrupted"), "True");
  // An unfinished tick also continues after an interruption.
  script.Fire("n.Trigger");
  world.Step();
  // One step is enough, as 0.25 + 0.05 = 0.3.
  EXPECT_EQ(script.TakeFired(), "n.Update");
}

TEST(TimerNodes, PauseAndStopWithTheirScript) {
  TestWorld world;
  TestScript script("n: CooldownNode\n Time = 0.2");
  // The first trigger only starts the cooldown, while a trigger during the cooldown fires "Out" at
  // once.
  EXPECT_EQ(script.Fire("n.Trigger"), "");
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Out");
  world.Step(3);
  script->Pause();
  world.Step(10);
  // "Current Time" counts down: three steps took 0.15 from 0.2, and the ten steps during the pause
  // took nothing.
  EXPECT_EQ(script.Read("n.Current Time"), "0.05");
  EXPECT_EQ(script.TakeFired(), "");
  script->StartGraph(nullptr);
  world.Step();
  // Starting after a pause resumes the cooldown, so the one step that was left completes it.
  EXPECT_EQ(script.TakeFired(), "n.Out");

  script.Fire("n.Trigger");
  script->Stop(true);
  script->StartGraph(nullptr);
  world.Step(10);
  // A stop, unlike a pause, drops the cooldown, so nothing is left to end after the restart.
  EXPECT_EQ(script.TakeFired(), "");
}

TEST(TimerNodes, CanStartAfterBeingTriggeredDuringAStop) {
  TestWorld world;
  TestScript script(
      "n: CooldownNode\n Time = 0.1\noff: OnDisabledEventNode\n Disabled -> n.Trigger");
  // The stop fires "Disabled", which triggers the cooldown while the script is going down.
  script->Stop(true);
  world.Step(5);
  script->StartGraph(nullptr);
  // An empty result means that a new cooldown starts. Had the one from the stop still counted as
  // running, this trigger would fire "Out".
  EXPECT_EQ(script.Fire("n.Trigger"), "");
  world.Step(2);
  EXPECT_EQ(script.TakeFired(), "n.Out");
}

/// The wait is interrupted by its own last update.
TEST(TimerNodes, DoNotFireTheEndOfAnInterruptedWait) {
  TestWorld world;
  TestScript script(
      "n: WaitNode\n Time = 0.1\n Tick Duration = 0.1\n Update -> n2.In\n"
      "n2: PassthroughNode\n Out -> n.Interrupt");
  script.Fire("n.Trigger");
  world.Step(5);
  // Tick and wait both last 0.1 seconds, so the update and the end fall due in the same step. The
  // update interrupts the wait through `n2` first. Both outputs on that path are linked and so not
  // listed, which leaves "n.End" as the one that could show up here.
  EXPECT_EQ(script.TakeFired(), "");
}

TEST(LogNodes, WriteOnlyWhileTheirChannelIsEnabled) {
  const TestFramework framework;
  // Declared before the subscription, whose callback writes to it, so that it is destroyed after
  // it.
  std::vector<std::string> lines;
  const Subscription console = Console::Subscribe(
      [&](const std::string& line, const std::string&, ConsoleType) { lines.push_back(line); });
  TestScript script(R"(
format: LogFormatStringNode(3)
  Format String = {0:x} {1:F1} {2}
  Object 1 = 255
  Object 2 = 0.25
  Object 3 = coins
  Out -> wrong.Trigger
wrong: LogFormatStringNode
  Format String = {1}
  Out -> value.Trigger
value: LogValueNode
  Object = true
)");
  script.Fire("format.Trigger");
  // With the channel off the flow still runs through all three nodes, but writes nothing.
  EXPECT_TRUE(lines.empty());
  Debug::EnableChannel(LogChannel::Script);
  // The flow gets past `wrong`, so an invalid format does not end it.
  EXPECT_EQ(script.Fire("format.Trigger"), "value.Out");
  ASSERT_EQ(lines.size(), 3U);
  // 255 in hexadecimal is ff, and 0.25 with one decimal rounds to 0.3. What the log puts ahead of
  // "Server:" is not compared.
  EXPECT_TRUE(lines[0].ends_with("Server: False, test: ff 0.3 coins")) << lines[0];
  // The node has a single object, number 0, so "{1}" has no value and is written as it stands.
  EXPECT_TRUE(lines[1].ends_with("test: {1}"));
  EXPECT_TRUE(lines[2].ends_with("test: True"));
}

TEST(EventNodes, FireWhenTheirScriptStartsAndStops) {
  const TestFramework framework;
  TestScript script("awake: OnAwakeEventNode\non: OnEnabledEventNode\noff: OnDisabledEventNode");
  EXPECT_EQ(script.TakeFired(), "awake.Awake, on.Enabled");
  script->Pause();
  script->StartGraph(nullptr);
  // Resuming after a pause is not a new start, so neither "Awake" nor "Enabled" fires.
  EXPECT_EQ(script.TakeFired(), "");
  script->Stop(true);
  EXPECT_EQ(script.TakeFired(), "off.Disabled");
  script->StartGraph(nullptr);
  // "Awake" fires for the first start only, whereas "Enabled" fires again after each full stop.
  EXPECT_EQ(script.TakeFired(), "on.Enabled");
}

TEST(EventNodes, ReceiveScriptEventsUntilTheScriptStops) {
  TestWorld world;
  TestScript script("n: OnScriptEventNode\n Event = gate");
  ScriptEventManager& events = Service::GetSim().GetScriptEventManager();
  events.SendEvent("gate", &world.AddBody({}));
  EXPECT_EQ(script.TakeFired(), "n.Received");
  EXPECT_EQ(script.Read("n.Entity"), "Pellix.Entities.Entity");
  // The node listens for "gate" until it is disabled and takes up the new name when it is enabled
  // again.
  script.Set("n.Event", TextValue("door"));
  script.Fire("n.Disable");
  events.SendEvent("gate");
  EXPECT_EQ(script.TakeFired(), "");
  script.Fire("n.Enable");
  events.SendEvent("door");
  EXPECT_EQ(script.TakeFired(), "n.Received");
  // The event came without an entity, which clears the one from the event before.
  EXPECT_EQ(script.Read("n.Entity"), "");
  script->Stop(true);
  script->StartGraph(nullptr);
  events.SendEvent("door");
  // The stop ended the subscription, and starting the script again does not bring it back.
  EXPECT_EQ(script.TakeFired(), "");
}

}  // namespace
}  // namespace Vantor
