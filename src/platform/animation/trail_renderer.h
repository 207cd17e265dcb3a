#pragma once

#include <vector>

#include "platform/rendering/camera_facing_mesh.h"
#include "platform/rendering/mesh_renderer.h"

namespace Pellix::inline Platform {

/// Draws a band along its object's recent path. Restarts whenever the object becomes active.
class TrailRenderer final : public CopyableComponent<TrailRenderer, Renderer> {
 public:
  /// Seconds until a point of the path disappears.
  float GetTime() const { return time_; }
  void SetTime(float seconds) { time_ = seconds; }

  // The band starts at the object, and ends at the oldest point.
  float StartWidth = 0.1F;
  float EndWidth = 0;
  Color StartColor = {1, 1, 1, 1};
  Color EndColor = {1, 1, 1, 0};

  int GetPointCount() const { return static_cast<int>(points_.size()); }

 private:
  friend class Application;

  struct Point {
    Vector3 Position;
    float Age;
  };

  static void StepFrame(float dt);

  void OnEnable() override;
  void OnDisable() override;
  void AddTo(DrawList& list) override;

  void Advance(float dt);
  /// The band's cross-section at a point, turned towards `eye`.
  CameraFacingMesh::Edge GetEdge(size_t point, const Vector3& eye) const;

  float time_ = 1;
  std::vector<Point> points_;  // Oldest first.
  CameraFacingMesh mesh_;
};

}  // namespace Pellix::inline Platform
