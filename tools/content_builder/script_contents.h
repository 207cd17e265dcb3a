#pragma once

#include <span>
#include <string>

#include "references.h"
#include "sheet_builder.h"

namespace Vantor {

/// Writes into the scripts' manifest what a script can bring into a battle: all that it names, and
/// what comes with that. `known` has the rows of `patches`, the oldest first.
void ListScriptContents(const std::string& script, const std::string& place,
                        const References& names, const References& known,
                        std::span<const SheetBuilder> patches, SheetBuilder& manifest);

}  // namespace Vantor
