#pragma once

#include <string>
#include <string_view>

namespace Vantor {

/// The last part of a type's full name, by which scripts call it.
std::string_view GetShortName(std::string_view full_name);

/// The full name of the node type whose last part or parts are `name`. Throws unless there is
/// exactly one.
std::string FindNodeType(std::string_view name);

/// All types of nodes with their ports, for those who write scripts.
std::string ListNodes();

}  // namespace Vantor
