#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "content/lang.h"
#include "content/string_id.h"
#include "game/event_observers.h"
#include "platform/scenes/scene_object.h"
#include "platform/system/lifetime.h"
#include "ui/framework/screen_manager.h"

namespace Pellix::inline Platform {
class Canvas;
class GraphicRaycaster;
}  // namespace Pellix::inline Platform

namespace Vantor {

/// The common base of the game's screens. Derive screens from `GameScreen` or `PopupScreen`.
class GameScreenBase : public IScreen {
 public:
  static constexpr std::string_view ANIMATION_TRIGGER_SHOW = "Show";
  static constexpr std::string_view ANIMATION_TRIGGER_HIDE = "Hide";
  static constexpr float ANIMATION_TIME = 1;

  /// Called once, after `OnGameScreenLoaded`.
  std::function<void()> OnLoaded;

  // Shortcuts to the screen manager.
  void Open(ScreenMode mode) { Service::GetScreenManager().OpenScreen(this, mode); }
  void Open() { Service::GetScreenManager().OpenScreen(this); }
  void Close(bool destroy) { Service::GetScreenManager().CloseScreen(this, destroy); }
  bool IsOpen() { return Service::GetScreenManager().IsOpen(this); }

  /// Adds a new item to `parent`, and destroys it with this screen. Scripts can find the item by
  /// `uid`, unless that is empty.
  template <class T>
  T& AddTemplateItem(const TemplateLoader<T>& item_template, IElement& parent,
                     std::string_view uid = {}, bool resize = false) {
    T& item = static_cast<T&>(own_items_.Add(item_template.InstantiateTemplateItem()));
    AddTemplateItem(item, parent, uid, resize);
    return item;
  }
  /// Adds an item that the caller owns; it is detached when this screen is destroyed. `resize`: the
  /// item fills `parent`. Returns the item's root element.
  IElement& AddTemplateItem(GeneratedElements& item, IElement& parent, std::string_view uid = {},
                            bool resize = false);
  void AddTemplateItemMapping(GeneratedElements& item, std::string_view uid);

 protected:
  explicit GameScreenBase(const TemplateDescription& description);

  /// The text of an id in the player's language.
  template <class... Arguments>
  static std::string GetText(std::string_view id, const Arguments&... arguments) {
    return Service::GetLang().Get(id, arguments...);
  }
  /// The routine ends with the screen at the latest.
  void StartRoutine(Routine routine);
  // For scripts: send `UIScreenOpenedTutorial` and `UIScreenClosedTutorial` with the asset's name,
  // as a `Boxed<std::string>`.
  void AnnounceOpening() const;
  void AnnounceClosing() const;

  // Overrides of these four hooks needn't call the base.

  /// Set up the screen here. Called once, before any `OnVisibilityChanged`. Commands to animators
  /// are lost unless the screen is visible.
  virtual void OnGameScreenLoaded() {}
  /// For immediate clean-up, since members are only destroyed at the end of the frame. Only called
  /// after `OnGameScreenLoaded`.
  virtual void OnGameScreenUnloaded() {}
  // For effects that would show through popups. The effects of `UIVfxManager` hide by themselves.
  virtual void DisableVfx() {}
  virtual void EnableVfx() {}

  void OnScreenOpened() override { AnnounceOpening(); }
  void OnScreenLoaded() override;
  void OnScreenUnloaded() override;
  void OnCoveredChanged() override;
  void OnCanvasGroupHidden() override;
  void OnCanvasGroupShown() override;
  int UpdateSortOrder(int sort_order) override;

  /// The screen's subscriptions; they end as soon as it is destroyed.
  EventObservers events_;
  /// Set this if effects or inner canvases have to stay in front of the screen's own canvas.
  bool requires_vfx_sorting_ = false;

 private:
  int RecalculateSortOrder(int root_order, int previous_root_order) const;

  Ref<Canvas> root_canvas_;
  Ref<GraphicRaycaster> root_raycaster_;
  std::vector<Ref<SceneObject>> stopped_effects_;
  std::vector<OwnedRoutine> routines_;
  OwnedItems own_items_;
  std::vector<Ref<GeneratedElements>> attached_items_;
};

/// A screen of the game with the binding `T`; `screens/README.md` has an example.
template <class T>
class GameScreen : public ScreenBase<T, GameScreenBase> {};

/// The first button of a template's instance. Throws if it has none.
IButton& GetButton(const GeneratedElements& instance);

/// Shows the button in `slot`, and sets its text and action. Its template must have a `BtnLabel`.
template <class T>
IButton& SetUpButton(ITemplate<T> slot, std::string_view text, std::function<void()> on_click) {
  slot.SetVisible(true);
  slot.GetInstance().GetBtnLabel().SetText(text);
  IButton& button = GetButton(slot.GetInstance());
  button.OnClick = std::move(on_click);
  return button;
}

/// A panel that uses the elements of a screen. It is no screen itself: its screen creates it in
/// `OnGameScreenLoaded`, and calls `LoadView` if the panel has one.
template <class T>
class ScreenSubView {
 public:
  explicit ScreenSubView(T& elements) : elements_(elements) {}
  explicit ScreenSubView(GameScreen<T>& parent)
      : elements_(parent.GetElements()), parent_(&parent) {}
  ScreenSubView(const ScreenSubView&) = delete;
  ScreenSubView& operator=(const ScreenSubView&) = delete;
  virtual ~ScreenSubView() = default;

  virtual void LoadView() {}
  virtual void UnloadView() {}

  T& GetElements() const { return elements_; }
  /// Null if the panel was made from elements alone.
  GameScreen<T>* GetParentScreen() const { return parent_; }

 protected:
  /// The text of an id in the player's language.
  template <class... Arguments>
  static std::string GetText(std::string_view id, const Arguments&... arguments) {
    return Service::GetLang().Get(id, arguments...);
  }
  /// Like the free `SetUpButton`, but `on_click` does nothing once this panel is destroyed.
  template <class Button>
  IButton& SetUpButton(ITemplate<Button> slot, std::string_view text,
                       std::function<void()> on_click) {
    if (on_click) on_click = lifetime_.Bind(std::move(on_click));
    return Vantor::SetUpButton(slot, text, std::move(on_click));
  }

  /// Binds the callbacks of elements, since the elements outlive the panel.
  Lifetime lifetime_;

 private:
  T& elements_;
  GameScreen<T>* parent_ = nullptr;
};

}  // namespace Vantor
