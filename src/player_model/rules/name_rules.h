#pragma once

#include <string_view>

namespace Vantor::TarvoShared::MetadataUtils {

// Which names players may choose. Lengths and characters are 16-bit units, as on the backend.

bool IsAccountNameLengthValid(std::string_view name);
/// Whether all its characters are allowed.
bool IsAccountNameValid(std::string_view name);
/// Whether the character is among those that cannot be seen. Throws `NumberException` if content
/// does not list them as it should.
bool IsIllegalSymbol(char16_t symbol);

}  // namespace Vantor::TarvoShared::MetadataUtils
