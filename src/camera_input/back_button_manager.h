#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/scenes/ref.h"
#include "platform/system/subscription.h"

namespace Pellix {

/// Brings the device's back button to the screen in front that wants it, or else to the newest
/// handler. On a PC that is Escape, where it presses no button.
class BackButtonManager final : public EngineObject {
 public:
  /// True if it has taken the press. It may end itself and others, and register new ones.
  using Handler = std::function<bool()>;

  Subscription RegisterBackButtonHandler(Handler handler);
  /// For a press that nobody takes. Such a press waits until there is a prompt.
  void SetQuitPrompt(std::function<void()> prompt) { quit_prompt_ = std::move(prompt); }

  void OnUpdate();

 private:
  bool AskHandlers();

  std::vector<std::shared_ptr<Handler>> handlers_;
  std::function<void()> quit_prompt_;
  bool wants_to_quit_ = false;
};

}  // namespace Pellix
