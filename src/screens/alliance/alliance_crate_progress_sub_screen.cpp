/*
 * Switches the side panel between three states: progress during the event, a crate ready to
 * collect, and waiting for the next one. `Refresh` derives `tier_` and `is_in_event_` from the
 * alliance and the member, then shows the matching state; the other methods and the info button
 * read those two fields. Each state starts a countdown on the one shared timer, which keeps itself
 * going until it is stopped or the alliance is gone. Collecting a crate is answered through a
 * callback that announces the loot and refreshes the panel.
 */
#include "screens/alliance/alliance_crate_progress_sub_screen.h"

#include <algorithm>
#include <limits>

#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "game/game_service.h"
#include "game/payloads/menu_payloads.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/date_time_utils.h"
#include "screens/alliance/alliance_widgets.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::GuildResult;

// The base class gets `elements` first, since `GetSide` needs them to find the template for
// `meter_`. `reward_template` is kept as a reference, so it has to outlive this object.
AllianceCrateProgressSubScreen::AllianceCrateProgressSubScreen(
    AllianceElements& elements,
    const TemplateLoader<TemplateRewardStackedElements>& reward_template,
    const Ref<AllianceCrateInfoPopupScreen>& info_popup)
    : ScreenSubView(elements),
      reward_template_(reward_template),
      info_popup_(info_popup),
      meter_(GetSide().GetMeterTemplate()) {}

TemplateAllianceSideElements& AllianceCrateProgressSubScreen::GetSide() const {
  return GetElements().GetCrateProgressTemplate().GetInstance();
}

void AllianceCrateProgressSubScreen::LoadView() {
  TemplateAllianceSideElements& side = GetSide();
  // All three states stay hidden until `Refresh` has both an alliance and a member to show.
  side.GetTemplateAllianceSideProgButton().SetVisible(false);
  side.GetTemplateAllianceSideReadyElement().SetVisible(false);
  side.GetTemplateAllianceSideAdElement().SetVisible(false);
  // Reads the fields when clicked, not when bound, so one handler serves all three buttons after
  // any number of refreshes.
  const auto show_info = lifetime_.Bind([this] {
    info_popup_->Open(ScreenMode::Popup);
    // During the event the popup starts at the crate to win next, for example 3 at tier 2. At the
    // top tier this is one too many, which `Setup` clamps to the last crate. Otherwise it starts
    // at the top crate.
    info_popup_->Setup(is_in_event_, is_in_event_ ? tier_.Level + 1 : tier_.TopLevel);
  });
  side.GetTemplateAllianceSideProgButton().OnClick = show_info;
  const std::string view_rewards = GetText(StringId::ALLIANCE_VIEW_REWARDS);
  SetUpButton(side.GetProgViewRewardsTemplate(), view_rewards, show_info);
  SetUpButton(side.GetAdViewRewardsTemplate(), view_rewards, show_info);
  SetUpButton(side.GetOpenTemplate(), GetText(StringId::COLLECT), [this] {
    AllianceManager::Get().CollectCrate(lifetime_.Bind(
        [this](const TarvoShared::GuildCrateCollectResult& crate) { OnCrateCollected(crate); }));
  });
  side.GetRootTemplateAllianceSideProgHeaderCrateTitleLabel().SetText(
      GetText(StringId::ALLIANCE_CRATE_PROGRESS_TITLE));
  side.GetRootTemplateAllianceSideReadyCrateTitleLabel().SetText(
      GetText(StringId::ALLIANCE_CRATE_COLLECT_TITLE));
  side.GetRootTemplateAllianceSideAdHeaderCrateTitleLabel().SetText(
      GetText(StringId::ALLIANCE_CRATE_AD_TITLE));
  side.GetIneligibleLabel().SetText(GetText(StringId::ALLIANCE_INELIGIBLE_FOR_CRATE));
  side.GetCrateRewardLabel().SetText(GetText(StringId::ALLIANCE_FINAL_CRATE_REWARD));
}

