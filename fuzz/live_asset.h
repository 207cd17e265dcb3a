#pragma once

#include "platform/animation/animator.h"
#include "platform/scenes/scene_object.h"
#include "testing/test_application.h"

namespace Pellix {

/// Not a `TestApplication`, which keeps all warnings and errors, and would run out of memory within
/// an hour.
inline Application& GetApplication() {
  static const TemporaryFolder kFolder;
  static Application application({.DataFolder = kFolder.GetPath(), .HasManualClock = true});
  return application;
}

/// Uses an asset from a bundle in the scene for a few frames.
inline void LetLive(const Ref<EngineObject>& asset, Application& application) {
  Ref<SceneObject> object = SceneObject::Create("object");
  if (const auto blueprint = As<SceneObject>(asset)) SceneObject::Copy(blueprint, object);
  if (const auto controller = As<AnimatorController>(asset)) {
    object->Add<Animator>()->SetController(controller);
  }
  application.Step(0.1);
  application.Step(0.1);
  Destroy(object);
  application.Step();
}

}  // namespace Pellix
