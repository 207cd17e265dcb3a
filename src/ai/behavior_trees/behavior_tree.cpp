#include "ai/behavior_trees/behavior_tree.h"

#include <cassert>
#include <utility>

#include "entities/state_hash.h"
#include "platform/text/format.h"

namespace Pellix {

static size_t CountNodes(const BehaviorNode& node) {
  size_t count = 1;
  for (int i = 0; i < node.GetChildCount(); i++) count += CountNodes(node.GetChild(i));
  return count;
}

BehaviorTree::BehaviorTree(std::string uid, std::unique_ptr<BehaviorNode> root)
    : uid_(std::move(uid)), root_(std::move(root)) {
  if (!root_) throw ArgumentException("Unable to initialize null root to Behavior Tree");
  const size_t count = CountNodes(*root_);
  context_.OpenNodes.reserve(count);
  previous_open_nodes_.reserve(count);
}

std::unique_ptr<BehaviorTree> BehaviorTree::Replicate() const {
  auto replica = std::make_unique<BehaviorTree>(uid_, root_->Clone());
  replica->root_->Reset();
  return replica;
}

ProcessSignal BehaviorTree::ProcessTree(uint32_t dt, Entity& entity) {
  assert(!is_ticking_);
  is_ticking_ = true;
  context_.Entity = &entity;
  context_.DeltaTime = dt;
  context_.FrameCount++;
  context_.Visits = 0;
  try {
    root_->ProcessNode(context_);
  } catch (...) {
    is_cancel_due_ = true;
    EndTick();
    throw;
  }
  EndTick();
  return root_->GetSignal();
}

void BehaviorTree::EndTick() {
  for (BehaviorNode* node : previous_open_nodes_) {
    if (node->GetProcessFrame() != context_.FrameCount) node->Cancel(context_);
  }
  previous_open_nodes_.swap(context_.OpenNodes);
  context_.OpenNodes.clear();
  is_ticking_ = false;
  if (std::exchange(is_cancel_due_, false)) Cancel();
}

void BehaviorTree::Cancel() {
  if (is_ticking_) {
    is_cancel_due_ = true;
    return;
  }
  for (BehaviorNode* node : previous_open_nodes_) node->Cancel(context_);
}

std::string BehaviorTree::ToText() const {
  std::string text = uid_;
  for (const BehaviorNode* node : previous_open_nodes_) {
    if (node->GetState() == NodeState::Closed) continue;
    text += Format("\n> {0}", node->GetName());
    if (const std::string details = node->ToText(); !details.empty()) text += "\n" + details;
  }
  return text;
}

void BehaviorTree::AddState(StateHash& hash) const { hash.Add(uid_, context_.FrameCount, *root_); }

}  // namespace Pellix
