#pragma once

#include "core/vantor.h"
#include "entities/entity.h"
#include "ui/framework/elements.h"

namespace Vantor {

/// A text that appears where something has happened, and flies off. It is reused for later texts.
class FloatingLabel {
 public:
  /// The label must outlive this, and is anchored at the middle of the screen.
  explicit FloatingLabel(ILabel& label) : label_(&label) {}

  bool IsFlying() const { return label_->IsVisible(); }

 protected:
  /// `target`: the entity that the text follows as long as that exists; may be null.
  void StayAt(const Vector3& world_position, Entity* target);
  /// `offset`: from the position on the screen, in canvas units.
  void Show(const Vector3& offset, float opacity, float scale);

  ILabel* label_;

 private:
  EntityHandle target_;
  Vector3 world_position_;
};

}  // namespace Vantor
