#include "testing/test_framework.h"

#include "camera_input/camera_manager.h"
#include "game/event_id.h"
#include "game/game_service.h"
#include "platform/scenes/scene_object.h"
#include "platform/scenes/type.h"
#include "screens/base/ui_startup.h"

namespace Pellix {

namespace {

class TestEngineSupport : public IEngineSupport {
 public:
  void OnAwake() override { service_ = std::make_unique<Vantor::GameService>(); }
  Cameras CreateCameras() override {
    Vantor::CameraManager& cameras = service_->CameraManager.Create();
    Vantor::InitializeScreenManager();
    return {&cameras.MainWorldCamera, &cameras.MainUICamera};
  }
  void OnStart() override {
    Service::InitializeEventManager(static_cast<int>(Vantor::EventId::Count));
  }
  void OnPause(bool, double) override {}
  void OnFocus(bool, double) override {}
  void OnQuit() override {}

 private:
  std::unique_ptr<Vantor::GameService> service_;
};

}  // namespace

TestFramework::TestFramework(ApplicationOptions options,
                             const std::function<void(Engine&)>& configure)
    : application_(std::move(options)) {
  constexpr const char* kName = "Test.EngineSupport";
  if (!Types::Find(kName)) Types::Register<TestEngineSupport>(kName);
  LogContext::Set(nullptr);
  const Ref<SceneObject> object = SceneObject::Create("Engine");
  object->SetActive(false);
  host_ = object->Add<Engine>();
  host_->EngineSupportClassName = kName;
  if (configure) configure(*host_);
  object->SetActive(true);
  Step();
}

}  // namespace Pellix
