/*
 * Measures what animated figures and particle effects cost per frame. Each benchmark creates an
 * application first, copies blueprints from the sample bundles into the scene, and then steps by a
 * sixtieth of a second in the timed loop. `Crowd` keeps the animators of its figures, and
 * `Command` gives them new parameters before each step. `DrawFigures` runs with bending or stiff
 * meshes, so that the two times can be compared.
 */
#include "compare.h"
#include "platform/animation/animator.h"
#include "platform/animation/particle_system.h"
#include "platform/bundle.h"
#include "platform/files.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/screen.h"
#include "platform/rendering/skinned_mesh_renderer.h"
#include "testing/picture_application.h"

namespace Pellix {
namespace {

Ref<SceneObject> Load(const std::string& bundle, const std::string& name) {
  const std::string path =
      GetSampleContent() + "/content/assets/assetbundles/android/" + bundle + ".hd.assetbundle";
  return As<SceneObject>(Bundle::OpenBytes(Files::ReadAll(path), path)->ReadNow(name));
}

void AddCamera() {
  const Ref<SceneObject> camera = SceneObject::Create("Camera");
  camera->SetPosition({0, 10, -14});
  camera->LookAt({0, 0, 0});
  camera->Add<Camera>();
}

// Ten to a row: x runs from -5 to 4, and the integer division moves z by 2 for each row. Index 37
// lands at x = 2, z = 0.
Vector3 GetPlace(int i) {
  return {static_cast<float>(i % 10 - 5), 0, static_cast<float>(i / 10 - 3) * 2};
}

/// 60 figures that all run, aim and shoot.
class Crowd {
 public:
  Crowd() {
    const Ref<SceneObject> blueprint = Load("characters", "charRook");
    for (int i = 0; i < 60; i++) {
      const Ref<SceneObject> figure = SceneObject::Copy(blueprint);
      figure->SetPosition(GetPlace(i));
      figures_.push_back(figure->Get<Animator>());
    }
  }
  /// Draws the same meshes without their bones.
  void Stiffen() {
    for (const Ref<Animator>& figure : figures_) {
      const Ref<SceneObject> object = figure->GetObject();
      // The mesh and the materials are read from this renderer before it is destroyed. The
      // animator stays, so `Command` still works on a stiff crowd.
      const auto bending = object->Get<SkinnedMeshRenderer>();
      object->Add<MeshFilter>()->SetSharedMesh(bending->GetSharedMesh());
      object->Add<MeshRenderer>()->SetSharedMaterials(bending->GetSharedMaterials());
      bending->Destroy();
    }
  }
  void Command() {
    frame_++;
    for (const Ref<Animator>& figure : figures_) {
      // Changes every 60 frames: 0 up to frame 59, 1 up to 119, 2 up to 179, then 0 again. The yaw
      // below climbs to 44 and then jumps back to -45.
      figure->SetInteger("Motivation", frame_ / 60 % 3);
      figure->SetFloat("Yaw", static_cast<float>(frame_ % 90 - 45));
      if (frame_ % 20 == 0) figure->SetTrigger("Shoot");
    }
  }

 private:
  std::vector<Ref<Animator>> figures_;
  int frame_ = 0;
};

void MoveFigures(benchmark::State& state) {
  TestApplication application;
  Crowd crowd;
  for ([[maybe_unused]] const auto _ : state) {
    crowd.Command();
    application.Step(1 / 60.0);
  }
}

/// The processor plays the graphics card here, so only the difference tells anything.
void DrawFigures(benchmark::State& state, bool is_stiff) {
  PictureApplication application;
  Screen::RequestResolution(16, 9);
  AddCamera();
  Crowd crowd;
  if (is_stiff) crowd.Stiffen();
  application.Step();  // Makes shaders.
  for ([[maybe_unused]] const auto _ : state) {
    crowd.Command();
    application.Step(1 / 60.0);
  }
}

void PlayEffects(benchmark::State& state) {
  PictureApplication application;
  Screen::RequestResolution(16, 9);
  AddCamera();
  const Ref<SceneObject> blueprint = Load("effects", "fx_explosion");
  std::vector<Ref<SceneObject>> effects;
  for (int i = 0; i < 20; i++) {
    effects.push_back(SceneObject::Copy(blueprint));
    effects.back()->SetPosition(GetPlace(i));
  }
  // `frame` lives in the closure and survives between calls, so each call restarts the next effect
  // while the other 19 go on, each at a different age. After the 20 calls of the warm-up, the
  // timed loop begins again with effect 0.
  auto restart_one = [&, frame = 0]() mutable {
    const Ref<SceneObject>& effect = effects[frame++ % 20];
    effect->SetActive(false);
    effect->SetActive(true);
    application.Step(1 / 60.0);
  };
  // The first frames make shaders.
  for (int i = 0; i < 20; i++) restart_one();
  for ([[maybe_unused]] const auto _ : state) restart_one();
}

}  // namespace

void RegisterMotionBenchmarks() {
  Limit("60 figures run, aim and shoot", 1000, MoveFigures);
  Compare(
      "drawing 60 figures that bend", [](auto& state) { DrawFigures(state, false); },
      "drawing stiff ones", [](auto& state) { DrawFigures(state, true); });
  Limit("frame of 20 explosions", 4000, PlayEffects);
}

}  // namespace Pellix
