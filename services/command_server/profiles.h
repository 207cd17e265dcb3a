#pragma once

#include <memory>
#include <string_view>

#include "backend/results/login_results.h"

namespace Vantor {

struct Account;
struct Backend;

/// What players see of each other. It is kept beside the accounts: to read a hundred of those would
/// take a tenth of a second, in which nobody else is answered.
namespace Profiles {

using Record = std::shared_ptr<TarvoShared::PublicPlayerProfileResult>;

/// Null if there is no such player.
Record Find(Backend& backend, std::string_view player_id);
void Update(Backend& backend, const Account& account);

}  // namespace Profiles

}  // namespace Vantor
