/*
 * Brings up a real engine inside the test application, with a support class that creates the game.
 * The constructor registers that class, configures the engine while its object is inactive, then
 * activates it and runs one frame.
 */
#include "testing/test_framework.h"

#include "app/game.h"
#include "game/event_id.h"
#include "platform/scenes/scene_object.h"
#include "platform/scenes/type.h"

namespace Pellix {

namespace {

class TestEngineSupport : public IEngineSupport {
 public:
  void OnAwake() override { game_ = std::make_unique<Vantor::Game>(); }
  Cameras CreateCameras() override { return game_->CreateCameras(); }
  void OnStart() override {
    Service::InitializeEventManager(static_cast<int>(Vantor::EventId::Count));
  }
  void OnPause(bool, double) override {}
  void OnFocus(bool, double) override {}
  void OnQuit() override {}

 private:
  std::unique_ptr<Vantor::Game> game_;
};

}  // namespace

TestFramework::TestFramework(ApplicationOptions options,
                             const std::function<void(Engine&)>& configure)
    : application_(std::move(options)) {
  constexpr const char* kName = "Test.EngineSupport";
  // The registry outlives a framework, so a second one in the same process finds the name taken
  // and skips this.
  if (!Types::Find(kName)) Types::Register<TestEngineSupport>(kName);
  LogContext::Set(nullptr);
  const Ref<SceneObject> object = SceneObject::Create("Engine");
  // Holds the engine back until its support class and the caller's settings are in place.
  object->SetActive(false);
  host_ = object->Add<Engine>();
  host_->EngineSupportClassName = kName;
  if (configure) configure(*host_);
  object->SetActive(true);
  Step();
}

}  // namespace Pellix
