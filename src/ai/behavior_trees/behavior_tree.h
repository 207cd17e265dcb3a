#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ai/behavior_trees/behavior_node.h"
#include "core/collections/pool.h"

namespace Pellix {

/// Makes the decisions of one entity. Each tick begins at the root; nodes that were running and are
/// not reached again are cancelled, so that a more urgent branch can take over at any time.
class BehaviorTree final : public IPoolable {
 public:
  BehaviorTree(std::string uid, std::unique_ptr<BehaviorNode> root);

  /// Creates a copy whose nodes have never run.
  std::unique_ptr<BehaviorTree> Replicate() const;

  /// Runs one tick of `dt` milliseconds. If a node throws, closes all nodes and rethrows.
  ProcessSignal ProcessTree(uint32_t dt, Entity& entity);
  /// Cancels all running nodes. During a tick, they are only cancelled at its end.
  void Cancel();

  const std::string& GetUid() const { return uid_; }
  BehaviorNode& GetRoot() const { return *root_; }
  uint32_t GetProcessFrameCount() const { return context_.FrameCount; }
  /// The uid and the running nodes, for debugging.
  std::string ToText() const;
  void AddState(StateHash& hash) const;

 private:
  void OnReturnToPool() override { root_->Reset(); }
  void EndTick();

  std::string uid_;
  std::unique_ptr<BehaviorNode> root_;
  FrameContext context_;
  /// The nodes that were still running after the last tick.
  std::vector<BehaviorNode*> previous_open_nodes_;
  bool is_ticking_ = false;
  bool is_cancel_due_ = false;
};

}  // namespace Pellix
