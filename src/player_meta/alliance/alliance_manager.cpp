#include "player_meta/alliance/alliance_manager.h"

#include <algorithm>
#include <utility>

#include "backend/client/connection/tarvo_client.h"
#include "backend/client/request_queue.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "player_meta/alliance/alliance_msg_controller.h"
#include "player_meta/alliance/guild_command_utils.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/guild_info.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/date_time_utils.h"

namespace Vantor {

using TarvoShared::GuildNotificationType;
using TarvoShared::Seeable;

AllianceManager& AllianceManager::Get() { return *GameService::Get().AllianceManager; }

AllianceManager::AllianceManager() : messages_(std::make_unique<AllianceMsgController>(*this)) {
  if (!PlayerMetaUtils::HasPlayer()) return;
  if (!AllianceUtils::IsAllianceUnlocked()) ObserveUnlock();
  for (const EventId id : {EventId::AccountAvatarImageChanged, EventId::AccountDisplayNameChanged,
                           EventId::AccountPlayerLevelChanged}) {
    events_.OnClient(id, [this] { UpdatePlayerData(); });
  }
  events_.OnClient(EventId::PlayerLoginCompleted, [this] { requested_alliance_ids_.clear(); });
  server_messages_ = TarvoClient::GetInstance()
                         ->GetRequestQueue()
                         ->AddMessageObserver<Corvane::Tarvo::GuildMessage>(
                             "guild", [this](const auto& messages, const auto&) {
                               news_.insert(news_.end(), messages.begin(), messages.end());
                               news_timer_.Start(0, [this] { HandleNewsWhenUpToDate(); });
                             });
}

AllianceManager::~AllianceManager() = default;

void AllianceManager::ObserveUnlock() {
  for (const EventId id :
       {EventId::AccountLevelIncremented, EventId::ArenaBattleResultsRetrieved}) {
    unlock_events_.OnClient(id, [this] {
      if (!AllianceUtils::IsAllianceUnlocked()) return;
      unlock_events_.Clear();
      SendClientEvent(EventId::AllianceUnlocked);
    });
  }
}

void AllianceManager::UpdateAllianceData() {
  if (!can_fetch_alliance_ || std::exchange(last_update_was_startup_task_, false)) return;
  last_fetch_time_ = PlayerMetaUtils::GetTime();
  Fetch(false);
}

void AllianceManager::UpdateAllianceData(int64_t time) {
  if (time > last_fetch_time_) UpdateAllianceData();
}

void AllianceManager::UpdateAllianceDataBlocking() { Fetch(true); }

void AllianceManager::Fetch(bool is_blocking) {
  can_fetch_alliance_ = false;
  const auto on_reply = [this, departures = departures_](Reply& reply) {
    can_fetch_alliance_ = true;
    if (departures != departures_) return;
    const bool is_refused = CheckForErrors(reply, AllianceCommandType::Update, "own");
    Replace(is_refused ? nullptr : reply.Consume<TarvoShared::GuildResult>());
    SendAllianceUpdated();
  };
  GuildCommandUtils::SendGetGuildCommand(lifetime_.Bind(on_reply), is_blocking);
}

void AllianceManager::Replace(const Record& alliance) {
  const Record old = std::exchange(alliance_, alliance);
  current_member_ = FindMember(PlayerCommandUtils::GetPlayerId());
  StartRefreshAllianceTimer();
  if (!alliance_) return StopMessagingSystem();
  if (old && old->Id == alliance_->Id) return;
  // The backend forgets the requests of a player who joins.
  requested_alliance_ids_.clear();
  if (old) StopMessagingSystem();
  StartMessagingSystem();
}

void AllianceManager::SendAllianceUpdated() const {
  // Observers may replace `alliance_`.
  const Record alliance = alliance_;
  if (alliance) {
    SendClientEvent(EventId::AllianceUpdated, Boxed(alliance));
  } else {
    SendClientEvent(EventId::AllianceUpdated);
  }
}

void AllianceManager::StartRefreshAllianceTimer() {
  refresh_timer_.Stop();
  if (!alliance_) return;
  // Also refreshes when the time for collecting the crate begins and ends.
  int32_t wait =
      TarvoShared::ConstantUtils::Get(TarvoShared::GameConstants::ALLIANCE_REFRESH_TIMER);
  const int64_t now = PlayerMetaUtils::GetTime();
  for (const DateTime change :
       {alliance_->CrateCollectionStartDate, alliance_->CrateCollectionEndDate}) {
    const int64_t time = change.ToUnixMilliseconds();
    if (now >= time) continue;
    wait = std::min(wait, TarvoShared::DateTimeUtils::GetDurationInSeconds(now, time));
    break;
  }
  refresh_timer_.Start(static_cast<float>(std::max(wait, 1)), [this] { UpdateAllianceData(); });
}

void AllianceManager::StartMessagingSystem() {
  if (alliance_) messages_->Enable(TarvoShared::View(alliance_->Id));
  StartRefreshAllianceTimer();
}

void AllianceManager::StopMessagingSystem() {
  messages_->Disable();
  refresh_timer_.Stop();
}

void AllianceManager::OnKickedOut() {
  if (!alliance_) return;
  Replace(nullptr);
  SendAllianceUpdated();
  UpdateAllianceData();
}

void AllianceManager::UpdatePlayerData() {
  if (!alliance_ || !current_member_) return;
  current_member_->Avatar = PlayerMetaUtils::GetCurrentAvatar(/*raw=*/true);
  current_member_->Name = PlayerMetaUtils::GetName(/*raw=*/true);
  current_member_->PlayerLevel = PlayerMetaUtils::GetLevel();
  SendAllianceUpdated();
}

void AllianceManager::HandleNewsWhenUpToDate() {
  TarvoClient::GetInstance()->CallPotentiallyPostponedAction(
      lifetime_.Bind([this] { HandleNews(); }));
}

void AllianceManager::HandleNews() {
  bool should_refresh = false;
  for (const Corvane::Tarvo::GuildMessage& message : std::exchange(news_, {})) {
    const std::string_view type = TarvoShared::View(message.Message->EventType);
    if (type == GuildNotificationType::CRATE_EVENT_ACTIVE) {
      PlayerMetaUtils::MarkAsSeen(Seeable::GUILD_CRATE_EVENT_ACTIVE, false);
      SendClientEvent(EventId::AllianceCrateEventBegan);
    } else if (type == GuildNotificationType::CRATE_READY) {
      PlayerMetaUtils::MarkAsSeen(Seeable::GUILD_CRATE_READY, false);
      SendClientEvent(EventId::AllianceCrateReady);
    } else if (type == GuildNotificationType::JOIN_REQUEST_ACCEPTED) {
      should_refresh = true;
    } else if (type == GuildNotificationType::EJECTED && alliance_ &&
               message.Message->GuildId == alliance_->Id) {
      OnKickedOut();
      should_refresh = true;
    }
  }
  if (should_refresh) UpdateAllianceData();
}

}  // namespace Vantor
