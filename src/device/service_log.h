#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Vantor {

/// Stands in for an external service: writes its messages to a file of the data folder, a line
/// each. On a full disk lines are lost, and the game goes on. Empty, after a warning, if the file
/// can't be opened.
std::function<void(std::string_view line)> OpenServiceLog(const std::string& name);

}  // namespace Vantor
