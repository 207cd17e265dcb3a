#pragma once

#include "platform/scenes/component.h"
#include "platform/scenes/routine.h"

namespace Pellix::inline Platform {

/// A component that the frame loop calls while it is enabled. Its routines also run, and may be
/// started, while it is disabled.
class Behaviour : public Component {
 public:
  Behaviour() = default;
  /// The copy has not started yet.
  Behaviour(const Behaviour& other) : Component(other) {}

  /// Runs the first step at once. The routine ends with this behaviour at the latest.
  RoutineHandle StartRoutine(Routine routine) { return Routines::Start(this, std::move(routine)); }
  void StopRoutine(RoutineHandle handle) { Routines::Stop(handle); }

 protected:
  /// Once, in the frame loop, before the first `OnFrame`.
  virtual void OnStart() {}
  /// `dt`: real seconds since the last frame, without the machine's sleep. Has no upper limit.
  virtual void OnFrame(float dt) { static_cast<void>(dt); }
  /// After animations have moved the scene.
  virtual void OnLateFrame() {}
  // Only called for changes: a new component isn't told the current state.
  virtual void OnPause(bool paused) { static_cast<void>(paused); }
  virtual void OnFocus(bool has_focus) { static_cast<void>(has_focus); }
  /// Before the program ends, while all objects still exist.
  virtual void OnQuit() {}
  /// Before the objects of a scene are destroyed, while they are all still there.
  virtual void OnSceneEnding() {}

 private:
  friend class Scene;

  bool is_started_ = false;
};

}  // namespace Pellix::inline Platform
