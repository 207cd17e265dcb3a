#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/animator.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/rect_transform.h"
#include "ui/framework/element.h"

namespace Pellix::inline UI::inline Elements {

/// The scene object of an element, with the calculations that all kinds of elements share.
/// `IElement` documents the operations.
class ElementObject {
 public:
  explicit ElementObject(const Ref<SceneObject>& object);

  const Ref<SceneObject>& Get() const { return object_; }
  SceneObject* operator->() const { return object_.operator->(); }

  bool HasAnimator() const { return static_cast<bool>(animator_); }
  /// Null if the object is inactive, or has no animator with this parameter, which is logged once.
  Animator* GetAnimatorFor(std::string_view parameter);

  Entity* GetEntity() const;
  void SetEntity(Entity* entity) const;
  float GetAlpha() const;
  void SetAlpha(float alpha) const;
  /// The object of the nearest canvas above that does not override the sorting; null if there is
  /// none.
  Ref<SceneObject> GetCanvasObject() const;

  Vector3 GetScreenPosition() const;
  void SetScreenPosition(const Vector3& position) const;
  void ViewportToAnchoredPosition(Vector2 viewport_position) const;
  void Align(PivotPosition pivot) const;

  Vector2 GetSize() const;
  void SetSize(Vector2 size) const;
  Vector2 GetPixelSize() const;
  void SetPixelWidth(float width) const;
  void SetPixelHeight(float height) const;
  Vector3 GetScaledSize() const;
  void SetScaledSize(const Vector3& size) const;

 private:
  /// Zero without a canvas.
  Vector2 GetCanvasSize() const;
  Vector3 GetCanvasScale() const;
  /// Whether the element is stretched along one of the given axes. If so, logs that `property`
  /// cannot be set.
  bool IsStretched(bool horizontally, bool vertically, std::string_view property) const;

  Ref<SceneObject> object_;
  Ref<RectTransform> rect_;
  Ref<Animator> animator_;
  std::vector<std::string> unknown_parameters_;  // Each is reported once.
};

}  // namespace Pellix::inline UI::inline Elements
