#pragma once

#include <span>
#include <string>

#include "references.h"
#include "sheet_builder.h"

namespace Vantor {

/// Lists in the scripts' manifest what a script may need in a battle, with indirect dependencies.
/// `names`: the script's references. `known`: the rows of the content. `patches`: the default
/// patches, the oldest first.
void ListScriptContents(const std::string& script, const std::string& place,
                        const References& names, const References& known,
                        std::span<const SheetBuilder> patches, SheetBuilder& manifest);

}  // namespace Vantor
