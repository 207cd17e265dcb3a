#include "services/command_server/social_links.h"

#include "platform/device/game_services_wrapper.h"
#include "services/command_server/backend.h"

namespace Vantor {

std::string SocialLinks::GetStoredName(Backend& backend, std::string_view account) {
  // Two players may be linked to the same account: one by an older version of the game, and one by
  // a newer version. The link of the newer version takes precedence.
  const auto older = backend.Database.Run(
      "SELECT older FROM social_aliases a WHERE account = ? AND NOT EXISTS "
      "(SELECT * FROM social_links WHERE account = a.account)",
      {account});
  return older.empty() ? std::string(account) : older[0].GetText("older");
}

bool SocialLinks::AddAlias(Backend& backend) {
  const auto links = backend.Database.Run(
      "SELECT account FROM social_links l WHERE NOT EXISTS "
      "(SELECT * FROM social_aliases WHERE older = l.account) LIMIT 1");
  if (links.empty()) return false;
  const std::string& older = links[0].GetText("account");
  const GameServicesAccount account(GameServicesAccount::Harden(older));
  backend.Database.Run("INSERT INTO social_aliases (account, older) VALUES (?, ?)",
                       {account.Id, older});
  return true;
}

}  // namespace Vantor
