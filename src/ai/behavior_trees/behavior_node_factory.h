#pragma once

#include <cstddef>
#include <memory>
#include <string_view>

#include "core/vantor.h"

namespace Pellix {
class BehaviorTree;
class ContentDatabase;
struct BehaviorNodeType;
}

namespace Vantor {

/// Builds behaviour trees from the rows of their files; see `behavior_sheets.h`.
class BehaviorNodeFactory {
 public:
  /// A node of this type is replaced by another tree, whose uid is the node's first parameter.
  static constexpr std::string_view TREELINK_NODE_NAME = "TreeLinkNode";
  // Limits for a tree together with its linked trees. The depth is limited since nodes run
  // recursively.
  static constexpr int MAX_NODES = 10'000;
  static constexpr size_t MAX_DEPTH = 200;

  /// Null, with the reason in the log, if the tree can't be built.
  static std::unique_ptr<BehaviorTree> CreateBehaviorTree(std::string_view uid,
                                                          const ContentDatabase& database);
  /// Like `CreateBehaviorTree`, but throws the reason.
  static std::unique_ptr<BehaviorTree> BuildOrThrow(std::string_view uid,
                                                    const ContentDatabase& database);
  /// Null if no type of node has exactly this name.
  static const BehaviorNodeType* GetNodeType(std::string_view name);
};

}  // namespace Vantor
