#pragma once

#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// One line of what strangers may have written, for a log or a terminal: with a blank for each
/// character that forges lines, steers the terminal or hides.
std::string MakePlain(std::string_view text);
/// Like `MakePlain`, but keeps line breaks.
std::string MakePlainLines(std::string_view text);

/// Removes combining marks beyond three on a letter, which would cover the lines above and below.
/// No language needs more.
std::string WithoutPiledMarks(std::string_view text);

}  // namespace Pellix::inline Platform
