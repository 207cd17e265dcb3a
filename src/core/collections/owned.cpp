/*
 * Keeps the filled fields in order of creation, so that clearing can destroy from the back.
 */
#include "core/collections/owned.h"

namespace Pellix::inline Collections {

void Owner::Clear() {
  while (!filled_.empty()) filled_.back()->Reset();
}

void OwnedBase::Reset() {
  if (!object_) return;
  // Leaving the list here is what ends the loop in `Clear`.
  std::erase(owner_.filled_, this);
  destroy_(std::exchange(object_, nullptr));
}

void OwnedBase::Take(void* object, void (*destroy)(void*)) {
  Reset();
  object_ = object;
  destroy_ = destroy;
  owner_.filled_.push_back(this);
}

}  // namespace Pellix::inline Collections
