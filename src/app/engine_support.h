#pragma once

#include <memory>

#include "core/host/engine.h"

namespace Vantor {

class Game;
class StartupManager;

namespace Services {

/// Called by the framework's host: creates the game's locators, begins the start-up, and turns
/// pausing, changes of focus and quitting into client events.
class EngineSupport final : public Pellix::IEngineSupport {
 public:
  EngineSupport();
  ~EngineSupport() override;

  void OnAwake() override;
  Cameras CreateCameras() override;
  void OnStart() override;
  void OnPause(bool paused, double now) override;
  void OnFocus(bool has_focus, double now) override;
  void OnQuit() override;

 private:
  std::unique_ptr<Game> game_;
  std::unique_ptr<StartupManager> startup_manager_;
};

}  // namespace Services
}  // namespace Vantor
