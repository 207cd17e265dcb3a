#pragma once

#include <functional>
#include <string>

#include "core/host/timers.h"
#include "platform/system/lifetime.h"
#include "ui/bindings/text_input_elements.h"

namespace Vantor {

/// An input line with a button to send the text. Return sends it too, and the line stays active for
/// the next text.
class TextInputHandler {
 public:
  TextInputHandler(ITemplate<TextInputElements> bar, std::function<void(const std::string&)> send);

  void Activate();
  /// Also clears the text.
  void Deactivate();

 private:
  void SendInput();

  const ITemplate<TextInputElements> bar_;
  const std::function<void(const std::string&)> on_send_;
  TrueTimer write_on_;
  Lifetime lifetime_;
};

}  // namespace Vantor
