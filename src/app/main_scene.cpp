#include "app/main_scene.h"

#include "app/engine_support.h"
#include "platform/scene.h"
#include "platform/type.h"

namespace Vantor {

static void BuildMainScene() {
  const Pellix::Ref<Pellix::SceneObject> host = Pellix::SceneObject::Create("Engine");
  host->SetActive(false);
  host->Add<Pellix::Engine>()->EngineSupportClassName = "Vantor.Services.EngineSupport";
  host->SetActive(true);
}

void RegisterScenes() {
  Pellix::Types::Register<Services::EngineSupport>();
  Pellix::Scene::Register("MainScene", BuildMainScene);
}

}  // namespace Vantor
