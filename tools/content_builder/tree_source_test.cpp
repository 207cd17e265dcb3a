/*
 * Feeds short faulty trees to the reader and compares the complete list of problems, so a
 * follow-up report for the same mistake fails the test as well.
 */
#include "tree_source.h"

#include <gtest/gtest.h>

namespace Vantor {

TEST(TreeSource, ReportsErrorsWithTheirLine) {
  for (const auto& [text, problem] : std::initializer_list<std::pair<const char*, const char*>>{
           {"# Nothing.", "a.tree: a tree needs a node"},
           {"\nTimer Open 5", "a.tree:2: there is no node type \"Timer\""},
           {"TimerNode 5", "a.tree:1: TimerNode takes scopeOption, length"},
           {"TimerNode Open -5", "a.tree:1: \"-5\" is no uint"},
           {"Link b\nLink b", "a.tree:2: a tree has only one root"},
           {"StepNode\n  Link b\n Link b",
            "a.tree:3: the line is indented unlike the other children"},
           {"ValueNode Success\n Link b", "a.tree:1: ValueNode has no children"},
           {"FailerNode\n Link b\n Link b", "a.tree:1: FailerNode has one child"},
           {"StepNode", "a.tree:1: StepNode needs children"},
           {"ConsultDeciderNode Count\n Link b", "a.tree:1: there is no decider to consult"},
           {"Link b", "in/a.tree: Unable to link tree using b - No Entry."},
           {"FailerNode\n Link a", "in/a.tree: Node a_0 is its own descendant."},
       }) {
    Problems problems;
    const TreeSource tree = ReadTree("a", text, "a.tree", problems);
    // Only the last two texts get this far. They read well but fail when they are built, one for a
    // link to a missing tree and one for a link to itself, so their reports name the folder and no
    // line.
    if (problems.IsEmpty()) CheckTrees({tree}, "in", problems);
    EXPECT_EQ(problems.GetTexts(), std::vector<std::string>{problem});
  }
}

}  // namespace Vantor
