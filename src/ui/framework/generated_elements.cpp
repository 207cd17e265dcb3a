/*
 * Joins a copy of a template to its elements and manages the life of that instance.
 * `AssignElements` pairs the copy's objects with the described types and makes some of them
 * findable by name. `DestroyElements` ends the instance for good, while a return to the pool only
 * clears the tags and detaches it. `OwnedItems` holds items independently of the lists that show
 * them.
 */
#include "ui/framework/generated_elements.h"

#include <utility>

#include "platform/scenes/scene.h"
#include "platform/text/format.h"
#include "ui/framework/element_factory.h"
#include "ui/framework/element_info.h"

namespace Pellix::inline UI::inline Elements {

namespace {

/// The objects of the elements; all null without a `root`.
std::vector<Ref<SceneObject>> FindElementObjects(const Ref<SceneObject>& root,
                                                 const TemplateDescription& description) {
  const size_t count = description.Elements.size();
  if (!root) return std::vector<Ref<SceneObject>>(count);
  const Ref<ElementInfo> info = root->Get<ElementInfo>();
  if (!info) {
    throw Exception(Format("ElementInfo missing from generated elements blueprint: {0}",
                           description.ClassName));
  }
  // Objects and types are matched by position alone, so with another count they could not be
  // paired.
  if (info->Objects.size() != count) {
    throw Exception(Format("ElementCount mismatch for {0} elements={1} objects={2}",
                           description.ClassName, count, info->Objects.size()));
  }
  return info->Objects;
}

}  // namespace

GeneratedElements::~GeneratedElements() { DestroyElements(); }

void GeneratedElements::AssignElements(const Ref<SceneObject>& root, IElementFactory& factory) {
  root_ = root;
  const std::vector<Ref<SceneObject>> objects = FindElementObjects(root, description_);
  elements_.reserve(objects.size());
  for (size_t i = 0; i < objects.size(); i++) {
    const ElementType type = description_.Elements[i].Type;
    IElement& element = *elements_.emplace_back(factory.CreateElement(objects[i], type));
    if (type == ElementType::ListBox) static_cast<IListBox&>(element).RootElements = this;
    const bool is_scriptable =
        type == ElementType::Button || type == ElementType::ListBox || element.HasAnimator();
    const std::string& name = element.GetName();
    // The first element with a name keeps it. Testing here avoids the error that adding it twice
    // would log.
    if (is_scriptable && !name.empty() && !mapped_.HasScriptableElement(name)) {
      mapped_.AddScriptableElement(name, &element);
    }
  }
}

void GeneratedElements::DestroyElements() {
  // The destructor calls this too, so a second call must do nothing.
  if (std::exchange(is_destroyed_, true)) return;
  // This must come before `mapped_` is destroyed, because lists take their items' names out of it
  // while they clean up.
  for (const auto& element : elements_) element->CleanUp();
  PutAway();
  Scene::DestroyAtEndOfFrame(root_);
  mapped_.Destroy();
  EndLife();
}

void GeneratedElements::PutAway() {
  if (!root_) return;
  root_->SetActive(false);
  if (root_) root_->SetParent(nullptr, Keep::Local);
}

void GeneratedElements::OnReturnToPool() {
  Tag.reset();
  for (const auto& element : elements_) element->Tag.reset();
  // Otherwise the item would be destroyed with the screen that has shown it.
  PutAway();
}

GeneratedElements& OwnedItems::Add(std::unique_ptr<GeneratedElements> item) {
  // An item destroyed elsewhere reads as null here, but its memory is still owned. Moving it out
  // leaves a null pointer, by which the next step finds the entry.
  for (auto& [alive, owned] : items_) {
    if (!alive) Scene::Bury(std::move(owned));
  }
  std::erase_if(items_, [](const auto& entry) { return !entry.second; });
  const Ref<GeneratedElements> added = item.get();
  items_.emplace_back(added, std::move(item));
  return *added;
}

void OwnedItems::Clear() {
  // `items_` is emptied first, so the loop runs over a vector that no other call can change.
  for (auto& [alive, owned] : std::exchange(items_, {})) {
    owned->DestroyElements();
    Scene::Bury(std::move(owned));
  }
}

}  // namespace Pellix::inline UI::inline Elements
