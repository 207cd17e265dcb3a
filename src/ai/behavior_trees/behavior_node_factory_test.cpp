#include "ai/behavior_trees/behavior_node_factory.h"

#include <gtest/gtest.h>

#include "ai/behavior_trees/behavior_sheets.h"
#include "ai/behavior_trees/behavior_tree.h"
#include "ai/behavior_trees/node_parameters.h"
#include "content/content_database.h"
#include "content/sheet_writer.h"
#include "platform/text/format.h"
#include "testing/error_of.h"

namespace Vantor {
namespace {

struct NodeRow {
  std::string Type;
  std::vector<int32_t> Children = {};
  std::vector<std::string> Types = {};
  std::vector<std::string> Values = {};
};

/// The error of building a tree from these rows; empty if the tree is valid.
std::string GetRefusal(const std::vector<NodeRow>& rows) {
  std::vector<SheetSource> sheets = MakeEmptySheets(GetSchemaOf<BehaviorSheetId>());
  sheets[0].Rows.push_back({"t", rows.empty() ? -1 : 0, {}});
  for (const NodeRow& row : rows) {
    sheets[1].Rows.push_back({Format("t_{0}", sheets[1].Rows.size()),
                              "name",
                              row.Type,
                              row.Children,
                              {},
                              row.Types,
                              row.Values});
  }
  ContentDatabase database(GetSchemaOf<BehaviorSheetId>());
  EXPECT_TRUE(database.ApplyPatch(WriteSheetFile(sheets)));
  return ErrorOf([&] { BehaviorNodeFactory::BuildOrThrow("t", database); });
}

TEST(BehaviorNodeFactory, ReportsErrorsInTreeFiles) {
  const NodeRow leaf{"ValueNode", {}, {"Some.Tool.ProcessSignal"}, {"2"}};
  const std::vector<std::string> timer = {"ScopeOption", "System.UInt32", "uint"};
  for (const auto& [rows, refusal] : std::vector<std::pair<std::vector<NodeRow>, std::string>>{
           {{{"SucceederNode", {1, 1, 1}}, leaf}, ""},
           {{{"TimerNode", {}, timer, {"Open", "5"}}}, ""},
           {{}, "Cannot Create Behavior Tree For t - No Entry."},
           {{{"SequenceNode", {7}}}, "Node Type  does not exist."},
           {{{"sequenceNode", {1}}, leaf}, "Node Type sequenceNode does not exist."},
           {{{"SequenceNode"}},
            "Cannot make SequenceNode t_0: Composite node must have child nodes"},
           {{{"FailerNode"}}, "Cannot make FailerNode t_0: Decorator node must have a child node"},
           {{{"TimerNode", {}, timer, {"Open"}}},
            "Cannot make TimerNode t_0: it takes 2 parameters"},
           {{{"TimerNode", {}, timer, {"open", "5"}}},
            "Cannot make TimerNode t_0: \"open\" is no ScopeOption"},
           {{{"TimerNode", {}, timer, {"4", "5"}}},
            "Cannot make TimerNode t_0: \"4\" is no ScopeOption"},
           {{{"RandomTimerNode", {}, timer, {"Open", "6", "5"}}},
            "Cannot make RandomTimerNode t_0: the minimum lies above the maximum"},
           {{{"ValueNode", {}, {"Colour"}, {"1"}}}, "Unknown Param Type Colour in node ValueNode."},
           {{{"TreeLinkNode", {}, {"string"}, {"u"}}},
            "Tree Link Node has an invalid number of parameters: name"},
           {{{"TreeLinkNode", {}, {"", ""}, {"u", ""}}}, "Unable to link tree using u - No Entry."},
           {{{"TreeLinkNode", {}, {"", ""}, {"t", ""}}}, "Node t_0 is its own descendant."},
           {{{"FailerNode", {1}}, {"FailerNode", {0}}}, "Node t_0 is its own descendant."},
       }) {
    EXPECT_EQ(GetRefusal(rows), refusal);
  }
}

TEST(BehaviorNodeFactory, RefusesTreesThatWouldUseUpTheStackOrTheMemory) {
  std::vector<NodeRow> deep;
  std::vector<NodeRow> wide;
  for (int32_t i = 1; i < 10'000; i++) deep.push_back({"FailerNode", {i}});
  for (int32_t i = 1; i < 60; i++) wide.push_back({"SequenceNode", {i, i}});
  wide.push_back({"ValueNode", {}, {"ProcessSignal"}, {"Success"}});
  EXPECT_EQ(GetRefusal(deep), "Node t_200 lies more than 200 deep.");
  EXPECT_EQ(GetRefusal(wide), "There are more than 10000 nodes.");
}

TEST(NodeParameters, ParsingAListRemovesItsBracketsButNoBlanks) {
  using Texts = NodeParameters::Texts;
  EXPECT_EQ(NodeParameters::Parse<Texts>("[[a, b]"), (Texts{"a", " b"}));
  EXPECT_EQ(NodeParameters::Parse<Texts>("[]"), Texts());
}

}  // namespace
}  // namespace Vantor
