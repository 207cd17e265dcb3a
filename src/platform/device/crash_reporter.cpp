/*
 * Writes handled exceptions and breadcrumbs to the console as plain lines, told apart by their
 * prefix. Neither line contains the ids, the user name or the metadata.
 */
#include "platform/device/crash_reporter.h"

#include "platform/system/console.h"
#include "platform/text/format.h"

namespace Pellix::inline Platform {

void CrashReporter::LogHandledException(const std::exception& exception) const {
  Console::Write(ConsoleType::Plain, Format("Handled exception: {0}", exception.what()));
}

void CrashReporter::LeaveBreadcrumb(std::string_view text) const {
  Console::Write(ConsoleType::Plain, Format("Breadcrumb: {0}", text));
}

}  // namespace Pellix::inline Platform
