#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "backend/client/command.h"
#include "backend/records/server_messages.h"
#include "core/host/timers.h"
#include "game/event_observers.h"
#include "platform/system/lifetime.h"
#include "platform/system/subscription.h"
#include "player_meta/alliance_utils.h"

namespace Vantor {

class AllianceMsgController;

/// The fields of the form for founding or editing an alliance.
struct AllianceInfo {
  std::string Name;
  std::string Description;
  TarvoShared::AllianceEnrollmentType Type = TarvoShared::AllianceEnrollmentType::Open;
  int32_t MinPlayerLevel = 0;
  std::string Icon;
};

/// The client's data of the player's alliance, and actions about alliances. Events about changes
/// are sent after the data were updated. Most refusals are shown to the player. Actions that the
/// player's rank forbids send no command.
///
/// Replies can replace the records at any time, so store ids instead of records.
class AllianceManager {
 public:
  using Record = std::shared_ptr<TarvoShared::GuildResult>;
  using Member = std::shared_ptr<TarvoShared::GuildMemberResult>;
  using CrateCallback = std::function<void(const TarvoShared::GuildCrateCollectResult&)>;

  /// The running game's instance.
  static AllianceManager& Get();

  AllianceManager();
  AllianceManager(const AllianceManager&) = delete;
  AllianceManager& operator=(const AllianceManager&) = delete;
  ~AllianceManager();

  /// Null without an alliance.
  const Record& GetAllianceData() const { return alliance_; }
  bool IsInAlliance() const { return alliance_ != nullptr; }
  /// The player's own record in the alliance; null without an alliance.
  const Member& GetCurrentMember() const { return current_member_; }
  Member FindMember(std::string_view player_id) const {
    return AllianceUtils::GetMemberFromAlliance(alliance_, player_id);
  }
  AllianceMsgController& GetAllianceMsgController() { return *messages_; }

  // Reloading the alliance sends `AllianceUpdated`, unless the player leaves before the reply.

  void UpdateAllianceData();
  /// Reloads the alliance if it was last fetched before `time`, in milliseconds since 1970.
  void UpdateAllianceData(int64_t time);
  void UpdateAllianceDataBlocking();
  /// Skips the next `UpdateAllianceData`, since the start-up is already fetching the alliance.
  void SetFromStartupTask() { last_update_was_startup_task_ = true; }
  /// Called when the backend reports that the player is no longer a member.
  void OnKickedOut();

  /// `on_too_expensive`: called if only the money is lacking; if empty, an error is logged.
  void CreateAlliance(const AllianceInfo& info, std::function<void()> on_too_expensive = {});
  void EditAlliance(const AllianceInfo& info);
  void LeaveAlliance();
  void JoinAlliance(std::string_view alliance_id);
  /// Sends `AllianceMemberRejected` if the backend refuses.
  void RequestJoinAlliance(std::string_view alliance_id);
  /// False after a request, even if an officer has rejected it. True again after the next login,
  /// after joining an alliance, or if the backend refused the request.
  bool CanRequestToJoin(std::string_view alliance_id) const;

  void PromoteMember(const Member& member);
  void DemoteMember(const Member& member);
  void EjectMember(const Member& member);
  // After a success, these send `AllianceMessageRemove` with `notification_id`. `AcceptRequest`
  // does so after a refusal, too, unless the alliance is full.
  void AcceptRequest(std::string_view player_id, std::string_view notification_id);
  void RejectRequest(std::string_view player_id, std::string_view notification_id);
  /// `on_crate_collected` is called unless the backend refuses.
  void CollectCrate(CrateCallback on_crate_collected);

  // Start and stop the chat and the regular reloads, when the home is entered and left.
  void StartMessagingSystem();
  void StopMessagingSystem();

 private:
  using Reply = Corvane::Tarvo::CommandCallResult;
  enum class AllianceCommandType {
    Accept,
    CollectCrate,
    Create,
    Demote,
    Edit,
    Eject,
    Join,
    Promote,
    Reject,
    Request,
    Update
  };

  /// True if the command was refused. Then may show or log the reason, and reload the alliance if
  /// the client's data was outdated. `alliance_id`: the alliance that the command was about.
  bool CheckForErrors(const Reply& reply, AllianceCommandType type,
                      std::string_view alliance_id = {});
  /// A callback that checks the reply with `CheckForErrors`, and calls `act` after a success.
  Corvane::Tarvo::CommandCallback OnSuccess(AllianceCommandType type, std::string alliance_id,
                                            std::function<void(Reply&)> act);
  Corvane::Tarvo::CommandCallback OnSuccess(AllianceCommandType type,
                                            std::function<void(Reply&)> act) {
    return OnSuccess(type, {}, std::move(act));
  }
  /// Like `OnSuccess`, but `act` gets the member `member_id`. Reloads the alliance if that member
  /// is unknown.
  Corvane::Tarvo::CommandCallback OnMemberChanged(AllianceCommandType type,
                                                  const std::string& member_id,
                                                  std::function<void(const Member&)> act);

  void Fetch(bool is_blocking);
  void Replace(const Record& alliance);
  void SendAllianceUpdated() const;
  void StartRefreshAllianceTimer();
  void UpdatePlayerData();
  void ObserveUnlock();
  void HandleNewsWhenUpToDate();
  void HandleNews();

  const std::unique_ptr<AllianceMsgController> messages_;
  Record alliance_;
  Member current_member_;
  std::vector<std::string> requested_alliance_ids_;
  bool can_fetch_alliance_ = true;
  bool last_update_was_startup_task_ = false;
  int64_t last_fetch_time_ = 0;
  /// Counts how often the player has left, to ignore replies that would restore the old alliance.
  int departures_ = 0;
  TrueTimer refresh_timer_;
  /// Messages from the backend. They wait until the reply that contained them has changed the
  /// account.
  std::vector<Corvane::Tarvo::GuildMessage> news_;
  TrueTimer news_timer_;
  EventObservers events_;
  EventObservers unlock_events_;
  Subscription server_messages_;
  Lifetime lifetime_;
};

}  // namespace Vantor
