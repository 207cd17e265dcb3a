#pragma once

#include <string>
#include <string_view>

namespace Vantor {

/// The last part of a type's full name. Scripts can use it unless several types share it.
std::string_view GetShortName(std::string_view full_name);

/// Finds the full name of a node type by its last part or parts. Throws unless exactly one type
/// fits.
std::string FindNodeType(std::string_view name);

/// All types of nodes with their ports, for those who write scripts.
std::string ListNodes();

}  // namespace Vantor
