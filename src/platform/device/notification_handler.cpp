#include "platform/device/notification_handler.h"

#include "platform/device/device.h"
#include "platform/system/console.h"
#include "platform/text/format.h"

namespace Pellix::inline Platform {

void NotificationHandler::ScheduleLocalNotification(std::string_view id, std::string_view message,
                                                    std::string_view /*sound*/,
                                                    std::string_view due_utc_ms,
                                                    std::string_view /*key*/,
                                                    std::string_view /*object_id*/) {
  if (!Device::Get().HasPlayer) return;
  Console::Write(ConsoleType::Plain,
                 Format("Notification {0} for {1}: {2}", id, due_utc_ms, message));
}

}  // namespace Pellix::inline Platform
