#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "player_model/context/shared_context.h"
#include "player_model/model/player_model.h"

namespace Vantor {

struct Backend;
struct GrowArgs;

/// A player's account as it is stored: a copy, to look at.
struct Account {
  /// None if there is no such player.
  static std::optional<Account> Find(Backend& backend, std::string_view id);

  std::string Id;
  std::shared_ptr<TarvoShared::PlayerModel> Player = std::make_shared<TarvoShared::PlayerModel>();
  /// Time of the last login, in milliseconds since 1970; distinguishes that session from older
  /// ones.
  int64_t LoginTime = 0;
  int32_t LoginsToday = 0;
  /// The event that the arena's wins and milestones belong to.
  std::string ArenaEvent = {};
  /// Made for a device whose secret this backend never knew.
  bool IsAdopted = false;
};

/// An account that is being changed: the game's rules work on it, at the given time, for as long as
/// this lives. Open ones may be nested, as long as they are different players'.
class OpenAccount : public Account {
 public:
  OpenAccount(Backend& backend, Account account, int64_t time);
  OpenAccount(const OpenAccount&) = delete;
  OpenAccount& operator=(const OpenAccount&) = delete;
  ~OpenAccount();

  /// Makes and stores what a new player has.
  static void Create(Backend& backend, std::string id, bool is_adopted = false);

  void Grow(const GrowArgs& growth);
  /// Lets operations count what has happened, and stores the account. Returns the model's text.
  std::string Save();
  /// The time that seeded the rules' random loot; 0 if they have given none.
  int64_t GetLootTime() const { return context_.LootTime; }

 private:
  Backend& backend_;
  TarvoShared::SharedContext* outer_context_;
  TarvoShared::SharedContext context_;
};

}  // namespace Vantor
