#pragma once

#include <string>
#include <string_view>

namespace Vantor {

struct Backend;

/// Links between accounts of the game services and players, as older games know them too.
///
/// A guest's game names its account so that the password is slow to guess from the name, which
/// older ones don't. A link keeps the name that it was made with, and those of older games get an
/// alias: so it goes on with all games, and with older services.
namespace SocialLinks {

/// By which the links have the account.
std::string GetStoredName(Backend& backend, std::string_view account);
/// To a link without one. Takes a tenth of a second; false if all have theirs.
bool AddAlias(Backend& backend);

}  // namespace SocialLinks

}  // namespace Vantor
