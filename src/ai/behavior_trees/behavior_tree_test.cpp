/*
 * Tests the node library and the run cycle of trees. Scripted `ProbeNode` children return fixed
 * results and write what happens to them into one log, so a case can compare both the parent's
 * signals and the order in which children were opened, updated and cancelled. Other cases build
 * trees from text and check timers, endless ticks and replicas. A tick advances time by 50 ms,
 * from which the expected signals of the timers follow.
 */
#include "ai/behavior_trees/behavior_tree.h"

#include <gtest/gtest.h>

#include <cstring>

#include "ai/behavior_trees/behavior_node_factory.h"
#include "ai/behavior_trees/behavior_node_type.h"
#include "core/host/service.h"
#include "core/utils/sim_rand.h"
#include "core/utils/string_utils.h"
#include "testing/error_of.h"
#include "testing/test_tree.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// Returns the results in `answers` one after the other, cyclically: S for success, F for failure,
/// R for running; T throws. Each update logs the node's name, with "+" before it if a run begins. A
/// cancelled run logs "-" and the name.
class ProbeNode final : public LeafNode<ProbeNode> {
 public:
  // All probes of a test share `log`, which must outlive them.
  ProbeNode(std::string answers, std::string* log) : answers_(std::move(answers)), log_(log) {}

 private:
  void OnOpen(FrameContext&) override { *log_ += "+"; }
  ProcessSignal OnUpdate(FrameContext&) override {
    *log_ += GetName();
    // `next_` isn't reset when a run begins, so the answers go on across runs: "RS" gives R, S, R,
    // S.
    const char answer = answers_[next_++ % answers_.size()];
    if (answer == 'T') throw Exception("broken");
    return answer == 'R' ? ProcessSignal::Running : SucceedIf(answer == 'S');
  }
  void OnCancel(FrameContext&) override { *log_ += "-" + GetName(); }

  std::string answers_;
  std::string* log_;
  size_t next_ = 0;
};

class BehaviorTreeTest : public testing::Test {
 protected:
  /// Builds a tree of one library node and its children: a `ProbeNode` for each word of `answers`.
  /// The children are named a, b, c and so on.
  std::unique_ptr<BehaviorTree> Make(std::string_view line, std::string_view answers) {
    BehaviorNode::List children;
    for (const std::string& answer : StringUtils::StringToList(answers, " ")) {
      // Taken before the child is added, so the first one is named a.
      const auto name = static_cast<char>('a' + children.size());
      children.push_back(std::make_unique<ProbeNode>(answer, &log_));
      children.back()->Initialize({name}, {});
    }
    const StringUtils::List words = StringUtils::StringToList(line, " ");
    // The first word is the node type, the others are its parameters: "ParallelNode 1 2" passes
    // "1" and "2". The views point into `words`, which must live until the node is made.
    const std::vector<std::string_view> values(words.begin() + 1, words.end());
    auto root = BehaviorNodeFactory::GetNodeType(words[0])->Make(values);
    root->Initialize(words[0], std::move(children));
    return std::make_unique<BehaviorTree>("test", std::move(root));
  }

  TestWorld world_;
  Entity& entity_ = world_.AddBody({});
  std::string log_;
};

