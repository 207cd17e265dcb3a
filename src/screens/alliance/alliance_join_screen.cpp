/*
 * Lists alliances to join and keeps the list current by polling while the screen is visible.
 * `RequestList` asks for open alliances or, if `search_` isn't empty, for matches; the reply
 * schedules the next request and passes its results through `OnListReceived` and `ShowList` to the
 * rows. Each row keeps its alliance in `Tag`, from which its button or status can be redrawn
 * without a new request. Replies and redraws may come late, so they are checked against the
 * current search and held back while the player is pressing.
 */
#include "screens/alliance/alliance_join_screen.h"

#include <vector>

#include "analytics/analytics.h"
#include "camera_input/input_manager.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "platform/scenes/application.h"
#include "platform/text/text.h"
#include "player_meta/alliance/guild_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/game_status.h"
#include "player_model/rules/crate_weeks.h"
#include "player_model/rules/date_time_utils.h"
#include "screens/alliance/alliance_widgets.h"
#include "screens/base/flyover_text_screen.h"
#include "ui/widgets/fill_list.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::View;
using TarvoShared::ConstantUtils::Get;
namespace GameConstants = TarvoShared::GameConstants;

namespace {

/// Removes the # that the game shows before alliances' numbers; the backend doesn't store it.
std::string_view GetTerm(std::string_view search) {
  // Removes a single #, so "#123" gives "123". The result points into `search`, which must outlive
  // it.
  return search.substr(search.starts_with('#') ? 1 : 0);
}

}  // namespace

void AllianceJoinScreen::OnGameScreenLoaded() {
  AllianceJoinElements& elements = GetElements();
  elements.GetAllianceNameJoinLabel().SetText(GetText(StringId::ALLIANCE_FEATURED_TITLE));
  SetUpButton(elements.GetButtonCreateTemplate(), GetText(StringId::ALLIANCE_CREATE),
              [this] { alliance_popup_->OpenForCreate(); });
  elements.GetInputDefaultLabel().SetText(GetText(StringId::ALLIANCE_SEARCH_PLACEHOLDER_TEXT));
  IInputField& search = elements.GetInputPanelInputField();
  search.OnValidateInput = UIUtils::OnValidateTextInputField;
  search.OnEndEdit = [this](const std::string& text) { OnEndEditSearch(text); };
  // Press and click are handled apart: the press decides whether the click may cancel a search.
  elements.GetInputStateButton().OnPress = [this] { OnSearchOrCancelPressed(); };
  elements.GetInputStateButton().OnClick = [this] { OnSearchOrCancelClicked(); };
  ShowCrateAdvertisement();

  // Redraws each row from its stored alliance, because a rejection can change whether the player
  // may apply.
  events_.OnClient(EventId::AllianceMemberRejected, [this] {
    IListBox& list = GetElements().GetVlgAllianceListListBox();
    for (int i = 0; i < list.GetItemCount(); i++) ShowAction(*list.GetItem<Row>(i));
  });
  events_.OnClient(EventId::AllianceInvalidToOpen, [this](const Boxed<std::string>& id) {
    // The row is only hidden, not removed, so the list keeps its item count. `AddResult` makes it
    // visible again when it is filled anew.
    if (Row* row = FindRow(id.Value)) row->GetRootElement().SetVisible(false);
  });
}

void AllianceJoinScreen::ShowCrateAdvertisement() {
  auto& side = GetElements().GetCrateAdvertisementTemplate().GetInstance();
  side.GetTemplateAllianceSideProgButton().SetVisible(false);
  side.GetTemplateAllianceSideReadyElement().SetVisible(false);
  side.GetTemplateAllianceSideAdElement().SetVisible(true);
  side.GetAdViewRewardsTemplate().SetVisible(false);
  side.GetRootTemplateAllianceSideAdHeaderCrateTitleLabel().SetText(
      GetText(StringId::ALLIANCE_CRATE_AD_TITLE));
}

void AllianceJoinScreen::OnVisibilityChanged() {
  // Stopping the timer ends the polling. A reply still under way doesn't restart it, since
  // `WaitToRequestList` checks the visibility too.
  if (!IsVisible()) {
    Analytics::EndCapture(ProfilerContextId::AllianceJoin);
    Analytics::LogKpi(KpiId::FpsUiAllianceJoinLogObject);
    SendClientEvent(EventId::AllianceScreenClosed);
    return refresh_timer_.Stop();
  }
  GetElements().GetContainerJoinElement().SetVisible(true);
  // Also repeats a search, since any reply may say that an alliance has accepted the player.
  RequestList();
  const int level = Get(GameConstants::ALLIANCE_CREATE_MINIMUM_LEVEL);
  const bool can_create = PlayerMetaUtils::GetLevel() >= level;
  auto& create = GetElements().GetButtonCreateTemplate().GetInstance();
  create.GetBtnLabel().SetText(
      can_create ? GetText(StringId::ALLIANCE_CREATE)
                 : Format("{0}\n{1}", GetText(StringId::ALLIANCE_CREATE),
                          GetText(StringId::ALLIANCE_MIN_PLAYER_LEVEL_REQ, level)));
  create.GetSecondaryButton().SetEnabled(can_create);
  create.GetLockElement().SetVisible(!can_create);
  Analytics::EndRegionDelayed(ProfilerRegionId::AllianceJoinLoad);
  Analytics::BeginCapture(ProfilerContextId::AllianceJoin);
}

