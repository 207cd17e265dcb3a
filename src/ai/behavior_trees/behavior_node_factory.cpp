#include "ai/behavior_trees/behavior_node_factory.h"

#include <algorithm>
#include <vector>

#include "ai/behavior_trees/behavior_sheets.h"
#include "ai/behavior_trees/behavior_tree.h"
#include "ai/behavior_trees/library_nodes.h"
#include "ai/nodes/game_nodes.h"
#include "content/content_database.h"
#include "core/logging/debug.h"

namespace Vantor {
namespace {

class TreeBuilder {
 public:
  explicit TreeBuilder(const ContentDatabase& database) : database_(database) {}

  /// `no_entry`: the exception's message if `tree` doesn't exist, with "{0}" for its uid.
  std::unique_ptr<BehaviorNode> BuildRoot(std::string_view tree, std::string_view no_entry) {
    const int32_t entry = database_.GetInt(tree, TreeColumnId::EntryNode, -1);
    if (entry < 0) throw Exception(Format(no_entry, tree));
    return BuildNode(tree, entry);
  }

 private:
  std::unique_ptr<BehaviorNode> BuildNode(std::string_view tree, int32_t index) {
    const Row& row = database_.GetRow(BehaviorSheetId::Nodes, Format("{0}_{1}", tree, index));
    Enter(row);
    BehaviorNode::List children;
    for (const int32_t child : row.GetIntArray(NodeColumnId::Childs)) {
      children.push_back(BuildNode(tree, child));
    }
    auto node = MakeNode(row, std::move(children));
    path_.pop_back();
    return node;
  }

  void Enter(const Row& row) {
    if (std::ranges::find(path_, &row) != path_.end()) {
      throw Exception(Format("Node {0} is its own descendant.", row.GetUid()));
    }
    if (path_.size() == BehaviorNodeFactory::MAX_DEPTH) {
      throw Exception(Format("Node {0} lies more than {1} deep.", row.GetUid(), path_.size()));
    }
    if (node_count_++ == BehaviorNodeFactory::MAX_NODES) {
      throw Exception(Format("There are more than {0} nodes.", BehaviorNodeFactory::MAX_NODES));
    }
    path_.push_back(&row);
  }

  std::unique_ptr<BehaviorNode> MakeNode(const Row& row, BehaviorNode::List children) {
    const std::string_view name = row.GetString(NodeColumnId::Name, "");
    const std::string_view type_name = row.GetString(NodeColumnId::Type, "");
    const auto types = row.GetStringArray(NodeColumnId::ParamTypes);
    const auto values = row.GetStringArray(NodeColumnId::ParamValues);
    const size_t count = std::min(types.size(), values.size());
    if (type_name == BehaviorNodeFactory::TREELINK_NODE_NAME) {
      if (count != 2) {
        throw Exception(Format("Tree Link Node has an invalid number of parameters: {0}", name));
      }
      return BuildRoot(values[0], "Unable to link tree using {0} - No Entry.");
    }

    const BehaviorNodeType* type = BehaviorNodeFactory::GetNodeType(type_name);
    if (!type) throw Exception(Format("Node Type {0} does not exist.", type_name));
    for (size_t i = 0; i < std::min(count, type->Parameters.size()); i++) {
      if (!NodeParameters::IsNameOf(types[i], type->Parameters[i].TypeName)) {
        throw Exception(Format("Unknown Param Type {0} in node {1}.", types[i], type_name));
      }
    }
    try {
      if (count != type->Parameters.size()) {
        throw Exception(Format("it takes {0} parameters", type->Parameters.size()));
      }
      auto node = type->Make(values);
      node->Initialize(std::string(name), std::move(children));
      return node;
    } catch (const Exception& problem) {
      throw Exception(Format("Cannot make {0} {1}: {2}", type_name, row.GetUid(), problem.what()));
    }
  }

  const ContentDatabase& database_;
  /// The rows from the root to the node that is being created.
  std::vector<const Row*> path_;
  int node_count_ = 0;
};

}  // namespace

std::unique_ptr<BehaviorTree> BehaviorNodeFactory::CreateBehaviorTree(
    std::string_view uid, const ContentDatabase& database) {
  try {
    return BuildOrThrow(uid, database);
  } catch (const Exception& problem) {
    Debug::LogError(problem.what());
    Debug::LogErrorFormat("Creating tree {0} failed - aborting.", uid);
    return nullptr;
  }
}

std::unique_ptr<BehaviorTree> BehaviorNodeFactory::BuildOrThrow(std::string_view uid,
                                                                const ContentDatabase& database) {
  auto root =
      TreeBuilder(database).BuildRoot(uid, "Cannot Create Behavior Tree For {0} - No Entry.");
  return std::make_unique<BehaviorTree>(std::string(uid), std::move(root));
}

const BehaviorNodeType* BehaviorNodeFactory::GetNodeType(std::string_view name) {
  static const BehaviorNodeTypes kTypes = [] {
    BehaviorNodeTypes types;
    AddLibraryNodes(types);
    AddGameNodes(types);
    return types;
  }();
  const auto found = std::ranges::find(kTypes, name, &BehaviorNodeType::Name);
  return found == kTypes.end() ? nullptr : &*found;
}

}  // namespace Vantor
