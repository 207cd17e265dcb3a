#pragma once

#include <functional>
#include <vector>

#include "core/vantor.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

/// Keeps screens loaded and instantiated, so that they open at once. The pool also owns the screens
/// that are in use. A returned screen keeps its state.
class ScreenPoolBase {
 public:
  ScreenPoolBase(const ScreenPoolBase&) = delete;
  ScreenPoolBase& operator=(const ScreenPoolBase&) = delete;

  /// The number of idle screens.
  int GetSize() const { return static_cast<int>(idle_.size()); }
  /// `callback` runs when the initial screens have finished loading; at once if they already have.
  void NotifyWhenInitialized(std::function<void()> callback);

 protected:
  using Generator = Ref<IScreen> (*)();

  ScreenPoolBase(Generator generate, int initial_capacity, ScreenMode mode);
  ~ScreenPoolBase() = default;

  Ref<IScreen> Take();
  void GiveBack(const Ref<IScreen>& screen);

 private:
  Ref<IScreen> GenerateObject();
  void TryNotify();

  Generator generate_;
  ScreenMode mode_;
  std::vector<OwnedScreen<IScreen>> screens_;
  std::vector<Ref<IScreen>> idle_;
  int initialization_count_ = 0;
  std::function<void()> on_initialized_;
};

template <class T>
class ScreenPool final : public ScreenPoolBase {
 public:
  ScreenPool(int initial_capacity, ScreenMode mode)
      : ScreenPoolBase([]() -> Ref<IScreen> { return CreateScreen<T>(); }, initial_capacity, mode) {
  }

  /// If no screen is idle, creates one, which has yet to load.
  Ref<T> GetFromPool() { return static_cast<T*>(Take().Get()); }
  /// Close the screen first. Ignores a destroyed screen. Throws if the screen is not from this pool
  /// or was already returned.
  void ReturnToPool(const Ref<T>& screen) { GiveBack(screen); }
};

}  // namespace Vantor