void AllianceJoinScreen::RequestList(bool is_new_search) {
  // A request replaces whatever was planned: the next poll, and a list still waiting for the
  // finger to lift, which would otherwise appear after the new search has begun.
  refresh_timer_.Stop();
  list_timer_.Stop();
  const int64_t now = PlayerMetaUtils::GetTime();
  const int left =
      TarvoShared::DateTimeUtils::GetDurationInSeconds(now, TarvoShared::GetCrateWeek(now).End);
  // The time left is only updated here, so it moves on with each request rather than each second.
  GetElements().GetCrateAdvertisementTemplate().GetInstance().GetCrateTimerLabel().SetText(
      GetText(StringId::ALLIANCE_CRATE_NEW_IN, StringFormatUtils::FormatTimeLeft(left)));
  // With both timers stopped and no request sent, this also ends the polling once the player has
  // joined.
  if (AllianceManager::Get().IsInAlliance()) return;
  // Keeps a copy of the search text to recognize a reply that belongs to an earlier search.
  auto on_reply = [self = Ref(this), search = search_,
                   is_new_search](Corvane::Tarvo::CommandCallResult& reply) {
    if (!self) return;
    // Comes before the comparison, so that an outdated or failed reply still keeps the polling
    // alive.
    self->WaitToRequestList();
    // If the player searches for "gulls" and cancels before the reply, `search_` is empty again
    // and the results are dropped.
    if (self->search_ == search) self->OnListReceived(reply, is_new_search);
  };
  if (search_.empty()) return GuildCommandUtils::SendListOpenGuildCommand(std::move(on_reply));
  GuildCommandUtils::SendSearchByNameOrTagCommand(GetTerm(search_), std::move(on_reply));
}

void AllianceJoinScreen::WaitToRequestList() {
  if (!IsVisible()) return;
  refresh_timer_.Start(static_cast<float>(Get(GameConstants::ALLIANCE_NOTIFICATION_POLL_TIMER)),
                       [this] { RequestList(); });
}

void AllianceJoinScreen::OnEndEditSearch(const std::string& text) {
  constexpr size_t kMinLength = 3;
  const std::string search(Text::Trim(text));
  const std::string_view term = GetTerm(search);
  // Numbers may be shorter than the minimum: "#7" and "7" are searched, while "ab" is refused.
  const bool is_number = !term.empty() && term.find_first_not_of("0123456789") == term.npos;
  GetElements().GetInputPanelInputField().SetText(search);
  // Ending an edit without a change sends nothing. This also covers an empty field while no search
  // is shown.
  if (search == search_) return;
  if (search.empty()) return EndSearch();
  // A refused text stays in the field, but `search_` and the list remain those of the search
  // before.
  if (!is_number && Text::Utf16Length(search) < kMinLength) {
    return FlyoverTextScreen::ShowMessage(GetText(StringId::ALLIANCE_SEARCH_TOO_SHORT));
  }
  // Only the step from no search to a search is recorded, because only then does the button change
  // from search to cancel under the finger.
  if (search_.empty()) first_search_frame_ = Application::GetFrameCount();
  search_ = search;
  UIUtils::SetSprite("IconCancel", GetElements().GetInputStateImage());
  RequestList(true);
}

void AllianceJoinScreen::OnSearchOrCancelPressed() {
  // A press that has ended the edit, and so started the search, isn't meant to cancel the search.
  is_cancel_pressed_ = !search_.empty() && first_search_frame_ != Application::GetFrameCount();
}

void AllianceJoinScreen::OnSearchOrCancelClicked() {
  if (search_.empty()) return GetElements().GetInputPanelInputField().Activate();
  // Without this, the click that ends the edit would cancel the search it has just started.
  if (!is_cancel_pressed_) return;
  GetElements().GetInputPanelInputField().SetText("");
  EndSearch();
}

// Leaves the input field to the callers, which have already emptied it. `search_` must be cleared
// before `RequestList`, which chooses its command by it.
void AllianceJoinScreen::EndSearch() {
  search_.clear();
  UIUtils::SetSprite("IconSearch", GetElements().GetInputStateImage());
  RequestList();
}

