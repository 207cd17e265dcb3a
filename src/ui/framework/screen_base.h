#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "core/host/timers.h"
#include "core/logging/debug.h"
#include "platform/scenes/routine.h"
#include "ui/framework/ui_bundle.h"

namespace Pellix::inline Platform {
class CanvasGroup;
}

namespace Pellix::inline UI::inline Screens {

/// The canvas that a screen is on. `Popup` shares the canvas of `Main`; a new popup hides the
/// previous one.
PELLIX_ENUM(ScreenMode, Main, Cinematic, Transition, World, Popup, Vfx, Overlay, Count);
enum class UIAnimState { NotAnimating, Showing, Hiding };

/// A template with its logic, created by `CreateScreen`. It is loaded when it is first opened or
/// preloaded, and can be shown and hidden any number of times until `DestroyAndUnload`. After that,
/// every `Ref` to it reads as null, but its memory and elements stay until the end of the frame, so
/// a button may destroy its own screen.
class IScreen : public EngineObject {
 public:
  IScreen(const IScreen&) = delete;
  IScreen& operator=(const IScreen&) = delete;
  ~IScreen() override;

  /// Called with `ModalResult` when the manager next closes the screen; both are then reset.
  std::function<void(bool result)> OnModalResult;
  bool ModalResult = false;
  bool ShouldPreventClose = false;
  // Take effect when the screen is next hidden; `CloseScreen` sets `ShouldDestroyAndUnload`.
  bool ShouldDestroyAndUnload = false;
  bool ShouldCleanUpExtraMemory = false;

  // Loading. Callbacks may capture the screen's owner, since they don't run once the screen is
  // destroyed. Only a failure is still reported to `on_done` if it has destroyed the screen.

  /// Loads the template, the item templates and the child screens. `on_done` runs at once if all
  /// are loaded. After a failure the screen is closed; if it still exists, it may be loaded again.
  void Load(std::function<void(bool is_loaded)> on_done = {});
  bool IsLoaded() const { return stage_ >= Stage::Loaded; }
  /// Whether the screen's elements can be used.
  bool IsInstantiated() const {
    return stage_ == Stage::Instantiated || stage_ == Stage::Unloading;
  }
  /// Calls back when the screen is instantiated and set up; at once if it already is.
  void NotifyWhenReady(std::function<void()> on_ready);
  void DestroyAndUnload();

  std::string_view GetAssetName() const { return bundle_.GetAssetName(); }
  // Null until the screen is instantiated.
  Ref<SceneObject> GetRoot() const { return elements_ ? elements_->GetRoot() : nullptr; }
  Ref<MappedElements> GetMappedElements() const;

  // Showing

  /// The intended state: already true while the screen loads, false while its hiding is animated.
  bool IsVisible() const { return is_visible_; }
  void SetVisible(bool visible);
  ScreenMode GetDisplayMode() const { return display_mode_; }
  bool IsAlwaysInFront() const { return is_always_in_front_; }
  /// Whether a visible screen with `covers_screens_`, such as a popup, is in front of this one. Not
  /// updated while this screen is hidden.
  bool IsCovered() const { return is_covered_; }
  /// The back button was pressed while the screen is visible, and no screen in front has handled
  /// it. Return true to stop here, even if nothing happens; false leaves it to the screen behind.
  virtual bool OnBackButton() { return false; }
  /// Frees what a hidden screen does not need.
  virtual void CleanUpExtraMemory() {}

 protected:
  explicit IScreen(const TemplateDescription& description);

  /// Throws unless the screen has been instantiated.
  GeneratedElements& GetGeneratedElements() const;
  /// Call it in the constructor. The child is loaded, instantiated and destroyed with this screen.
  template <class T>
  Ref<T> AddChildScreen(const Ref<T>& child) {
    child_screens_.push_back(child);
    return child;
  }

  /// With an animator and an `animation_time_` (in seconds), the screen triggers
  /// `animation_trigger_show_` and `animation_trigger_hide_`, and disappears only after that time.
  void SetShowHideAnimator(IAnimator* animator);
  std::string_view animation_trigger_show_;
  std::string_view animation_trigger_hide_;
  float animation_time_ = 0;
  /// Lets the next animation begin at once, instead of after the running one.
  void StopVisibilityAnimation();
  /// If true, the sizes and positions that layouts compute are valid.
  bool IsVisibleAndLayoutReady() const { return is_visible_ && has_layout_; }
  /// A screen that is held back can't be seen or touched, though it counts as visible. Only works
  /// with a canvas group.
  void HoldBack(bool is_held_back);

