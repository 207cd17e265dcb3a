#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "core/host/tickers.h"
#include "core/vantor.h"
#include "ui/framework/element.h"

namespace Pellix::inline UI::inline Screens {
class IScreen;
}

namespace Vantor {

/// An effect that decorates an element of a screen; the manager owns it.
class UIVfxElement final : public DataObject {
 public:
  /// A call while the effect is loading is ignored if `AutoPlay` is false.
  void ToggleVisibility(bool visible);
  /// Null while it loads, and if that has failed.
  const Ref<SceneObject>& GetVfxSceneObject() const { return object_; }

 private:
  friend class UIVfxManager;

  Ref<IScreen> screen_;
  Ref<IElement> element_;
  AssetHandle asset_;
  Ref<SceneObject> object_;
  bool is_visible_ = true;

  void Refresh() const;
};

/// Effects of screens, by their uid in the sheet `UiVfx`. They are removed with their screen, and
/// hidden while their element is hidden, or when a popup opens over the screen.
class UIVfxManager {
 public:
  using OnLoadSuccess = std::function<void(UIVfxElement&)>;
  struct Options {
    /// If false, the loaded effect is hidden until `ToggleVisibility` shows it.
    bool AutoPlay = true;
    /// Scales the effect with the canvas. Only for `AddVfxElement`.
    bool ScaleToScreenSize = false;
    // These are never called within the call that adds the effect.
    OnLoadSuccess OnLoaded = {};
    std::function<void()> OnFailed = {};
  };

  /// Also makes the quality settings apply to the effects in new screens and list items.
  UIVfxManager();
  UIVfxManager(const UIVfxManager&) = delete;
  UIVfxManager& operator=(const UIVfxManager&) = delete;
  ~UIVfxManager();

  /// Shows the effect over the screens, at the element's position. The screen's height is 150 units
  /// of the effect.
  void AddVfxElement(IScreen& screen, std::string_view vfx_name, IElement& element,
                     Options options);
  /// Puts the effect into the element, with which it moves. Its size is in units of the canvas.
  void AddVfxElementToUiElement(IScreen& screen, std::string_view vfx_name, IElement& element,
                                Options options);

  void ToggleVfxVisiblity(const IScreen& screen, bool visible) const;
  void RemoveAllVfx(const IScreen& screen);
  /// Removes only the effect that was added first.
  void RemoveVfxOnElement(const IScreen& screen, const IElement& element);
  bool HasVfxOnElement(const IScreen& screen, const IElement& element) const;

 private:
  using Place = void (*)(const UIVfxElement& effect, bool scale_to_screen_size);

  void Add(IScreen& screen, std::string_view vfx_name, IElement& element, Place place,
           Options options);
  static void PlaceOverScreens(const UIVfxElement& effect, bool scale_to_screen_size);
  static void PlaceInElement(const UIVfxElement& effect, bool scale_to_screen_size);
  static void Remove(std::unique_ptr<UIVfxElement> effect);

  std::vector<std::unique_ptr<UIVfxElement>> effects_;
  TrueFrameTicker frames_;
};

}  // namespace Vantor
