#include "fuzz.h"
#include "platform/animation/animator.h"
#include "platform/blueprints/asset_reader.h"
#include "testing/test_application.h"

/// Reads an object of a bundle, whose kind is the first byte, and lets it live for a moment.
void Pellix::Fuzz(ByteView input) {
  static TestApplication application;
  if (input.empty()) return;
  const auto kind = static_cast<AssetKind>(input[0]);
  const std::unique_ptr<EngineObject> asset =
      ReadAsset(kind, "asset", input.subspan(1), [](std::string_view) { return nullptr; });
  const Ref<EngineObject> ref = asset.get();
  Ref<SceneObject> object = SceneObject::Create("object");
  if (const auto blueprint = As<SceneObject>(ref)) SceneObject::Copy(blueprint, object);
  if (const auto controller = As<AnimatorController>(ref)) {
    object->Add<Animator>()->SetController(controller);
  }
  application.Step(0.1);
  application.Step(0.1);
  Destroy(object);
  application.Step();
}
