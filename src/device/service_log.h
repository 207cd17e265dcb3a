#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Vantor {

/// Replaces an external service: the returned function writes each message as a line to a file of
/// the data folder. On a full disk lines are lost, and the game goes on. Empty, after a warning, if
/// the file can't be opened.
std::function<void(std::string_view line)> OpenServiceLog(const std::string& name);

}  // namespace Vantor