TEST_F(BehaviorTreeTest, LibraryNodesDeriveTheirSignalsFromTheirChildren) {
  // One row of the table. `signals` has one letter for each tick, and `log` a "|" after each tick.
  struct Case {
    const char* node;
    const char* answers;
    std::string signals;
    const char* log;
  };
  // In the first row, a fails and b runs in tick 1. In tick 2, a begins a new run and fails again,
  // while b goes on without a "+". In tick 3, a succeeds, so the selector doesn't reach b, and b
  // is cancelled: "+a-b". In the row of `MemSequenceNode Permanent`, b fails in tick 1. Tick 2
  // logs nothing, as the sequence has ended for good and succeeds without running a child.
  for (const Case& c : std::initializer_list<Case>{
           {"SelectorNode", "FFS R", "RRS", "+a+b|+ab|+a-b|"},
           {"SelectorNode", "F F", "F", "+a+b|"},
           {"SequenceNode", "SSF RS", "RSF", "+a+b|+ab|+a|"},
           {"StepNode", "F RS S", "RS", "+a+b|+ab+c|"},
           {"MemSequenceNode Open", "S RF", "RFR", "+a+b|b|+a+b|"},
           {"MemSequenceNode Process", "S FS", "FS", "+a+b|+b|"},
           {"MemSequenceNode Permanent", "S F", "FS", "+a+b||"},
           {"MemSelectorNode Instance", "F RS", "RSR", "+a+b|b|+a+b|"},
           {"MemSelectorNode Permanent", "S", "SF", "+a||"},
           {"MemStepNode Open", "F RF", "RS", "+a+b|b|"},
           {"ParallelNode 1 2", "R F RS", "RS", "+a+b+c|a+bc-a|"},
           {"ParallelNode 2 1", "RF R", "RF", "+a+b|a-b|"},
           {"FailerNode", "SFR", "FFR", "+a|+a|+a|"},
           {"InverterNode", "SFR", "FSR", "+a|+a|+a|"},
           {"SucceederNode", "SFR", "SSR", "+a|+a|+a|"},
           {"WaitUntilFailNode", "SFR", "RSR", "+a|+a|+a|"},
           {"WaitUntilSuccessNode", "SFR", "SRR", "+a|+a|+a|"},
           {"RepeaterNode 3", "SRSSF", "RF", "+a+a|a+a+a|"},
           {"RepeaterNode 0", "S", "F", "|"},
           {"RepeatUntilFailNode", "SRSF", "RS", "+a+a|a+a|"},
           {"LimiterNode Permanent OnSuccess 1", "FS", "FSF", "+a|+a||"},
           {"LimiterNode Open OnRunning 2", "R", "RRFR", "+a|a|-a|+a|"},
           {"LimiterNode Process OnCompletion 1", "RF", "RFF", "+a|a||"},
           {"MemRandomSucceederNode Open 100", "RF", "RS", "+a|a|"},
           {"MemRandomSucceederNode Open -1", "S", "F", "|"},
       }) {
    SCOPED_TRACE(testing::Message() << c.node << " over " << c.answers);
    log_.clear();
    const auto tree = Make(c.node, c.answers);
    std::string signals;
    // The expected signals also define how many ticks are run.
    while (signals.size() < c.signals.size()) {
      signals += TestTree::Tick(*tree, entity_);
      log_ += "|";
    }
    EXPECT_EQ(signals, c.signals);
    EXPECT_EQ(log_, c.log);
  }
}

TEST_F(BehaviorTreeTest, TheScopeDefinesWhenATimerRestarts) {
  // A timer of 100 ms runs in tick 1 and succeeds in tick 2. `Open` then starts again, "RSRS",
  // while `Permanent` keeps its full counter and succeeds at once from then on. A random length
  // from 101 to 149 takes three ticks, whichever value is drawn.
  for (const auto& [text, signals] : std::initializer_list<std::pair<std::string, std::string>>{
           {"TimerNode Open 100", "RSRS"},
           {"TimerNode Open 0", "SS"},
           {"TimerNode Permanent 100", "RSSS"},
           {"TimerNode Process 100", "RSSS"},
           {"RandomTimerNode Open 101 150", "RRSRRS"},
           {"RandomTimerNode Permanent 100 100", "RSSS"},
           {"RandomTimerNode Process 100 100", "SSSS"},
           {"HaltNode Failure", "RFRF"},
           {"RepeatUntilFailNode\n ValueNode Success", "RR"},
       }) {
    EXPECT_EQ(TestTree::Tick(*TestTree::Build(text), entity_, signals.size()), signals) << text;
  }

  // Two ticks bring the counter to 100 before the run is cancelled. `Instance` keeps it and needs
  // two more ticks to reach 200, while `Open` starts from 0 and needs four.
  for (const auto& [scope, signals] : {std::pair{"Instance", "RS"}, {"Open", "RRRS"}}) {
    const auto tree = TestTree::Build(Format("TimerNode {0} 200", scope));
    TestTree::Tick(*tree, entity_, 2);
    tree->Cancel();
    EXPECT_EQ(TestTree::Tick(*tree, entity_, strlen(signals)), signals) << scope;
  }
}

