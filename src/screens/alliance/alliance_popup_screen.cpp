/*
 * Runs the alliance popup, whose views share one set of elements and are shown one at a time.
 * OpenMyAlliance, OpenAlliance and OpenForCreate prepare the data and the first view, then open
 * the popup. SetupForAlliance hands an alliance's record to the views and decides what the player
 * may do with it, while SetupView switches the visible content and records it in
 * current_view_type_. Later changes of the player's own alliance come in through RefreshMyAlliance
 * and UpdateMember, which do nothing while another alliance or the founding form is on screen.
 */
#include "screens/alliance/alliance_popup_screen.h"

#include "backend/args/guild_args.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "player_meta/alliance/guild_command_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/game_status.h"
#include "screens/alliance/alliance_widgets.h"
#include "screens/base/choice_popups.h"

namespace Vantor {

using TarvoShared::View;
namespace GameConstants = TarvoShared::GameConstants;

void AlliancePopupScreen::OnGameScreenLoaded() {
  AlliancesPopupElements& elements = GetElements();
  edit_view_ = std::make_unique<AlliancePopupEditCreateSubScreen>(
      elements,
      AlliancePopupEditCreateSubScreen::Actions{.ChooseIcon = [this] { ShowIconSelectionView(); },
                                                .Close = [this] { Close(); }});
  icon_select_view_ = std::make_unique<AlliancePopupIconSelectSubScreen>(
      elements, icon_template_, [this](const std::string& icon) {
        // The form gets the new icon before it is shown again. The current view tells which form
        // asked: IconSelect leads back to Edit, IconSelectCreate to Create.
        edit_view_->UpdateIcon(icon);
        SetupView(current_view_type_ == SubViewType::IconSelect ? SubViewType::Edit
                                                                : SubViewType::Create);
      });
  info_view_ =
      std::make_unique<AlliancePopupInfoSubScreen>(elements, description_template_, stat_template_);
  members_view_ = std::make_unique<AlliancePopupMemberListSubScreen>(
      elements, member_template_, [this](const std::string& id) { ShowPlayerView(id); });
  player_view_ = std::make_unique<AlliancePopupPlayerSubScreen>(elements, stat_template_);
  for (ScreenSubView<AlliancesPopupElements>* view :
       std::initializer_list<ScreenSubView<AlliancesPopupElements>*>{
           edit_view_.get(), icon_select_view_.get(), info_view_.get(), members_view_.get(),
           player_view_.get()}) {
    view->LoadView();
  }
  SetUpButton(elements.GetActionTemplate(), GetText(StringId::ALLIANCE_LEAVE),
              [this] { OnLeaveButtonClicked(); });
  // The view passed to AddRadioButton is the tab's value, which the group hands to OnTabClicked.
  // The buttons therefore need no click handler of their own.
  const auto set_up_tab = [this](ITemplate<BtnTemplateTabSideElements> tab, std::string_view text,
                                 SubViewType view) {
    tabs_.AddRadioButton(SetUpButton(tab, text, {}), view);
  };
  // The label stays empty here because it contains the member count, which SetupForAlliance fills
  // in.
  set_up_tab(elements.GetSideTab1Template(), "", SubViewType::Members);
  set_up_tab(elements.GetSideTab2Template(), GetText(StringId::ALLIANCE_INFO_TAB),
             SubViewType::Info);
  set_up_tab(elements.GetSideTab3Template(), GetText(StringId::ALLIANCE_EDIT_TAB),
             SubViewType::Edit);
}

// Depends on the current view, so the openers call SetupView before Open.
int AlliancePopupScreen::GetPopupSize() const {
  const bool is_new = current_view_type_ == SubViewType::Create ||
                      current_view_type_ == SubViewType::IconSelectCreate;
  return is_new ? PopupScreenConstants::ANIM_VALUE_SIZE_UPGRADE_TALL
                : PopupScreenConstants::ANIM_VALUE_SIZE_EXTRA_LARGE;
}

void AlliancePopupScreen::OpenMyAlliance() {
  if (!AllianceManager::Get().IsInAlliance()) return;
  SetupForAlliance(AllianceManager::Get().GetAllianceData(), true);
  SetupView(SubViewType::Members);
  Open(ScreenMode::Popup);
}

// The popup opens when the reply arrives, which may be after it was destroyed, hence the check of
// `self`. The id is copied because the caller's view need not live that long. A failed status and
// a reply without a record are handled alike, and that event is sent even if the popup is gone.
void AlliancePopupScreen::OpenAlliance(std::string_view alliance_id) {
  GuildCommandUtils::SendGetPublicGuildCommand(
      alliance_id,
      [self = Ref(this), id = std::string(alliance_id)](Corvane::Tarvo::CommandCallResult& reply) {
        const bool is_ok = reply.GetStatus() == static_cast<int>(TarvoShared::GameStatus::Ok);
        const auto alliance = is_ok ? reply.Consume<TarvoShared::GuildResult>() : nullptr;
        if (!alliance) {
          SendClientEvent(EventId::AllianceInvalidToOpen, Boxed(id));
        } else if (self) {
          self->SetupForAlliance(alliance, false);
          self->SetupView(SubViewType::Members);
          self->Open(ScreenMode::Popup);
        }
      });
}

void AlliancePopupScreen::OpenForCreate() {
  // Makes ShowsMyAlliance false, so that updates can't replace the form's title or switch its
  // view.
  is_my_alliance_ = false;
  GetElements().GetActionTemplate().SetVisible(false);
  edit_view_->Show(/*should_create=*/true);
  SetupView(SubViewType::Create);
  SetPopupTitle(GetText(StringId::ALLIANCE_CREATE_TITLE));
  Open(ScreenMode::Popup);
}

// Leaves the current view in place, unless SetupForAlliance finds that it can't stay.
void AlliancePopupScreen::RefreshMyAlliance() {
  if (ShowsMyAlliance() && AllianceManager::Get().IsInAlliance()) {
    SetupForAlliance(AllianceManager::Get().GetAllianceData(), true);
  }
}

// A change of rank affects the member list and perhaps the player page, so the rest of the popup
// is not set up again.
void AlliancePopupScreen::UpdateMember(std::string_view player_id) {
  if (!ShowsMyAlliance() || !AllianceManager::Get().IsInAlliance()) return;
  members_view_->Refresh(*AllianceManager::Get().GetAllianceData());
  player_view_->OnPlayerUpdated(player_id);
}

void AlliancePopupScreen::ShowPlayerView(const std::string& player_id) {
  player_view_->OnPlayerSelected(player_id);
  SetupView(SubViewType::Player, /*back=*/SubViewType::Members);
}

void AlliancePopupScreen::ShowIconSelectionView() {
  // Kept in a local variable because SetupView overwrites current_view_type_. Coming from Edit,
  // the picker opens as IconSelect with a way back to Edit; coming from Create, as
  // IconSelectCreate with a way back to Create.
  const SubViewType form = current_view_type_;
  icon_select_view_->Show(edit_view_->GetIcon());
  SetupView(form == SubViewType::Edit ? SubViewType::IconSelect : SubViewType::IconSelectCreate,
            /*back=*/form);
}

// Needs a record that isn't null. Changes the view just when the current one is no longer allowed,
// so callers that open the popup choose the view themselves afterwards.
void AlliancePopupScreen::SetupForAlliance(const AllianceManager::Record& alliance,
                                           bool is_my_alliance) {
  is_my_alliance_ = is_my_alliance;
  const std::string_view icon = View(alliance->Icon);
  SetPopupTitleAndIcon(View(alliance->Name), AllianceWidgets::GetFlag(icon));
  GetElements().GetActionTemplate().SetVisible(is_my_alliance);
  GetElements().GetSideTab1Template().GetInstance().GetBtnLabel().SetText(
      GetText(StringId::ALLIANCE_MEMBERS_TAB, View(alliance->Members).size(),
              TarvoShared::ConstantUtils::Get(GameConstants::ALLIANCE_MAX_SIZE)));
  members_view_->Refresh(*alliance);
  info_view_->Refresh(*alliance);
  // Has to come before the HasPlayer check below, which would otherwise judge by the previous
  // member list.
  player_view_->UpdateAlliance(alliance);
  // The rank counts for the player's own alliance alone; in a foreign one the current member isn't
  // even looked up.
  const bool can_edit =
      is_my_alliance && AllianceUtils::CanMemberEditInfo(AllianceManager::Get().GetCurrentMember());
  GetElements().GetSideTab3Template().SetVisible(can_edit);
  // The player may have been demoted meanwhile, or the member on the page may have left.
  using enum SubViewType;
  const bool is_form = current_view_type_ == Edit || current_view_type_ == IconSelect;
  // For example, a player who is choosing an icon for his alliance when he is demoted lands on the
  // member list, since IconSelect counts as part of the edit form.
  if ((is_form && !can_edit) || (current_view_type_ == Player && !player_view_->HasPlayer())) {
    SetupView(Members);
  }
}

void AlliancePopupScreen::OnTabClicked(SubViewType view) {
  if (view == SubViewType::Edit) edit_view_->Show(/*should_create=*/false);
  SetupView(view);
}

// Makes the content of `view` visible and hides that of the others. The side tabs disappear on the
// forms for founding, on the icon pickers and on the player page, which are left by other means.
void AlliancePopupScreen::SetupView(SubViewType view, SubViewType back) {
  using enum SubViewType;
  AlliancesPopupElements& elements = GetElements();
  elements.GetContentEditElement().SetVisible(view == Create || view == Edit);
  elements.GetContentStatsElement().SetVisible(view == Info);
  elements.GetContentMembersElement().SetVisible(view == Members);
  elements.GetContentPlayerElement().SetVisible(view == Player);
  elements.GetContentChooseIconElement().SetVisible(view == IconSelectCreate || view == IconSelect);
  elements.GetSideTabElement().SetVisible(view == Edit || view == Info || view == Members);
  tabs_.ToggleButton(view);
  if (view != Create && view != Edit) edit_view_->Hide();
  // The handler calls SetupView without a second argument, so the view it returns to has no back
  // button. From Player, one step back shows Members and ends there.
  UpdateBackButton(back == Count ? std::function<void()>() : [this, back] { SetupView(back); });
  current_view_type_ = view;
}

void AlliancePopupScreen::OnLeaveButtonClicked() {
  question_ = OwnedScreen<IScreen>(YesNoPopupScreen::ShowYesNoPopup(
      GetText(StringId::ALLIANCE_LEAVE_TITLE), GetText(StringId::ALLIANCE_LEAVE_MSG),
      [](bool is_yes) {
        // Checked again after the answer, since the player may have lost his membership while the
        // question was open.
        if (is_yes && AllianceManager::Get().IsInAlliance()) {
          AllianceManager::Get().LeaveAlliance();
        }
      },
      YesNoPopupScreen::Harmless::No));
}

}  // namespace Vantor
