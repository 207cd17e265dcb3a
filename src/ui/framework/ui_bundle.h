#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "ui/framework/generated_elements.h"

namespace Pellix {
class AssetHandle;
}

namespace Pellix::inline UI {

inline namespace Screens {
class IScreen;
}

/// Loads a template, with all templates that fill its slots, and makes any number of instances.
class UIBundle {
 public:
  explicit UIBundle(const TemplateDescription& description);
  /// For a member of `screen`, whose `Load` then includes this template.
  UIBundle(const TemplateDescription& description, IScreen& screen);
  UIBundle(const UIBundle&) = delete;
  UIBundle& operator=(const UIBundle&) = delete;
  ~UIBundle();

  std::string_view GetAssetName() const { return templates_.front()->AssetName; }

  /// Restarts the load. `on_done` runs after this call has returned, unless the bundle is destroyed
  /// or loaded again before. A failure is logged as an error.
  void Load(std::function<void(bool is_loaded)> on_done);
  bool IsLoaded() const { return is_loaded_; }

  /// An active instance with filled slots; `parent` may be null. Throws if the template is
  /// not loaded, or is not what its binding describes.
  std::unique_ptr<GeneratedElements> Instantiate(const Ref<SceneObject>& parent) const;

 protected:
  /// The instance stays hidden until a list or a screen takes it.
  std::unique_ptr<GeneratedElements> InstantiateItem() const;

 private:
  void AddTemplate(const TemplateDescription& description);
  std::unique_ptr<GeneratedElements> Instantiate(const TemplateDescription& description,
                                                 const Ref<SceneObject>& parent) const;

  std::vector<const TemplateDescription*> templates_;  // Each once, the main one first.
  std::vector<AssetHandle> handles_;                   // In the order of `templates_`.
  bool is_loaded_ = false;
};

inline namespace Elements {

/// Loads the template of items with the binding `T`, and creates the items.
template <class T>
class TemplateLoader final : public UIBundle {
 public:
  TemplateLoader() : UIBundle(T::DESCRIPTION) {}
  explicit TemplateLoader(IScreen& screen) : UIBundle(T::DESCRIPTION, screen) {}

  std::unique_ptr<T> InstantiateTemplateItem() const {
    return std::unique_ptr<T>(static_cast<T*>(InstantiateItem().release()));
  }
};

}  // namespace Elements

/// An instance without objects, whose elements only store values.
std::unique_ptr<GeneratedElements> InstantiateDegenerateTemplateItem(
    const TemplateDescription& description);

}  // namespace Pellix::inline UI
