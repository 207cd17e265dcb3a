#include "platform/animation/trail_renderer.h"

#include <algorithm>

#include "platform/rendering/camera.h"
#include "platform/scenes/scene_object.h"
#include "platform/scenes/step_list.h"
#include "platform/system/clock.h"

namespace Pellix::inline Platform {

namespace {

StepList<TrailRenderer> trails;
/// World units. Closer points would add no detail.
constexpr float kLeastStep = 0.05F;

}  // namespace

void TrailRenderer::OnEnable() {
  Renderer::OnEnable();
  trails.Add(*this);
}

void TrailRenderer::OnDisable() {
  Renderer::OnDisable();
  trails.Remove(*this);
  // A reused object appears elsewhere, and must not draw a band from its last position.
  points_.clear();
}

void TrailRenderer::StepFrame(float dt) {
  trails.Step([&](TrailRenderer& trail) { trail.Advance(dt * Clock::GetTimeScale()); });
}

void TrailRenderer::Advance(float dt) {
  for (Point& point : points_) point.Age += dt;
  std::erase_if(points_, [&](const Point& point) { return point.Age >= time_; });
  const Vector3& position = GetObject()->GetPosition();
  // The newest point moves with the object until it is `kLeastStep` away from the one before.
  const size_t count = points_.size();
  const bool follows =
      count > 1 && Length(points_[count - 1].Position - points_[count - 2].Position) < kLeastStep;
  if (follows) points_.pop_back();
  points_.push_back({position, 0});
}

CameraFacingMesh::Edge TrailRenderer::GetEdge(size_t point, const Vector3& eye) const {
  const Vector3& position = points_[point].Position;
  const size_t next = std::min(point + 1, points_.size() - 1);
  const size_t last = point > 0 ? point - 1 : 0;
  const Vector3 along = points_[next].Position - points_[last].Position;
  const float age = std::clamp(points_[point].Age / time_, 0.0F, 1.0F);
  const Vector3 across =
      Normalized(Cross(along, eye - position)) * ((StartWidth + (EndWidth - StartWidth) * age) / 2);
  return {position - across, position + across, Color32(Mix(StartColor, EndColor, age)), 1 - age};
}

void TrailRenderer::AddTo(DrawList& list) {
  if (points_.size() < 2 || list.IsForShadows()) return;
  Box box;
  const float reach = std::max(StartWidth, EndWidth) / 2;
  for (const Point& point : points_) box.Add(Bounds{point.Position, Vector3::One() * reach});
  const std::optional<DrawOrder> order = FindOrder(list, box.GetBounds());
  if (!order) return;
  const Vector3& eye = list.GetCamera().GetObject()->GetPosition();
  mesh_.Clear();
  for (size_t i = 1; i < points_.size(); i++) mesh_.Add(GetEdge(i - 1, eye), GetEdge(i, eye));
  mesh_.AddTo(list, FindMaterial(0), *order);
}

}  // namespace Pellix::inline Platform
