#pragma once

#include <string_view>

namespace Vantor {

/// Shows a message to the player in a banner, which disappears by itself and replaces an earlier
/// one. Does nothing on a server.
void ShowNotice(std::string_view message);

}  // namespace Vantor
