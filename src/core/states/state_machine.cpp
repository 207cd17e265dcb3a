/*
 * Changes the state in a fixed order: exit the old one, store the new one, enter it, then send the
 * event. A change requested from within `OnExit` or `OnEnter` is logged as an error but still
 * carried out.
 */
#include "core/states/state_machine.h"

#include "core/collections/tuples.h"
#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "core/logging/debug.h"

namespace Pellix::inline States {

void StateMachine::SetState(const std::shared_ptr<IState>& state) {
  if (is_changing_state_) {
    Debug::LogErrorFormat("Should not set state while changing state {0}",
                          current_state_ ? Type::Of(*current_state_).GetShortName() : "");
  }
  // Either state may be replaced during its `OnExit` or `OnEnter`, and must outlive that call.
  const std::shared_ptr<IState> last_state = current_state_;
  is_changing_state_ = true;
  try {
    if (last_state) last_state->OnExit(state.get());
    current_state_ = state;
    previous_state_type_ = last_state ? &Type::Of(*last_state) : nullptr;
    state->OnEnter();
  } catch (...) {
    // After a throw in `OnEnter`, the new state stays current. After one in `OnExit`, the old
    // state does.
    is_changing_state_ = false;
    throw;
  }
  is_changing_state_ = false;
  if (state_changed_event_id_ < 0) return;
  Boxed<const Type*> payload(previous_state_type_);
  Service::GetClientEventManager().SendEvent(state_changed_event_id_,
                                             payload.Value ? &payload : nullptr);
}

}  // namespace Pellix::inline States
