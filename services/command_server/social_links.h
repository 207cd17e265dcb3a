#pragma once

#include <string>
#include <string_view>

namespace Vantor {

struct Backend;

/// Links between players and their game service accounts.
///
/// Each link is stored under a name that the game derives from the account's password. Newer
/// versions of the game derive a different name, from which the password is harder to guess. The
/// newer name is stored as an alias of the link, so that newer versions of the game can find links
/// that older versions have created.
namespace SocialLinks {

/// Returns the name under which the database stores the link between this game service account and
/// its player.
std::string GetStoredName(Backend& backend, std::string_view account);
/// Stores an alias for one link that has none, in case an older version of the game created the
/// link. Takes tens of milliseconds. Returns false if all links already have an alias.
bool AddAlias(Backend& backend);

}  // namespace SocialLinks

}  // namespace Vantor
