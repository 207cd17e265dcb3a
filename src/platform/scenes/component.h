#pragma once

#include <memory>
#include <unordered_map>

#include "platform/scenes/ref.h"

namespace Pellix::inline Platform {

class SceneObject;
enum class Keep;

/// The objects and components of a copied tree, each with its copy.
class CopiedObjects {
 public:
  /// If `ref` points into the source tree, redirects it to the matching part of the copy.
  template <class T>
  void Repoint(Ref<T>& ref) const {
    const auto copy = copies_.find(ref.Get());
    if (copy != copies_.end()) ref = static_cast<T*>(copy->second);
  }

 private:
  friend class SceneObject;
  std::unordered_map<const EngineObject*, EngineObject*> copies_;
};

/// A part of a scene object. The engine calls `OnWake` and similar functions on the main thread,
/// within the call that causes them, such as `SetActive`. It logs their exceptions and continues.
class Component : public EngineObject {
 public:
  Component() = default;
  /// Copies the settings. The copy belongs to no object yet, and isn't active.
  Component(const Component& other) : EngineObject(other), is_enabled_(other.is_enabled_) {}

  Ref<SceneObject> GetObject() const;

  bool IsEnabled() const { return is_enabled_; }
  void SetEnabled(bool enabled);

  /// Destroys the component alone; the object stays.
  void Destroy() final;

 protected:
  /// Once, as soon as the object is active in the scene.
  virtual void OnWake() {}
  /// Whenever the object becomes active, even if the component is not enabled; before `OnEnable`.
  virtual void OnActivate() {}
  // Called when the component starts or stops being both enabled and on an active object.

  virtual void OnEnable() {}
  virtual void OnDisable() {}
  /// Once, if `OnWake` was called.
  virtual void OnDestroyed() {}

  // The next two are called amid a change of the object: only note the change, and use the scene
  // later.

  virtual void OnParentChanged(Keep keep) noexcept { static_cast<void>(keep); }
  /// The object's placement, sibling index or layer may have changed. Requires `FollowObject`.
  /// After a move, the next one is only reported once `GetWorld` was called.
  virtual void OnObjectChanged() noexcept {}
  void FollowObject();

  /// Components of blueprints must be copyable: derive them from `CopyableComponent`.
  virtual std::unique_ptr<Component> Copy() const;
  /// Called on the copy: pass each `Ref` that may lead into the copied tree to `copies.Repoint`.
  virtual void OnCopied(const CopiedObjects& copies) { static_cast<void>(copies); }

 private:
  friend class Scene;
  friend class SceneObject;

  /// Calls `OnWake`, `OnActivate`, `OnEnable` and `OnDisable` as needed.
  void UpdateActivity();
  void EndActivity();

  SceneObject* object_ = nullptr;
  bool is_enabled_ = true;
  bool is_woken_ = false;
  bool is_activated_ = false;
  bool is_running_ = false;
  bool is_ended_ = false;
};

/// Implements `Copy` with the copy constructor of `Self`.
template <class Self, class Base = Component>
class CopyableComponent : public Base {
 protected:
  std::unique_ptr<Component> Copy() const override {
    return std::make_unique<Self>(static_cast<const Self&>(*this));
  }
};

}  // namespace Pellix::inline Platform
