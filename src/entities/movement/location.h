#pragma once

#include "entities/component_base.h"
#include "platform/math/vector.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Where a body stands, and how high it floats above that point.
class Location {
 public:
  const Vector3& GetPosition() const { return position_; }
  const Vector3& GetGroundPosition() const { return ground_position_; }
  float GetHeightOffset() const { return height_offset_; }

 protected:
  ~Location() = default;

  /// False, and nothing changes, when the position is not finite.
  bool Place(const Vector3& ground_position, float height_offset);
  void Reset() { ground_position_ = position_ = {}, height_offset_ = 0; }

 private:
  Vector3 ground_position_;
  Vector3 position_;
  float height_offset_ = 0;
};

/// A body's position in the simulation, where a scene object represents the body.
class LocationSimComponent final : public CustomComponent<LocationSimComponent>, public Location {
 public:
  static constexpr const char* SIM_OBJECT_NAME = "SimObject";

  void MoveTo(const Vector3& ground_position);
  void SetHeightOffset(float height_offset);
  /// Exists while the component is attached. Carries the body's colliders.
  const Ref<SceneObject>& GetSimObject() const { return sim_object_; }

 private:
  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;

  Ref<SceneObject> sim_object_;
};

/// A body's position in the view, which the entity's primary asset follows.
class LocationViewComponent final : public CustomComponent<LocationViewComponent>, public Location {
 public:
  void MoveTo(const Vector3& ground_position);
  void SetHeightOffset(float height_offset);
  /// Moves the asset to the body's position, if the asset is loaded.
  void UpdateViewPosition();

 private:
  void OnDetached(Entity&) override { Reset(); }
};

}  // namespace Vantor
