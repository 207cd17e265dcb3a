#pragma once

#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// Makes one line of untrusted text safe for logs and terminals: replaces line breaks, control
/// characters and most invisible characters by blanks.
std::string MakePlain(std::string_view text);
/// Like `MakePlain`, for a text of several lines.
std::string MakePlainLines(std::string_view text);

/// Removes combining marks beyond three on a letter, which would cover the lines above and below.
/// Ordinary texts need no more.
std::string WithoutPiledMarks(std::string_view text);

}  // namespace Pellix::inline Platform
