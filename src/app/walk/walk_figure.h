#pragma once

#include <string>

#include "assets/asset_manager.h"
#include "core/vantor.h"
#include "entities/entity.h"
#include "platform/animation/animator.h"

namespace Vantor {

/// Provisional: on the model of a hero in a `MapWalk`, in the place of its animation component and
/// its timelines. It tells the animator what the body does, and lets the feet sound and raise dust.
class WalkFigure final : public AnimationEventReceiver {
 public:
  /// `dust`: an effect, which may still load or be missing. `step_sound`: as the banks call it.
  WalkFigure(Entity* body, AssetHandle dust, std::string step_sound)
      : body_(body), dust_asset_(std::move(dust)), step_sound_(std::move(step_sound)) {}

 private:
  void OnFrame(float dt) override;
  void OnAnimationEvent(const std::string& name) override;

  EntityHandle body_;
  AssetHandle dust_asset_;
  Ref<SceneObject> dust_;
  std::string step_sound_;
};

}  // namespace Vantor
