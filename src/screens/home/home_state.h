#pragma once

#include <functional>

#include "core/states/state_machine.h"
#include "core/vantor.h"
#include "game/event_observers.h"

namespace Vantor {

/// The application's state between battles: opens the menus, and keeps the account up to date.
class HomeState final : public IState {
 public:
  void OnEnter() override;
  void NotifyWhenReady(std::function<void()> on_ready) override;
  void OnExit(IState* next_state) override;

 private:
  EventObservers events_;
  bool is_ready_ = false;
  std::function<void()> on_ready_;
};

}  // namespace Vantor
