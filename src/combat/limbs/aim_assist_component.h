#pragma once

#include <string_view>

#include "entities/entity.h"
#include "game/event_observers.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// A ball around a character's model, much wider than its limbs. When the player's aim meets it,
/// the camera snaps to its middle. Shots pass through. Disabled for dead and benched characters.
class AimAssistComponent final : public CustomComponent<AimAssistComponent> {
 public:
  static constexpr std::string_view AIM_ASSIST_OBJECT_NAME = "AimAssist";

  /// Nothing happens if the ball is there. The entity needs limbs.
  void SetUp(SceneObject& model);
  void TearDown() { Destroy(std::exchange(object_, nullptr)); }
  void SetEnabled(bool is_enabled) {
    if (object_) object_->SetActive(is_enabled);
  }
  /// Above the model's root. The ball keeps its size.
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
