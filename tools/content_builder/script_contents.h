#pragma once

#include <span>
#include <string>

#include "references.h"
#include "sheet_builder.h"

namespace Vantor {

/// Lists in the scripts' manifest what a script may need in a battle: all that it names, and its
/// indirect dependencies. `patches`: those of the content, oldest first.
/// `known`: their rows.
void ListScriptContents(const std::string& script, const std::string& place,
                        const References& names, const References& known,
                        std::span<const SheetBuilder> patches, SheetBuilder& manifest);

}  // namespace Vantor
