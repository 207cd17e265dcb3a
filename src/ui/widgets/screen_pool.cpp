/*
 * Hands out preloaded screens and takes them back for reuse. The constructor fills `idle_`; `Take`
 * moves a screen out of it or generates one more, and `GiveBack` returns it. `screens_` owns every
 * generated screen throughout, while `idle_` holds only references.
 */
#include "ui/widgets/screen_pool.h"

#include <algorithm>
#include <utility>

namespace Vantor {

ScreenPoolBase::ScreenPoolBase(Generator generate, int initial_capacity, ScreenMode mode)
    : generate_(generate), mode_(mode) {
  while (GetSize() < initial_capacity) idle_.push_back(GenerateObject());
}

Ref<IScreen> ScreenPoolBase::GenerateObject() {
  const Ref<IScreen> screen = screens_.emplace_back(generate_());
  Service::GetScreenManager().PreloadAndInstantiateScreen(screen, mode_);
  // A failure counts, too: the game must start even if one dialog is missing.
  screen->Load([this](bool) {
    initialization_count_++;
    TryNotify();
  });
  return screen;
}

Ref<IScreen> ScreenPoolBase::Take() {
  // A screen destroyed while idle leaves a null reference, which must not be handed out.
  std::erase(idle_, nullptr);
  if (idle_.empty()) return GenerateObject();
  // The screen returned last is reused first.
  const Ref<IScreen> screen = idle_.back();
  idle_.pop_back();
  return screen;
}

void ScreenPoolBase::GiveBack(const Ref<IScreen>& screen) {
  if (!screen) return;
  // Checked against the owned screens, since `idle_` lacks those in use.
  if (std::ranges::none_of(screens_, [&](const Ref<IScreen>& own) { return own == screen; })) {
    throw Exception("Cannot return object from another pool");
  }
  if (std::ranges::count(idle_, screen) > 0) {
    throw Exception("Cannot return object to pool repeatedly");
  }
  idle_.push_back(screen);
}

void ScreenPoolBase::NotifyWhenInitialized(std::function<void()> callback) {
  on_initialized_ = std::move(callback);
  TryNotify();
}

void ScreenPoolBase::TryNotify() {
  if (initialization_count_ < GetSize()) return;
  // Emptied before the call, so that the callback runs at most once and may register another.
  if (const auto callback = std::exchange(on_initialized_, nullptr)) callback();
}

}  // namespace Vantor
