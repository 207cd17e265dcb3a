#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Vantor {

/// Replaces an external service: the returned function writes each message as a line to a file in
/// the data folder. On a full disk, lines are lost without an error. If the file can't be opened,
/// logs a warning and returns an empty function.
std::function<void(std::string_view line)> OpenServiceLog(const std::string& name);

}  // namespace Vantor
