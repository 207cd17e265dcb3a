#pragma once

#include <functional>
#include <memory>

#include "platform/scenes/object.h"
#include "platform/scenes/type.h"

namespace Pellix::inline States {

class IState : public Object {
 public:
  /// The state has become current.
  virtual void OnEnter() = 0;
  /// The state must call back once it is ready.
  virtual void NotifyWhenReady(std::function<void()> on_ready) = 0;
  /// `next_state` is about to replace this state.
  virtual void OnExit(IState* next_state) = 0;
};

/// Holds the application's current state. After a change, it sends an event to the client event
/// manager, with the class of the previous state as payload (a `Boxed<const Type*>`; null if there
/// was no previous state).
class StateMachine {
 public:
  /// With a negative id, no events are sent.
  explicit StateMachine(int state_changed_event_id)
      : state_changed_event_id_(state_changed_event_id) {}

  /// Null before the first `SetState` and after `DropState`.
  IState* GetCurrentState() const { return current_state_.get(); }
  const Type* GetPreviousStateType() const { return previous_state_type_; }

  void SetState(const std::shared_ptr<IState>& state);
  /// For the end or a reload of the game: destroys the state without `OnExit` and sends no event.
  void DropState() { current_state_.reset(); }

 private:
  std::shared_ptr<IState> current_state_;
  const Type* previous_state_type_ = nullptr;
  bool is_changing_state_ = false;
  int state_changed_event_id_;
};

}  // namespace Pellix::inline States
