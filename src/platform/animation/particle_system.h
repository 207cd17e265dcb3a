#pragma once

#include <vector>

#include "platform/rendering/camera_facing_mesh.h"
#include "platform/rendering/mesh_renderer.h"

namespace Pellix::inline Platform {

PELLIX_ENUM(EmitterShape, Point, Ball, Cone, Disc);

/// Sparks, smoke, splinters: small pictures that face the camera. Restarts whenever its object
/// becomes active, and follows the time scale.
class ParticleSystem final : public CopyableComponent<ParticleSystem, Renderer> {
 public:
  // A `Vector2` is the range from which each particle gets a random value.

  /// Seconds until the emission stops or, with `Loops`, restarts.
  float Duration = 1;
  bool Loops = false;
  float Delay = 0;
  float ParticlesPerSecond = 10;
  /// Additional particles at the start of each `Duration`.
  int32_t Burst = 0;
  /// The most that exist at a time.
  int32_t MostParticles = 100;
  Vector2 Lifetime = {1, 1};  // Seconds.
  Vector2 Speed = {1, 1};
  Vector2 Size = {0.1F, 0.1F};
  /// At the end of a particle's life, as a factor of its first size.
  float EndSize = 1;
  /// Degrees per second.
  Vector2 Spin;
  Color StartColor = {1, 1, 1, 1};
  Color EndColor = {1, 1, 1, 0};
  Vector3 Acceleration;
  /// For small values, the share of its speed that a particle loses in a second.
  float Drag = 0;
  EmitterShape Shape = EmitterShape::Cone;
  /// Of the ball, the disc or the cone's base.
  float Radius = 0;
  /// Between the forward axis and the side of the cone, degrees.
  float Angle = 25;
  /// Particles move with the object instead of staying in the world.
  bool IsLocal = false;

  /// While this is false, living particles still move and fade.
  bool IsEmissionEnabled() const { return is_emission_enabled_; }
  void SetEmissionEnabled(bool is_enabled) { is_emission_enabled_ = is_enabled; }
  /// Advances the particles now; the next `StepFrame` then skips them.
  void Advance(float seconds);

  int GetParticleCount() const { return static_cast<int>(particles_.size()); }

 private:
  friend class Application;

  struct Particle {
    Vector3 Position;
    Vector3 Velocity;
    float Age;
    float Lifetime;
    float Size;
    float Angle;  // Degrees.
    float Spin;
  };

  static void StepFrame(float dt);

  void OnActivate() override;
  void OnEnable() override;
  void OnDisable() override;
  void AddTo(DrawList& list) override;

  void Move(float dt);
  void Emit(float dt);
  void EmitOne();
  /// In world space.
  Bounds GetBounds() const;

  bool is_emission_enabled_ = true;
  bool is_advanced_ = false;  // By `Advance`, in this frame.
  float time_ = 0;            // Seconds since the emission began; negative in the delay.
  bool has_burst_ = false;
  float due_ = 0;  // Particles still to be emitted; less than 1 between frames.
  std::vector<Particle> particles_;
  CameraFacingMesh mesh_;
};

}  // namespace Pellix::inline Platform
