/*
 * Turns Return or a click on the button into one call of the send callback, then empties the line
 * and activates it again for the next text.
 */
#include "screens/alliance/text_input_handler.h"

#include <utility>

#include "platform/input/input.h"
#include "platform/text/text.h"
#include "screens/base/game_screen.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

TextInputHandler::TextInputHandler(ITemplate<TextInputElements> bar,
                                   std::function<void(const std::string&)> send)
    : bar_(bar), on_send_(std::move(send)) {
  IInputField& field = bar.GetInstance().GetInputInputField();
  field.OnValidateInput = UIUtils::OnValidateTextInputField;
  field.OnEndEdit = lifetime_.Bind([this](const std::string&) {
    // An edit also ends when the field loses the focus, which must not send the text.
    if (Input::GetKey(KeyCode::RETURN)) SendInput();
  });
  GetButton(bar.GetInstance().GetBtnContinueTemplate().GetInstance()).OnClick =
      lifetime_.Bind([this] { SendInput(); });
}

void TextInputHandler::Activate() { bar_.GetInstance().GetInputInputField().Activate(); }

void TextInputHandler::Deactivate() {
  // Otherwise a restart still pending from SendInput would activate the field again.
  write_on_.Stop();
  bar_.GetInstance().GetInputInputField().Deactivate();
  bar_.GetInstance().GetInputInputField().SetText("");
}

void TextInputHandler::SendInput() {
  IInputField& field = bar_.GetInstance().GetInputInputField();
  // Copied before the field is cleared. Text of mere spaces becomes empty and isn't sent, yet the
  // line is still cleared.
  const std::string text(Text::Trim(field.GetText()));
  field.SetText("");
  if (!text.empty()) on_send_(text);
  // Reactivating the field has to wait until this edit has ended.
  write_on_.Start(0, [this] { Activate(); });
}

}  // namespace Vantor
