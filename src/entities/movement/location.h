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

/// The place of a body in the simulation, where an object of its own stands for it.
class LocationSimComponent final : public CustomComponent<LocationSimComponent>, public Location {
 public:
  static constexpr const char* SIM_OBJECT_NAME = "SimObject";

  void MoveTo(const Vector3& ground_position);
  void SetHeightOffset(float height_offset);
  /// There while the component is attached. Carries the body's colliders.
  const Ref<SceneObject>& GetSimObject() const { return sim_object_; }

 private:
  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;

  Ref<SceneObject> sim_object_;
};

/// The place of a body on the screen: the entity's primary asset follows it.
class LocationViewComponent final : public CustomComponent<LocationViewComponent>, public Location {
 public:
  void MoveTo(const Vector3& ground_position);
  void SetHeightOffset(float height_offset);
  /// Puts the asset where the body is, after something else has moved it.
  void UpdateViewPosition();

 private:
  void OnDetached(Entity&) override { Reset(); }
};

}  // namespace Vantor
