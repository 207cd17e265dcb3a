#pragma once

#include <string>

#include "problems.h"

namespace Vantor {

/// Builds all content of the game from the folder `source` into `output`; `content/README.md`
/// describes the sources.
///
/// If there are problems, `output` stays unchanged. Unchanged files aren't written again.
///
/// `is_whole`: requires all texts and constants that the program needs to run.
void BuildContent(const std::string& source, const std::string& output, Problems& problems,
                  bool is_whole = true);

}  // namespace Vantor
