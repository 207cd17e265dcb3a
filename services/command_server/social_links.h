#pragma once

#include <string>
#include <string_view>

namespace Vantor {

struct Backend;

/// Links between accounts of the game services and players, compatible with older games.
///
/// A guest's game derives the account's name slowly from the password, so that the password is hard
/// to guess from it; older games don't. A link keeps its original name, and those of older games
/// get an alias, so that links work with all versions of games and services.
namespace SocialLinks {

/// The account's name in the stored links.
std::string GetStoredName(Backend& backend, std::string_view account);
/// Adds the alias of one link. Takes a tenth of a second; false if all have one.
bool AddAlias(Backend& backend);

}  // namespace SocialLinks

}  // namespace Vantor
