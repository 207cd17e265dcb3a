/*
 * Maintains the tree of scene objects: each parent owns its children, the scene owns the roots,
 * and a blueprint's root belongs to whoever made it. Changes to the tree first set the links and
 * then call UpdateActivity, which derives the activity of the whole subtree and passes it on to
 * components. Those may run code that changes the tree again, so the visits here tolerate changing
 * lists. Destroying goes in stages: activity ends, then every `Ref` into the tree reads as null,
 * and finally the memory is buried in the scene.
 */
#include "platform/scenes/scene_object.h"

#include <algorithm>

#include "platform/scenes/scene.h"
#include "platform/scenes/tree_order.h"

namespace Pellix::inline Platform {

// Rises when SetParent or SetSiblingIndex moves an existing object. Appending a new one leaves the
// order of the others as it was.
static uint32_t tree_order_version = 0;

uint32_t GetTreeOrderVersion() { return tree_order_version; }

namespace {

/// Visits the entries of a list, which visits may change. May visit an entry again, which must have
/// no effect.
void VisitChanging(auto& entries, auto&& visit) {
  for (size_t i = 0; i < entries.size();) {
    const auto* entry = entries[i].get();
    visit(*entries[i]);
    // If the entry is no longer at its index, the visit starts over. Say B at index 1 of A, B, C
    // removes A: index 1 now holds C, and going on to 2 would skip it. Starting at 0 visits B
    // again and then C.
    i = i < entries.size() && entries[i].get() == entry ? i + 1 : 0;
  }
}

}  // namespace

Ref<SceneObject> SceneObject::Create(std::string_view name) {
  return Scene::Adopt(CreateBlueprint(name));
}

// The result has no parent and isn't a scene root, so it and everything below it stay inactive
// until it is adopted or copied into the scene.
std::unique_ptr<SceneObject> SceneObject::CreateBlueprint(std::string_view name) {
  return Scene::MakeObject(name);
}

Ref<SceneObject> SceneObject::AddChild(std::string_view name) {
  children_.push_back(CreateBlueprint(name));
  SceneObject& child = *children_.back();
  child.parent_ = this;
  child.UpdateActivity();
  return &child;
}

Ref<SceneObject> SceneObject::Copy(const Ref<SceneObject>& source, const Ref<SceneObject>& parent) {
  CopiedObjects copies;
  std::unique_ptr<SceneObject> tree = source->CopyTree(copies);
  // Needs the complete map, since a component may refer to an object that is copied after it.
  tree->RepointTree(copies);
  if (!parent) return Scene::Adopt(std::move(tree));
  SceneObject& copy = *tree;
  copy.parent_ = parent.Get();
  copy.parent_->children_.push_back(std::move(tree));
  for (const auto& component : copy.components_) component->OnParentChanged(Keep::Local);
  // Comes last, so that components wake only when their references point into the copy and the
  // parent is set.
  copy.UpdateActivity();
  return &copy;
}

// Sets the fields directly, so nothing wakes or is notified while the tree is incomplete. `copies`
// maps each source object and component to its copy.
std::unique_ptr<SceneObject> SceneObject::CopyTree(CopiedObjects& copies) const {
  auto copy = CreateBlueprint(name_);
  copy->CopyPlacement(*this);
  copy->tag_ = tag_;
  copy->layer_ = layer_;
  copy->is_static_ = is_static_;
  copy->is_active_ = is_active_;
  copies.copies_[this] = copy.get();
  for (const auto& component : components_) {
    copy->components_.push_back(component->Copy());
    copy->components_.back()->object_ = copy.get();
    copies.copies_[component.get()] = copy->components_.back().get();
  }
  for (const auto& child : children_) {
    copy->children_.push_back(child->CopyTree(copies));
    copy->children_.back()->parent_ = copy.get();
  }
  return copy;
}

void SceneObject::RepointTree(const CopiedObjects& copies) {
  for (const auto& component : components_) component->OnCopied(copies);
  for (const auto& child : children_) child->RepointTree(copies);
}

void SceneObject::Destroy() {
  if (is_ended_) return;
  // Set first: it makes UpdateActivity deactivate the tree, and a nested Destroy from code that
  // this runs returns at once. `Ref`s to the tree still work during both activity calls and read
  // as null only after EndLifeOfTree.
  is_ended_ = true;
  UpdateActivity();
  EndActivity();
  EndLifeOfTree();
  // A blueprint's root belongs to whoever made it.
  if (parent_ || is_scene_root_) Scene::Bury(TakeFromTree());
}

void SceneObject::SetLayer(int layer) {
  layer_ = layer;
  if (has_followers_) TellFollowers();
}

void SceneObject::SetActive(bool active) {
  is_active_ = active;
  UpdateActivity();
}

void SceneObject::SetParent(const Ref<SceneObject>& parent, Keep keep) {
  if (parent.Get() == parent_) return;
  // IsBelow also holds for the object itself, so it can't become its own parent. The check comes
  // before any change, and a refused move leaves the tree as it was.
  if (parent && parent->IsBelow(*this)) {
    throw ArgumentException("Cannot move " + name_ + " below itself");
  }
  tree_order_version++;
  std::unique_ptr<SceneObject> self = TakeFromTree();
  // Called while `parent_` is still the old parent.
  if (keep == Keep::World) KeepWorldUnder(parent.Get());
  parent_ = parent.Get();
  // Must be up to date before GetSiblings, which chooses between the parent's children and the
  // scene's roots by it.
  is_scene_root_ = !parent_;
  MarkMoved();
  GetSiblings().push_back(std::move(self));
  for (const auto& component : components_) component->OnParentChanged(keep);
  UpdateActivity();
}

Ref<SceneObject> SceneObject::GetChild(int index) const {
  // `at` throws for an index out of range, including a negative one, which the cast turns into a
  // huge number.
  return children_.at(static_cast<size_t>(index)).get();
}

int SceneObject::GetSiblingIndex() const {
  const auto& siblings = GetSiblings();
  const auto self = std::find_if(siblings.begin(), siblings.end(),
                                 [&](const auto& sibling) { return sibling.get() == this; });
  return static_cast<int>(self - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  auto& siblings = GetSiblings();
  const auto from = siblings.begin() + GetSiblingIndex();
  // Out of range indices go to the nearest end. The list holds at least this object, so the upper
  // limit is never negative.
  const auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
  if (from != to) tree_order_version++;
  // In A, B, C, D, moving A to 2 rotates the first three to B, C, A, D. Moving D to 1 rotates the
  // last three to A, D, B, C.
  if (from < to) {
    std::rotate(from, from + 1, to + 1);
  } else {
    std::rotate(to, from, from + 1);
  }
  MarkMoved();
}

Ref<SceneObject> SceneObject::FindChild(std::string_view path) const {
  const size_t slash = std::min(path.find('/'), path.size());
  const std::string_view name = path.substr(0, slash);
  for (const auto& child : children_) {
    if (child->name_ != name) continue;
    if (slash == path.size()) return child.get();
    // Siblings may share a name, so if the rest of the path fails here, the next one is tried.
    if (const Ref<SceneObject> found = child->FindChild(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

Ref<SceneObject> SceneObject::FindBelow(std::string_view path) const {
  Ref<SceneObject> found = FindChild(path);
  // Children are searched only after the path failed from here, so a match that begins directly
  // below this object wins over a deeper one.
  for (size_t i = 0; !found && i < children_.size(); i++) found = children_[i]->FindBelow(path);
  return found;
}

void SceneObject::Attach(std::unique_ptr<Component> component) {
  Component& added = *component;
  added.object_ = this;
  components_.push_back(std::move(component));
  // Runs after the component is stored and knows its object, since waking may use both.
  added.UpdateActivity();
}

void SceneObject::Forget(const Component& component) {
  const auto found = std::find_if(components_.begin(), components_.end(),
                                  [&](const auto& owned) { return owned.get() == &component; });
  if (found == components_.end()) return;
  // Buried and not deleted, because one of the component's functions may be running.
  Scene::Bury(std::move(*found));
  components_.erase(found);
}

void SceneObject::TellFollowers() {
  for (const auto& component : components_) component->OnObjectChanged();
}

std::vector<std::unique_ptr<SceneObject>>& SceneObject::GetSiblings() const {
  if (!parent_ && !is_scene_root_) {
    throw InvalidOperationException(name_ +
                                    " is the root of a blueprint and has no place in a tree");
  }
  return parent_ ? parent_->children_ : Scene::GetRoots();
}

// Hands ownership to the caller but leaves `parent_` and `is_scene_root_` as they were; SetParent
// updates them itself.
std::unique_ptr<SceneObject> SceneObject::TakeFromTree() {
  auto& siblings = GetSiblings();
  const auto self = siblings.begin() + GetSiblingIndex();
  std::unique_ptr<SceneObject> taken = std::move(*self);
  siblings.erase(self);
  return taken;
}

bool SceneObject::IsBelow(const SceneObject& object) const {
  const SceneObject* ancestor = this;
  while (ancestor && ancestor != &object) ancestor = ancestor->parent_;
  return ancestor != nullptr;
}

void SceneObject::UpdateActivity() {
  // Without a parent only a scene root can be active, which keeps blueprints asleep.
  const bool is_parent_active = parent_ ? parent_->is_active_in_hierarchy_ : is_scene_root_;
  const bool is_active = is_active_ && is_parent_active && !is_ended_;
  // Ends the descent where nothing changes and makes the repeated visits of VisitChanging
  // harmless. Activating a child of an inactive parent, for example, only stores its own switch.
  if (is_active == is_active_in_hierarchy_) return;
  // Stored before the visits, because the children read it from their parent.
  is_active_in_hierarchy_ = is_active;
  VisitChanging(components_, [](Component& component) { component.UpdateActivity(); });
  VisitChanging(children_, [](SceneObject& child) { child.UpdateActivity(); });
}

// Has no check for a change, so it also reaches components that were never active.
void SceneObject::EndActivity() {
  VisitChanging(components_, [](Component& component) { component.EndActivity(); });
  VisitChanging(children_, [](SceneObject& child) { child.EndActivity(); });
}

void SceneObject::EndLifeOfTree() {
  is_ended_ = true;
  EndLife();
  // Plain loops suffice, as ending a life only invalidates `Ref`s and runs no code that could
  // change these lists.
  for (const auto& component : components_) {
    component->is_ended_ = true;
    component->EndLife();
  }
  for (const auto& child : children_) child->EndLifeOfTree();
}

}  // namespace Pellix::inline Platform
