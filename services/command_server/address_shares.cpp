#include "services/command_server/address_shares.h"

#include "services/command_server/command.h"

namespace Vantor {

bool AddressShares::TryTake(const Call& call, std::string_view what, int64_t most, int64_t until) {
  if (call.IsLocal) return true;
  Database& database = call.Backend.Database;
  database.Run("DELETE FROM address_shares WHERE until <= ?", {call.Now});
  if (database.GetInt("SELECT count(*) - max(player = ?) FROM address_shares "
                      "WHERE what = ? AND address = ?",
                      {call.PlayerId, what, call.SenderAddress}) >= most) {
    return false;
  }
  database.Run("INSERT INTO address_shares (what, address, player, until) VALUES (?, ?, ?, ?)",
               {what, call.SenderAddress, call.PlayerId, until});
  return true;
}

}  // namespace Vantor
