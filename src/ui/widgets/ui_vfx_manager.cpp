/*
 * Loads effects in the background, puts each one either in front of the effects' camera or inside
 * its element, and then keeps its visibility in step with the element. The two public calls that
 * add an effect differ only in the placing function they hand to the shared loading code. An entry
 * joins the list before its object exists, so hiding, finding and removing also work on effects
 * that are still loading. Visibility is a stored wish combined with the element's state, and it is
 * worked out again in each frame. Removal has to destroy the scene object explicitly, as erasing
 * an entry would only drop its reference.
 */
#include "ui/widgets/ui_vfx_manager.h"

#include <algorithm>
#include <utility>

#include "camera_input/camera_manager.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "core/utils/engine_utils.h"
#include "core/utils/size_watcher.h"
#include "game/game_service.h"
#include "presentation/vfx_manager.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

// Stores the wish even if there is no object yet; the load callback reads it later.
void UIVfxElement::ToggleVisibility(bool visible) {
  is_visible_ = visible;
  Refresh();
}

// The effect shows only if it is wanted and the element is active together with all its parents.
// An element that is gone counts as hidden.
void UIVfxElement::Refresh() const {
  if (!object_) return;
  const Ref<SceneObject> place = element_ ? element_->GetSceneObject() : nullptr;
  object_->SetActive(is_visible_ && place && place->IsActiveInHierarchy());
}

UIVfxManager::UIVfxManager() {
  Service::GetScreenManager().SetQualitySettingsCallback(VFXManager::ApplyQualitySettings);
  // Effects over the screens are not children of their elements, so they have to be hidden here.
  frames_.Start([this](float) {
    for (const auto& effect : effects_) effect->Refresh();
  });
}

UIVfxManager::~UIVfxManager() {
  // Leaves null entries behind, so nothing may walk the list after this loop.
  for (auto& effect : effects_) Remove(std::move(effect));
}

void UIVfxManager::AddVfxElement(IScreen& screen, std::string_view vfx_name, IElement& element,
                                 Options options) {
  Add(screen, vfx_name, element, PlaceOverScreens, std::move(options));
}

void UIVfxManager::AddVfxElementToUiElement(IScreen& screen, std::string_view vfx_name,
                                            IElement& element, Options options) {
  Add(screen, vfx_name, element, PlaceInElement, std::move(options));
}

void UIVfxManager::Add(IScreen& screen, std::string_view vfx_name, IElement& element, Place place,
                       Options options) {
  // Refers to the entry on the heap, not to its slot in the vector. The load callback keeps this
  // reference, and it stays right when the vector grows or its entries are reordered.
  UIVfxElement& effect = *effects_.emplace_back(std::make_unique<UIVfxElement>());
  effect.screen_ = &screen;
  effect.element_ = &element;
  const std::string_view asset =
      Service::GetContentDatabase().GetString(vfx_name, UiVfxColumnId::AssetName, "");
  effect.asset_ = Service::GetAssets().Load(
      asset, [&effect, place, options = std::move(options)](const Ref<EngineObject>& loaded) {
        const Ref<SceneObject> blueprint = As<SceneObject>(loaded);
        // The element may have gone while the asset was loading. After a failure the entry stays
        // in the list without an object until it is removed.
        if (!blueprint || !effect.element_) {
          if (options.OnFailed) options.OnFailed();
          return;
        }
        // The object has to be stored first, because the placing functions and `ToggleVisibility`
        // read it from the entry.
        effect.object_ = EngineUtils::InstantiateSceneObject(blueprint);
        place(effect, options.ScaleToScreenSize);
        VFXManager::ApplyQualitySettings(effect.object_);
        // With `AutoPlay`, an effect that was hidden while it loaded stays hidden. This runs
        // before `OnLoaded`, so that callback can still change the visibility.
        effect.ToggleVisibility(options.AutoPlay && effect.is_visible_);
        if (options.OnLoaded) options.OnLoaded(effect);
      });
}

/// The position at which the effects' camera sees the element.
static Vector3 GetPlaceOverScreens(const IElement& element) {
  const CameraManager& cameras = *GameService::Get().CameraManager;
  // Pixels link the two cameras: one turns the element's position into a pixel, the other turns
  // that pixel into a position in its own view.
  const Vector3 pixel =
      cameras.MainUICamera.GetCam()->WorldToScreenPoint(element.GetWorldPosition());
  return cameras.VfxUICamera.GetCam()->ScreenToWorldPoint(pixel);
}

