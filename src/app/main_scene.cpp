/*
 * Describes the two scenes in code and registers them by name, together with the types they refer
 * to. Registering only stores the build functions.
 */
#include "app/main_scene.h"

#include "app/engine_support.h"
#include "app/splash.h"
#include "camera_input/rendering/component_types.h"
#include "core/vantor.h"
#include "network/replication/network_start_position.h"
#include "platform/rendering/camera.h"
#include "platform/scenes/scene.h"
#include "platform/scenes/type.h"
#include "platform/ui/canvas.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {

static void BuildSplashScene() {
  const Ref<SceneObject> eye = SceneObject::Create("UICamera");
  const Ref<Camera> camera = eye->Add<Camera>();
  camera->SetClearMode(ClearMode::SolidColor);
  camera->SetBackgroundColor({0, 0, 0, 1});
  camera->SetOrthographic(true);
  // Puts the near plane as far behind the camera as the far plane is in front: a far plane of 1000
  // gives -1000, so objects at the camera's own depth are drawn too.
  camera->SetNearPlane(-camera->GetFarPlane());

  const Ref<SceneObject> screen = eye->AddChild("Canvas");
  const Ref<Canvas> canvas = screen->Add<Canvas>();
  canvas->SetRenderMode(RenderMode::ScreenCamera);
  canvas->SetCamera(camera);
  screen->Add<CanvasScaler>()->SetReferenceResolution({1334, 750});

  SceneObject::Create("Splash")->Add<Splash>();
}

static void BuildMainScene() {
  const Ref<SceneObject> host = SceneObject::Create("Engine");
  // The host stays inactive until the fields are set, so that the engine does not start without
  // its support class.
  host->SetActive(false);
  const Ref<Engine> engine = host->Add<Engine>();
  engine->EngineSupportClassName = "Vantor.Services.EngineSupport";
  // Nothing handles `OnSwipe`, and a quick mouse movement must turn the view at once.
  engine->SwipeTolerance = 50;
  host->SetActive(true);
}

void RegisterScenes() {
  Types::Register<Services::EngineSupport>();
  RegisterLightPacksAndTrails();
  RegisterGameUiComponents();
  NetworkStartPosition::Register();
  Scene::Register("Splash", BuildSplashScene);
  // `main` loads this scene as "MainScene" for a server, so the constant must keep that value.
  Scene::Register(Splash::MAIN_SCENE_NAME, BuildMainScene);
}

}  // namespace Vantor
