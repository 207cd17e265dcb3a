#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/scenes/ref.h"
#include "platform/system/subscription.h"

namespace Pellix {

/// Passes presses of the device's back button to the visible screens from front to back, then to
/// the handlers, the newest first, until one handles the press. On a PC the Escape key is the back
/// button, unless it presses a button of a screen, or a popup has just appeared.
class BackButtonManager final : public EngineObject {
 public:
  /// Returns true if it has handled the press. May register and unregister handlers, also itself.
  using Handler = std::function<bool()>;

  Subscription RegisterBackButtonHandler(Handler handler);
  /// The prompt is shown for a press that nobody has handled. Such a press waits until there is a
  /// prompt.
  void SetQuitPrompt(std::function<void()> prompt) { quit_prompt_ = std::move(prompt); }

  void OnUpdate();

 private:
  bool AskHandlers();

  std::vector<std::shared_ptr<Handler>> handlers_;
  std::function<void()> quit_prompt_;
  bool wants_to_quit_ = false;
};

}  // namespace Pellix
