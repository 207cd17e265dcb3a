#pragma once

#include <any>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/collections/pool.h"
#include "ui/framework/elements.h"
#include "ui/framework/mapped_elements.h"
#include "ui/framework/template_description.h"

namespace Pellix::inline UI::inline Elements {

class IElementFactory;

/// One instance of a template, for a screen or an item. It owns the objects and their elements. The
/// bindings in `ui/bindings` derive from it and give each element a getter.
class GeneratedElements : public EngineObject, public IPoolable {
 public:
  GeneratedElements(const GeneratedElements&) = delete;
  GeneratedElements& operator=(const GeneratedElements&) = delete;
  ~GeneratedElements() override;

  /// Any value that the instance's user wants to keep here, such as the uid that it shows.
  std::any Tag;

  /// Takes over `root`, a copy of the template, and makes the elements. Throws if the copy is not
  /// what the binding describes. `root` is null for elements that only store values.
  void AssignElements(const Ref<SceneObject>& root, IElementFactory& factory);
  /// Hides the instance, and makes every `Ref` to it read as null, at once. Its objects exist until
  /// the end of the frame, so that its running functions can return.
  void DestroyElements();
  /// Hides the instance and takes it out of its parent.
  void PutAway();

  const TemplateDescription& GetDescription() const { return description_; }
  std::string_view GetAssetName() const { return description_.AssetName; }
  const Ref<SceneObject>& GetRoot() const { return root_; }
  /// The name of the root object.
  const std::string& GetName() const { return GetElement(0).GetName(); }
  void SetName(std::string_view name) const { GetElement(0).SetName(name); }
  /// Finds buttons, lists and animated elements by name, and the items of the lists by id.
  MappedElements& GetMappedElements() { return mapped_; }

  int GetElementCount() const { return static_cast<int>(description_.Elements.size()); }
  /// `index`: the place in the description's `Elements`; 0 is the root.
  IElement& GetElement(int index) const { return *elements_.at(index); }

 protected:
  explicit GeneratedElements(const TemplateDescription& description) : description_(description) {}

 private:
  void Destroy() final { DestroyElements(); }
  void OnReturnToPool() final;

  const TemplateDescription& description_;
  Ref<SceneObject> root_;
  std::vector<std::unique_ptr<IElement>> elements_;
  MappedElements mapped_;
  bool is_destroyed_ = false;
};

/// Owns items. Its destructor destroys those that still exist.
class OwnedItems {
 public:
  OwnedItems() = default;
  OwnedItems(const OwnedItems&) = delete;
  OwnedItems& operator=(const OwnedItems&) = delete;
  ~OwnedItems() { Clear(); }

  GeneratedElements& Add(std::unique_ptr<GeneratedElements> item);
  void Clear();

 private:
  std::vector<std::pair<Ref<GeneratedElements>, std::unique_ptr<GeneratedElements>>> items_;
};

}  // namespace Pellix::inline UI::inline Elements
