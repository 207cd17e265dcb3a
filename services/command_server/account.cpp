/*
 * Loads accounts from the database, lets the game rules change them in memory, and writes them
 * back. `Find` reads a row into an `Account`, and an `OpenAccount` makes that player's context the
 * current one for as long as it exists, since the rules look up their context globally. Changes
 * last only if `Save` is called; destroying the object just restores the previous context.
 * `Create` takes the same path for a new account, optionally through `Grow`.
 */
#include "services/command_server/account.h"

#include <utility>

#include "backend/player_model_serializer.h"
#include "backend/xrq_json_adapter.h"
#include "platform/math/random.h"
#include "player_model/context/game_constants.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/cheats.h"
#include "player_model/rules/name_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/operation_tracking_manager.h"
#include "services/command_server/alliances.h"
#include "services/command_server/arena_events.h"
#include "services/command_server/backend.h"
#include "services/command_server/daily_rivals.h"
#include "services/command_server/profiles.h"

namespace Vantor {

using namespace TarvoShared;

std::optional<Account> Account::Find(Backend& backend, std::string_view id) {
  auto rows = backend.Database.Run(
      "SELECT model, login_time, logins_today, arena_event, is_adopted FROM accounts WHERE id = ?",
      {id});
  if (rows.empty()) return std::nullopt;
  Database::Row& row = rows[0];
  // Braced initializers run in the order written, so the model is parsed before `TakeText` takes
  // its text out of the row.
  return Account{
      .Id = std::string(id),
      .Player = std::make_shared<PlayerModel>(
          Tarvo::XRQJsonAdapter::DeserializeFromString<PlayerModel>(row.GetText("model"))),
      .LoginTime = row.GetInt("login_time"),
      .LoginsToday = static_cast<int32_t>(row.GetInt("logins_today")),
      .ArenaEvent = row.GetText("arena_event"),
      .StoredModel = row.TakeText("model"),
      .IsAdopted = row.GetInt("is_adopted") != 0};
}

// The fields read here, such as `LoginTime`, are those of the base class, because the parameter
// has been moved from. The previous context is remembered before this one replaces it.
OpenAccount::OpenAccount(Backend& backend, Account account, int64_t time)
    : Account(std::move(account)),
      backend_(backend),
      outer_context_(&ContextLocator::GetContext()),
      context_(Id, backend.Content, time),
      stored_login_time_(LoginTime),
      stored_event_(ArenaEvent) {
  context_.EventManager.AddListener(OperationTrackingEvent::GROUP,
                                    std::make_shared<OperationTrackingManager>());
  ContextLocator::SetContext(&context_);
}

// Nested accounts must be closed in reverse order of opening, or the wrong context becomes
// current.
OpenAccount::~OpenAccount() { ContextLocator::SetContext(outer_context_); }

void OpenAccount::Create(Backend& backend, std::string id, bool is_adopted) {
  using namespace GameConstants;
  OpenAccount account(backend, {.Id = std::move(id), .IsAdopted = is_adopted},
                      backend.Clock.GetNow());
  PlayerModel& player = *account.Player;
  PlayerCheatsUtils::ResetPlayer(player);
  player.AccountDetails->Name = MetadataUtils::MakeProvisionalName(Random::GetRange(1000, 10'000));
  UnlockAvatar(*player.AccountDetails, ConstantUtils::Get(PLAYER_INIT_AVATAR));
  UpdateAvatar(*player.AccountDetails, ConstantUtils::Get(PLAYER_INIT_AVATAR));
  // Selects the first characters in the order of the map until the arena team is full.
  for (const auto& [uid, character] : player.Characters) {
    if (std::ssize(player.CharSelection) < Arena::ARENA_CHARACTERS_COUNT) {
      player.CharSelection.emplace_back(uid);
    }
  }
  for (const auto& [uid, squad] : player.Squads) {
    if (!player.SquadSelection) player.SquadSelection = uid;
  }
  // With a base of 1000 and a random offset of 7, the account starts at 1007.
  player.Arena->SetRating(
      ConstantUtils::Get(PLAYER_INIT_ARENA_RATING) +
      Random::GetRange(ConstantUtils::Get(PLAYER_INIT_ARENA_RATING_JITTER_LOW),
                       ConstantUtils::Get(PLAYER_INIT_ARENA_RATING_JITTER_HIGH)));
  ArenaEvents::CloseEndedEvent(backend, account);
  if (backend.NewAccounts) account.Grow(*backend.NewAccounts);
  account.Save();
}

// Zero or missing values leave that part of the account as it is. The order matters: listed items
// are set after the general grant, so their amounts are the final ones, and characters are
// unlocked before the level is applied to those the player owns.
void OpenAccount::Grow(const GrowArgs& growth) {
  using namespace PlayerCheatsUtils;
  PlayerModel& player = *Player;
  SetAccountLevel(player, growth.Level);
  if (growth.IsRich) GrantLotsOfEverything(player);
  if (growth.Items) {
    for (const auto& [item, amount] : *growth.Items) SetInventoryItem(player, item, "", amount);
  }
  if (growth.HasAllCharacters) {
    TryForceUnlockCharacter(player, ALL);
    TryForceUnlockSquad(player, ALL);
  }
  if (growth.CharacterLevel > 0) SetCharacterLevel(player, OWN, growth.CharacterLevel);
  if (growth.HasAllMissions) ForceUnlockAllMissions(player);
  for (const OptionalText& tutorial : View(growth.Tutorials)) {
    CompleteTutorial(player, View(tutorial));
  }
  if (growth.Rating > 0) SetArenaStats(player, growth.Rating, 0, false);
  // Wins are added one by one, because `DailyRivals` has to count each of them.
  for (int32_t i = 0; i < growth.ArenaWins; i++) {
    player.Arena->IncrementWins();
    DailyRivals::CountWin(backend_, *this);
  }
  if (growth.Rating > 0 || growth.ArenaWins > 0) ArenaEvents::AddStanding(backend_, *this);
}

std::string OpenAccount::Save() {
  // Clients can add any names to the account's lists of seen things and completed tutorials, so the
  // size of the account must be limited.
  constexpr size_t kMaxModelBytes = 1 << 20;
  // Events still waiting may change the player through their listeners, so they must be handled
  // before the model is written out.
  context_.EventManager.Flush();
  std::string model = Tarvo::PlayerModelSerializer::Serialize(*Player);
  // The limit is 1,048,576 bytes. The exception comes before the database is touched, so the
  // stored account keeps its last valid state.
  if (model.size() > kMaxModelBytes) {
    throw FatalException(GameStatus::InvalidArgument, "The account would grow too large");
  }
  // `LoginsToday` only changes together with `LoginTime`.
  if (model == StoredModel && LoginTime == stored_login_time_ && ArenaEvent == stored_event_) {
    return model;
  }
  // After this, a further `Save` writes again. Otherwise, if a player changed from A to B, was
  // saved, and changed back to A, the model would equal the loaded one and B would stay in the
  // database.
  StoredModel.clear();
  saved_bytes_ += model.size();
  // `is_adopted` is missing from the update, so it keeps the value from creation. Level and rating
  // are also in the model, but as columns they can be queried without parsing it.
  backend_.Database.Run(
      "INSERT INTO accounts (id, model, login_time, logins_today, arena_event, is_adopted, level, "
      "rating) VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8) ON CONFLICT DO UPDATE SET "
      "model = ?2, login_time = ?3, logins_today = ?4, arena_event = ?5, level = ?7, rating = ?8",
      {Id, model, LoginTime, LoginsToday, ArenaEvent, int64_t{IsAdopted}, Player->GetAccountLevel(),
       Player->Arena->GetRating()});
  // These copies of account data are refreshed only after a real write; an unchanged account has
  // returned above.
  ArenaEvents::UpdateStanding(backend_, *this);
  Alliances::UpdateMember(backend_, *this);
  Profiles::Update(backend_, *this);
  return model;
}

}  // namespace Vantor
