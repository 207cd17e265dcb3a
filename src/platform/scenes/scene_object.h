#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/scenes/component.h"
#include "platform/scenes/transform.h"

namespace Pellix::inline Platform {

/// Which placement stays the same under a new parent: in the world, or relative to the parent.
enum class Keep { World, Local };

/// A named object with a placement, components and ordered children. It belongs to the scene's tree
/// or to a blueprint outside of it, which is never active, found or drawn.
class SceneObject final : public Transform {
 public:
  /// Creates an active object at the scene root, on layer 0.
  static Ref<SceneObject> Create(std::string_view name);
  static std::unique_ptr<SceneObject> CreateBlueprint(std::string_view name);
  /// Adds a new child without components, after the others.
  Ref<SceneObject> AddChild(std::string_view name);
  /// A visible cube of size 1, such as a placeholder for a model that can't be loaded.
  static Ref<SceneObject> CreateCube();
  /// Copies `source` with all its children into `parent`, or to the scene root, and keeps the local
  /// placement. References within the tree lead into the copy.
  static Ref<SceneObject> Copy(const Ref<SceneObject>& source,
                               const Ref<SceneObject>& parent = nullptr);
  /// Also destroys all objects below this one. Runs the last callbacks at once, after which every
  /// `Ref` into the tree reads as null.
  void Destroy() override;

  const std::string& GetName() const { return name_; }
  void SetName(std::string_view name) { name_ = name; }
  const std::string& GetTag() const { return tag_; }
  void SetTag(std::string_view tag) { tag_ = tag; }
  /// 0 to 31; children have their own.
  int GetLayer() const { return layer_; }
  void SetLayer(int layer);
  /// Has no effect: declares that the object will not move.
  void SetStatic(bool is_static) { is_static_ = is_static; }
  bool IsStatic() const { return is_static_; }

  /// The object's own flag, even if an ancestor is inactive.
  bool IsActive() const { return is_active_; }
  void SetActive(bool active);
  bool IsActiveInHierarchy() const { return is_active_in_hierarchy_; }

  /// Wakes the component at once if the object is active.
  template <class T, class... Arguments>
  Ref<T> Add(Arguments&&... arguments) {
    auto component = std::make_unique<T>(std::forward<Arguments>(arguments)...);
    const Ref<T> added = component.get();
    Attach(std::move(component));
    return added;
  }
  /// Adds an existing component, and wakes it at once if the object is active.
  void Attach(std::unique_ptr<Component> component);
  /// The first component of the type, or null.
  template <class T>
  Ref<T> Get() const {
    for (const auto& component : components_) {
      if (auto* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
  }
  /// Appends all components of the type, in the order in which they were added.
  template <class T>
  void GetAll(std::vector<Ref<T>>& found) const {
    for (const auto& component : components_) {
      if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    }
  }
  /// The first component of the type on the object itself, its parent and so on.
  template <class T>
  Ref<T> GetUpward() const {
    for (const SceneObject* object = this; object; object = object->parent_) {
      if (const Ref<T> found = object->Get<T>()) return found;
    }
    return nullptr;
  }
  /// Appends all components of the type in the subtree, parents before children. Skips inactive
  /// children and all below them unless `include_inactive` is true, but never the object itself.
  template <class T>
  void FindAll(std::vector<Ref<T>>& found, bool include_inactive = false) const {
    GetAll(found);
    for (const auto& child : children_) {
      if (include_inactive || child->is_active_) child->FindAll(found, include_inactive);
    }
  }

  /// Null at the root.
  Ref<SceneObject> GetParent() const { return parent_; }
  /// Null moves the object to the scene root. Throws if the parent is the object or below it.
  void SetParent(const Ref<SceneObject>& parent, Keep keep = Keep::World);
  int GetChildCount() const { return static_cast<int>(children_.size()); }
  Ref<SceneObject> GetChild(int index) const;
  /// The index among the objects with the same parent.
  int GetSiblingIndex() const;
  void SetSiblingIndex(int index);
  /// The child with this name or path, such as "arm/hand", even if inactive; null if there is none.
  Ref<SceneObject> FindChild(std::string_view path) const;
  /// Like `FindChild`, but the path may begin at any object below this one.
  Ref<SceneObject> FindBelow(std::string_view path) const;

 private:
  friend class Component;
  friend class Scene;
  friend class Transform;

  explicit SceneObject(std::string_view name) : name_(name) {}

  std::unique_ptr<SceneObject> CopyTree(CopiedObjects& copies) const;
  void RepointTree(const CopiedObjects& copies);

  void Forget(const Component& component);
  void TellFollowers();

  /// The list that owns this object: its parent's children or the scene's roots.
  std::vector<std::unique_ptr<SceneObject>>& GetSiblings() const;
  std::unique_ptr<SceneObject> TakeFromTree();
  bool IsBelow(const SceneObject& object) const;

  void UpdateActivity();
  void EndActivity();
  void EndLifeOfTree();

  std::string name_;
  std::string tag_;
  int layer_ = 0;
  bool is_static_ = false;
  bool is_active_ = true;
  bool is_active_in_hierarchy_ = false;
  bool is_scene_root_ = false;
  bool survives_scenes_ = false;
  bool is_ended_ = false;
  std::vector<std::unique_ptr<Component>> components_;
};

}  // namespace Pellix::inline Platform
