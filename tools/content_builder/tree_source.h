#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/system/bytes.h"
#include "problems.h"

namespace Vantor {

/// A behaviour tree that was read from a text. Each line of the text is a node: its type, then its
/// values. The node's children are indented below it. "Link" inserts another tree.
///
///     # Hides when it is hit, and else keeps firing.
///     SelectorNode
///       SequenceNode
///         IsHitRecentlyCheckNode 800
///         FlagToTakeCoverNode
///       Link aim_and_fire
struct TreeSource {
  std::string Uid;
  /// The uids of the trees to which this tree links.
  std::vector<std::string> Dependencies;
  /// The tree in the program's file format.
  Pellix::Bytes File;
};

/// Checks types and values of nodes as the program would. `file` names the text in problems.
TreeSource ReadTree(std::string_view uid, std::string_view text, const std::string& file,
                    Problems& problems);

/// Reports trees that the program couldn't build, for instance since a linked tree is missing.
/// `folder`: the folder of the trees, for the reports.
void CheckTrees(const std::vector<TreeSource>& trees, const std::string& folder,
                Problems& problems);

}  // namespace Vantor
