#include "backend/args/account_args.h"
#include "backend/results/login_results.h"
#include "platform/system/crypto.h"
#include "services/command_server/command.h"
#include "services/command_server/social_links.h"

namespace Vantor {

namespace {

using namespace TarvoShared;

/// The statuses with which the backend refuses to link a player to a game service account, see
/// `SocialLinks`.
constexpr auto kTakenByOther = static_cast<GameStatus>(768);
constexpr auto kHasAnother = static_cast<GameStatus>(769);

std::string_view GetCredential(const SocialAccountArgs& args, std::string_view key) {
  const auto* value = args.NetworkCredentials ? args.NetworkCredentials->Find(key) : nullptr;
  const auto* text = value ? std::get_if<std::string>(value) : nullptr;
  return text ? std::string_view(*text) : "";
}

/// Returns the name under which the game service account is stored. The token proves that the
/// sender owns the account, because the account's id is the token's hash.
std::string RequireAccount(const Call& call, const SocialAccountArgs& args) {
  const std::string_view account = GetCredential(args, "playerAcctId");
  const std::string_view token = GetCredential(args, "authToken");
  const std::string proof = Crypto::ToHex(Crypto::Sha256(AsBytes(token)));
  Require(View(args.NetworkKey) == SocialAccountArgs::GAME_SERVICES && !token.empty() &&
              Keys::AreEqual(account, proof),
          GameStatus::InvalidArgument, "The game services do not know this account");
  return SocialLinks::GetStoredName(call.Backend, account);
}

/// Returns the player who is linked to the game service account; empty if there is none. Limits the
/// number of attempts, so that nobody can guess passwords.
std::string FindPlayer(const Call& call, const SocialAccountArgs& args, std::string_view account) {
  constexpr int32_t kMaxOfAddress = 20;  // Attempts per network address and hour.
  const auto rows =
      call.Backend.Database.Run("SELECT player FROM social_links WHERE network = ? AND account = ?",
                                {View(args.NetworkKey), account});
  std::string player = rows.empty() ? "" : rows[0].GetText("player");
  if (player != call.PlayerId &&
      !call.Backend.Guesses.TryCount(call.SenderAddress, kMaxOfAddress, call.Now)) {
    throw Exception("Too many accounts of game services from one address");
  }
  return player;
}

SocialAccountPlayerIdResult GetPlayerId(Call& call, const SocialAccountArgs& args) {
  SocialAccountPlayerIdResult result;
  const std::string player = FindPlayer(call, args, RequireAccount(call, args));
  const std::optional<Account> found = Account::Find(call.Backend, player);
  if (!found) return result;
  result.PlayerId = player;
  result.PlayerSecret = call.Backend.Keys.GetPlayerSecret(player);
  result.PlayerAuthToken = call.Backend.Keys.CreateAuthToken(player, call.Now);
  result.AccountDetails = found->Player->AccountDetails;
  return result;
}

void Link(Call& call, const SocialAccountArgs& args, std::string_view account) {
  call.Backend.Database.Run(
      "INSERT OR REPLACE INTO social_links (network, account, player) VALUES (?, ?, ?)",
      {View(args.NetworkKey), account, call.PlayerId});
  call.Backend.AddSocialAliases();
}

void Associate(Call& call, const SocialAccountArgs& args) {
  const std::string account = RequireAccount(call, args);
  const std::string player = FindPlayer(call, args, account);
  Require(player.empty() || player == call.PlayerId, kTakenByOther,
          "The account belongs to another player");
  const int64_t others = call.Backend.Database.GetInt(
      "SELECT count(*) FROM social_links WHERE network = ? AND player = ? AND account <> ?",
      {View(args.NetworkKey), call.PlayerId, account});
  Require(others == 0, kHasAnother, "The player has another account there");
  Link(call, args, account);
}

/// Links the game service account to the sender's player. Earlier links of the account and of the
/// player are removed.
void Reassociate(Call& call, const ReassociateSocialArgs& args) {
  const std::string account = RequireAccount(call, args);
  Require(FindPlayer(call, args, account) == View(args.OtherPlayerId), kTakenByOther,
          "The account belongs to a third player by now");
  Link(call, args, account);
}

void Disassociate(Call& call, const SocialDisasscoiateArgs& args) {
  call.Backend.Database.Run("DELETE FROM social_links WHERE network = ? AND player = ?",
                            {View(args.NetworkKey), call.PlayerId});
}

}  // namespace

Commands GetSocialCommands() {
  using enum Sender;
  return {
      {"player.social.network.getPlayerId", Player, GetPlayerId},
      {"player.social.network.associate", Player, Associate},
      {"player.social.network.reassociate", Player, Reassociate},
      {"player.social.network.disassociate", Player, Disassociate},
  };
}

}  // namespace Vantor
