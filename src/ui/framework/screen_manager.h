#pragma once

#include <array>
#include <concepts>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "core/host/service.h"
#include "platform/scenes/routine.h"
#include "ui/framework/screen_base.h"

namespace Pellix {
class IUICamera;
}

namespace Pellix::inline UI::inline Screens {

/// Owns all screens, and opens, orders and closes them. An open screen may be hidden, such as a
/// popup behind a newer one. Null screens are ignored.
class ScreenManager {
 public:
  /// Indexed by `ScreenMode`. The cameras must exist until `DestroyAll`.
  using Cameras = std::array<IUICamera*, static_cast<size_t>(ScreenMode::Count)>;

  ScreenManager();
  ScreenManager(const ScreenManager&) = delete;
  ScreenManager& operator=(const ScreenManager&) = delete;
  ~ScreenManager();

  /// `toggle_raycaster` switches the touches on the main canvas on and off; it may be empty.
  void Initialize(std::unique_ptr<IElementFactory> factory, const Cameras& cameras,
                  std::function<void(bool)> toggle_raycaster);
  /// Destroys all screens at the end of the game. No screen opens afterwards.
  void DestroyAll();

  /// Takes ownership of a new screen; called by `CreateScreen`.
  void Adopt(std::unique_ptr<IScreen> screen) { screens_.push_back(std::move(screen)); }

  /// Shows the screen in front of the others on its canvas, as soon as it has loaded. The touch
  /// that opens it can't press anything else on the main canvas, unless `mode` is `World`.
  void OpenScreen(Ref<IScreen> screen, ScreenMode mode);
  /// Opens the screen in its last mode, by default `Main`.
  void OpenScreen(const Ref<IScreen>& screen);
  /// Does nothing unless the screen is open and `ShouldPreventClose` is false.
  void CloseScreen(Ref<IScreen> screen, bool destroy);
  void BringToFront(const Ref<IScreen>& screen, bool ignore_if_in_front = true);
  void UpdateSorting();
  /// Calls `OnBackButton` of the visible screens from front to back, until one returns true.
  bool OnBackButton() const;

  // These don't open the screen. `on_done` runs after a success, or at once if there is nothing to
  // do.
  void PreloadScreen(const Ref<IScreen>& screen, std::function<void()> on_done = {});
  void PreloadAndInstantiateScreen(Ref<IScreen> screen, ScreenMode mode = ScreenMode::Main,
                                   std::function<void()> on_done = {});

  bool IsOpen(const Ref<IScreen>& screen) const;
  /// From back to front on each canvas.
  std::vector<Ref<IScreen>> GetOpenedScreens() const { return open_; }
  // Null if there is none.
  Ref<IScreen> GetScreenInFront(bool ignore_always_in_front) const;
  Ref<IScreen> GetScreenInFront(ScreenMode mode) const;
  /// The rearmost open `T`; null if there is none.
  template <class T>
  Ref<T> GetScreen() const {
    for (const Ref<IScreen>& screen : open_) {
      if (const Ref<T> found = As<T>(screen)) return found;
    }
    return nullptr;
  }
  /// All screens, open or not, until their memory is freed.
  int GetScreenCount() const { return static_cast<int>(screens_.size() + destroyed_.size()); }

  /// `callback` is called with the root of every new screen and item.
  void SetQualitySettingsCallback(std::function<void(const Ref<SceneObject>&)> callback) {
    on_apply_quality_settings_ = std::move(callback);
  }
  void ApplyQualitySettings(const Ref<SceneObject>& root) const {
    if (on_apply_quality_settings_) on_apply_quality_settings_(root);
  }
  IElementFactory& GetElementFactory() const;

 private:
  friend class IScreen;

  IUICamera& GetCamera(ScreenMode mode) const;
  void SetDisplayMode(IScreen& screen, ScreenMode mode) const;
  static void InstantiateScreen(const Ref<IScreen>& screen);
  void ShowFrontPopup();
  bool IsCovered(const IScreen& screen) const;
  /// Notifies the visible screens whose `IsCovered` changes.
  void UpdateCovered();
  void OnScreenDestroyed(IScreen& screen);
  Routine PauseTouches();
  Routine FreeDestroyed();

  std::unique_ptr<IElementFactory> factory_;
  Cameras cameras_ = {};
  std::function<void(bool)> toggle_raycaster_;
  std::function<void(const Ref<SceneObject>&)> on_apply_quality_settings_;
  std::vector<std::unique_ptr<IScreen>> screens_;
  std::vector<std::unique_ptr<IScreen>> destroyed_;
  std::vector<Ref<IScreen>> open_;
  OwnedRoutine touch_pause_;
  OwnedRoutine freeing_;
  bool is_ending_ = false;
};

/// Creates a screen. It exists until it is destroyed, for example by `CloseScreen` or with its
/// `OwnedScreen`.
template <std::derived_from<IScreen> T, class... Arguments>
Ref<T> CreateScreen(Arguments&&... arguments) {
  auto screen = std::make_unique<T>(std::forward<Arguments>(arguments)...);
  const Ref<T> created = screen.get();
  Service::GetScreenManager().Adopt(std::move(screen));
  return created;
}

/// A screen as a member: it is destroyed with its owner at the latest, even if it is open, so its
/// callbacks may capture the owner. Reads as null once the screen is destroyed.
template <class T>
class OwnedScreen : public Ref<T> {
 public:
  OwnedScreen() = default;
  OwnedScreen(const Ref<T>& screen) : Ref<T>(screen) {}
  OwnedScreen(OwnedScreen&& other) noexcept : Ref<T>(std::exchange<Ref<T>>(other, nullptr)) {}
  OwnedScreen& operator=(OwnedScreen&& other) noexcept {
    std::swap<Ref<T>>(*this, other);
    return *this;
  }
  ~OwnedScreen() { Reset(); }

  void Reset() { Platform::Destroy(std::exchange<Ref<T>>(*this, nullptr)); }
};

}  // namespace Pellix::inline UI::inline Screens
