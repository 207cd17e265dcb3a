#include "player_meta/timed_player_update_controller.h"

#include <optional>

#include "backend/client/connection/tarvo_client.h"
#include "camera_input/input_manager.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "platform/system/lifetime.h"
#include "player_meta/backend_alarm.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/operation_progress.h"
#include "player_model/model/player_model.h"

namespace Vantor {

namespace {

struct TimedUpdate {
  const char* Name;
  /// In milliseconds since 1970; none if there is nothing to wait for.
  std::optional<int64_t> (*GetDueTime)(int64_t now);
  void (*Action)();
  float RetrySeconds;
  /// The item whose amount changes the due time, if any.
  TarvoShared::Constant<std::string_view> Item = {};
};

std::optional<int64_t> GetCharacterRefreshTime(int64_t) {
  // A second after the stored time: a refresh exactly at that time would store it again.
  return PlayerMetaUtils::GetPlayer()->NextCharacterRefreshTime + 1000;
}

std::optional<int64_t> GetEnergyRechargeTime(int64_t now) {
  using TarvoShared::ConstantUtils::Get;
  const int64_t last = PlayerMetaUtils::GetPlayerLastEnergyRewardsRedeemedTimestamp();
  if (last <= 0) return std::nullopt;
  const int64_t next =
      last + Get(TarvoShared::GameConstants::REWARD_ENERGY_INTERVAL) * int64_t{1000};
  const bool is_full =
      PlayerMetaUtils::GetEnergy() >= Get(TarvoShared::GameConstants::ENERGY_CURRENCY_MAX);
  if (next <= now && is_full) return std::nullopt;
  return next;
}

std::optional<int64_t> GetDailyOperationsRefreshTime(int64_t) {
  return PlayerMetaUtils::GetDailyOperations()->ExpireTimestamp;
}

constexpr TimedUpdate kTimedUpdates[] = {
    {"CharacterRefreshTimerManager", GetCharacterRefreshTime,
     PlayerMetaUtils::RefreshCharactersEnergyCost, 1},
    {"EnergyRechargeTimerManager", GetEnergyRechargeTime, PlayerMetaUtils::TryClaimEnergyReward,
     0.5F, TarvoShared::GameConstants::ENERGY_CURRENCY},
    {"DailyOperationsRefreshTimerManager", GetDailyOperationsRefreshTime,
     PlayerMetaUtils::RefreshDailyOperations, 1},
};

}  // namespace

class TimedPlayerUpdateController::Manager {
 public:
  explicit Manager(const TimedUpdate& update) : update_(update) {}

  void Enable() {
    is_enabled_ = true;
    IsDue() ? Attempt() : WaitFor(GetDueTime());
  }

  void Disable() {
    is_enabled_ = false;
    WaitFor(std::nullopt);
  }

  /// Never acts at once, since this is called within an action, whose command must be sent first.
  void OnResourceUpdated(std::string_view item) {
    if (update_.Item.Key.empty() || item != TarvoShared::ConstantUtils::Get(update_.Item)) return;
    WaitFor(GetDueTime());
  }

 private:
  std::optional<int64_t> GetDueTime() const {
    return update_.GetDueTime(PlayerMetaUtils::GetTime());
  }
  bool IsDue() const { return GetDueTime().value_or(INT64_MAX) <= PlayerMetaUtils::GetTime(); }

  void WaitFor(std::optional<int64_t> time) {
    retry_.Stop();
    alarm_.Stop();
    if (time) alarm_.Start(*time, [this] { Attempt(); });
  }

  void Attempt() {
    if (!Service::GetUserInput().IsEnabled()) {
      Debug::LogInfoFormat("{0} retry becuase of blocking state", update_.Name);
      retry_.Start(update_.RetrySeconds, [this] { Attempt(); });
      return;
    }
    PlayerCommandUtils::GetClient().CallPotentiallyPostponedAction(
        lifetime_.Bind([this] { Act(); }));
  }

  void Act() {
    // The account may have been replaced while this was postponed.
    if (IsDue()) update_.Action();
    // An update that is still due was refused. Trying again would fail in every frame.
    if (is_enabled_ && !IsDue()) WaitFor(GetDueTime());
  }

  const TimedUpdate& update_;
  bool is_enabled_ = false;
  BackendAlarm alarm_;
  TrueTimer retry_;
  Lifetime lifetime_;
};

TimedPlayerUpdateController::TimedPlayerUpdateController() {
  for (const TimedUpdate& update : kTimedUpdates) {
    managers_.push_back(std::make_unique<Manager>(update));
  }
}

TimedPlayerUpdateController::~TimedPlayerUpdateController() = default;

void TimedPlayerUpdateController::EnableManagers() {
  events_.Clear();
  events_.OnClient(EventId::InventoryResourceUpdated, [this](const Boxed<std::string>& item) {
    for (const auto& manager : managers_) manager->OnResourceUpdated(item.Value);
  });
  for (const auto& manager : managers_) Debug::Guard([&] { manager->Enable(); });
}

void TimedPlayerUpdateController::DisableManagers() {
  events_.Clear();
  for (const auto& manager : managers_) manager->Disable();
}

}  // namespace Vantor
