/*
 * Keeps a collider in its set while it is enabled; changes reported outside that time are ignored.
 */
#include "platform/shapes/collider.h"

#include "platform/shapes/collider_set.h"

namespace Pellix::inline Platform {

void Collider::MarkChanged() {
  if (set_) set_->MarkChanged(place_in_set_);
}

void Collider::OnEnable() {
  set_ = &GetSet();
  set_->Add(*this);
}

void Collider::OnDisable() {
  set_->Remove(*this);
  set_ = nullptr;
}

}  // namespace Pellix::inline Platform