static void AlignOverScreens(const Ref<SceneObject>& object, const IElement& element,
                             bool scale_to_screen_size) {
  CameraManager& cameras = *GameService::Get().CameraManager;
  cameras.VfxUICamera.AlignChild(object);
  if (scale_to_screen_size) {
    const Vector3 canvas = cameras.MainUICamera.GetCanvasTransform()->GetLocalScale();
    const Vector3 scale = object->GetLocalScale();
    // The squared length is 3 for a scale of 1 on each axis. A canvas scale of 0.5 gives 0.75, so
    // an own scale of 1 becomes 1 / 0.5 = 2; a canvas scale of 2 gives 12, so it becomes 1 * 2 =
    // 2.
    const bool is_shrunk = Dot(canvas, canvas) < 3;
    const auto fit = [&](float own, float of_canvas) {
      return is_shrunk ? own / of_canvas : own * of_canvas;
    };
    object->SetLocalScale({fit(scale.X, canvas.X), fit(scale.Y, canvas.Y), fit(scale.Z, canvas.Z)});
  }
  // Comes last, so that it replaces any position set by the alignment above.
  object->SetPosition(GetPlaceOverScreens(element));
}

void UIVfxManager::PlaceOverScreens(const UIVfxElement& effect, bool scale_to_screen_size) {
  const Ref<SceneObject>& object = effect.object_;
  GameService::Get().CameraManager->VfxUICamera.AttachChild(object);
  AlignOverScreens(object, *effect.element_, scale_to_screen_size);
  // The element moves when the window is resized.
  object->Add<SizeWatcher>(
      [element = effect.element_] {
        // What is watched here is a position, without its depth. Once the element is gone the
        // value stays at zero, and the second function leaves the effect alone.
        const Vector3 place = element ? GetPlaceOverScreens(*element) : Vector3();
        return Vector2{place.X, place.Y};
      },
      [object, element = effect.element_, scale_to_screen_size] {
        if (element) AlignOverScreens(object, *element, scale_to_screen_size);
      });
}

void UIVfxManager::PlaceInElement(const UIVfxElement& effect, bool /*scale_to_screen_size*/) {
  const Ref<SceneObject> parent = effect.element_->GetSceneObject();
  // The local position and scale of the blueprint are kept, so they now count relative to the
  // element. `Add` has checked that the element still exists.
  effect.object_->SetParent(parent, Keep::Local);
  EngineUtils::SetLayerRecursively(effect.object_, parent->GetLayer());
}

void UIVfxManager::ToggleVfxVisiblity(const IScreen& screen, bool visible) const {
  for (const auto& effect : effects_) {
    if (effect->screen_.Get() == &screen) effect->ToggleVisibility(visible);
  }
}

void UIVfxManager::RemoveAllVfx(const IScreen& screen) {
  // Entries whose screen no longer exists go as well. The partition is stable because
  // `RemoveVfxOnElement` relies on the order in which effects were added.
  const auto others = std::stable_partition(
      effects_.begin(), effects_.end(),
      [&](const auto& effect) { return effect->screen_ && effect->screen_.Get() != &screen; });
  std::for_each(others, effects_.end(), [](auto& effect) { Remove(std::move(effect)); });
  effects_.erase(others, effects_.end());
}

void UIVfxManager::RemoveVfxOnElement(const IScreen& screen, const IElement& element) {
  const auto found = std::ranges::find_if(effects_, [&](const auto& effect) {
    return effect->screen_.Get() == &screen && effect->element_.Get() == &element;
  });
  if (found == effects_.end()) return;
  // The object is destroyed before the erase, which then removes only an empty pointer.
  Remove(std::move(*found));
  effects_.erase(found);
}

bool UIVfxManager::HasVfxOnElement(const IScreen& screen, const IElement& element) const {
  return std::ranges::any_of(effects_, [&](const auto& effect) {
    return effect->screen_.Get() == &screen && effect->element_.Get() == &element;
  });
}

// Takes over the entry, so its asset handle is released only after the object was told to go.
// Effects that are still loading arrive here with a null object.
void UIVfxManager::Remove(std::unique_ptr<UIVfxElement> effect) {
  Platform::Destroy(effect->object_);
}

}  // namespace Vantor
