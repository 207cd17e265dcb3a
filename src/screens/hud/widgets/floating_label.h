#pragma once

#include "core/vantor.h"
#include "entities/entity.h"
#include "ui/framework/elements.h"

namespace Vantor {

/// A text that flies off from a point in the world, such as a damage number. It is reused.
class FloatingLabel {
 public:
  /// `label` must outlive this, and be anchored at the middle of the screen.
  explicit FloatingLabel(ILabel& label) : label_(&label) {}

  bool IsFlying() const { return label_->IsVisible(); }

 protected:
  /// `target`: an entity that the text follows while the entity exists; may be null.
  void StayAt(const Vector3& world_position, Entity* target);
  /// `offset`: added to the position on the screen, in canvas units.
  void Show(const Vector3& offset, float opacity, float scale);

  ILabel* label_;

 private:
  EntityHandle target_;
  Vector3 world_position_;
};

}  // namespace Vantor