void AllianceJoinScreen::OnListReceived(Corvane::Tarvo::CommandCallResult& reply,
                                        bool is_new_search) {
  // After a failure or an unreadable reply the old list stays, and the poll already scheduled
  // tries again.
  if (reply.GetStatus() != static_cast<int>(TarvoShared::GameStatus::Ok)) return;
  const auto result = reply.Consume<TarvoShared::GuildSearchResult>();
  if (!result) return;
  const auto given = View(result->GuildIndexResults);
  std::vector alliances(given.begin(), given.end());
  // `AddResult` and the rows' later redraws dereference these pointers without a check.
  std::erase(alliances, nullptr);
  ShowList(alliances, is_new_search);
}

void AllianceJoinScreen::ShowList(const std::vector<Result>& alliances, bool is_new_search) {
  // Rows must not change between a press and its click. The press may have started this search.
  if (Service::GetUserInput().IsPressed()) {
    // Tries again through the timer until the press is over. The lambda copies the list, since the
    // reply it came from won't last that long.
    return list_timer_.Start(0, [=, this] { ShowList(alliances, is_new_search); });
  }
  FillList(GetElements().GetVlgAllianceListListBox(), item_template_, alliances,
           [this](Row& row, const auto& alliance) { AddResult(row, alliance); });
  // Only a search just entered reports that nothing was found. Later polls of the same search
  // would otherwise repeat the message each time.
  if (alliances.empty() && is_new_search) {
    FlyoverTextScreen::ShowMessage(GetText(StringId::ALLIANCE_ERROR_NOT_FOUND));
  }
}

void AllianceJoinScreen::AddResult(Row& row, const Result& alliance) {
  row.GetRootElement().SetVisible(true);
  // Shares ownership of the alliance with the row. It has to be set before `ShowAction`, and
  // `FindRow` reads it as well.
  row.Tag = alliance;
  row.GetAllianceNameLabel().SetText(View(alliance->Name));
  row.GetCapacityLabel().SetText(
      Format("{0}/{1}", alliance->Members, Get(GameConstants::ALLIANCE_MAX_SIZE)));
  AllianceWidgets::ShowFlag(View(alliance->Icon), row.GetAllianceAvatarImage());
  row.GetArenaMedalsTemplate().SetVisible(false);
  // Copies the id into a string, as `View` only refers to the alliance's own text.
  row.GetTemplateAllianceStatItemButton().OnClick =
      [this, id = std::string(View(alliance->GuildId))] { alliance_popup_->OpenAlliance(id); };
  ShowAction(row);
}

void AllianceJoinScreen::ShowAction(Row& row) {
  // The cast throws if `Tag` holds no alliance, so a row must have gone through `AddResult` first.
  const TarvoShared::GuildIndexResult& alliance = *std::any_cast<const Result&>(row.Tag);
  const std::string id(View(alliance.GuildId));
  row.GetStatusLabel().SetVisible(false);
  // The order decides: a full alliance shows as full even if it is open, and a locked one as
  // closed. Only an alliance that is neither full, locked nor open needs an application.
  if (alliance.Members >= Get(GameConstants::ALLIANCE_MAX_SIZE)) {
    ShowStatus(row, StringId::ALLIANCE_FULL);
  } else if (alliance.LockedEnrollment) {
    ShowStatus(row, StringId::ALLIANCE_LIST_OPTION_CLOSED);
  } else if (alliance.OpenEnrollment) {
    SetUpButton(row.GetButtonRequestTemplate(), GetText(StringId::ALLIANCE_LIST_OPTION_JOIN),
                [id] { AllianceManager::Get().JoinAlliance(id); });
  } else if (AllianceManager::Get().CanRequestToJoin(id)) {
    SetUpButton(row.GetButtonRequestTemplate(), GetText(StringId::ALLIANCE_LIST_OPTION_REQUEST),
                [&row, id] {
                  AllianceManager::Get().RequestJoinAlliance(id);
                  // Redraws the row at once, so that the button gives way to the status as soon as
                  // `CanRequestToJoin` refuses a second application.
                  ShowAction(row);
                });
  } else {
    ShowStatus(row, StringId::ALLIANCE_LIST_OPTION_REQUESTED);
  }
}

void AllianceJoinScreen::ShowStatus(Row& row, std::string_view text_id) {
  row.GetButtonRequestTemplate().SetVisible(false);
  row.GetStatusLabel().SetVisible(true);
  row.GetStatusLabel().SetText(GetText(text_id));
}

// Searches the rows one by one, hidden ones included. Use the result at once, since the next list
// may give the row another alliance.
AllianceJoinScreen::Row* AllianceJoinScreen::FindRow(std::string_view alliance_id) const {
  IListBox& list = GetElements().GetVlgAllianceListListBox();
  for (int i = 0; i < list.GetItemCount(); i++) {
    Row* row = list.GetItem<Row>(i);
    if (View(std::any_cast<const Result&>(row->Tag)->GuildId) == alliance_id) return row;
  }
  return nullptr;
}

}  // namespace Vantor
