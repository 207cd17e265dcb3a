#pragma once

#include <string_view>

namespace Vantor {

/// Tells the player something in a banner, which goes by itself. It takes the place of one that
/// still stands; a server shows none.
void ShowNotice(std::string_view message);

}  // namespace Vantor
