#pragma once

#include <memory>
#include <string_view>

#include "backend/results/login_results.h"

namespace Vantor {

struct Account;
struct Backend;

/// The public profiles of players. They are stored separately from the accounts, because reading
/// the accounts of a hundred players would take a tenth of a second.
namespace Profiles {

using Record = std::shared_ptr<TarvoShared::PublicPlayerProfileResult>;

/// Returns the player's public profile; null if there is no such player.
Record Find(Backend& backend, std::string_view player_id);
void Update(Backend& backend, const Account& account);

}  // namespace Profiles

}  // namespace Vantor
