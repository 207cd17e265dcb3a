#pragma once

#include <functional>
#include <string>

#include "core/host/timers.h"
#include "platform/system/lifetime.h"
#include "ui/bindings/text_input_elements.h"

namespace Vantor {

/// A line to write in, with a button to send it. Return sends it too, and the player can write on
/// at once.
class TextInputHandler {
 public:
  TextInputHandler(ITemplate<TextInputElements> bar, std::function<void(const std::string&)> send);

  void Activate();
  /// Forgets what has been typed.
  void Deactivate();

 private:
  void SendInput();

  const ITemplate<TextInputElements> bar_;
  const std::function<void(const std::string&)> on_send_;
  TrueTimer write_on_;
  Lifetime lifetime_;
};

}  // namespace Vantor
