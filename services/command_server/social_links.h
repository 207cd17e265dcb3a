#pragma once

#include <string>
#include <string_view>

namespace Vantor {

struct Backend;

/// Links between players and their game service accounts.
///
/// The name of an account is derived from its password. Newer versions of the game derive a
/// different name, which makes guessing the password harder. So each link also gets an alias: the
/// newer name, in case an older version has created the link. All versions can then find the link.
namespace SocialLinks {

/// Returns the name under which the database stores the link between this game service account and
/// its player.
std::string GetStoredName(Backend& backend, std::string_view account);
/// Adds an alias to one link that has none, which takes a tenth of a second. Returns false if all
/// links already have an alias.
bool AddAlias(Backend& backend);

}  // namespace SocialLinks

}  // namespace Vantor
