#include "ai/behavior_trees/behavior_node.h"

#include <utility>

#include "entities/state_hash.h"
#include "platform/text/format.h"

namespace Pellix {

BehaviorNode::BehaviorNode(const BehaviorNode& other) : kind_(other.kind_), name_(other.name_) {
  children_.reserve(other.children_.size());
  for (const auto& child : other.children_) children_.push_back(child->Clone());
}

void BehaviorNode::Initialize(std::string name, List children) {
  if (children.empty() && kind_ != NodeKind::Leaf) {
    throw ArgumentException(kind_ == NodeKind::Decorator ? "Decorator node must have a child node"
                                                         : "Composite node must have child nodes");
  }
  if (kind_ != NodeKind::Composite) children.resize(kind_ == NodeKind::Decorator ? 1 : 0);
  name_ = std::make_shared<const std::string>(std::move(name));
  children_ = std::move(children);
}

void BehaviorNode::Reset() {
  state_ = NodeState::Closed;
  signal_ = ProcessSignal::Success;
  process_frame_ = 0;
  for (const auto& child : children_) child->Reset();
  ClearMemory();
}

ProcessSignal BehaviorNode::ProcessNode(FrameContext& context) {
  if (++context.Visits > FrameContext::MAX_VISITS) {
    throw Exception(Format("The tick does not end; it has come to {0}", GetName()));
  }
  std::vector<BehaviorNode*>& open = context.OpenNodes;
  open.push_back(this);
  if (context.OnEnter) context.OnEnter(*this);
  OnEnter(context);
  if (state_ == NodeState::Closed) {
    OnOpen(context);
    state_ = NodeState::Opened;
  }
  process_frame_ = context.FrameCount;
  signal_ = OnUpdate(context);
  if (signal_ != ProcessSignal::Running) {
    OnClose(context);
    state_ = NodeState::Closed;
  }
  OnExit(context);
  if (context.OnExit) context.OnExit(*this);
  if (signal_ == ProcessSignal::Running) return signal_;

  for (; open.back() != this; open.pop_back()) open.back()->Cancel(context);
  open.pop_back();
  return signal_;
}

void BehaviorNode::Cancel(FrameContext& context) {
  // Closes the node first, since `OnCancel` may send events that cancel the whole tree.
  if (std::exchange(state_, NodeState::Closed) == NodeState::Opened) OnCancel(context);
}

void BehaviorNode::AddState(StateHash& hash) const {
  hash.Add(state_, process_frame_);
  AddMemory(hash);
  for (const auto& child : children_) child->AddState(hash);
}

}  // namespace Pellix
