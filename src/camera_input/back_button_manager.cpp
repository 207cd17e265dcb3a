/*
 * Turns a press of Escape into one reaction: a screen's, else a handler's, else the quit prompt.
 */
#include "camera_input/back_button_manager.h"

#include <algorithm>
#include <utility>

#include "platform/input/input.h"
#include "platform/input/key_code.h"
#include "platform/ui/pointer_input_module.h"
#include "ui/framework/screen_manager.h"

namespace Pellix {

Subscription BackButtonManager::RegisterBackButtonHandler(Handler handler) {
  // Functions can't be compared, so the shared pointer serves as the identity by which the entry
  // is erased.
  const auto entry = handlers_.emplace_back(std::make_shared<Handler>(std::move(handler)));
  return Subscription([self = Ref(this), entry] {
    if (self) std::erase(self->handlers_, entry);
  });
}

void BackButtonManager::OnUpdate() {
  if (Input::GetKeyDown(KeyCode::ESCAPE) && !PointerInputModule::IsKeyTaken(KeyCode::ESCAPE)) {
    wants_to_quit_ = !Service::GetScreenManager().OnBackButton() && !AskHandlers();
  }
  // The prompt is tested first, so without one the wish to quit isn't used up.
  if (quit_prompt_ && std::exchange(wants_to_quit_, false)) quit_prompt_();
}

bool BackButtonManager::AskHandlers() {
  // Handlers may change the list while they run. The copy keeps the loop valid and the running
  // handler alive, even if it unregisters itself.
  const auto asked = handlers_;
  return std::any_of(asked.rbegin(), asked.rend(), [this](const std::shared_ptr<Handler>& handler) {
    // Skips handlers that an earlier one has just unregistered.
    return std::count(handlers_.begin(), handlers_.end(), handler) > 0 && (*handler)();
  });
}

}  // namespace Pellix
