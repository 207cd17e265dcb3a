#pragma once

#include <string_view>

#include "entities/entity.h"
#include "game/event_observers.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// A large sphere around a character's model. If aim assist is on and the player points at the
/// sphere when zooming in, the camera turns toward the sphere's centre. The sphere doesn't stop
/// shots, and is disabled for dead and benched characters.
class AimAssistComponent final : public CustomComponent<AimAssistComponent> {
 public:
  static constexpr std::string_view AIM_ASSIST_OBJECT_NAME = "AimAssist";

  /// Adds the sphere to the character's model, unless that was already done. The entity must have
  /// limbs.
  void SetUp(SceneObject& model);
  void TearDown() { Destroy(std::exchange(object_, nullptr)); }
  void SetEnabled(bool is_enabled) {
    if (object_) object_->SetActive(is_enabled);
  }
  /// `y`: the height above the model's root. The sphere's size stays the same.
  void SetVerticalPosition(float y);

  const Ref<SceneObject>& GetAimAssistObject() const { return object_; }

 private:
  void OnDetached(Entity&) override {
    TearDown();
    events_.Clear();
  }

  Ref<SceneObject> object_;
  EventObservers events_;
};

}  // namespace Vantor
