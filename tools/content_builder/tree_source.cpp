/*
 * Reads behaviour trees from indented text and writes them as sheets in the program's format. The
 * reader handles a line at a time: it finds the parent by indentation, then checks the words
 * against the node type. Numbers of children are checked once all lines are known, and links only
 * in `CheckTrees`, which needs all trees together.
 */
#include "tree_source.h"

#include <algorithm>

#include "ai/behavior_trees/behavior_node_factory.h"
#include "ai/behavior_trees/behavior_node_type.h"
#include "ai/behavior_trees/behavior_sheets.h"
#include "ai/behavior_trees/behavior_tree.h"
#include "content/content_database.h"
#include "content/sheet_writer.h"
#include "core/utils/string_utils.h"
#include "platform/text/text.h"

namespace Vantor {
namespace {

// Reads a single text, since nodes, ancestors and dependencies pile up and are never reset. `file`
// and `problems` are not copied and must outlive the reader.
class TreeSourceReader {
 public:
  TreeSourceReader(std::string_view uid, const std::string& file, Problems* problems)
      : uid_(uid), file_(file), problems_(problems) {}

  TreeSource Read(std::string_view text) {
    int number = 0;
    for (const std::string& line : StringUtils::StringToList(text, "\n")) {
      // Blank lines and comments count too, so that reports give the line in the text.
      number++;
      const std::string_view trimmed = Text::Trim(line);
      if (trimmed.empty() || trimmed.starts_with('#')) continue;
      // Added before any check, so that a faulty line can still be the parent of the lines below
      // it.
      Node& node = nodes_.emplace_back();
      node.Line = number;
      // A tab counts as one character, like a space.
      node.Indent = line.find_first_not_of(" \t");
      try {
        Place(node);
        ReadWords(node, trimmed);
      } catch (const Exception& problem) {
        // A line gets one report from here at most, as the first exception skips its remaining
        // steps.
        Report(node, problem.what());
      }
    }
    if (nodes_.empty()) problems_->Add(file_, "a tree needs a node");
    for (const Node& node : nodes_) CheckChildren(node);
    // Also returns a file after problems, so callers must look at `problems` before they use it.
    return {uid_, dependencies_, Write()};
  }

 private:
  using Words = std::vector<std::string>;
  struct Node {
    int Line = 0;
    size_t Indent = 0;
    std::string Type;
    /// Empty if the line has a problem.
    std::optional<NodeKind> Kind;
    // Indexes into `nodes_`, which are also the row numbers in the written sheet.
    std::vector<int32_t> Children;
    Words ParamNames, ParamTypes, ParamValues;
  };

  void Report(const Node& node, std::string_view what) {
    problems_->Add(Format("{0}:{1}", file_, node.Line), what);
  }

  /// Adds the newest node to the children of the last node that is indented less.
  void Place(const Node& node) {
    const auto index = static_cast<int32_t>(nodes_.size() - 1);
    // After indents of 0, 2 and 4, a line with 2 drops the last two ancestors and becomes a child
    // of the first.
    while (!ancestors_.empty() && nodes_[ancestors_.back()].Indent >= node.Indent) {
      ancestors_.pop_back();
    }
    Node* parent = ancestors_.empty() ? nullptr : &nodes_[ancestors_.back()];
    // Must come before the checks that throw. Otherwise children of a misplaced line would end up
    // with the wrong parent.
    ancestors_.push_back(index);
    if (index == 0) return;
    if (!parent) throw Exception("a tree has only one root");
    parent->Children.push_back(index);
    // The first child sets the indent for its siblings. It is compared with itself here and
    // passes.
    if (nodes_[parent->Children[0]].Indent != node.Indent) {
      throw Exception("the line is indented unlike the other children");
    }
  }

