#pragma once

#include "entities/component_base.h"
#include "entities/system.h"

namespace Vantor {

/// Moves a height to a goal. The simulation and the view each have a height of their own, and both
/// move at the simulation's speed. Times are in seconds.
class VerticalMotion {
 public:
  bool IsActive() const { return is_active_; }
  /// Whether the motion has ended in both the simulation and the view.
  bool IsOver() const { return !is_active_ && !is_view_behind_; }

  // Each of these functions runs one step, and returns the new height.

  float StepSim(float height, float dt);
  float StepView(float height, float dt);

 protected:
  ~VerticalMotion() = default;

  void Begin(float goal, float speed);
  /// Adds the motion to the hash, without the view's progress, as only one simulation has a view.
  void AddMotion(StateHash& hash) const;
  void Reset() { goal_ = speed_ = 0, is_active_ = is_view_behind_ = false; }

  float goal_ = 0;
  float speed_ = 0;

 private:
  virtual void UpdateSpeed(float dt) { static_cast<void>(dt); }
  /// The next height; exactly the goal if that would be reached or passed.
  virtual float GetNextHeight(float height, float dt) const = 0;

  bool is_active_ = false;
  bool is_view_behind_ = false;
};

/// Lets a body fall until its ground position has a given height.
class GravitySimComponent final : public CustomComponent<GravitySimComponent>,
                                  public VerticalMotion {
 public:
  /// `speed` and `acceleration` are positive downward. Without an `acceleration`, or if the body
  /// would rise, it arrives in the next step.
  void SetFinalY(float height, float speed, float acceleration);

 private:
  void AddState(StateHash& hash) const override;
  void UpdateSpeed(float dt) override;
  float GetNextHeight(float height, float dt) const override;
  void OnDetached(Entity&) override { Reset(), acceleration_ = 0; }

  float acceleration_ = 0;
};

/// Lets a body float at a height above the ground.
class LevitationSimComponent final : public CustomComponent<LevitationSimComponent>,
                                     public VerticalMotion {
 public:
  /// A negative `speed` moves toward the ground. With 0 the body arrives in the next step.
  void SetHeight(float height, float speed) { Begin(height, speed); }

 private:
  void AddState(StateHash& hash) const override;
  float GetNextHeight(float height, float dt) const override;
  void OnDetached(Entity&) override { Reset(); }
};

// The gravity systems stop updating an entity when its motion has ended.

class GravitySimSystem final : public SimSystem {
 public:
  GravitySimSystem() : SimSystem(SystemId::GravitySim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

class GravityViewSystem final : public ViewSystem {
 public:
  GravityViewSystem() : ViewSystem(SystemId::GravityView) {}

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;
};

class LevitationSimSystem final : public SimSystem {
 public:
  LevitationSimSystem() : SimSystem(SystemId::LevitationSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

class LevitationViewSystem final : public ViewSystem {
 public:
  LevitationViewSystem() : ViewSystem(SystemId::LevitationView) {}

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;
};

}  // namespace Vantor
