#include <string>
#include <vector>

#include "compare.h"
#include "platform/rendering/back_end.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/cube.h"
#include "platform/rendering/drawing.h"
#include "platform/rendering/light.h"
#include "platform/rendering/mesh_renderer.h"
#include "platform/rendering/screen.h"
#include "platform/scene_object.h"
#include "testing/picture_application.h"

namespace Pellix {
namespace {

/// A battle as far as the renderer knows one: a map of 500 objects made from 40 models in 20
/// materials, and 60 figures, each with a material of its own.
class Battle {
 public:
  Battle() {
    std::vector<Ref<Material>> materials;
    for (int i = 0; i < 20; i++) {
      materials.push_back(CreateAsset<Material>(Shader::Find("Pellix/Lit")));
    }
    std::vector<Ref<Mesh>> models;
    for (int i = 0; i < 40; i++) models.push_back(CreateAsset<Mesh>(*GetCubeMesh()));
    for (int i = 0; i < 500; i++) {
      const Ref<SceneObject> object = AddObject(models[i % 40], i);
      object->Get<MeshRenderer>()->SetSharedMaterial(materials[i % 20]);
    }
    for (int i = 0; i < 60; i++) {
      figures_.push_back(AddObject(models[i % 6], i * 8));
      figures_.back()->Get<MeshRenderer>()->GetMaterial();
    }
    const Ref<SceneObject> sun = SceneObject::Create("Sun");
    sun->SetEulerAngles({50, 30, 0});
    sun->Add<Light>()->SetShadows(LightShadows::Hard);
    const Ref<SceneObject> camera = SceneObject::Create("Camera");
    camera->SetPosition({0, 20, -25});
    camera->LookAt({0, 0, 0});
    camera->Add<Camera>();
  }

  void Step() {
    for (const Ref<SceneObject>& figure : figures_) figure->RotateLocal({0, 3, 0});
    application_.Step(1 / 60.0);
  }

 private:
  static Ref<SceneObject> AddObject(const Ref<Mesh>& model, int place) {
    const Ref<SceneObject> object = SceneObject::CreateCube();
    object->Get<MeshFilter>()->SetSharedMesh(model);
    object->SetPosition(
        {static_cast<float>(place % 25 - 12), 0, static_cast<float>(place / 25 - 10)});
    object->SetLocalScale(Vector3::One() * 0.5F);
    return object;
  }

  PictureApplication application_;
  std::vector<Ref<SceneObject>> figures_;
};

void DrawBattle(benchmark::State& state) {
  Battle battle;
  // The processor plays the graphics card here; with hardly a pixel to draw, that counts little.
  Screen::RequestResolution(16, 9);
  battle.Step();
  const auto count_calls = [] { return Drawing::GetBackEnd()->GetStatistics().DrawCalls; };
  const int64_t calls_before = count_calls();
  for ([[maybe_unused]] const auto _ : state) battle.Step();
  const int64_t calls = (count_calls() - calls_before) / state.iterations();
  state.SetLabel(std::to_string(calls) + " draw calls");
}

}  // namespace

void RegisterRenderingBenchmarks() {
  Limit("frame of 500 map objects and 60 figures", 8000, DrawBattle);
}

}  // namespace Pellix
