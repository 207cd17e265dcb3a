#pragma once

#include "core/vantor.h"
#include "entities/entity.h"
#include "platform/math/vector.h"
#include "platform/scenes/behaviour.h"

namespace Vantor {

/// Provisional: the eyes and ears of a `MapWalk`. It stays behind a hero and looks up the map.
class WalkCamera final : public Behaviour {
 public:
  /// `hero` may be null.
  explicit WalkCamera(const EntityHandle& hero) : hero_(hero) {}

 private:
  void OnWake() override;
  void OnFrame(float dt) override;

  /// `share`: of the way to the hero, 0 to 1.
  void Follow(float share);

  EntityHandle hero_;
  Vector3 focus_;  // On the ground.
};

}  // namespace Vantor