  bool is_always_in_front_ = false;
  /// If true, screens behind this visible one hide their effects, which would shine through.
  bool covers_screens_ = false;

  // Hooks for every screen. Overrides need not call the base's function.

  /// The manager has opened the screen. Its elements may not exist yet.
  virtual void OnScreenOpened() {}
  virtual void OnScreenClosed() {}
  /// Called only after the screen has been set up, and not if hiding has destroyed it.
  virtual void OnVisibilityChanged() {}
  virtual void OnVisibleAndLayoutReady() {}

  // Hooks for base classes of screens. Overrides must call the base's function.

  /// The elements exist, and are active if the screen is visible. If this throws, the load counts
  /// as failed, and the screen is destroyed.
  virtual void OnScreenLoaded() {}
  /// Called only after `OnScreenLoaded`. If that has thrown, `IsInstantiated()` is false.
  virtual void OnScreenUnloaded() {}
  /// The screen has already been closed.
  virtual void OnLoadFailed() {}
  virtual void HandleVisibilityChange() {
    Debug::Guard([this] { OnVisibilityChanged(); });
  }
  /// `IsCovered` has changed. Called only while the screen is visible.
  virtual void OnCoveredChanged() {}
  virtual void OnCanvasGroupHidden() {}
  virtual void OnCanvasGroupShown() {}
  /// `sort_order`: the highest one of the screens behind. Returns the highest one of this screen.
  virtual int UpdateSortOrder(int sort_order) { return sort_order; }

 private:
  friend class ScreenManager;
  friend class UI::UIBundle;

  enum class Stage { Created, Loading, Loaded, Instantiated, Unloading, Destroyed };

  void Destroy() final { DestroyAndUnload(); }

  // In screen_base.cpp.
  void AddDependency(UIBundle& bundle);
  void OnPartLoaded(bool is_loaded);
  void Fail();
  void SetUp();
  /// Creates the elements, on the canvas of the display mode.
  void Instantiate();

  // In screen_visibility.cpp.
  void ApplyVisibility();
  void TellVisibility();
  /// Plays the animation for showing or hiding, after the running one if there is any. False if the
  /// screen has no such animation.
  bool PlayAnimation();
  void OnShowHideAnimationComplete();
  void ShowRoot();
  void HideRoot();
  void SwitchCanvasGroup(bool on);
  Routine WaitForLayout();

  Stage stage_ = Stage::Created;
  ScreenMode display_mode_ = ScreenMode::Main;
  UIBundle bundle_;
  std::vector<UIBundle*> item_templates_;  // Members of the derived class.
  std::vector<Ref<IScreen>> child_screens_;
  size_t parts_loading_ = 0;
  bool has_failed_ = false;
  std::vector<std::function<void(bool)>> on_loaded_;
  std::vector<std::function<void()>> on_ready_;
  std::unique_ptr<GeneratedElements> elements_;

  bool is_visible_ = false;
  /// The visibility at the last call of `HandleVisibilityChange`.
  bool is_told_visible_ = false;
  bool is_covered_ = false;
  bool is_held_back_ = false;
  bool has_layout_ = false;
  Ref<CanvasGroup> canvas_group_;
  OwnedRoutine layout_wait_;
  IAnimator* animator_ = nullptr;  // One of its elements.
  UIAnimState visibility_animation_state_ = UIAnimState::NotAnimating;
  TrueTimer animation_timer_;
};

/// A screen with the binding `T`.
template <class T, class Base = IScreen>
class ScreenBase : public Base {
 public:
  static constexpr std::string_view ASSET_NAME = T::ASSET_NAME;

  /// Throws unless the screen has been instantiated.
  T& GetElements() const { return static_cast<T&>(this->GetGeneratedElements()); }

 protected:
  ScreenBase() : Base(T::DESCRIPTION) {}
};

}  // namespace Pellix::inline UI::inline Screens