  void ReadWords(Node& node, std::string_view line) {
    Words values = StringUtils::StringToList(line, " ");
    // Repeated spaces leave empty words behind.
    std::erase(values, "");
    node.Type = values[0];
    values.erase(values.begin());
    node.ParamValues = values;
    if (node.Type == "Link") return ReadLink(node);
    if (node.Type == "ConsultDeciderNode") throw Exception("there is no decider to consult");

    const BehaviorNodeType* type = BehaviorNodeFactory::GetNodeType(node.Type);
    if (!type) throw Exception(Format("there is no node type \"{0}\"", node.Type));
    for (const BehaviorNodeType::Parameter& parameter : type->Parameters) {
      node.ParamNames.push_back(parameter.Name);
      node.ParamTypes.push_back(parameter.TypeName);
    }
    // The names are collected before this check because the message lists them.
    if (values.size() != type->Parameters.size()) {
      const std::string names = StringUtils::ListToString(node.ParamNames, ", ");
      throw Exception(Format("{0} takes {1}", node.Type, names.empty() ? "no values" : names));
    }
    // The made node is dropped. The call is there for its exceptions, such as for "-5" where a
    // uint is needed.
    type->Make(std::vector<std::string_view>(values.begin(), values.end()));
    // Set last, so that a line with a problem stays without a kind.
    node.Kind = type->Kind;
  }

  void ReadLink(Node& node) {
    if (node.ParamValues.size() != 1) throw Exception("Link takes the name of a tree");
    const std::string tree = node.ParamValues[0];
    // A tree that is linked twice is listed once.
    if (std::ranges::count(dependencies_, tree) == 0) dependencies_.push_back(tree);
    node.Type = BehaviorNodeFactory::TREELINK_NODE_NAME;
    node.Kind = NodeKind::Leaf;
    node.ParamNames = {"treeUid", "treeName"};
    node.ParamTypes = {"string", "string"};
    node.ParamValues = {tree, tree};
  }

  /// The program would silently drop surplus children.
  void CheckChildren(const Node& node) {
    // An empty kind equals none of the kinds below, so a line that was already reported gets no
    // second report.
    const size_t count = node.Children.size();
    if (node.Kind == NodeKind::Leaf && count > 0) Report(node, node.Type + " has no children");
    if (node.Kind == NodeKind::Decorator && count != 1) Report(node, node.Type + " has one child");
    if (node.Kind == NodeKind::Composite && count == 0) Report(node, node.Type + " needs children");
  }

  Bytes Write() const {
    std::vector<SheetSource> sheets = MakeEmptySheets(GetSchemaOf<BehaviorSheetId>());
    sheets[0].Rows.push_back({uid_, 0, dependencies_});
    for (const Node& node : nodes_) {
      // The name contains the line number, for log messages.
      sheets[1].Rows.push_back({Format("{0}_{1}", uid_, sheets[1].Rows.size()),
                                Format("{0} ({1}:{2})", node.Type, uid_, node.Line), node.Type,
                                node.Children, node.ParamNames, node.ParamTypes, node.ParamValues});
    }
    return WriteSheetFile(sheets);
  }

  std::string uid_;
  const std::string& file_;
  Problems* problems_;
  std::vector<Node> nodes_;
  /// The possible parents of the next line: the last node and its ancestors.
  std::vector<int32_t> ancestors_;
  Words dependencies_;
};

}  // namespace

TreeSource ReadTree(std::string_view uid, std::string_view text, const std::string& file,
                    Problems& problems) {
  return TreeSourceReader(uid, file, &problems).Read(text);
}

void CheckTrees(const std::vector<TreeSource>& trees, const std::string& folder,
                Problems& problems) {
  ContentDatabase database(GetSchemaOf<BehaviorSheetId>());
  // The loop below reports an unreadable tree as missing.
  for (const TreeSource& tree : trees) static_cast<void>(database.ApplyPatch(tree.File));
  for (const TreeSource& tree : trees) {
    try {
      BehaviorNodeFactory::BuildOrThrow(tree.Uid, database);
    } catch (const Exception& problem) {
      problems.Add(Format("{0}/{1}.tree", folder, tree.Uid), problem.what());
    }
  }
}

}  // namespace Vantor
