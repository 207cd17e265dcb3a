/*
 * Feeds small scripts to the reader and compares the problems that come back. Each report starts
 * with the file and the line, so the line breaks in the texts are part of what is tested. Tests
 * that hand over a `References` object also turn on the checks of constants and of nodes that
 * nothing triggers, while the tables of errors and of accepted spellings go through `GetProblems`,
 * without these checks. One test searches the printed list of node types instead.
 */
#include "script_source.h"
#include "node_catalog.h"

#include <gtest/gtest.h>

namespace Vantor {
namespace {

// Passes no `names`, so a case may consist of a lone node that nothing triggers and still yield
// just the problem that it is about.
std::vector<std::string> GetProblems(std::string_view text) {
  Problems problems;
  ReadScript(text, "gate.script", problems);
  return problems.GetTexts();
}

// Node b is needed to trigger a. Without it, a would be reported as untriggered as well, and there
// would be more than one problem.
TEST(ScriptSource, RefusesUnknownNamesInConstantInputs) {
  Problems problems;
  References names;
  const ScriptText script[] = {{"gate.script",
                                "a: ActivateMovementLinkNode\n LinkType = Up\n"
                                "b: OnAwakeEventNode\n Awake -> a.Trigger"}};
  ReadScript(script, problems, &names);
  ASSERT_EQ(problems.GetTexts().size(), 1U);
  // Compares only the start, so that the names listed after it can change without breaking this
  // test.
  EXPECT_TRUE(
      problems.GetTexts()[0].starts_with("gate.script:2: LinkType of a: \"Up\" is none of"));
}

TEST(ScriptSource, FindsNodesThatNothingTriggers) {
  // Nothing triggers this node either, but no case expects a report about it, because it comes
  // from the second text.
  constexpr std::string_view kPart = "unused: CounterNode\n";
  const struct {
    const char* Text;
    std::vector<std::string> Problems;
  } kCases[] = {
      {"a: OnAwakeEventNode\n Awake -> b.Trigger\nb: CounterNode", {}},
      {"a: OnAwakeEventNode\nb: CounterNode", {"gate.script:2: nothing triggers b"}},
      {"a: CounterNode\n Out -> b.Trigger\nb: CounterNode", {"gate.script:1: nothing triggers a"}},
      {"a: OnAwakeEventNode\n Awake -> c.Trigger\nb: CounterNode\n"
       "c: SwitchIntNode(1)\n Index <- b.Count",
       {"gate.script:3: nothing triggers b"}},
      {"a: OnAwakeEventNode\n Awake -> c.Victory\nb: MissionBuildNode\n"
       "c: MissionCompleteNode(1)\n Mission Model 1 <- b.Mission Model",
       {}},
  };
  for (const auto& [text, expected] : kCases) {
    Problems problems;
    References names;
    const ScriptText script[] = {{"gate.script", text}, {"shared.part", std::string(kPart)}};
    ReadScript(script, problems, &names);
    EXPECT_EQ(problems.GetTexts(), expected) << text;
  }
}

TEST(ScriptSource, ListsAllNodesWithTheirPorts) {
  // The added line break lets a search begin with one even for the first node, so that a type's
  // name is matched from its first letter.
  const std::string list = "\n" + ListNodes();
  EXPECT_NE(list.find("\nAssignMovementNode\n"
                      "  … -> Trigger\n"
                      "  Entity = Entity\n"
                      "  MovementNode Id = one of the nodes of Networks\n"
                      "  Out -> …\n\n"),
            list.npos);
  // A type that can have any number of ports is listed with a placeholder in parentheses.
  EXPECT_NE(list.find("\nSplitNode(number)\n"), list.npos);
}

TEST(ScriptSource, ReportsErrorsWithTheirLine) {
  struct Case {
    const char* Text;
    const char* Problem;
  };
  for (const Case& c : {
           Case{"\n# comment\ncounter CounterNode", "3: a node must begin like \"name: Type\""},
           Case{"a: CountNode", "1: there is no node type \"CountNode\""},
           Case{"a: CounterNode\na: CounterNode", "2: there are two nodes named a"},
           Case{"a.b: CounterNode", "1: a node needs a name without dots"},
           Case{"a: CounterNode(3)", "1: CounterNode can't have 3 ports"},
           Case{"a: SplitNode(many)", "1: SplitNode can't have many ports"},
           Case{"a: SplitNode(3", "1: a closing parenthesis is missing"},
           Case{" Out -> b.Trigger", "1: the line belongs to no node"},
           Case{"a: CounterNode\n Out",
                "2: a port's line must have \"=\", \"<-\" or \"->\" between blanks"},
           Case{"a: CounterNode\n Oot -> a.Trigger",
                "2: CounterNode has no output \"Oot\", but \"Out\", \"Count\""},
           Case{"a: CounterNode\n Out -> b.Trigger", "2: there is no node named \"b\""},
           Case{"a: CounterNode\n Trigger = 5", "2: \"Trigger\" takes no value"},
           Case{"a: WaitNode\n Time = soon", "2: \"soon\" is no float"},
           Case{"a: WaitNode\n Time = 1\n Time = 2", "3: \"Time\" has been set before"},
           Case{"a: EntityExistsFlowNode\n Entity = rook",
                "2: \"rook\" is no Pellix.Entities.Entity"},
           Case{"a: PassthroughNode\n Out -> b.In\n Out -> b.In\nb: PassthroughNode",
                "3: Source port can accept no more connections"},
           Case{"a: PassthroughNode\n Out -> b.Condition\nb: SwitchBoolNode",
                "2: Flow ports can only be connected to other Flow ports"},
           Case{
               "a: SelfNode\nb: SwitchBoolNode\n Condition <- a.Entity",
               "3: Can't connect ports. Type 'bool' is not assignable from Type "
               "'Pellix.Entities.Entity' and there exists no internal convertion for those types."},
       }) {
    // Compares the whole list, so a mistake that causes a second, consequential report fails the
    // test too.
    EXPECT_EQ(GetProblems(c.Text), std::vector{"gate.script:" + std::string(c.Problem)}) << c.Text;
  }
}

// Covers Windows line ends, a tab as indentation, a value that contains an arrow, a port named
// "==", a port with an empty name, and a type written with a prefix and a blank before its
// parenthesis.
TEST(ScriptSource, AcceptsCommentsAndBlanksAndNodesInAnyOrder) {
  EXPECT_EQ(GetProblems("# A node may be used before it is written.\r\n"
                        "equal: SwitchComparisonNode\r\n"
                        "  A <- five.Value\r\n"
                        "  B = 5 <- 6\r\n"
                        "  == -> split.Trigger\r\n"
                        "\r\n"
                        "five: IntValueNode\r\n"
                        "\t= 5\r\n"
                        "split: Flows.SplitNode (2)\r\n"),
            std::vector<std::string>());
}

}  // namespace
}  // namespace Vantor
