/*
 * Gives the kinds of elements their common behaviour by forwarding to one scene object. Calls
 * about the transform, name and activity go straight to that object, while alpha, sizes, animators
 * and the canvas go through `ElementObject`. Clones and elements for children come from the
 * factory and are linked to their objects by `ElementLink`. A derived class gets its component
 * from `EnsureComponent` while it is constructed. If it overrides `CleanUp`, it has to call the
 * version here too, or `EndLife` isn't reached.
 */
#pragma once

#include <concepts>

#include "ui/framework/element_factory.h"
#include "ui/framework/engine/element_link.h"
#include "ui/framework/engine/element_object.h"

namespace Pellix::inline UI::inline Elements {

/// The implementation that all kinds of elements share. `Interface`: the kind.
template <std::derived_from<IElement> Interface>
class EngineElement : public Interface {
 public:
  /// `type`: what `CloneElement` creates.
  EngineElement(const Ref<SceneObject>& object, IElementFactory& factory, ElementType type)
      : object_(object), factory_(factory), type_(type) {}

  void CleanUp() override {
    // `Tag` and `EndLife` come from a base that depends on `Interface`, so the compiler finds them
    // only through `this->`.
    this->Tag.reset();
    this->EndLife();
  }

  // The parameter's name decides which animator is used. If `GetAnimatorFor` finds none, the call
  // does nothing, here and in the four methods below.
  void SetAnimatorTrigger(std::string_view name) final {
    if (Animator* animator = object_.GetAnimatorFor(name)) animator->SetTrigger(name);
  }
  void ResetAnimatorTrigger(std::string_view name) final {
    if (Animator* animator = object_.GetAnimatorFor(name)) animator->ResetTrigger(name);
  }
  void SetAnimatorInteger(std::string_view name, int value) final {
    if (Animator* animator = object_.GetAnimatorFor(name)) animator->SetInteger(name, value);
  }
  void SetAnimatorFloat(std::string_view name, float value) final {
    if (Animator* animator = object_.GetAnimatorFor(name)) animator->SetFloat(name, value);
  }
  void SetAnimatorBool(std::string_view name, bool value) final {
    if (Animator* animator = object_.GetAnimatorFor(name)) animator->SetBool(name, value);
  }
  bool HasAnimator() const final { return object_.HasAnimator(); }

  Ref<SceneObject> GetSceneObject() const final { return object_.Get(); }
  bool IsSceneObjectNull() const final { return !object_.Get(); }
  const std::string& GetName() const final {
    // The method returns a reference, so the empty name has to outlive the call. Unlike `SetName`,
    // it works without a scene object.
    static const std::string none;
    return IsSceneObjectNull() ? none : object_->GetName();
  }
  void SetName(std::string_view name) final { object_->SetName(name); }
  // Copies the scene object next to the original and has the factory wrap the copy as the same
  // kind. Callbacks set on this element aren't passed on, since the factory gets just the copy and
  // the type.
  IElement& CloneElement() final {
    const Ref<SceneObject> copy = SceneObject::Copy(object_.Get(), object_->GetParent());
    return ElementLink::Adopt(factory_.CreateElement(copy, type_));
  }
  void DestroyClone() final {
    // Virtual, so a derived kind releases what it holds while the scene object still exists.
    CleanUp();
    Platform::Destroy(object_.Get());
  }
  // Covers direct children, in sibling order. This isn't a mere query: a child without an element
  // gets one.
  std::vector<Ref<IElement>> GetChildElements() final {
    std::vector<Ref<IElement>> children;
    for (int i = 0; i < object_->GetChildCount(); i++) {
      children.emplace_back(&factory_.CreateElementSlowly(object_->GetChild(i)));
    }
    return children;
  }
  void AddChildElement(IElement& child) final {
    // A child without a scene object is ignored. Others are also made visible, even if they were
    // hidden before.
    if (!child.GetSceneObject()) return;
    child.SetParentElement(this);
    child.SetVisible(true);
  }
  void SetParentElement(IElement* parent) final {
    // A null parent and a parent without a scene object both detach the element. It then keeps its
    // place in the world, whereas under a new parent it keeps its local placement.
    const Ref<SceneObject> above = parent ? parent->GetSceneObject() : nullptr;
    object_->SetParent(above, above ? Keep::Local : Keep::World);
  }
  void SetAsLastSibling() final {
    if (const auto parent = object_->GetParent()) {
      // The element is itself one of the children, so with four of them the last index is 3.
      // Without a parent nothing changes.
      object_->SetSiblingIndex(parent->GetChildCount() - 1);
    }
  }
  int GetLocalDepth() const final { return object_.GetCanvasObject()->GetSiblingIndex(); }
  void SetLocalDepth(int depth) final { object_.GetCanvasObject()->SetSiblingIndex(depth); }

