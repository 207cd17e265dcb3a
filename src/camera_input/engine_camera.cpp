/*
 * Places and moves cameras and finds what lies under a pixel. A wrapper creates its camera's
 * object or borrows one, and moves it through driven_, which PutInHarness switches to a new parent
 * object. The ground lookup and the entity raycast both start from the ray that ScreenPointToRay
 * returns.
 */
#include "camera_input/engine_camera.h"

#include <algorithm>
#include <limits>

#include "core/utils/engine_utils.h"
#include "entities/entity_ref.h"
#include "platform/shapes/shapes.h"

namespace Pellix {

EngineCamera::EngineCamera(const CameraSetup& setup)
    : driven_(SceneObject::Create(setup.Name)), owns_object_(true) {
  driven_->SetPosition(setup.Position);
  driven_->SetLayer(setup.Layer);
  camera_ = driven_->Add<Camera>();
  camera_->SetDepth(static_cast<float>(setup.Depth));
  camera_->SetCullingMask(setup.CullingMask);
  camera_->SetClearMode(ClearMode::DepthOnly);
}

EngineCamera::EngineCamera(const Ref<Camera>& camera)
    : camera_(camera), driven_(camera->GetObject()), owns_object_(false) {}

EngineCamera::~EngineCamera() {
  if (owns_object_) Pellix::Destroy(driven_);
}

void EngineCamera::PutInHarness(std::string_view name) {
  const Ref<SceneObject> harness = SceneObject::Create(name);
  driven_->SetParent(harness);
  driven_ = harness;
}

void EngineCamera::AttachChild(const Ref<SceneObject>& child) {
  // The layer is read from the camera's own object, because driven_ may be a harness with a
  // different layer.
  EngineUtils::SetLayerRecursively(child, camera_->GetObject()->GetLayer());
  child->SetParent(driven_, Keep::Local);
}

Ray EngineCamera::ScreenPointToRay(Vector2 pixel) const {
  return camera_->ScreenPointToRay({pixel.X, pixel.Y, 0});
}

std::optional<Vector3> EngineCamera::GetGroundPosition(Vector2 pixel) const {
  const Ray ray = ScreenPointToRay(pixel);
  const float rise = GroundOffset - ray.Origin.Y;
  // The plane lies ahead only if the rise and the ray's Y have the same sign. A level ray also
  // ends here, which prevents a division by zero. From height 10 with a Y of -0.5 and no offset,
  // the factor is -10 / -0.5 = 20.
  if (rise * ray.Direction.Y <= 0) return std::nullopt;
  const Vector3 point = ray.Origin + ray.Direction * (rise / ray.Direction.Y);
  return Vector3{point.X, 0, point.Z};
}

Entity* WorldCamera::Raycast(Vector2 pixel) const {
  const Ray ray = ScreenPointToRay(pixel);
  RayHit hit;
  if (!Shapes::CastNearest(ray.Origin, ray.Direction, std::numeric_limits<float>::infinity(),
                           GetCam()->GetCullingMask(), hit)) {
    return nullptr;
  }
  const Ref<EntityRef> owner = hit.Collider->GetObject()->Get<EntityRef>();
  return owner ? owner->GetEntity() : nullptr;
}

// Takes the lowest free slot. With a spacing of 100 the first two heights are 100 and 200; once
// the first is released, the next call returns 100 again.
Vector3 CameraLocator::AcquireLocation() {
  const size_t slot = std::find(is_taken_.begin(), is_taken_.end(), false) - is_taken_.begin();
  if (slot == is_taken_.size()) is_taken_.push_back(false);
  is_taken_[slot] = true;
  return GetLocation(slot);
}

void CameraLocator::ReleaseLocation(const Vector3& location) {
  for (size_t slot = 0; slot < is_taken_.size(); slot++) {
    if (GetLocation(slot) == location) is_taken_[slot] = false;
  }
}

}  // namespace Pellix
