/*
 * Lets UI code run without a scene by keeping an element's state in plain fields. Getters return
 * what the matching setter stored last; nothing is derived from another value, and operations that
 * need a scene do nothing. The `Interface` parameter puts this same state under any element
 * interface, and a derived class adds what that interface still demands. Clones come from the
 * factory by the stored `type_` and belong to the element that made them.
 */
#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <vector>

#include "entities/entity.h"
#include "ui/framework/element_factory.h"

// Elements without a scene, for tests. They store most values that are set, show nothing and make
// no callbacks.

namespace Pellix::inline UI::inline Elements {

class DegenerateElementFactory final : public IElementFactory {
 public:
  // Returns ownership to the caller, so the element doesn't need this factory afterwards;
  // `CloneElement` relies on that.
  std::unique_ptr<IElement> CreateElement(const Ref<SceneObject>& object,
                                          ElementType type) override;
  IElement& CreateElementSlowly(const Ref<SceneObject>& object) override;

 private:
  std::vector<std::unique_ptr<IElement>> unnamed_;
};

/// Stores values; invisible and disabled at first. `Interface`: the kind of element.
template <std::derived_from<IElement> Interface = IElement>
class DegenerateElement : public Interface {
 public:
  /// `type`: what `CloneElement` creates.
  explicit DegenerateElement(ElementType type = ElementType::Element) : type_(type) {}

  // Ends the life of the element but leaves the clones alone; they stay in `clones_`.
  void CleanUp() override { this->EndLife(); }

  void SetAnimatorTrigger(std::string_view) final {}
  void ResetAnimatorTrigger(std::string_view) final {}
  void SetAnimatorInteger(std::string_view, int) final {}
  void SetAnimatorFloat(std::string_view, float) final {}
  void SetAnimatorBool(std::string_view, bool) final {}
  bool HasAnimator() const final { return false; }

  Ref<SceneObject> GetSceneObject() const final { return nullptr; }
  bool IsSceneObjectNull() const final { return false; }
  const std::string& GetName() const final { return name_; }
  void SetName(std::string_view name) final { name_ = name; }
  IElement& CloneElement() final {
    // The clone starts with fresh state: only the type carries over, not the name, size or other
    // stored values. The temporary factory is gone after this statement, while `clones_` keeps the
    // element. Since the vector holds pointers, earlier references stay valid when it grows.
    return *clones_.emplace_back(DegenerateElementFactory().CreateElement(nullptr, type_));
  }
  // A clone is owned by its source's `clones_`, so it can't delete itself here and lives as long
  // as that source.
  void DestroyClone() final {}
  std::vector<Ref<IElement>> GetChildElements() final { return {}; }
  void AddChildElement(IElement&) final {}
  void SetParentElement(IElement*) final {}
  void SetAsLastSibling() final {}
  int GetLocalDepth() const final { return depth_; }
  void SetLocalDepth(int depth) final { depth_ = depth; }

  bool IsVisible() const final { return is_visible_; }
  void SetVisible(bool visible) final { is_visible_ = visible; }
  bool IsEnabled() const final { return is_enabled_; }
  void SetEnabled(bool enabled) final { is_enabled_ = enabled; }
  float GetAlpha() const final { return alpha_; }
  void SetAlpha(float alpha) final { alpha_ = alpha; }
  // Resolved from the handle at each call, not from a stored raw pointer.
  Entity* GetEntity() const final { return entity_.Get(); }
  void SetEntity(Entity* entity) final { entity_ = entity; }

  Vector3 GetWorldPosition() const final { return world_position_; }
  void SetWorldPosition(const Vector3& position) final { world_position_ = position; }
  Vector3 GetLocalWorldPosition() const final { return local_position_; }
  void SetLocalWorldPosition(const Vector3& position) final { local_position_ = position; }
  Vector3 GetScreenPosition() const final { return screen_position_; }
  void SetScreenPosition(const Vector3& position) final { screen_position_ = position; }
  void ViewportToAnchoredPosition(Vector2) final {}
  void AlignElement(PivotPosition) final {}
  Quaternion GetLocalRotation() const final { return rotation_; }
  void SetLocalRotation(const Quaternion& rotation) final { rotation_ = rotation; }

  Vector2 GetSize() const final { return size_; }
  void SetSize(Vector2 size) final { size_ = size; }
  // Independent of `GetSize`: after `SetSize({10, 20})` the pixel width is still what
  // `SetPixelWidth` stored.
  float GetPixelWidth() const final { return pixel_size_.X; }
  void SetPixelWidth(float width) final { pixel_size_.X = width; }
  float GetPixelHeight() const final { return pixel_size_.Y; }
  void SetPixelHeight(float height) final { pixel_size_.Y = height; }
  Vector3 GetLocalScale() const final { return scale_; }
  void SetLocalScale(const Vector3& scale) final { scale_ = scale; }
  // Zero whatever size and scale are set, and the setter drops its value.
  Vector3 GetScaledSize() const final { return {}; }
  void SetScaledSize(const Vector3&) final {}

 private:
  ElementType type_;
  std::vector<std::unique_ptr<IElement>> clones_;
  std::string name_;
  int depth_ = 0;
  bool is_visible_ = false;
  bool is_enabled_ = false;
  // A new element reports 0 here, unlike an engine element without a `CanvasGroup`, which reports
  // 1.
  float alpha_ = 0;
  EntityHandle entity_;
  Vector3 world_position_;
  Vector3 local_position_;
  Vector3 screen_position_;
  Quaternion rotation_;
  Vector2 size_;
  Vector2 pixel_size_;
  Vector3 scale_;
};

}  // namespace Pellix::inline UI::inline Elements
