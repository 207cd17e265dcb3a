#pragma once

#include <vector>

#include "platform/rendering/color32.h"
#include "platform/scenes/behaviour.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {

inline namespace Platform {
class Material;
class Mesh;
}  // namespace Platform

/// Draws a trail behind a moving blade. The content adds this component to effects.
class WeaponTrail final : public CopyableComponent<WeaponTrail, Behaviour> {
 public:
  /// Makes trails available to content.
  static void Register();

  /// If false, the existing trail fades and nothing is added.
  bool Emit = true;
  Ref<Platform::Material> Material;
  /// Seconds of scaled time.
  float LifeTime = 1;
  /// From the newest point to the oldest. Without colours the trail is white and fades.
  std::vector<Color> Colors;
  /// Additional width, from the newest point to the oldest: 1 means twice the blade's length.
  std::vector<float> Sizes;
  // How far the weapon must move before the next point is recorded: `MinVertexDistance` at first
  // and where its path bends by more than `MaxAngle` degrees, otherwise `MaxVertexDistance`.
  float MinVertexDistance = 0.2F;
  float MaxVertexDistance = 2;
  float MaxAngle = 10;
  /// The number of interpolated points between two recorded ones.
  int32_t Subdivisions = 4;
  Ref<SceneObject> WeaponBase;
  Ref<SceneObject> WeaponTip;

 private:
  struct Point {
    float TimeCreated;
    Vector3 BasePosition;
    Vector3 TipPosition;
  };

  void OnLateFrame() override;
  void OnDisable() override;
  void OnCopied(const CopiedObjects& copies) override;

  void FollowWeapon(float now);
  bool IsPointDue(float distance) const;
  void SmoothLatest();
  void BuildMesh(float now);

  std::vector<Point> points_;
  std::vector<Point> smoothed_;
  Vector3 last_position_;
  /// At the scene's root, since the trail stays where the weapon was.
  Ref<SceneObject> trail_;
  Ref<Mesh> mesh_;
  // Kept to avoid allocations in each frame.
  std::vector<Vector3> vertices_;
  std::vector<Color32> colors_;
  std::vector<Vector2> coordinates_;
  std::vector<int32_t> triangles_;
};

}  // namespace Pellix
