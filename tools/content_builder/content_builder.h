#pragma once

#include <string>

#include "problems.h"

namespace Vantor {

/// Builds the sheet files of the folder `source`, and packs them into `output`. Each folder of
/// tables there makes one file; `content/README.md` lists them.
///
/// Nothing is written if there are problems, and no file that would stay the same.
///
/// `is_whole`: a game is to run on it, which needs all texts and constants of the program.
void BuildContent(const std::string& source, const std::string& output, Problems& problems,
                  bool is_whole = true);

}  // namespace Vantor
