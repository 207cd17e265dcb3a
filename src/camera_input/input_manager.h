#pragma once

#include "core/collections/observer_list.h"

namespace Pellix {

class IIdleInputObserver {
 public:
  /// Real seconds since the last frame in which input was looked at.
  virtual void OnIdle(float dt) = 0;

 protected:
  ~IIdleInputObserver() = default;
};

/// Stands between the player's fingers and the game.
class InputManager {
 public:
  explicit InputManager(float game_time) : time_last_(game_time) {}

  void OnUpdate(float game_time);

  // Reasons to ignore the player; input works while there are none.
  void IncDisable() { disable_count_++; }
  void DecDisable() {
    if (disable_count_ > 0) disable_count_--;
  }
  bool IsEnabled() const { return disable_count_ == 0; }

  void RegisterObserver(IIdleInputObserver* observer) { idle_observers_.Add(observer); }
  void UnregisterObserver(IIdleInputObserver* observer) { idle_observers_.Remove(observer); }

 private:
  float time_last_;
  int disable_count_ = 0;
  ObserverList<IIdleInputObserver> idle_observers_;
};

}  // namespace Pellix
