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

/// On which canvas a screen stands. `Popup` shares that of `Main`; a new popup hides the last.
PELLIX_ENUM(ScreenMode, Main, Cinematic, Transition, World, Popup, Vfx, Overlay, Count);
enum class UIAnimState { NotAnimating, Showing, Hiding };

/// A template on display, with the logic around it. It is made by `CreateScreen`, loaded and
/// instantiated when it is first opened or preloaded, shown and hidden any number of times, and
/// lasts until `DestroyAndUnload`. Then every `Ref` to it reads as null; its memory and its
/// elements stay to the end of the frame, so a button may destroy its own screen.
class IScreen : public EngineObject {
 public:
  IScreen(const IScreen&) = delete;
  IScreen& operator=(const IScreen&) = delete;
  ~IScreen() override;

  /// Called once, when the manager next closes it, with `ModalResult`; both are cleared then.
  std::function<void(bool result)> OnModalResult;
  bool ModalResult = false;
  bool ShouldPreventClose = false;
  // Take effect when it is hidden next.
  bool ShouldDestroyAndUnload = false;
  bool ShouldCleanUpExtraMemory = false;

  // Loading. The callbacks are dropped when the screen is destroyed; they may hold its owner.

  /// With its item templates and child screens. Calls back at once if all are there. After a
  /// failure it is closed, and may be tried again. If it could be loaded but not be set up, it is
  /// also destroyed.
  void Load(std::function<void(bool is_loaded)> on_done = {});
  bool IsLoaded() const { return stage_ >= Stage::Loaded; }
  /// Whether it has its elements.
  bool IsInstantiated() const {
    return stage_ == Stage::Instantiated || stage_ == Stage::Unloading;
  }
  /// Calls back once it is instantiated and set up; at once if it is.
  void NotifyWhenReady(std::function<void()> on_ready);
  void DestroyAndUnload();

  std::string_view GetAssetName() const { return bundle_.GetAssetName(); }
  // Null until it is instantiated.
  Ref<SceneObject> GetRoot() const { return elements_ ? elements_->GetRoot() : nullptr; }
  Ref<MappedElements> GetMappedElements() const;

  // Showing

  /// Its wish: true already while it loads, and false while its hiding is animated.
  bool IsVisible() const { return is_visible_; }
  void SetVisible(bool visible);
  ScreenMode GetDisplayMode() const { return display_mode_; }
  bool IsAlwaysInFront() const { return is_always_in_front_; }
  /// Whether a popup, or whatever else `covers_screens_`, lies over it. Kept while it is hidden.
  bool IsCovered() const { return is_covered_; }
  /// The back button, while it is visible and nothing before it has taken the press. True takes it,
  /// be it only to keep the player here; false leaves it to the screen behind.
  virtual bool OnBackButton() { return false; }
  /// Frees what a hidden screen does not need.
  virtual void CleanUpExtraMemory() {}

 protected:
  explicit IScreen(const TemplateDescription& description);

  /// Throws unless it has been instantiated.
  GeneratedElements& GetGeneratedElements() const;
  /// For the constructor. The child is loaded, instantiated and destroyed with this screen.
  template <class T>
  Ref<T> AddChildScreen(const Ref<T>& child) {
    child_screens_.push_back(child);
    return child;
  }

  /// With an animator and a time, it plays these triggers and is hidden only after that time.
  void SetShowHideAnimator(IAnimator* animator);
  std::string_view animation_trigger_show_;
  std::string_view animation_trigger_hide_;
  float animation_time_ = 0;
  /// The next one begins at once, instead of after the one that is running.
  void StopVisibilityAnimation();
  /// Sizes and places that layouts decide hold only from then on.
  bool IsVisibleAndLayoutReady() const { return is_visible_ && has_layout_; }
  /// Keeps it from being seen and touched, though it counts as visible.
  void HoldBack(bool is_held_back);

  bool is_always_in_front_ = false;
  /// While it can be seen, those behind it hide their effects, which would shine through.
  bool covers_screens_ = false;

  // For every screen. None of these has to call its base.

  /// By the manager; the first time, the elements are not there yet.
  virtual void OnScreenOpened() {}
  virtual void OnScreenClosed() {}
  /// Only after it has been set up, and not when hiding has destroyed it.
  virtual void OnVisibilityChanged() {}
  virtual void OnVisibleAndLayoutReady() {}

  // For the bases of screens. An override calls the base's function.

  /// The elements are there, and active if it is visible. If it throws, the screen counts as one
  /// that could not be loaded.
  virtual void OnScreenLoaded() {}
  /// Only if `OnScreenLoaded` has been called. After one that has thrown, `IsInstantiated()` is
  /// false.
  virtual void OnScreenUnloaded() {}
  /// It has been closed for that.
  virtual void OnLoadFailed() {}
  virtual void HandleVisibilityChange() {
    Debug::Guard([this] { OnVisibilityChanged(); });
  }
  /// Only while it is visible.
  virtual void OnCoveredChanged() {}
  virtual void OnCanvasGroupHidden() {}
  virtual void OnCanvasGroupShown() {}
  /// `sort_order`: the highest one behind it. Returns its own highest.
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
  /// On the canvas of its display mode.
  void Instantiate();

  // In screen_visibility.cpp.
  void ApplyVisibility();
  void TellVisibility();
  /// Plays the animation towards the wanted visibility; false if there is none. A running one is
  /// completed first.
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
  /// The visibility that the screen and those behind it were last notified of.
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

  /// Throws unless it has been instantiated.
  T& GetElements() const { return static_cast<T&>(this->GetGeneratedElements()); }

 protected:
  ScreenBase() : Base(T::DESCRIPTION) {}
};

}  // namespace Pellix::inline UI::inline Screens
