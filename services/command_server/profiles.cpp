/*
 * Serves public player profiles from stored rows and rebuilds a row only when it is out of date.
 * Find uses a row only while its login time equals the account's; otherwise it loads the account,
 * stores a new row through Update and returns the same description. The alliance isn't part of the
 * stored row: Find looks it up on every successful call, so a change of alliance needs no rewrite.
 */
#include "services/command_server/profiles.h"

#include "backend/xrq_json_adapter.h"
#include "services/command_server/account.h"
#include "services/command_server/backend.h"

namespace Vantor {

using namespace TarvoShared;
using Tarvo::XRQJsonAdapter;

// Leaves `Guild` unset, so Update stores profiles without it and Find fills it in.
static PublicPlayerProfileResult Describe(const Account& account) {
  const PlayerModel& player = *account.Player;
  PublicPlayerProfileResult profile;
  profile.PlayerId = account.Id;
  profile.Name = player.AccountDetails->Name;
  profile.Avatar = player.AccountDetails->CurrentAvatar;
  profile.Score = player.Arena->GetRating();
  profile.Level = player.GetAccountLevel();
  profile.Wins = player.Arena->TotalLifetimeWins;
  profile.FavChar = player.Arena->FavoriteCharacterUid;
  profile.CharsUnl = static_cast<int32_t>(player.Characters.GetCount());
  profile.LastChars = player.Arena->GetLastUsedCharacters();
  profile.LastLogin = DateTime::FromUnixMilliseconds(account.LoginTime);
  return profile;
}

/// Returns the public profile of the player's alliance; null if the player isn't in an alliance.
static std::shared_ptr<PublicGuildProfileResult> FindAlliance(Backend& backend,
                                                              std::string_view player_id) {
  const auto rows = backend.Database.Run(
      "SELECT a.name, icon, id, role FROM alliance_members m JOIN alliances a ON id = alliance "
      "WHERE player = ?",
      {player_id});
  if (rows.empty()) return nullptr;
  const Database::Row& row = rows[0];
  return std::make_shared<PublicGuildProfileResult>(
      PublicGuildProfileResult{row.GetText("name"), row.GetText("icon"), row.GetText("id"),
                               static_cast<int32_t>(row.GetInt("role"))});
}

Profiles::Record Profiles::Find(Backend& backend, std::string_view player_id) {
  // Reads the login time from a database index, because reading the whole account is slow.
  const auto rows = backend.Database.Run(
      "SELECT profile FROM profiles p WHERE player = ? AND EXISTS (SELECT * FROM accounts "
      "INDEXED BY accounts_by_login WHERE login_time = p.login_time AND id = p.player)",
      {player_id});
  Record profile;
  // No row means that the profile was never stored, that its login time is outdated, or that the
  // account doesn't exist. For example, a row stored at login time 1000 stops matching once the
  // account has 2000.
  if (!rows.empty()) {
    profile = std::make_shared<PublicPlayerProfileResult>(
        XRQJsonAdapter::DeserializeFromString<PublicPlayerProfileResult>(
            rows[0].GetText("profile")));
  } else if (const std::optional<Account> account = Account::Find(backend, player_id)) {
    // Stores the profile, so that the next call finds a matching row and needn't load the account.
    Update(backend, *account);
    profile = std::make_shared<PublicPlayerProfileResult>(Describe(*account));
  } else {
    return nullptr;
  }
  profile->Guild = FindAlliance(backend, player_id);
  return profile;
}

// Find can't notice a changed profile while the login time stays the same. Until this is called,
// it returns the old row.
void Profiles::Update(Backend& backend, const Account& account) {
  // Only writes if the profile or the login time has changed, which is rare.
  backend.Database.Run(
      "INSERT INTO profiles (player, login_time, profile) VALUES (?1, ?2, ?3) "
      "ON CONFLICT DO UPDATE SET login_time = ?2, profile = ?3 WHERE login_time != ?2 OR profile "
      "!= ?3",
      {account.Id, account.LoginTime, XRQJsonAdapter::SerializeToString(Describe(account))});
}

}  // namespace Vantor
