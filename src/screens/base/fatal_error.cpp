/*
 * Ends the game after an error it cannot recover from: the error is logged, then a headless server
 * quits with an exit code, while a player gets a modal alert.
 */
#include "game/fatal_error.h"

#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/logging/debug.h"
#include "core/vantor.h"
#include "device/platform_controller.h"
#include "game/exit_code.h"
#include "platform/scenes/application.h"
#include "screens/base/alert_screen.h"

namespace Vantor {

int GetExitCode(FatalErrorEnum code) {
  // Offsets the error's number by `Fatal`, so that the exit code tells which error it was: number
  // 3 gives `Fatal` + 3.
  return static_cast<int>(ExitCode::Fatal) + static_cast<int>(code);
}

void FailFatally(FatalErrorEnum code, std::string_view description, std::string_view button_text,
                 std::string_view advice) {
  const int number = static_cast<int>(code);
  Debug::LogErrorFormat("[AlertScreen] Fatal error encountered (Code {0}): {1}", number,
                        description);
  if (Settings::GetInstance().IsHeadlessServer) {
    Application::Quit(GetExitCode(code));
  } else {
    // A full disk takes precedence over the caller's advice.
    const bool is_full = PlatformController::IsDiskFull();
    AlertScreen::ShowFatalModal(
        code, button_text, {},
        is_full ? Service::GetLang().Get(StringId::DISK_SPACE_FULL_MSG) : std::string(advice));
  }
}

}  // namespace Vantor
