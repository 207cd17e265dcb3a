#pragma once

#include <functional>
#include <vector>

#include "core/vantor.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

/// Keeps screens loaded and instantiated, so that they open at once. It owns them all, handed out
/// or not. A returned screen keeps its state.
class ScreenPoolBase {
 public:
  ScreenPoolBase(const ScreenPoolBase&) = delete;
  ScreenPoolBase& operator=(const ScreenPoolBase&) = delete;

  /// The number of idle screens.
  int GetSize() const { return static_cast<int>(idle_.size()); }
  /// `callback` runs once no idle screen is loading any more; at once if none is.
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

  /// If the pool is empty, creates a screen, which has yet to load.
  Ref<T> GetFromPool() { return static_cast<T*>(Take().Get()); }
  /// Close the screen first. A destroyed one is ignored. Throws if the screen is from elsewhere, or
  /// already returned.
  void ReturnToPool(const Ref<T>& screen) { GiveBack(screen); }
};

}  // namespace Vantor
