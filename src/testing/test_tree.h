#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "ai/behavior_trees/behavior_tree.h"
#include "platform/system/bytes.h"

namespace Vantor {

/// Builds behaviour trees from text in the format that `tools/content_builder` reads. Mistakes in
/// the text throw.
class TestTree {
 public:
  /// Builds a tree that links to no other.
  static std::unique_ptr<BehaviorTree> Build(std::string_view text);
  /// Lets the current simulation's loader, which is created if necessary, provide the tree
  /// immediately, as if its file had been loaded.
  static void Provide(std::string_view uid, std::string_view text);
  static Bytes WriteFile(std::string_view uid, std::string_view text);

  /// Runs `count` ticks of 50 ms, and returns the initials of the results, such as "RRS".
  static std::string Tick(BehaviorTree& tree, Entity& entity, size_t count = 1);
};

}  // namespace Vantor
