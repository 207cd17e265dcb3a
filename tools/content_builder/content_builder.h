#pragma once

#include <string>

#include "problems.h"

namespace Vantor {

/// Builds the sheet files of the folder `source`, and packs them into `output`. Each folder of
/// tables there makes one file; `content/README.md` lists them.
///
/// Nothing is written if there are problems, and no file that would stay the same.
void BuildContent(const std::string& source, const std::string& output, Problems& problems);

}  // namespace Vantor
