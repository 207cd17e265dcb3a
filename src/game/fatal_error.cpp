/*
 * Reports an error that ends the game: the log gets the code and description first, then a
 * headless server quits, and otherwise the player sees an alert with the code.
 */
#include "game/fatal_error.h"

#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/vantor.h"
#include "platform/device/platform_manager_bridge.h"
#include "platform/scenes/application.h"

namespace Vantor {

static void ShowFatalAlert(FatalErrorEnum code, std::string_view button_text) {
  const Lang& lang = Service::GetLang();
  PlatformManagerBridge::ShowAlert(lang.Get(StringId::ERROR_TITLE),
                                   lang.Get(StringId::ERROR_GENERIC_DESC, static_cast<int>(code)),
                                   button_text, std::nullopt);
}

void FailFatally(FatalErrorEnum code, std::string_view description, std::string_view button_text) {
  const int number = static_cast<int>(code);
  Debug::LogErrorFormat("[AlertScreen] Fatal error encountered (Code {0}): {1}", number,
                        description);
  if (Settings::GetInstance().IsHeadlessServer) {
    // Adding the number lets whoever started the server tell from the exit code which error it
    // was.
    Application::Quit(FATAL_EXIT_CODE + number);
  } else {
    ShowFatalAlert(code, button_text);
  }
}

}  // namespace Vantor
