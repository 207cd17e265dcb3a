/*
 * Checks an address before it goes to the desktop, and logs the reason whenever no browser is
 * started.
 */
#include "platform/device/browser.h"

#include <algorithm>
#include <string>

#include "platform/system/console.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "platform/window/window.h"

namespace Pellix::inline Platform {

static bool IsWebPage(std::string_view address) {
  const std::string lower = Text::ToLower(address);
  // Control characters are refused anywhere in the address. As signed `char`, the bytes of UTF-8
  // letters would be negative and count as control characters too.
  return (lower.starts_with("http://") || lower.starts_with("https://")) &&
         std::ranges::none_of(address, [](unsigned char byte) { return byte < ' '; });
}

bool OpenUrl(std::string_view address) {
  // Logged without the query, which may identify the player.
  const std::string_view page = address.substr(0, address.find('?'));
  if (!IsWebPage(address)) {
    Console::Write(ConsoleType::Plain, Format("Not opened, since it is no web page: {0}", page));
    return false;
  }
  if (Window::OpenInBrowser(std::string(address))) return true;
  Console::Write(ConsoleType::Plain, Format("Not opened, since there is no browser: {0}", page));
  return false;
}

}  // namespace Pellix::inline Platform
