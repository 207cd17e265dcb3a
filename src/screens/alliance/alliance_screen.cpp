/*
 * Connects the alliance's events to the chat, the crate and the popup. Loading creates the two sub
 * screens and then registers the handlers; from then on, events refresh the parts that they
 * concern. Visibility starts and stops the crate and the chat, and sets how often notifications
 * are polled.
 */
#include "screens/alliance/alliance_screen.h"

#include "analytics/analytics.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "player_meta/alliance/alliance_msg_controller.h"
#include "player_model/context/game_constants.h"

namespace Vantor {

using BoxedMember = Boxed<AllianceManager::Member>;
using BoxedId = Boxed<std::string>;

void AllianceScreen::OnGameScreenLoaded() {
  AllianceElements& elements = GetElements();
  chat_ = std::make_unique<AllianceChatSubScreen>(elements, chat_template_, system_template_);
  chat_->LoadView();
  crate_ =
      std::make_unique<AllianceCrateProgressSubScreen>(elements, reward_template_, crate_popup_);
  crate_->LoadView();
  elements.GetInfoButton().OnClick = [this] { alliance_popup_->OpenMyAlliance(); };
  // Comes last because the handlers use chat_ and crate_, which are null until created above.
  RegisterEvents();
}

void AllianceScreen::RegisterEvents() {
  for (const EventId id : {EventId::AllianceUpdated, EventId::AllianceEdited,
                           EventId::AllianceMemberAccepted, EventId::AllianceMemberEjected}) {
    events_.OnClient(id, [this] { OnAllianceUpdated(); });
  }
  events_.OnClient(EventId::AllianceLeft, [this] { OnLeftAlliance(); });
  // These events carry the member concerned, so the popup updates that player instead of being set
  // up anew.
  for (const EventId id : {EventId::AllianceMemberPromoted, EventId::AllianceMemberDemoted}) {
    events_.OnClient(id, [this](const BoxedMember& member) {
      alliance_popup_->UpdateMember(TarvoShared::View(member.Value->PlayerId));
    });
  }
  events_.OnClient(EventId::AllianceChatAvatarClicked, [this](const BoxedId& id) {
    // The order matters: OpenMyAlliance shows the member list, which ShowPlayerView then replaces
    // with the player's page. The other way round, the list would win.
    alliance_popup_->OpenMyAlliance();
    alliance_popup_->ShowPlayerView(id.Value);
  });
  events_.OnClient(EventId::AllianceMessageSystemDisabled, [this] { chat_->Clear(); });
  events_.OnClient(EventId::AllianceMessageRemove,
                   [this](const BoxedId& id) { chat_->RemoveOutdatedMsg(id.Value); });
}

void AllianceScreen::OnAllianceUpdated() {
  // An update can also mean that the membership has ended, and then there is no alliance to
  // refresh from.
  if (!AllianceManager::Get().IsInAlliance()) return OnLeftAlliance();
  chat_->Refresh();
  // A hidden screen skips the crate, whose process was stopped on hiding. OnVisibilityChanged
  // refreshes it when the screen appears again.
  if (IsVisible()) crate_->Refresh();
  alliance_popup_->RefreshMyAlliance();
}

void AllianceScreen::OnLeftAlliance() {
  chat_->OnLeftAlliance();
  crate_->StopProcess();
}

// Runs on showing and on hiding; what one branch begins, such as the chat and the profiler
// capture, the other ends.
void AllianceScreen::OnVisibilityChanged() {
  using namespace TarvoShared;
  AllianceMsgController& messages = AllianceManager::Get().GetAllianceMsgController();
  // Polls at the fast rate while the player can see the chat, and at the normal rate otherwise.
  const int rate =
      ConstantUtils::Get(IsVisible() ? GameConstants::ALLIANCE_NOTIFICATION_POLL_TIMER_FAST
                                     : GameConstants::ALLIANCE_NOTIFICATION_POLL_TIMER);
  messages.GetNotificationController().SetRefreshRate(static_cast<float>(rate));
  if (IsVisible()) {
    GetElements().GetContainerElement().SetVisible(true);
    chat_->Show();
    crate_->Refresh();
    Analytics::EndRegionDelayed(ProfilerRegionId::AllianceLoad);
    Analytics::BeginCapture(ProfilerContextId::Alliance);
  } else {
    Analytics::EndCapture(ProfilerContextId::Alliance);
    Analytics::LogKpi(KpiId::FpsUiAllianceLogObject);
    chat_->Hide();
    crate_->StopProcess();
    SendClientEvent(EventId::AllianceScreenClosed);
    messages.UpdateChatTimeStamp();
  }
}

}  // namespace Vantor
