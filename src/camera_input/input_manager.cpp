#include "camera_input/input_manager.h"

#include <utility>

namespace Pellix {

void InputManager::OnUpdate(float game_time) {
  const float dt = game_time - std::exchange(time_last_, game_time);
  if (!IsEnabled()) return;
  idle_observers_.Dispatch([dt](IIdleInputObserver& observer) { observer.OnIdle(dt); });
}

}  // namespace Pellix