  bool IsVisible() const final { return object_->IsActive(); }
  void SetVisible(bool visible) final { object_->SetActive(visible); }
  // Kinds without a state of their own count as enabled and ignore `SetEnabled`. Controls such as
  // the button override both.
  bool IsEnabled() const override { return true; }
  void SetEnabled(bool) override {}
  float GetAlpha() const override { return object_.GetAlpha(); }
  void SetAlpha(float alpha) override { object_.SetAlpha(alpha); }
  Entity* GetEntity() const final { return object_.GetEntity(); }
  void SetEntity(Entity* entity) final { object_.SetEntity(entity); }

  Vector3 GetWorldPosition() const final { return object_->GetPosition(); }
  void SetWorldPosition(const Vector3& position) final { object_->SetPosition(position); }
  // Relative to the parent, in spite of the "World" in the name.
  Vector3 GetLocalWorldPosition() const final { return object_->GetLocalPosition(); }
  void SetLocalWorldPosition(const Vector3& position) final { object_->SetLocalPosition(position); }
  Vector3 GetScreenPosition() const final { return object_.GetScreenPosition(); }
  void SetScreenPosition(const Vector3& position) final { object_.SetScreenPosition(position); }
  void ViewportToAnchoredPosition(Vector2 viewport_position) final {
    object_.ViewportToAnchoredPosition(viewport_position);
  }
  void AlignElement(PivotPosition pivot) final { object_.Align(pivot); }
  Quaternion GetLocalRotation() const final { return object_->GetLocalRotation(); }
  void SetLocalRotation(const Quaternion& rotation) final { object_->SetLocalRotation(rotation); }

  Vector2 GetSize() const final { return object_.GetSize(); }
  void SetSize(Vector2 size) final { object_.SetSize(size); }
  // Pixel sizes include the scale of the canvas, which `GetSize` leaves out: at a scale of 2, a
  // width of 60 pixels is a size of 30.
  float GetPixelWidth() const final { return object_.GetPixelSize().X; }
  void SetPixelWidth(float width) final { object_.SetPixelWidth(width); }
  float GetPixelHeight() const final { return object_.GetPixelSize().Y; }
  void SetPixelHeight(float height) final { object_.SetPixelHeight(height); }
  Vector3 GetLocalScale() const final { return object_->GetLocalScale(); }
  void SetLocalScale(const Vector3& scale) final { object_->SetLocalScale(scale); }
  Vector3 GetScaledSize() const final { return object_.GetScaledSize(); }
  void SetScaledSize(const Vector3& size) final { object_.SetScaledSize(size); }

 protected:
  /// Throws if the object has no such component.
  template <class T>
  Ref<T> EnsureComponent() const {
    // Derived classes call this from their member initializers, which run after this base is
    // complete, so `object_` can be used. The exception leaves their constructor, so no element
    // comes into being without its component.
    const Ref<T> component = object_->template Get<T>();
    if (!component) throw Exception("Components cannot be null when creating Engine UI elements");
    return component;
  }

 private:
  ElementObject object_;
  // Kept by reference for clones and children, so the factory must outlive the element's use of
  // it.
  IElementFactory& factory_;
  ElementType type_;
};

}  // namespace Pellix::inline UI::inline Elements
