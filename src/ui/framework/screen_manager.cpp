#include "ui/framework/screen_manager.h"

#include <algorithm>

#include "camera_input/iui_camera.h"
#include "core/logging/debug.h"
#include "platform/scenes/behaviour.h"
#include "platform/scenes/scene_object.h"
#include "ui/framework/element_factory.h"

namespace Pellix::inline UI::inline Screens {

ScreenManager::ScreenManager() = default;
ScreenManager::~ScreenManager() = default;

void ScreenManager::Initialize(std::unique_ptr<IElementFactory> factory, const Cameras& cameras,
                               std::function<void(bool)> toggle_raycaster) {
  if (std::ranges::count(cameras, nullptr) > 0) {
    throw ArgumentException("ScreenManager initialized with invalid camera data");
  }
  factory_ = std::move(factory);
  cameras_ = cameras;
  toggle_raycaster_ = std::move(toggle_raycaster);
}

void ScreenManager::DestroyAll() {
  is_ending_ = true;
  open_.clear();
  while (!screens_.empty() || !destroyed_.empty()) {
    // The oldest first, since they may own later ones, and use them during their own destruction.
    while (!screens_.empty()) screens_.front()->DestroyAndUnload();
    std::exchange(destroyed_, {}).clear();
  }
  touch_pause_ = {};
}

IElementFactory& ScreenManager::GetElementFactory() const {
  if (!factory_) throw InvalidOperationException("The screen manager has not been initialized");
  return *factory_;
}

IUICamera& ScreenManager::GetCamera(ScreenMode mode) const {
  IUICamera* camera = cameras_.at(static_cast<size_t>(mode));
  if (!camera) throw InvalidOperationException("The screen manager has not been initialized");
  return *camera;
}

void ScreenManager::OpenScreen(const Ref<IScreen>& screen) {
  if (screen) OpenScreen(screen, screen->GetDisplayMode());
}

void ScreenManager::OpenScreen(Ref<IScreen> screen, ScreenMode mode) {
  if (!screen || is_ending_) return;
  if (IsOpen(screen)) {
    screen->display_mode_ = mode;
    screen->SetVisible(true);
    return BringToFront(screen);
  }
  // It may still be fading out before its destruction.
  screen->ShouldDestroyAndUnload = false;
  const Ref<IScreen> covered = mode == ScreenMode::Popup ? GetScreenInFront(mode) : nullptr;
  SetDisplayMode(*screen, mode);
  open_.push_back(screen);
  // The hooks that are called from here on may close or destroy the screen.
  if (covered) covered->SetVisible(false);
  // Brought to the front before its hooks run, because they may open popups above it.
  BringToFront(screen, /*ignore_if_in_front=*/false);
  if (IsOpen(screen)) screen->SetVisible(true);
  InstantiateScreen(screen);
  if (!IsOpen(screen)) return;
  Debug::Guard([&] { screen->OnScreenOpened(); });
  // Screens in the world open during battles, where a pause would interrupt the player's touches.
  if (toggle_raycaster_ && mode != ScreenMode::World) {
    touch_pause_ = OwnedRoutine(Service::GetRoutineFactory().StartRoutine(PauseTouches()));
  }
}

Routine ScreenManager::PauseTouches() {
  toggle_raycaster_(false);
  co_await NextFrame();
  toggle_raycaster_(true);
}

void ScreenManager::SetDisplayMode(IScreen& screen, ScreenMode mode) const {
  const ScreenMode previous = std::exchange(screen.display_mode_, mode);
  const Ref<SceneObject> root = screen.GetRoot();
  IUICamera& camera = GetCamera(mode);
  if (!root || &camera == &GetCamera(previous)) return;
  root->SetParent(camera.GetCanvasTransform(), Keep::Local);
  camera.AlignChild(root);
}

void ScreenManager::InstantiateScreen(const Ref<IScreen>& screen) {
  if (!screen) return;
  screen->Load([screen](bool is_loaded) {
    if (is_loaded) screen->Instantiate();
  });
}

void ScreenManager::CloseScreen(Ref<IScreen> screen, bool destroy) {
  if (!IsOpen(screen) || screen->ShouldPreventClose) return;
  // Stays valid if a hook destroys the screen, whose memory is only freed at the end of the frame.
  IScreen& closed = *screen;
  const bool is_popup = closed.GetDisplayMode() == ScreenMode::Popup;
  std::erase(open_, screen);
  Debug::Guard([&] { closed.OnScreenClosed(); });
  closed.ShouldDestroyAndUnload = destroy;
  closed.SetVisible(false);
  if (screen && closed.GetRoot()) closed.GetRoot()->SetSiblingIndex(0);
  const bool result = std::exchange(closed.ModalResult, false);
  if (const auto callback = std::exchange(closed.OnModalResult, nullptr)) {
    Debug::Guard([&] { callback(result); });
  }
  if (is_popup) ShowFrontPopup();
}

void ScreenManager::ShowFrontPopup() {
  const Ref<IScreen> popup = GetScreenInFront(ScreenMode::Popup);
  if (!popup) return;
  popup->SetVisible(true);
  BringToFront(popup, /*ignore_if_in_front=*/false);
}

void ScreenManager::OnScreenDestroyed(IScreen& screen) {
  const auto owned = std::ranges::find(screens_, &screen, &std::unique_ptr<IScreen>::get);
  if (owned != screens_.end()) {
    destroyed_.push_back(std::move(*owned));
    screens_.erase(owned);
  }
  if (is_ending_) return;
  if (!freeing_.IsRunning()) {
    freeing_ = OwnedRoutine(Service::GetRoutineFactory().StartRoutine(FreeDestroyed()));
  }
  const bool was_open = std::erase(open_, nullptr) > 0;
  UpdateCovered();
  if (was_open && screen.GetDisplayMode() == ScreenMode::Popup) ShowFrontPopup();
}

Routine ScreenManager::FreeDestroyed() {
  co_await EndOfFrame();
  // The destructors of screens may destroy more screens.
  while (!destroyed_.empty()) std::exchange(destroyed_, {}).clear();
}

void ScreenManager::BringToFront(const Ref<IScreen>& screen, bool ignore_if_in_front) {
  if (!IsOpen(screen) || (ignore_if_in_front && open_.back() == screen)) return;
  const auto place = std::ranges::find(open_, screen);
  std::rotate(place, place + 1, open_.end());
  const Ref<SceneObject> root = open_.back()->GetRoot();
  if (!root) return;
  UpdateSorting();
  if (root->GetParent()) root->SetSiblingIndex(root->GetParent()->GetChildCount() - 1);
  UpdateCovered();
}

/// Overlays are drawn over all other screens, even those opened later.
static std::vector<Ref<IScreen>> SortFromFront(std::vector<Ref<IScreen>> open) {
  std::ranges::reverse(open);
  std::stable_partition(open.begin(), open.end(), [](const Ref<IScreen>& screen) {
    return screen && screen->GetDisplayMode() == ScreenMode::Overlay;
  });
  return open;
}

bool ScreenManager::IsCovered(const IScreen& screen) const {
  for (const Ref<IScreen>& other : SortFromFront(open_)) {
    if (other.Get() == &screen) return false;
    if (other && other->covers_screens_ && other->is_told_visible_) return true;
  }
  return false;
}

void ScreenManager::UpdateCovered() {
  // By index, since the hook may open and close screens.
  for (size_t i = 0; i < open_.size(); i++) {
    const Ref<IScreen> screen = open_[i];
    if (!screen || !screen->is_told_visible_) continue;
    const bool is_covered = IsCovered(*screen);
    if (std::exchange(screen->is_covered_, is_covered) == is_covered) continue;
    Debug::Guard([&] { screen->OnCoveredChanged(); });
  }
}

void ScreenManager::UpdateSorting() {
  int sort_order = 0;
  for (const Ref<IScreen>& screen : open_) sort_order = screen->UpdateSortOrder(sort_order);
}

bool ScreenManager::OnBackButton() const {
  return std::ranges::any_of(SortFromFront(open_), [](const Ref<IScreen>& screen) {
    return screen && screen->IsVisible() && screen->OnBackButton();
  });
}

void ScreenManager::PreloadScreen(const Ref<IScreen>& screen, std::function<void()> on_done) {
  if (!screen) return;
  screen->Load([on_done = std::move(on_done)](bool is_loaded) {
    if (is_loaded && on_done) on_done();
  });
}

void ScreenManager::PreloadAndInstantiateScreen(Ref<IScreen> screen, ScreenMode mode,
                                                std::function<void()> on_done) {
  if (!screen) return;
  SetDisplayMode(*screen, mode);
  screen->NotifyWhenReady(std::move(on_done));
  InstantiateScreen(screen);
}

bool ScreenManager::IsOpen(const Ref<IScreen>& screen) const {
  return screen && std::ranges::count(open_, screen) > 0;
}

Ref<IScreen> ScreenManager::GetScreenInFront(bool ignore_always_in_front) const {
  const auto found = std::find_if(open_.rbegin(), open_.rend(), [&](const Ref<IScreen>& screen) {
    return !ignore_always_in_front || !screen->IsAlwaysInFront();
  });
  return found == open_.rend() ? nullptr : *found;
}

Ref<IScreen> ScreenManager::GetScreenInFront(ScreenMode mode) const {
  const auto found = std::find_if(open_.rbegin(), open_.rend(), [&](const Ref<IScreen>& screen) {
    return screen->GetDisplayMode() == mode;
  });
  return found == open_.rend() ? nullptr : *found;
}

}  // namespace Pellix::inline UI::inline Screens
