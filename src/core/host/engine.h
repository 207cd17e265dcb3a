#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "core/logging/debug.h"
#include "platform/scenes/behaviour.h"
#include "platform/system/subscription.h"

namespace Pellix {
class UICamera;
class WorldCamera;
}  // namespace Pellix

namespace Pellix::inline Services {

/// What the game supplies to the framework's host, which creates it by its class name.
class IEngineSupport : public Object {
 public:
  /// Creates the game's locators, `Service` among them, and owns them.
  virtual void OnAwake() = 0;
  struct Cameras {
    WorldCamera* World = nullptr;
    UICamera* UI = nullptr;
  };
  /// Creates the cameras that map touches to the world and the UI. The clocks already exist.
  virtual Cameras CreateCameras() { return {}; }
  /// Called once the clocks, the managers and the cameras exist.
  virtual void OnStart() = 0;
  // `now`: real time in seconds. None of these is called before `Service::InitializeEventManager`.
  virtual void OnPause(bool paused, double now) = 0;
  virtual void OnFocus(bool has_focus, double now) = 0;
  virtual void OnQuit() = 0;
};

/// The object of the main scene that drives the program: it creates the services and steps the
/// clocks in each frame, with the same time for each. It also runs routines for classes that aren't
/// behaviours.
class Engine final : public Behaviour {
 public:
  // Settings of the scene, to be made before the object is activated.
  int TargetFrameRate = 30;
  uint32_t ClientSimFrameTime = 50;  // Milliseconds.
  uint32_t ServerSimFrameTime = 50;
  /// Whether the client simulation makes one step per frame, instead of using `ClientSimFrameTime`.
  bool SyncClientSimView = false;
  float PhysicsFrameTime = 0.05F;  // Seconds.
  float TapTolerance = 0.005F;     // In screen widths.
  float SwipeTolerance = 1;        // Screen widths a second.
  int InitialEntityPoolCapacity = 0;
  /// The full name of a registered `IEngineSupport`.
  std::string EngineSupportClassName;

 private:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnStart() override;
  void OnFrame(float dt) override;
  void OnPause(bool paused) override;
  void OnFocus(bool has_focus) override;
  void OnQuit() override;
  void OnSceneEnding() override;

  void InitializeService(double start_time);
  bool IsInitialized() const;
  void StepClocks(double now);
  /// Stops the simulations for good. Everything else continues, to show the error.
  void StopSimulations(const LoggedException& exception);

  std::unique_ptr<IEngineSupport> support_;
  bool is_in_simulation_ = false;
  bool have_simulations_stopped_ = false;
  Subscription log_handler_;
};

}  // namespace Pellix::inline Services
