#include "platform/animation/particle_system.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/math/random.h"
#include "platform/math/trigonometry.h"
#include "platform/rendering/camera.h"
#include "platform/scenes/scene_object.h"
#include "platform/scenes/step_list.h"
#include "platform/system/clock.h"

namespace Pellix::inline Platform {

namespace {

/// The limit for `MostParticles`, whatever content asks for.
constexpr int kMostOfAnySystem = 10000;

StepList<ParticleSystem> systems;

float Choose(Vector2 range) { return range.X + (range.Y - range.X) * Random::GetFloat(); }

/// All directions are equally likely.
Vector3 ChooseDirection() {
  const float height = Choose({-1, 1});
  const float angle = Choose({0, 2 * PI});
  const float radius = std::sqrt(1 - height * height);
  return {radius * Cos(angle), height, radius * Sin(angle)};
}

}  // namespace

void ParticleSystem::OnActivate() {
  particles_.clear();
  time_ = -Delay;
  due_ = 0;
  has_burst_ = false;
}

void ParticleSystem::OnEnable() {
  Renderer::OnEnable();
  systems.Add(*this);
}

void ParticleSystem::OnDisable() {
  Renderer::OnDisable();
  systems.Remove(*this);
  particles_.clear();
}

void ParticleSystem::StepFrame(float dt) {
  systems.Step([&](ParticleSystem& system) {
    if (!std::exchange(system.is_advanced_, false)) system.Move(dt * Clock::GetTimeScale());
  });
}

void ParticleSystem::Advance(float seconds) {
  is_advanced_ = true;
  if (GetObject()->IsActiveInHierarchy()) Move(seconds);
}

void ParticleSystem::Move(float dt) {
  const float rest = std::max(1 - Drag * dt, 0.0F);  // The remaining share of the speed.
  for (Particle& particle : particles_) {
    particle.Age += dt;
    particle.Velocity = (particle.Velocity + Acceleration * dt) * rest;
    particle.Position += particle.Velocity * dt;
    particle.Angle += particle.Spin * dt;
  }
  std::erase_if(particles_,
                [](const Particle& particle) { return particle.Age >= particle.Lifetime; });
  Emit(dt);
}

void ParticleSystem::Emit(float dt) {
  if (time_ < 0) {  // Within the delay.
    time_ = std::min(time_ + dt, 0.0F);
    return;
  }
  const float emitting = Loops ? dt : std::clamp(Duration - time_, 0.0F, dt);
  time_ += dt;
  due_ += ParticlesPerSecond * emitting;
  if (!std::exchange(has_burst_, true)) due_ += static_cast<float>(Burst);
  if (Loops && time_ >= Duration) {
    time_ = 0;
    has_burst_ = false;
  }
  if (!is_emission_enabled_) due_ = 0;
  const int most = std::min(MostParticles, kMostOfAnySystem);
  for (; due_ >= 1 && GetParticleCount() < most; due_--) EmitOne();
  // Particles beyond the limit are dropped, not emitted later.
  due_ = std::fmod(due_, 1.0F);
}

void ParticleSystem::EmitOne() {
  Vector3 place;
  Vector3 direction = Vector3::Forward();
  const Vector3 chance = ChooseDirection();
  if (Shape == EmitterShape::Ball) {
    place = chance * Radius;
    direction = chance;
  } else if (Shape != EmitterShape::Point) {
    const Vector3 side = Normalized({chance.X, chance.Y, 0});
    const float distance = std::sqrt(Random::GetFloat());
    place = side * (distance * Radius);
    const float slant = Shape == EmitterShape::Cone ? Angle * RADIANS_PER_DEGREE * distance : 0;
    direction = side * Sin(slant) + Vector3::Forward() * Cos(slant);
  }
  float size = Choose(Size);
  Vector3 velocity = direction * Choose(Speed);
  if (!IsLocal) {
    const Affine& world = GetObject()->GetWorld();
    place = world * place;
    velocity = world.TurnAndScale(velocity);
    size *= Length(world.AxisX);
  }
  particles_.push_back({.Position = place,
                        .Velocity = velocity,
                        .Age = 0,
                        .Lifetime = std::max(Choose(Lifetime), 0.01F),
                        .Size = size,
                        .Angle = Spin == Vector2() ? 0 : Choose({0, 360}),
                        .Spin = Choose(Spin)});
}

Bounds ParticleSystem::GetBounds() const {
  Box box;
  for (const Particle& particle : particles_) {
    // The corners of a rotating square reach further than its sides.
    const float reach = particle.Size * std::max(EndSize, 1.0F) * 0.75F;
    box.Add(Bounds{particle.Position, Vector3::One() * reach});
  }
  return IsLocal ? box.GetBounds().PlacedBy(GetObject()->GetWorld()) : box.GetBounds();
}

void ParticleSystem::AddTo(DrawList& list) {
  if (particles_.empty() || list.IsForShadows()) return;
  const std::optional<DrawOrder> order = FindOrder(list, GetBounds());
  if (!order) return;
  const Affine& world = GetObject()->GetWorld();
  const float scale = IsLocal ? Length(world.AxisX) : 1;
  const Vector3 eye_right = list.GetCamera().GetObject()->GetRight();
  const Vector3 eye_up = list.GetCamera().GetObject()->GetUp();
  mesh_.Clear();
  for (const Particle& particle : particles_) {
    const float age = particle.Age / particle.Lifetime;
    const float half = particle.Size * scale * (1 + (EndSize - 1) * age) / 2;
    const float angle = particle.Angle * RADIANS_PER_DEGREE;
    const Vector3 right = (eye_right * std::cos(angle) + eye_up * std::sin(angle)) * half;
    const Vector3 up = (eye_up * std::cos(angle) - eye_right * std::sin(angle)) * half;
    const Vector3 center = IsLocal ? world * particle.Position : particle.Position;
    const Color32 tint(Mix(StartColor, EndColor, age));
    mesh_.Add({center - right - up, center - right + up, tint, 0},
              {center + right - up, center + right + up, tint, 1});
  }
  mesh_.AddTo(list, FindMaterial(0), *order);
}

}  // namespace Pellix::inline Platform
