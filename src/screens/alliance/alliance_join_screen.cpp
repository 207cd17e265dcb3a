#include "screens/alliance/alliance_join_screen.h"

#include <vector>

#include "analytics/analytics.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "platform/text/text.h"
#include "player_meta/alliance/guild_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/game_status.h"
#include "screens/alliance/alliance_widgets.h"
#include "screens/base/flyover_text_screen.h"
#include "ui/widgets/fill_list.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::View;
using TarvoShared::ConstantUtils::Get;
namespace GameConstants = TarvoShared::GameConstants;

void AllianceJoinScreen::OnGameScreenLoaded() {
  AllianceJoinElements& elements = GetElements();
  elements.GetAllianceNameJoinLabel().SetText(GetText(StringId::ALLIANCE_FEATURED_TITLE));
  SetUpButton(elements.GetButtonCreateTemplate(), GetText(StringId::ALLIANCE_CREATE),
              [this] { alliance_popup_->OpenForCreate(); });
  elements.GetInputDefaultLabel().SetText(GetText(StringId::ALLIANCE_SEARCH_PLACEHOLDER_TEXT));
  IInputField& search = elements.GetInputPanelInputField();
  search.OnValidateInput = UIUtils::OnValidateTextInputField;
  search.OnEndEdit = [this](const std::string& text) { OnEndEditSearch(text); };
  elements.GetInputStateButton().OnClick = [this] { OnSearchOrCancelClicked(); };
  ShowCrateAdvertisement();

  events_.OnClient(EventId::AllianceCreated, [this] { alliance_popup_->Close(); });
  events_.OnClient(EventId::AllianceInvalidToOpen,
                   [this](const Boxed<std::string>& id) { HideResult(id.Value); });
}

void AllianceJoinScreen::ShowCrateAdvertisement() {
  auto& side = GetElements().GetCrateAdvertisementTemplate().GetInstance();
  side.GetTemplateAllianceSideProgButton().SetVisible(false);
  side.GetTemplateAllianceSideReadyElement().SetVisible(false);
  side.GetTemplateAllianceSideAdElement().SetVisible(true);
  side.GetCrateTimerLabel().SetVisible(false);
  side.GetAdViewRewardsTemplate().SetVisible(false);
  side.GetRootTemplateAllianceSideAdHeaderCrateTitleLabel().SetText(
      GetText(StringId::ALLIANCE_CRATE_AD_TITLE));
}

void AllianceJoinScreen::OnVisibilityChanged() {
  if (!IsVisible()) {
    Analytics::EndCapture(ProfilerContextId::AllianceJoin);
    Analytics::LogKpi(KpiId::FpsUiAllianceJoinLogObject);
    SendClientEvent(EventId::AllianceScreenClosed);
    return;
  }
  GetElements().GetContainerJoinElement().SetVisible(true);
  if (previous_search_.empty()) ShowFeatured();
  const bool can_create =
      PlayerMetaUtils::GetLevel() >= Get(GameConstants::ALLIANCE_CREATE_MINIMUM_LEVEL);
  auto& create = GetElements().GetButtonCreateTemplate().GetInstance();
  create.GetSecondaryButton().SetEnabled(can_create);
  create.GetLockElement().SetVisible(!can_create);
  Analytics::EndRegionDelayed(ProfilerRegionId::AllianceJoinLoad);
  Analytics::BeginCapture(ProfilerContextId::AllianceJoin);
}

void AllianceJoinScreen::ShowFeatured() {
  if (AllianceManager::Get().IsInAlliance()) return;
  GuildCommandUtils::SendListOpenGuildCommand(
      [self = Ref(this)](Corvane::Tarvo::CommandCallResult& reply) {
        if (self && self->previous_search_.empty()) self->OnListReceived(reply);
      });
}

void AllianceJoinScreen::OnEndEditSearch(const std::string& text) {
  constexpr size_t kMinLength = 3;
  const std::string search(Text::Trim(text));
  GetElements().GetInputPanelInputField().SetText(search);
  if (search == previous_search_) return;
  if (search.empty()) return EndSearch();
  if (Text::Utf16Length(search) < kMinLength) {
    return FlyoverTextScreen::ShowMessage(GetText(StringId::ALLIANCE_SEARCH_TOO_SHORT));
  }
  previous_search_ = search;
  UIUtils::SetSprite("IconCancel", GetElements().GetInputStateImage());
  // As tags are shown.
  const std::string_view term = std::string_view(search).substr(search[0] == '#' ? 1 : 0);
  GuildCommandUtils::SendSearchByNameOrTagCommand(
      term, [self = Ref(this), search](Corvane::Tarvo::CommandCallResult& reply) {
        if (self && self->previous_search_ == search) self->OnListReceived(reply);
      });
}

void AllianceJoinScreen::OnSearchOrCancelClicked() {
  if (previous_search_.empty()) return GetElements().GetInputPanelInputField().Activate();
  GetElements().GetInputPanelInputField().SetText("");
  EndSearch();
}

void AllianceJoinScreen::EndSearch() {
  previous_search_.clear();
  UIUtils::SetSprite("IconSearch", GetElements().GetInputStateImage());
  ShowFeatured();
}

void AllianceJoinScreen::OnListReceived(Corvane::Tarvo::CommandCallResult& reply) {
  if (reply.GetStatus() != static_cast<int>(TarvoShared::GameStatus::Ok)) return;
  const auto result = reply.Consume<TarvoShared::GuildSearchResult>();
  if (!result) return;
  const auto given = View(result->GuildIndexResults);
  std::vector alliances(given.begin(), given.end());
  std::erase(alliances, nullptr);
  FillList(GetElements().GetVlgAllianceListListBox(), item_template_, alliances,
           [this](Row& row, const auto& alliance) { AddResult(row, *alliance); });
  if (alliances.empty() && !previous_search_.empty()) {
    FlyoverTextScreen::ShowMessage(GetText(StringId::ALLIANCE_ERROR_NOT_FOUND));
  }
}

void AllianceJoinScreen::AddResult(Row& row, const TarvoShared::GuildIndexResult& alliance) {
  const std::string id(View(alliance.GuildId));
  row.GetRootElement().SetVisible(true);
  row.Tag = id;
  row.GetAllianceNameLabel().SetText(View(alliance.Name));
  row.GetCapacityLabel().SetText(
      Format("{0}/{1}", alliance.Members, Get(GameConstants::ALLIANCE_MAX_SIZE)));
  AllianceWidgets::ShowFlag(View(alliance.Icon), row.GetAllianceAvatarImage());
  row.GetArenaMedalsTemplate().SetVisible(false);
  row.GetTemplateAllianceStatItemButton().OnClick = [this, id] {
    alliance_popup_->OpenAlliance(id);
  };
  ShowAction(row, alliance);
}

void AllianceJoinScreen::ShowAction(Row& row, const TarvoShared::GuildIndexResult& alliance) {
  const std::string id(View(alliance.GuildId));
  row.GetStatusLabel().SetVisible(false);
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
                  ShowStatus(row, StringId::ALLIANCE_LIST_OPTION_REQUESTED);
                  AllianceManager::Get().RequestJoinAlliance(id);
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

void AllianceJoinScreen::HideResult(const std::string& alliance_id) {
  IListBox& list = GetElements().GetVlgAllianceListListBox();
  for (int i = 0; i < list.GetItemCount(); i++) {
    Row& row = *list.GetItem<Row>(i);
    if (std::any_cast<const std::string&>(row.Tag) == alliance_id) {
      return row.GetRootElement().SetVisible(false);
    }
  }
}

}  // namespace Vantor
