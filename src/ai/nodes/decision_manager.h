#pragma once

#include <map>
#include <memory>

#include "ai/behavior_trees/behavior_node.h"

namespace Vantor {

/// Decisions that a team can make for its members. There are none yet.
PELLIX_ENUM(DeciderType, Count);

/// Limits which members of a team may do something at the same time.
class IDecider {
 public:
  virtual ~IDecider() = default;

  /// `Success` grants the request, `Failure` refuses it, and `Running` asks the entity to wait.
  virtual ProcessSignal Consult(Entity& entity) = 0;
  /// Takes back what `Consult` has granted. Does nothing if nothing was granted.
  virtual void Release(Entity& entity) = 0;
};

/// The deciders of one simulation, which trees ask through `ConsultDeciderNode`.
class DecisionManager {
 public:
  /// Throws if there is already a decider of this type.
  void AddDecider(DeciderType type, std::unique_ptr<IDecider> decider);
  bool HasDecider(DeciderType type) const { return deciders_.contains(type); }

  // These functions throw if there is no decider of this type.

  ProcessSignal ConsultDecider(DeciderType type, Entity& entity);
  void ReleaseFromDecider(DeciderType type, Entity& entity);

 private:
  std::map<DeciderType, std::unique_ptr<IDecider>> deciders_;
};

}  // namespace Vantor