// Does nothing while the alliance or the member is missing, which leaves the last state on the
// screen.
void AllianceCrateProgressSubScreen::Refresh() {
  const AllianceManager::Record alliance = AllianceManager::Get().GetAllianceData();
  const AllianceManager::Member member = AllianceManager::Get().GetCurrentMember();
  if (!alliance || !member) return;
  // Has to come first: `is_in_event_` below depends on the tier, as do the methods that fill the
  // panel.
  tier_ = AllianceUtils::GetCrateTier(alliance->TotalWins);
  const bool has_contributed = AllianceUtils::HasMemberContributed(member, *alliance);
  // Once the top crate is won, a member who has contributed has nothing more to win.
  is_in_event_ = alliance->AccumulatingWins && !(has_contributed && tier_.IsTop());
  const bool can_collect = AllianceUtils::CanMemberCollectCrate(member, *alliance);
  TemplateAllianceSideElements& side = GetSide();
  // The three conditions exclude each other, so exactly one state is visible. A running event
  // takes precedence over a crate that could be collected.
  side.GetTemplateAllianceSideProgButton().SetVisible(is_in_event_);
  side.GetTemplateAllianceSideReadyElement().SetVisible(!is_in_event_ && can_collect);
  side.GetTemplateAllianceSideAdElement().SetVisible(!is_in_event_ && !can_collect);
  if (is_in_event_) {
    ShowProgress(*alliance, AllianceUtils::IsMemberEligibleForCrate(member, *alliance));
  } else if (can_collect) {
    ShowReady();
  } else {
    ShowWaiting();
  }
}

// Relies on the `tier_` that `Refresh` has just set. Level 0 means that no crate has been won yet,
// which changes the texts and, for an eligible member, shows the lock.
void AllianceCrateProgressSubScreen::ShowProgress(const GuildResult& alliance, bool is_eligible) {
  TemplateAllianceSideElements& side = GetSide();
  const bool has_crate = tier_.Level >= 1;
  side.GetLockedImage().SetVisible(!has_crate && is_eligible);
  side.GetIneligibleElement().SetVisible(!is_eligible);
  side.GetRootTemplateAllianceSideProgLevelLabel().SetText(GetText(
      StringId::ALLIANCE_CURRENT_CRATE, has_crate
                                            ? GetText(StringId::ALLIANCE_CRATE_TIER, tier_.Level)
                                            : GetText(StringId::ALLIANCE_CRATE_LOCKED)));
  side.GetRootTemplateAllianceSideProgCrateVfxCrateVfxTemplateTemplate()
      .GetInstance()
      .GetTemplateAllianceCrateVfxElement()
      .SetAnimatorInteger(CRATE_ANIM_INTEGER_KEY, tier_.Level);

  // The top tier has no next crate. The label and the meter are then hidden, the progress text is
  // emptied and the reward list is cleared.
  const bool has_next = !tier_.NextUid.empty();
  side.GetNextCrateLabel().SetVisible(has_next);
  side.GetMeterTemplate().SetVisible(has_next);
  side.GetNextCrateLabel().SetText(GetText(has_crate ? StringId::ALLIANCE_CRATE_REWARDS_NEXT
                                                     : StringId::ALLIANCE_CRATE_REWARDS));
  std::string progress;
  if (has_next) {
    // If the current crate took 100 wins and the next takes 250, a total of 160 leaves 90 missing,
    // and the meter shows 60 of 150.
    const int missing = std::max(tier_.NextWinsRequired - alliance.TotalWins, 0);
    progress = GetText(has_crate ? StringId::ALLIANCE_CRATE_PROGRESS_UPGRADE
                                 : StringId::ALLIANCE_CRATE_PROGRESS_EARN,
                       missing, tier_.Level + 1);
    const int way = tier_.NextWinsRequired - tier_.WinsRequired;
    const int gone = alliance.TotalWins - tier_.WinsRequired;
    meter_.OnReady();
    meter_.Initialize(0, UIUtils::GetShare(gone, way), /*skip_fill_animation=*/true);
  }
  side.GetProgressLabel().SetText(progress);
  RefreshCrateItems(tier_.NextUid);
  // The event lasts until collecting starts; the other two states count down to the end of
  // collecting instead.
  CountDown(&GuildResult::CrateCollectionStartDate, side.GetTimerLabel(), StringId::ENDS_IN);
}

