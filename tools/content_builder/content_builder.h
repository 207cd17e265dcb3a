#pragma once

#include <string>

#include "source_table.h"

namespace Vantor {

/// Builds all sheet files of the folder `source` into `output`:
///
///     patches/NAME/*.table           resources/patches/NAME.json.qvy
///     strings/LOCALE.table           resources/strings/strings_LOCALE.json.qvy
///     embedded_strings/LOCALE.table  resources/strings/embedded_strings_LOCALE.json.qvy
///
/// Nothing is written if there are problems, and no file that would stay the same.
void BuildContent(const std::string& source, const std::string& output, Problems& problems);

}  // namespace Vantor
