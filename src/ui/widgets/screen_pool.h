#pragma once

#include <functional>
#include <vector>

#include "core/vantor.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

/// Keeps screens loaded and instantiated, so that they open at once. It owns them all, handed out
/// or not; they come back as they were left.
class ScreenPoolBase {
 public:
  ScreenPoolBase(const ScreenPoolBase&) = delete;
  ScreenPoolBase& operator=(const ScreenPoolBase&) = delete;

  /// How many lie idle.
  int GetSize() const { return static_cast<int>(idle_.size()); }
  /// Calls back once none of the idle screens is loading any more; at once if that is so.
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

  /// Creates a new one, which has yet to load, if the pool is empty.
  Ref<T> GetFromPool() { return static_cast<T*>(Take().Get()); }
  /// Close it first. One that is destroyed is ignored; one that was not taken from here throws.
  void ReturnToPool(const Ref<T>& screen) { GiveBack(screen); }
};

}  // namespace Vantor
