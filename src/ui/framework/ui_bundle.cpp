/*
 * Turns template descriptions into loaded assets, and those into trees of UI elements. The
 * constructor walks the description's slots into a flat list, `Load` requests an asset for each
 * entry, and `Instantiate` copies the loaded objects and fills their slots recursively.
 * `templates_` and `handles_` run in parallel, so an index found in the first also fits the second
 * once a load has finished. `SetUpElements` is the step that real instances share with degenerate
 * ones, which need no load.
 */
#include "ui/framework/ui_bundle.h"

#include <algorithm>

#include "assets/asset_manager.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "platform/scenes/scene_object.h"
#include "ui/framework/degenerate_elements.h"
#include "ui/framework/screen_manager.h"

namespace Pellix::inline UI {

namespace {

/// No code looks into a spare slot, so its template is not even loaded.
bool IsSlotInUse(const ElementDescription& element) { return element.Slot && !element.IsSpare; }

/// `make_instance(description, slot_object)` returns the instance that fills a slot.
std::unique_ptr<GeneratedElements> SetUpElements(std::unique_ptr<GeneratedElements> instance,
                                                 const Ref<SceneObject>& root,
                                                 IElementFactory& factory, auto make_instance) {
  instance->AssignElements(root, factory);
  for (int i = 0; i < instance->GetElementCount(); i++) {
    const ElementDescription& element = instance->GetDescription().Elements[i];
    if (!IsSlotInUse(element)) continue;
    // The cast is unchecked: it relies on `Elements[i]` describing the instance's element `i`, and
    // on an element with a `Slot` being an `ITemplateSlot`.
    auto& slot = static_cast<ITemplateSlot&>(instance->GetElement(i));
    slot.Instantiate(make_instance(*element.Slot, slot.GetSceneObject()));
  }
  return instance;
}

}  // namespace

UIBundle::UIBundle(const TemplateDescription& description) { AddTemplate(description); }

UIBundle::UIBundle(const TemplateDescription& description, IScreen& screen)
    : UIBundle(description) {
  screen.AddDependency(*this);
}

// Defined here because the header only forward-declares `AssetHandle`, and destroying `handles_`
// needs the complete type.
UIBundle::~UIBundle() = default;

void UIBundle::AddTemplate(const TemplateDescription& description) {
  if (std::ranges::count(templates_, &description) > 0) return;
  // Registered before its slots are visited, so a template nested in itself ends the recursion at
  // the check above. With A holding B and C, and B holding D, the order becomes A, B, D, C.
  templates_.push_back(&description);
  for (const ElementDescription& element : description.Elements) {
    if (IsSlotInUse(element)) AddTemplate(*element.Slot);
  }
}

void UIBundle::Load(std::function<void(bool)> on_done) {
  // While a handle exists, a template that its bundle lacked would not be loaded again.
  handles_.clear();
  is_loaded_ = false;
  AssetManager& assets = Service::GetAssets();
  std::vector<AssetManager::Order> orders;
  for (const TemplateDescription* description : templates_) {
    const std::string name(description->AssetName);
    assets.AddToManifest(name, name + ".assetbundle", WebAssetType::BundledObject,
                         WebAssetLocation::StreamingAssets);
    orders.push_back({name, [name](const Ref<EngineObject>& asset) {
                        if (As<SceneObject>(asset)) return;
                        Debug::LogErrorFormat("The template {0} could not be loaded", name);
                      }});
  }
  handles_ = assets.MultiLoad(std::move(orders), [this, on_done = std::move(on_done)] {
    // Reads `handles_`, so this must run after the assignment above: for a vector that is still
    // empty, `all_of` would return true.
    is_loaded_ = std::ranges::all_of(
        handles_, [](const AssetHandle& handle) { return !!As<SceneObject>(handle.Get()); });
    if (on_done) on_done(is_loaded_);
  });
}

std::unique_ptr<GeneratedElements> UIBundle::Instantiate(const Ref<SceneObject>& parent) const {
  if (!is_loaded_) {
    throw InvalidOperationException(
        Format("Instantiate called on UIBundle with assetName {0} that has not been loaded!",
               GetAssetName()));
  }
  return Instantiate(*templates_.front(), parent);
}

std::unique_ptr<GeneratedElements> UIBundle::Instantiate(const TemplateDescription& description,
                                                         const Ref<SceneObject>& parent) const {
  // Finds the description by address. The lookup succeeds for nested templates because
  // `AddTemplate` collected them by the same `IsSlotInUse` test that `SetUpElements` applies.
  const auto index = std::ranges::find(templates_, &description) - templates_.begin();
  // Created first, since nobody would remove the copy if this threw.
  std::unique_ptr<GeneratedElements> instance = description.Create();
  const Ref<SceneObject> root = SceneObject::Copy(As<SceneObject>(handles_[index].Get()), parent);
  root->SetActive(true);
  return SetUpElements(std::move(instance), root, Service::GetScreenManager().GetElementFactory(),
                       [this](const TemplateDescription& nested, const Ref<SceneObject>& slot) {
                         // Calls the private overload, which skips the load check; `is_loaded_`
                         // already covers the nested templates too.
                         return Instantiate(nested, slot);
                       });
}

std::unique_ptr<GeneratedElements> UIBundle::InstantiateItem() const {
  std::unique_ptr<GeneratedElements> item = Instantiate(nullptr);
  item->PutAway();
  Service::GetScreenManager().ApplyQualitySettings(item->GetRoot());
  return item;
}

std::unique_ptr<GeneratedElements> InstantiateDegenerateTemplateItem(
    const TemplateDescription& description) {
  DegenerateElementFactory factory;
  // There are no objects to attach to, so the root is null and the nested call ignores the slot's
  // object.
  return SetUpElements(description.Create(), nullptr, factory,
                       [](const TemplateDescription& nested, const Ref<SceneObject>&) {
                         return InstantiateDegenerateTemplateItem(nested);
                       });
}

}  // namespace Pellix::inline UI
