#pragma once

#include <string>

#include "source_table.h"

namespace Vantor {

/// Builds the sheet files of the folder `source`, and packs them into `output`:
///
///     patches/NAME/*.table           a patch of the game's content database
///     strings/LOCALE.table           the texts of a language
///     embedded_strings/LOCALE.table  those that the program ships with
///     scripts/NAME.script            a script of the game
///
/// Nothing is written if there are problems, and no file that would stay the same.
void BuildContent(const std::string& source, const std::string& output, Problems& problems);

}  // namespace Vantor
