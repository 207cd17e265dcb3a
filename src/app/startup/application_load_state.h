#pragma once

#include <functional>

#include "core/states/state_machine.h"
#include "core/vantor.h"

namespace Vantor {

/// The game's state while the start-up tasks run.
class ApplicationLoadState final : public IState {
 public:
  void OnEnter() override;
  void NotifyWhenReady(std::function<void()> on_ready) override { on_ready(); }
  void OnExit(IState* next_state) override;
};

}  // namespace Vantor
