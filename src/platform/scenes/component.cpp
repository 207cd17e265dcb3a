/*
 * Moves a component through its life by comparing its flags with the state of its object. Enabling
 * and destroying go through `UpdateActivity`, which calls the `On...` functions for whatever
 * changed. Destruction then runs `EndActivity` and makes the object forget the component.
 */
#include "platform/scenes/component.h"

#include <utility>

#include "platform/scenes/scene.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

Ref<SceneObject> Component::GetObject() const { return object_; }

void Component::SetEnabled(bool enabled) {
  is_enabled_ = enabled;
  if (object_) UpdateActivity();
}

void Component::Destroy() {
  if (is_ended_) return;
  // Set before any callback, so that a nested `Destroy` returns at once and `UpdateActivity`
  // treats the component as inactive.
  is_ended_ = true;
  UpdateActivity();
  EndActivity();
  EndLife();
  object_->Forget(*this);
}

void Component::FollowObject() { object_->has_followers_ = true; }

std::unique_ptr<Component> Component::Copy() const {
  throw NotSupportedException(ToText() + " cannot be copied");
}

void Component::UpdateActivity() {
  const bool is_active = object_->IsActiveInHierarchy() && !is_ended_;
  if (is_active && !is_woken_) {
    is_woken_ = true;
    Scene::Enlist(*this);
    Scene::Call(*this, "OnWake", [&] { OnWake(); });
  }
  // Checked again after each call, which may have disabled the component or its object.
  const bool is_still_active = object_->IsActiveInHierarchy() && !is_ended_;
  if (std::exchange(is_activated_, is_still_active) != is_still_active && is_still_active) {
    Scene::Call(*this, "OnActivate", [&] { OnActivate(); });
  }
  const bool should_run = object_->IsActiveInHierarchy() && !is_ended_ && is_enabled_;
  if (should_run == is_running_) return;
  // Stored before the call, so that a change made within `OnEnable` or `OnDisable` is compared
  // with the new state.
  is_running_ = should_run;
  if (should_run) {
    Scene::Call(*this, "OnEnable", [&] { OnEnable(); });
  } else {
    Scene::Call(*this, "OnDisable", [&] { OnDisable(); });
  }
}

void Component::EndActivity() {
  if (std::exchange(is_woken_, false)) {
    Scene::Call(*this, "OnDestroyed", [&] { OnDestroyed(); });
  }
  // A behaviour can have routines without ever having woken.
  Scene::Delist(*this);
}

}  // namespace Pellix::inline Platform
