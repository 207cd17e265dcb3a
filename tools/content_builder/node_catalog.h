#pragma once

#include <string>
#include <string_view>

namespace Vantor {

/// The last part of a type's full name, by which scripts call it.
std::string_view GetShortName(std::string_view full_name);

/// The full name of the node type that `name` abbreviates: its last part or parts. Throws unless
/// exactly one type fits.
std::string FindNodeType(std::string_view name);

/// All types of nodes with their ports, for those who write scripts.
std::string ListNodes();

}  // namespace Vantor
