#pragma once

#include <vector>

#include "platform/rendering/camera_facing_mesh.h"
#include "platform/rendering/mesh_renderer.h"

namespace Pellix::inline Platform {

/// Draws a band where its object has just been. Begins anew whenever the object becomes active.
class TrailRenderer final : public CopyableComponent<TrailRenderer, Renderer> {
 public:
  /// Seconds until a point fades.
  float GetTime() const { return time_; }
  void SetTime(float seconds) { time_ = seconds; }

  // At the object and at the far end.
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
  /// How the band looks at a point, seen from `eye`.
  CameraFacingMesh::Edge GetEdge(size_t point, const Vector3& eye) const;

  float time_ = 1;
  std::vector<Point> points_;  // The oldest first.
  CameraFacingMesh mesh_;
};

}  // namespace Pellix::inline Platform
