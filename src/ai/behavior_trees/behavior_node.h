#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "entities/entity.h"
#include "platform/text/enum_table.h"

namespace Pellix {

class BehaviorNode;

PELLIX_ENUM(ProcessSignal, Success, Failure, Running);

/// A node is open from the start of a run until the run ends or is cancelled.
enum class NodeState : uint8_t { Opened, Closed };

/// How many children a node has: none, exactly one, or at least one.
enum class NodeKind : uint8_t { Leaf, Decorator, Composite };

using BehaviorNodeEvent = std::function<void(BehaviorNode&)>;

/// One tick of a tree.
struct FrameContext {
  /// A tick that enters more nodes than this counts as endless, and throws.
  static constexpr int MAX_VISITS = 100'000;

  /// The entity that the tree controls. Events may destroy it, so check it before each use.
  EntityHandle Entity;
  /// In milliseconds.
  uint32_t DeltaTime = 0;
  /// The number of this tick of the tree, from 1.
  uint32_t FrameCount = 0;

  // Callbacks for debugging; may be empty.

  BehaviorNodeEvent OnEnter;
  BehaviorNodeEvent OnExit;

  // Updated by `ProcessNode`.

  /// The nodes entered in this tick that still run, in the order of entry.
  std::vector<BehaviorNode*> OpenNodes;
  int Visits = 0;
};

/// A node of a behaviour tree. It owns its children. To write a new type of node, derive from
/// `LeafNode`, `DecoratorNode` or `CompositeNode`; for a node that finishes in a single update, a
/// function is enough, see `behavior_node_type.h`.
class BehaviorNode {
 public:
  using List = std::vector<std::unique_ptr<BehaviorNode>>;

  BehaviorNode& operator=(const BehaviorNode&) = delete;
  virtual ~BehaviorNode() = default;

  /// Call this once, before all else. Drops surplus children; throws if there are too few.
  void Initialize(std::string name, List children);
  /// Copies the node with all descendants, and also their memory, which `Reset` clears.
  virtual std::unique_ptr<BehaviorNode> Clone() const = 0;
  /// Closes the node and its descendants without callbacks, and clears their memory.
  void Reset();

  /// Runs one update. If the node's run ends, its descendants that still run are cancelled.
  ProcessSignal ProcessNode(FrameContext& context);
  /// Cancels the node's run, but not its descendants. Does nothing if the node is closed.
  void Cancel(FrameContext& context);

  const std::string& GetName() const { return *name_; }
  NodeState GetState() const { return state_; }
  /// Result of the last update, also after the run has ended.
  ProcessSignal GetSignal() const { return signal_; }
  /// The last tick in which the node was processed; 0 for none.
  uint32_t GetProcessFrame() const { return process_frame_; }
  bool HasBeenProcessedBefore() const { return process_frame_ != 0; }
  /// Whether the node was processed in this tick or the previous one. In a tree's first tick also
  /// true for a node that was never processed.
  bool HasBeenProcessedRecently(const FrameContext& context) const {
    return process_frame_ + 1 >= context.FrameCount;
  }

  int GetChildCount() const { return static_cast<int>(children_.size()); }
  BehaviorNode& GetChild(int index = 0) const { return *children_[static_cast<size_t>(index)]; }

  /// The node's parameters and memory, for debugging.
  virtual std::string ToText() const { return ""; }
  void AddState(StateHash& hash) const;

 protected:
  explicit BehaviorNode(NodeKind kind) : kind_(kind) {}
  BehaviorNode(const BehaviorNode& other);

  // A run begins with `OnOpen` and ends with `OnClose` or, when it is cancelled, with `OnCancel`.
  // `OnEnter` is called at the start of each update, `OnExit` at its end.

  virtual void OnEnter(FrameContext&) {}
  /// In this hook `GetProcessFrame` does not yet return the present tick.
  virtual void OnOpen(FrameContext&) {}
  /// Any result other than `Running` ends the run.
  virtual ProcessSignal OnUpdate(FrameContext& context) = 0;
  virtual void OnClose(FrameContext&) {}
  virtual void OnExit(FrameContext&) {}
  /// Must not throw.
  virtual void OnCancel(FrameContext&) {}

  // Memory is what a node keeps from one update to the next. It survives the end of a run.

  virtual void ClearMemory() {}
  virtual void AddMemory(StateHash&) const {}

 private:
  NodeKind kind_;
  NodeState state_ = NodeState::Closed;
  ProcessSignal signal_ = ProcessSignal::Success;
  uint32_t process_frame_ = 0;
  List children_;
  // Shared with the node's clones.
  std::shared_ptr<const std::string> name_;
};

/// Gives the class `T` its kind, and clones it by its copy constructor.
template <class T, NodeKind kind>
class NodeOfKind : public BehaviorNode {
 public:
  static constexpr NodeKind KIND = kind;

  std::unique_ptr<BehaviorNode> Clone() const final {
    return std::make_unique<T>(static_cast<const T&>(*this));
  }

 protected:
  NodeOfKind() : BehaviorNode(kind) {}
};

template <class T>
using LeafNode = NodeOfKind<T, NodeKind::Leaf>;
template <class T>
using DecoratorNode = NodeOfKind<T, NodeKind::Decorator>;
template <class T>
using CompositeNode = NodeOfKind<T, NodeKind::Composite>;

}  // namespace Pellix
