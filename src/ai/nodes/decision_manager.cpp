/*
 * Keeps at most one decider for each type and passes requests and releases on to it, with an
 * exception if the type has none.
 */
#include "ai/nodes/decision_manager.h"

#include "platform/text/format.h"

namespace Vantor {

void DecisionManager::AddDecider(DeciderType type, std::unique_ptr<IDecider> decider) {
  // If the type is taken, `try_emplace` keeps the old decider.
  if (!deciders_.try_emplace(type, std::move(decider)).second) {
    throw ArgumentException(Format("There is a decider of the type {0} already", type));
  }
}

ProcessSignal DecisionManager::ConsultDecider(DeciderType type, Entity& entity) {
  // Must come before the lookup, since `[]` would insert a null pointer for a missing type.
  if (!HasDecider(type)) throw Exception("Decider to consult doesn't exist!");
  return deciders_[type]->Consult(entity);
}

void DecisionManager::ReleaseFromDecider(DeciderType type, Entity& entity) {
  if (!HasDecider(type)) throw Exception("Decider to release from doesn't exist!");
  deciders_[type]->Release(entity);
}

}  // namespace Vantor
