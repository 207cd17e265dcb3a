#include "compare.h"
#include "platform/animation/animator.h"
#include "platform/animation/particle_system.h"
#include "platform/bundle.h"
#include "platform/files.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/screen.h"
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

Vector3 GetPlace(int i) {
  return {static_cast<float>(i % 10 - 5), 0, static_cast<float>(i / 10 - 3) * 2};
}

/// All of them run, aim and shoot.
void MoveFigures(benchmark::State& state) {
  PictureApplication application;
  Screen::RequestResolution(16, 9);
  AddCamera();
  const Ref<SceneObject> blueprint = Load("characters", "charRook");
  std::vector<Ref<Animator>> figures;
  for (int i = 0; i < 60; i++) {
    const Ref<SceneObject> figure = SceneObject::Copy(blueprint);
    figure->SetPosition(GetPlace(i));
    figures.push_back(figure->Get<Animator>());
  }
  int frame = 0;
  for ([[maybe_unused]] const auto _ : state) {
    frame++;
    for (const Ref<Animator>& figure : figures) {
      figure->SetInteger("Motivation", frame / 60 % 3);
      figure->SetFloat("Yaw", static_cast<float>(frame % 90 - 45));
      if (frame % 20 == 0) figure->SetTrigger("Shoot");
    }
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
  int frame = 0;
  for ([[maybe_unused]] const auto _ : state) {
    const Ref<SceneObject>& effect = effects[frame++ % 20];
    effect->SetActive(false);
    effect->SetActive(true);
    application.Step(1 / 60.0);
  }
}

}  // namespace

void RegisterMotionBenchmarks() {
  Limit("frame of 60 figures that run, aim and shoot", 4000, MoveFigures);
  Limit("frame of 20 explosions", 4000, PlayEffects);
}

}  // namespace Pellix
