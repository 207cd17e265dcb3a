/*
 * Measures what a frame costs with animated figures, a map, an interface and particle effects.
 * Each benchmark creates its application first, fills the scene with copies of blueprints that
 * `Load` finds by the beginning of their names, and steps the application in the timed loop.
 * `DrawBattle` combines the figures, the map and the interface, while `MoveFigures` has only the
 * figures and no camera. The drawing benchmarks step before their loops, which keeps the first
 * compilation of shaders out of the times.
 */
#include <cstdlib>

#include "compare.h"
#include "platform/animation/animator.h"
#include "platform/animation/particle_system.h"
#include "platform/bundles/bundle.h"
#include "platform/rendering/back_end.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/drawing.h"
#include "platform/rendering/light.h"
#include "platform/system/files.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "testing/picture_application.h"

namespace Pellix {
namespace {

/// All blueprints of a bundle of the sample art whose names start with `beginning`.
std::vector<Ref<SceneObject>> Load(const std::string& bundle_name, std::string_view beginning) {
  const std::string path = GetSampleContent() + "/content/assets/assetbundles/android/" +
                           bundle_name + ".hd.assetbundle";
  const Ref<Bundle> bundle = Bundle::OpenBytes(Files::ReadAll(path), path);
  std::vector<Ref<SceneObject>> blueprints;
  for (const std::string_view name : bundle->GetNames()) {
    if (!name.starts_with(beginning)) continue;
    // An asset of another kind can have a matching name. The cast gives null for it, and it is
    // left out.
    if (const auto blueprint = As<SceneObject>(bundle->ReadNow(name))) {
      blueprints.push_back(blueprint);
    }
  }
  // Callers use the number of blueprints as a divisor or take the first one, so an empty list must
  // not reach them.
  if (blueprints.empty()) throw Exception(path + " has no " + std::string(beginning));
  return blueprints;
}

void AddCamera() {
  const Ref<SceneObject> camera = SceneObject::Create("Camera");
  camera->SetPosition({0, 20, -25});
  camera->LookAt({0, 0, 0});
  camera->Add<Camera>();
}

// The 60 figures fill six rows of ten, from x = -5, z = -6 for index 0 to x = 4, z = 4 for index
// 59.
Vector3 GetPlace(int i) {
  return {static_cast<float>(i % 10 - 5), 0, static_cast<float>(i / 10 - 3) * 2};
}

/// 60 figures that stand, run, aim and shoot.
class Crowd {
 public:
  Crowd() {
    const auto kinds = Load("characters", "char");
    for (int i = 0; i < 60; i++) {
      // Takes the kinds in turn: if there were 7, figure 9 would be a copy of kind 2.
      const Ref<SceneObject> figure = SceneObject::Copy(kinds[i % kinds.size()]);
      figure->SetPosition(GetPlace(i));
      figures_.push_back(figure->Get<Animator>());
    }
  }
  void Command() {
    frame_++;
    for (const Ref<Animator>& figure : figures_) {
      // At frame 130, this is 130 / 60 % 3 = 2 and the yaw is 130 % 90 - 45 = -5. The next shot
      // follows at frame 140.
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

void AddMap() {
  const auto kinds = Load("objects", "obj_");
  // Makes 25 columns and 20 rows, one unit apart: x runs from -12 to 12 and z from -10 to 9.
  for (int i = 0; i < 500; i++) {
    SceneObject::Copy(kinds[i % kinds.size()])
        ->SetPosition({static_cast<float>(i % 25 - 12), 0, static_cast<float>(i / 25 - 10)});
  }
  const Ref<SceneObject> sun = SceneObject::Create("Sun");
  sun->SetEulerAngles({50, 30, 0});
  sun->Add<Light>()->SetShadows(LightShadows::Hard);
}

/// Adds 150 plates with a text each, and returns one of the texts.
Ref<Label> AddDisplay() {
  const Ref<SceneObject> canvas = SceneObject::Create("Canvas");
  canvas->Add<Canvas>();
  Ref<Label> label;
  for (int i = 0; i < 150; i++) {
    const Ref<SceneObject> plate = canvas->AddChild("plate");
    plate->Add<Image>();
    plate->Get<RectTransform>()->SetSizeDelta({80, 24});
    // Makes 15 columns and 10 rows. Steps of 88 by 30 leave gaps of 8 and 6 between plates of 80
    // by 24, so none overlap.
    plate->SetLocalPosition(
        {static_cast<float>(i % 15 - 7) * 88, static_cast<float>(i / 15) * 30, 0});
    label = plate->AddChild("text")->Add<Label>();
    label->SetText(std::to_string(1000 + i));
  }
  // This is the text of the last plate, which begins as "1149".
  return label;
}

/// Everything is visible, the sun casts shadows, and in each frame figures move and a text changes.
void DrawBattle(benchmark::State& state) {
  PictureApplication application(1334, 750);
  AddCamera();
  AddMap();
  Crowd crowd;
  const Ref<Label> clock = AddDisplay();
  application.Step();  // Compiles shaders.
  const auto count_calls = [] { return Drawing::GetBackEnd()->GetStatistics().DrawCalls; };
  // Read after the first frame, so that its calls don't count. The label divides the difference by
  // the number of passes and drops the fraction.
  const int64_t calls_before = count_calls();
  for (int frame = 0; [[maybe_unused]] const auto _ : state) {
    crowd.Command();
    // The text differs from that of the frame before: it counts from 0 to 99 and starts over.
    clock->SetText(std::to_string(frame++ % 100));
    application.Step(1 / 60.0);
  }
  state.SetLabel(std::to_string((count_calls() - calls_before) / state.iterations()) +
                 " draw calls");
}

void PlayEffects(benchmark::State& state) {
  PictureApplication application;
  AddCamera();
  // Takes the first match. `Load` throws if there is none, so the index is valid.
  const Ref<SceneObject> blueprint = Load("effects", "fx_explosion")[0];
  std::vector<Ref<SceneObject>> effects;
  for (int i = 0; i < 20; i++) {
    effects.push_back(SceneObject::Copy(blueprint));
    effects.back()->SetPosition(GetPlace(i));
  }
  // The counter belongs to the closure and goes on from call to call, so one effect restarts in
  // each frame. The 20 calls before the timed loop start each effect once, so that loop begins
  // with all of them at different ages.
  auto restart_one = [&, frame = 0]() mutable {
    const Ref<SceneObject>& effect = effects[frame++ % 20];
    effect->SetActive(false);
    effect->SetActive(true);
    application.Step(1 / 60.0);
  };
  // The first frames compile shaders.
  for (int i = 0; i < 20; i++) restart_one();
  for ([[maybe_unused]] const auto _ : state) restart_one();
}

}  // namespace

void RegisterRenderingBenchmarks() {
  // Makes a software driver accept all calls but draw nothing. With "GALLIUM_NOOP=0" in the
  // environment, the times include the drawing.
  setenv("GALLIUM_NOOP", "1", /*replace=*/0);
  // Registering only stores the functions. They run later, so the variable is set before any of
  // them creates an application. It holds for the whole process, including the benchmarks of other
  // files.
  Limit("60 figures, 500 map objects, 300 UI elements", 8000, DrawBattle);
  Limit("60 figures run, aim and shoot", 1000, MoveFigures);
  Limit("frame of 20 explosions", 4000, PlayEffects);
}

}  // namespace Pellix
