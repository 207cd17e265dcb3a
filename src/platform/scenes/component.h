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
  /// Turns a pointer into the source tree into one to the same place in the copy; leaves others.
  template <class T>
  void Repoint(Ref<T>& ref) const {
    const auto copy = copies_.find(ref.Get());
    if (copy != copies_.end()) ref = static_cast<T*>(copy->second);
  }

 private:
  friend class SceneObject;
  std::unordered_map<const EngineObject*, EngineObject*> copies_;
};

/// A part of a scene object. The engine makes these calls on the main thread, inside the call that
/// causes them; an exception that leaves one is reported on the console and ends nothing else.
class Component : public EngineObject {
 public:
  Component() = default;
  /// Takes over the settings, not the object and the life behind it.
  Component(const Component& other) : EngineObject(other), is_enabled_(other.is_enabled_) {}

  Ref<SceneObject> GetObject() const;

  bool IsEnabled() const { return is_enabled_; }
  void SetEnabled(bool enabled);

  /// The component alone; the object stays.
  void Destroy() final;

 protected:
  /// Once, when the object is first active in the scene.
  virtual void OnWake() {}
  /// Whenever the object becomes active, even if the component is not enabled; before `OnEnable`.
  virtual void OnActivate() {}
  /// When the component is enabled and its object active, and when it no longer is.
  virtual void OnEnable() {}
  virtual void OnDisable() {}
  /// Once, and only after `OnWake`.
  virtual void OnDestroyed() {}

  // These two come while the object is changing: take a note now, and look at the scene later.

  virtual void OnParentChanged(Keep keep) noexcept { static_cast<void>(keep); }
  /// The object may have moved in the world or among its siblings, or its layer has changed. Only
  /// comes after a call of `FollowObject`.
  virtual void OnObjectChanged() noexcept {}
  void FollowObject();

  /// Components of blueprints can be copied; derive them from `CopyableComponent`.
  virtual std::unique_ptr<Component> Copy() const;
  /// On the copy: hand every `Ref` that may lead into the copied tree to `copies.Repoint`.
  virtual void OnCopied(const CopiedObjects& copies) { static_cast<void>(copies); }

 private:
  friend class Scene;
  friend class SceneObject;

  /// Brings the component in line with its object's activity.
  void UpdateActivity();
  void EndActivity();

  SceneObject* object_ = nullptr;
  bool is_enabled_ = true;
  bool is_woken_ = false;
  bool is_activated_ = false;
  bool is_running_ = false;
  bool is_ended_ = false;
};

/// Copies by the copy constructor of `Self`.
template <class Self, class Base = Component>
class CopyableComponent : public Base {
 protected:
  std::unique_ptr<Component> Copy() const override {
    return std::make_unique<Self>(static_cast<const Self&>(*this));
  }
};

}  // namespace Pellix::inline Platform
