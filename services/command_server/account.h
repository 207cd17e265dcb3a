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

/// A copy of a player's stored account. To change the account, use `OpenAccount`.
struct Account {
  /// Returns the account of the player with this id; empty if there is no such player.
  static std::optional<Account> Find(Backend& backend, std::string_view id);

  std::string Id;
  std::shared_ptr<TarvoShared::PlayerModel> Player = std::make_shared<TarvoShared::PlayerModel>();
  /// The time of the latest login, in milliseconds since 1970. Also serves as the id of the current
  /// session.
  int64_t LoginTime = 0;
  int32_t LoginsToday = 0;
  /// The id of the arena event to which the account's event wins and milestones belong.
  std::string ArenaEvent = {};
  /// The serialized player model as loaded; empty for new accounts, and after `Save` has stored a
  /// change.
  std::string StoredModel = {};
  /// Whether devices on the backend's machine can log in to this account without the player's
  /// secret. Requires the option `BackendOptions::AdoptsUnknown`.
  bool IsAdopted = false;
};

/// An account that can be changed. While it is open, `TarvoShared::GetNow` returns the time that
/// was passed to the constructor. Accounts that are open at once must belong to different players,
/// and must be destroyed in reverse order.
class OpenAccount : public Account {
 public:
  OpenAccount(Backend& backend, Account account, int64_t time);
  OpenAccount(const OpenAccount&) = delete;
  OpenAccount& operator=(const OpenAccount&) = delete;
  ~OpenAccount();

  /// Creates and stores the account of a new player.
  static void Create(Backend& backend, std::string id, bool is_adopted = false);

  void Grow(const GrowArgs& growth);
  /// Stores the account if it has changed, including the latest progress in operations (goals with
  /// rewards). Returns the serialized player model.
  std::string Save();
  /// How many bytes of the player model `Save` has stored; 0 if the account hasn't changed.
  size_t GetSavedBytes() const { return saved_bytes_; }
  /// The time that the current command has used as a seed for random loot, in milliseconds since
  /// 1970. 0 if it has used none.
  int64_t GetLootTime() const { return context_.LootTime; }

 private:
  Backend& backend_;
  TarvoShared::SharedContext* outer_context_;
  TarvoShared::SharedContext context_;
  /// The values of `LoginTime` and `ArenaEvent` when the account was opened.
  const int64_t stored_login_time_;
  const std::string stored_event_;
  size_t saved_bytes_ = 0;
};

}  // namespace Vantor
