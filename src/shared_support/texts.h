#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Portway::SharedUtils {

// These split texts as the backend does. To sort texts, see `Text::Compare`.

/// Empty parts are kept, and each part loses the white space around it.
std::vector<std::string> Split(std::string_view text, char delimiter);
/// The UTF-16 units from `begin` to before `end`. Throws `ArgumentException` beyond the text.
std::string Substring(std::string_view text, int begin, std::optional<int> end = std::nullopt);

}  // namespace Portway::SharedUtils

namespace Portway::StringUtils {

/// Splits at each of the characters of `separators`, or at white space if there are none. Empty
/// parts are kept.
std::vector<std::string> Split(std::string_view text, std::string_view separators = " ");
/// Missing, empty, or nothing but white space.
bool IsBlank(std::optional<std::string_view> text);

}  // namespace Portway::StringUtils
