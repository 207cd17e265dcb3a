#pragma once

#include <any>
#include <string>
#include <string_view>
#include <vector>

#include "platform/math/quaternion.h"
#include "platform/math/vector.h"
#include "platform/scenes/ref.h"
#include "platform/text/enum_table.h"

namespace Pellix {
class Entity;
inline namespace Platform {
class SceneObject;
}
}  // namespace Pellix

namespace Pellix::inline UI {

PELLIX_ENUM(PivotPosition, TopLeft, TopCenter, TopRight, MiddleLeft, MiddleCenter, MiddleRight,
            BottomLeft, BottomCenter, BottomRight);

/// Takes commands for an animator.
class IAnimator {
 public:
  virtual ~IAnimator() = default;

  virtual void SetAnimatorTrigger(std::string_view name) = 0;
  virtual void ResetAnimatorTrigger(std::string_view name) = 0;
  virtual void SetAnimatorInteger(std::string_view name, int value) = 0;
  virtual void SetAnimatorFloat(std::string_view name, float value) = 0;
  virtual void SetAnimatorBool(std::string_view name, bool value) = 0;
  virtual bool HasAnimator() const = 0;
};

inline namespace Elements {

/// A part of a screen or list item that code or scripts can use. It is destroyed with the screen or
/// item, so hold it by `Ref`. In the frame in which that happens, calls are still harmless.
///
/// Commands to the element's animator are lost while its object is inactive. Unknown parameters are
/// logged as warnings.
class IElement : public EngineObject, public IAnimator {
 public:
  /// Any value that the element's user wants to keep here, such as the uid that it shows.
  std::any Tag;

  /// Ends the element: no more callbacks, and every `Ref` to it reads as null.
  virtual void CleanUp() = 0;

  // The tree

  /// Null if the element has no object, or the object is destroyed.
  virtual Ref<SceneObject> GetSceneObject() const = 0;
  virtual bool IsSceneObjectNull() const = 0;
  /// The name of the element's object; empty once the object is destroyed.
  virtual const std::string& GetName() const = 0;
  virtual void SetName(std::string_view name) = 0;
  /// Copies the object, as a sibling, and creates an element for it, without callbacks. The new
  /// object owns the new element; the clone's `DestroyClone` destroys both.
  virtual IElement& CloneElement() = 0;
  virtual void DestroyClone() = 0;
  /// An element for each direct child of the object, see `IElementFactory::CreateElementSlowly`.
  virtual std::vector<Ref<IElement>> GetChildElements() = 0;
  /// Also makes the child visible.
  virtual void AddChildElement(IElement& child) = 0;
  /// With null, the element moves to the scene's root and keeps its place in the world.
  virtual void SetParentElement(IElement* parent) = 0;
  /// Moves the element in front of its siblings.
  virtual void SetAsLastSibling() = 0;
  /// The sibling index of the nearest canvas above that does not override the sorting.
  virtual int GetLocalDepth() const = 0;
  virtual void SetLocalDepth(int depth) = 0;

  // State

  /// The element's own flag; a hidden parent doesn't change it.
  virtual bool IsVisible() const = 0;
  virtual void SetVisible(bool visible) = 0;
  /// Whether a button can be used, or a list be scrolled.
  virtual bool IsEnabled() const = 0;
  virtual void SetEnabled(bool enabled) = 0;
  /// A sprite image's own alpha; for other elements that of their `CanvasGroup`, or 1 without one.
  virtual float GetAlpha() const = 0;
  virtual void SetAlpha(float alpha) = 0;
  /// The entity that input observers get when the element is touched; may be null.
  virtual Entity* GetEntity() const = 0;
  virtual void SetEntity(Entity* entity) = 0;

  // Place

  virtual Vector3 GetWorldPosition() const = 0;
  virtual void SetWorldPosition(const Vector3& position) = 0;
  /// Relative to the parent's pivot, in units of the canvas.
  virtual Vector3 GetLocalWorldPosition() const = 0;
  virtual void SetLocalWorldPosition(const Vector3& position) = 0;
  /// `GetLocalWorldPosition` in pixels of the screen; zero without a canvas.
  virtual Vector3 GetScreenPosition() const = 0;
  virtual void SetScreenPosition(const Vector3& position) = 0;
  /// Moves an element that is anchored at the middle of its canvas. (0, 0) is the lower left
  /// corner, (1, 1) the upper right.
  virtual void ViewportToAnchoredPosition(Vector2 viewport_position) = 0;
  /// Sets the element's pivot and anchors, and moves the element to its parent's pivot.
  virtual void AlignElement(PivotPosition pivot) = 0;
  virtual Quaternion GetLocalRotation() const = 0;
  virtual void SetLocalRotation(const Quaternion& rotation) = 0;

  // Size. If a side is stretched, `SetSize` and that side's pixel setter only log an error.

  /// In units of the canvas.
  virtual Vector2 GetSize() const = 0;
  virtual void SetSize(Vector2 size) = 0;
  virtual float GetPixelWidth() const = 0;
  virtual void SetPixelWidth(float width) = 0;
  virtual float GetPixelHeight() const = 0;
  virtual void SetPixelHeight(float height) = 0;
  virtual Vector3 GetLocalScale() const = 0;
  virtual void SetLocalScale(const Vector3& scale) = 0;
  /// The size times the scales of the element and all its parents. The setter changes `LocalScale`.
  virtual Vector3 GetScaledSize() const = 0;
  virtual void SetScaledSize(const Vector3& size) = 0;
};

}  // namespace Elements
}  // namespace Pellix::inline UI