TEST_F(BehaviorTreeTest, ARandomNodeChoosesOncePerRunAndKeepsItsChoiceIfCancelled) {
  SimRand& rand = Service::GetSim().GetSimRand();
  // A fixed seed makes the last check repeatable, which wants each child to be chosen at least
  // once in 30 runs.
  rand.SetSeed({3, 4});
  const auto tree = Make("RandomPriorityNode Instance", "RS RS RS");
  const int32_t draws = rand.Count;
  for (int run = 0; run < 30; run++) {
    TestTree::Tick(*tree, entity_);
    // An update logs the name last, so this is the child that was chosen.
    const char chosen = log_.back();
    tree->Cancel();
    EXPECT_EQ(TestTree::Tick(*tree, entity_), "S");
    EXPECT_EQ(log_.back(), chosen);
  }
  // One draw for each run: the tick after the cancel doesn't draw again.
  EXPECT_EQ(rand.Count - draws, 30);
  for (const char name : {'a', 'b', 'c'}) EXPECT_NE(log_.find(name), log_.npos);
}

TEST_F(BehaviorTreeTest, AnExceptionClosesAllNodesAndAnEndlessTickThrows) {
  const auto tree = Make("ParallelNode 3 3", "R RT R");
  TestTree::Tick(*tree, entity_);
  EXPECT_EQ(ErrorOf([&] { TestTree::Tick(*tree, entity_); }), "broken");
  tree->Cancel();
  // Tick 2 logs a and b, and then b throws. All three children are cancelled, even c, which this
  // tick had not reached. The explicit `Cancel` adds nothing to the log, as no run is left open.
  EXPECT_EQ(log_, "+a+b+cab-c-a-b");

  // The repeater itself sets no bound on its passes within an update, so the tick must be stopped
  // from outside the node.
  const auto endless = TestTree::Build("RepeaterNode 2000000000\n ValueNode Success");
  EXPECT_EQ(ErrorOf([&] { TestTree::Tick(*endless, entity_); }),
            "The tick does not end; it has come to ValueNode (test:2)");
}

/// Records the calls of its hooks.
class HookedNode final : public LeafNode<HookedNode> {
 public:
  explicit HookedNode(std::string* log) : log_(log) {}

 private:
  void OnEnter(FrameContext&) override { *log_ += "enter "; }
  void OnOpen(FrameContext&) override { *log_ += "open "; }
  ProcessSignal OnUpdate(FrameContext& context) override {
    *log_ += "update ";
    // Runs in odd frames and succeeds in even ones, so frames 1 and 2 make up one run.
    return context.FrameCount % 2 ? ProcessSignal::Running : ProcessSignal::Success;
  }
  void OnClose(FrameContext&) override { *log_ += "close "; }
  void OnExit(FrameContext&) override { *log_ += "exit "; }

  std::string* log_;
};

TEST_F(BehaviorTreeTest, CallsHooksAndObserversAtEachStepOfARun) {
  HookedNode node(&log_);
  node.Initialize("node", {});
  FrameContext context;
  context.OnEnter = [this](const BehaviorNode& entered) { log_ += "[" + entered.GetName() + " "; };
  context.OnExit = [this](const BehaviorNode&) { log_ += "] "; };
  for (context.FrameCount = 1; context.FrameCount <= 2; context.FrameCount++) {
    // No tree drives the node here, so the test itself advances the frame and empties the list of
    // open nodes.
    context.OpenNodes.clear();
    node.ProcessNode(context);
  }
  // "open" appears only in the first tick of the run and "close" only in its last. The enter and
  // exit hooks are called in both ticks, inside the calls of the two observers.
  EXPECT_EQ(log_, "[node enter open update exit ] [node enter update close exit ] ");
}

TEST_F(BehaviorTreeTest, ReplicasStartAsIfNeverRun) {
  const auto tree = TestTree::Build("SequenceNode\n TimerNode Permanent 150");
  TestTree::Tick(*tree, entity_, 2);
  EXPECT_EQ(tree->ToText(),
            "test\n> SequenceNode (test:1)\n> TimerNode (test:2)\n"
            "Scope Option: Permanent\nLength: 150\nCounter: 100");
  // The replica counts from 0 and needs three ticks for 150 ms. The original still stands at 100
  // and needs only one.
  EXPECT_EQ(TestTree::Tick(*tree->Replicate(), entity_, 3), "RRS");
  EXPECT_EQ(TestTree::Tick(*tree, entity_), "S");
}

}  // namespace
}  // namespace Vantor
