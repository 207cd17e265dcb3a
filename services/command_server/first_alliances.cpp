/*
 * Creates the built-in alliances, with an account for each member. `FoundFirst` founds them all in
 * one transaction unless alliances exist already, and `FoundOpen` adds a numbered copy of the
 * first one when a beginner could join no other. Both use `FoundCrew`, which saves each member's
 * account before the alliance takes that member in. `FoundFirst` sets the shared context and
 * begins the transaction itself; `FoundOpen` does neither.
 */
#include <utility>
#include <vector>

#include "platform/system/crypto.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/account_rules.h"
#include "services/command_server/account.h"
#include "services/command_server/alliances.h"
#include "services/command_server/backend.h"

namespace Vantor {

using namespace TarvoShared;

namespace {

struct Sailor {
  const char* Name;
  const char* Avatar;
};

struct Crew {
  const char* Name;
  const char* Description;
  const char* Icon;
  /// Whether players can join freely, by request or not at all, and the minimum level for joining.
  GuildMembershipRestrictionsResult Restrictions;
  /// The first member is the leader.
  std::vector<Sailor> Members;
};

// The built-in alliances. One is open to everybody, one requires a minimum level, one requires a
// request to join, and one accepts nobody.
const Crew kCrews[] = {
    {"Lamplighters",
     "We light the quay, and whoever comes along.",
     "FlagLantern",
     {true, false, 0},
     {{"Wick", "avatar_rook"}, {"Tallow", "avatar_tansy"}}},
    {"OldSalts",
     "First weather a few storms.",
     "FlagOar",
     {true, false, 10},
     {{"Barnaby", "avatar_osric"}}},
    {"KettleWatch",
     "Ask, and bring biscuits.",
     "FlagKettle",
     {false, false, 0},
     {{"Nettle", "avatar_vesper"}, {"Crumb", "avatar_ember"}}},
    {"GooseGuard",
     "The geese have chosen. There are no more places.",
     "FlagGoose",
     {true, true, 0},
     {{"Gander", "avatar_marrow"}}},
};

// Stores a new account under a random id of 24 hex digits, then opens it to raise its level and
// set its name and avatar. `Save` must come last, so that the stored account includes these
// changes.
Account AddSailor(Backend& backend, const Sailor& sailor) {
  const std::string id = Crypto::ToHex(Crypto::RandomBytes(12));
  OpenAccount::Create(backend, id);
  OpenAccount account(backend, *Account::Find(backend, id), backend.Clock.GetNow());
  account.Grow({.Level = ConstantUtils::Get(GameConstants::ALLIANCE_UNLOCK_LEVEL)});
  AccountDetails& details = *account.Player->AccountDetails;
  UpdateDisplayName(details, sailor.Name);
  UnlockAvatar(details, sailor.Avatar);
  UpdateAvatar(details, sailor.Avatar);
  account.Save();
  return account;
}

void FoundCrew(Backend& backend, const Crew& crew, const std::string& name) {
  GuildResult alliance;
  alliance.Name = name;
  alliance.Description = crew.Description;
  alliance.Icon = crew.Icon;
  alliance.MembershipRestrictions =
      std::make_shared<GuildMembershipRestrictionsResult>(crew.Restrictions);
  std::string id;
  for (const Sailor& sailor : crew.Members) {
    const Account member = AddSailor(backend, sailor);
    // `id` is empty only for the first member. In Lamplighters, Wick founds the alliance and
    // Tallow joins it, so reordering the members would change the leader.
    if (id.empty()) {
      id = Alliances::Found(backend, alliance, member);
    } else {
      Alliances::Join(backend, *Alliances::Find(backend, id), member);
    }
  }
}

}  // namespace

void Alliances::FoundFirst(Backend& backend) {
  // For an empty table, max() is NULL, which `GetInt` returns as 0.
  if (backend.Database.GetInt("SELECT max(number) FROM alliances") > 0) return;
  SharedContext context("", backend.Content, backend.Clock.GetNow());
  ContextLocator::SetContext(&context);
  // Stores all crews or none. After a partial set, the check above would skip the rest forever.
  Database::Transaction transaction(backend.Database);
  for (const Crew& crew : kCrews) FoundCrew(backend, crew, crew.Name);
  transaction.Commit();
}

void Alliances::FoundOpen(Backend& backend) {
  // Counts the alliances that a player can join as soon as alliances are unlocked. Full ones don't
  // count, nor do those with a higher minimum level.
  const int64_t open = backend.Database.GetInt(
      "SELECT count(*) FROM alliances a WHERE is_open = 1 AND is_locked = 0 AND min_level <= ? AND "
      "(SELECT count(*) FROM alliance_members WHERE alliance = a.id) < ?",
      {ConstantUtils::Get(GameConstants::ALLIANCE_UNLOCK_LEVEL),
       ConstantUtils::Get(GameConstants::ALLIANCE_MAX_SIZE)});
  if (open > 0) return;
  const Crew& crew = kCrews[0];
  std::string name;
  int number = 2;
  // Names that differ only in case count as equal. If "Lamplighters2" is taken, "Lamplighters3" is
  // tried next.
  do {
    name = Format("{0}{1}", crew.Name, number++);
  } while (backend.Database.GetInt("SELECT count(*) FROM alliances WHERE lower_name = ?",
                                   {Text::ToLower(name)}) > 0);
  FoundCrew(backend, crew, name);
}

}  // namespace Vantor