void AllianceCrateProgressSubScreen::ShowReady() {
  TemplateAllianceSideElements& side = GetSide();
  side.GetRootTemplateAllianceSideReadyCrateVfxCrateVfxTemplateTemplate()
      .GetInstance()
      .GetTemplateAllianceCrateVfxElement()
      .SetAnimatorInteger(CRATE_ANIM_INTEGER_KEY, tier_.Level);
  side.GetRootTemplateAllianceSideReadyLevelLabel().SetText(
      GetText(StringId::ALLIANCE_CRATE_TIER, tier_.Level));
  side.GetTimerElement().SetVisible(true);
  CountDown(&GuildResult::CrateCollectionEndDate, side.GetTimerNextLabel(),
            StringId::ALLIANCE_CRATE_EXPIRES);
}

void AllianceCrateProgressSubScreen::ShowWaiting() {
  GetSide().GetCrateTimerLabel().SetVisible(true);
  CountDown(&GuildResult::CrateCollectionEndDate, GetSide().GetCrateTimerLabel(),
            StringId::ALLIANCE_CRATE_NEW_IN);
}

void AllianceCrateProgressSubScreen::RefreshCrateItems(std::string_view crate_uid) {
  IListBox& list = GetSide().GetNextCrateRewardsListBox();
  // Removes the old rows first, since each refresh adds a full set. An empty uid thus leaves an
  // empty list.
  list.ClearItems(/*destroy=*/true);
  if (crate_uid.empty()) return;
  for (const AllianceWidgets::CrateItem& item : AllianceWidgets::GetCrateItems(crate_uid)) {
    TemplateRewardStackedElements& row = list.CreateItem(reward_template_);
    UIUtils::SetSprite(item.Sprite, row.GetRewardItemImage());
    row.GetRewardItemCountLabel().SetText(StringFormatUtils::FormatAmount(item.Count));
  }
}

// `end` selects which date of the alliance to count to. The record is fetched again at each tick,
// so a changed date is picked up without a refresh. `label` is captured by reference and must live
// as long as the timer runs.
void AllianceCrateProgressSubScreen::CountDown(DateTime GuildResult::*end, ILabel& label,
                                               std::string_view text_id) {
  constexpr int kHour = 3600;
  const AllianceManager::Record alliance = AllianceManager::Get().GetAllianceData();
  if (!alliance) return countdown_.Stop();
  const int left = TarvoShared::DateTimeUtils::GetDurationInSeconds(
      PlayerMetaUtils::GetTime(), ((*alliance).*end).ToUnixMilliseconds());
  label.SetText(GetText(text_id, StringFormatUtils::FormatTimeLeft(left)));
  // Ticks each minute while more than an hour is left, then each second. With 3601 seconds left
  // the next update comes after 60, at 3541, and from there on every second counts. The state of
  // the panel doesn't change here, only in `Refresh`.
  countdown_.Start(left > kHour ? 60.0F : 1.0F,
                   [this, end, &label, text_id] { CountDown(end, label, text_id); });
}

void AllianceCrateProgressSubScreen::OnCrateCollected(
    const TarvoShared::GuildCrateCollectResult& crate) {
  AllianceCrateRedeemEventInfo info;
  // The reply names the alliance crate, while the event needs the item that stands for it; without
  // an entry the uid is empty.
  info.CrateUid = Service::GetContentDatabase().GetString(TarvoShared::View(crate.CrateUid),
                                                          AllianceCratesColumnId::CrateItemUid, "");
  for (const auto& item : TarvoShared::View(crate.Rewards)) info.Loot.push_back(item);
  // Refreshes again when the player continues, in addition to the refresh below, as the alliance's
  // data may have changed in between.
  info.OnContinue = lifetime_.Bind([this] { Refresh(); });
  SendClientEvent(EventId::AllianceCrateOpened, info);
  Refresh();
}

}  // namespace Vantor
