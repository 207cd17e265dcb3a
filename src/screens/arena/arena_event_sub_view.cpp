/*
 * Fills the season part of the arena lobby from the player's data. `Refresh` stores the season's
 * details in `event_`, which the private setup methods dereference without a check, so they must
 * run after that assignment. `RefreshTimer` stands alone and may run before a season is known. The
 * claim button collects the milestone rewards and then runs `Refresh` again, so that the button
 * and the progress match the new state.
 */
#include "screens/arena/arena_event_sub_view.h"

#include <algorithm>

#include "backend/client/connection/tarvo_client.h"
#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/arena_rules.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

ArenaEventSubView::ArenaEventSubView(GameScreen<PvpLobbyElements>& screen) : ScreenSubView(screen) {
  const PvpLobbyElements& elements = GetElements();
  const std::pair<ILabel&, std::string_view> captions[] = {
      {elements.GetFeaturedCharLabel(), StringId::FEATURED_CHARACTER},
      {elements.GetFeaturedCharTimerTitleLabel(), StringId::ENDS_IN_TITLE},
      {elements.GetArenaEventTitleLabel(), StringId::ARENA_EVENT},
      {elements.GetLadderLabel(), StringId::BUTTON_LADDER},
      {elements.GetMilestoneLabel(), StringId::BUTTON_MILESTONE_REWARDS},
      {elements.GetMilestoneCompleteTitleLabel(), StringId::ALL_MILESTONES_COMPLETED}};
  for (const auto& [label, id] : captions) label.SetText(GetText(id));
  SetUpButton(elements.GetBtnClaimMilestoneTemplate(), GetText(StringId::CLAIM_BUTTON_TEXT),
              [this] {
                PlayerMetaUtils::ClaimArenaMilestoneRewards();
                Refresh();
              });
}

void ArenaEventSubView::Refresh() {
  const std::optional<TarvoShared::EventResult> event = PlayerMetaUtils::GetArenaEventDetails();
  // Comes before the early return so that the timer also advances when no details are available.
  // With new details it runs again below, because the end time may have changed.
  RefreshTimer();
  if (!event) return;
  event_ = event;
  RefreshTimer();
  LoadFeaturedCharacter();
  SetupFeaturedCharacter();
  SetupMilestones();
  // A rank of 0 or less means that the player has no place: the title says so and the number is
  // hidden.
  const int32_t rank = TarvoClient::GetInstance()->GetPlayerRank();
  GetElements().GetLadderTitleLabel().SetText(
      GetText(rank > 0 ? StringId::LADDER_TITLE : StringId::UI_ARENA_NO_PLACE));
  GetElements().GetLadderRankLabel().SetText(std::to_string(rank));
  GetElements().GetLadderRankLabel().SetVisible(rank > 0);
}

void ArenaEventSubView::RefreshTimer() const {
  // Until a first season is stored, the end time counts as 0.
  const std::string left = StringFormatUtils::FormatTimeUntil(event_ ? event_->EndTime : 0);
  GetElements().GetTimerLabel().SetText(left);
  GetElements().GetFeaturedCharTimerLabel().SetText(left);
}

void ArenaEventSubView::LoadFeaturedCharacter() {
  // Refreshes within one season stop here, so the atlas is requested once per season. The id is
  // stored before the load starts because both the atlas name and the callback read it; the
  // callback sees the value at the time it runs.
  if (arena_event_id_ == event_->EventId) return;
  arena_event_id_ = event_->EventId;
  featured_atlas_ = UIUtils::LoadFeaturedCharacterAtlas(
      UIUtils::GetFeaturedCharacterAtlasName(arena_event_id_), [this] {
        UIUtils::SetFeaturedCharacterSprite(arena_event_id_, GetElements().GetFeaturedCharImage());
      });
}

void ArenaEventSubView::SetupFeaturedCharacter() const {
  const PvpLobbyElements& elements = GetElements();
  const std::string_view uid =
      Service::GetContentDatabase().GetString(event_->EventId, EventsColumnId::FeaturedChar, "");
  elements.GetFeaturedCharNameLabel().SetText(GetText(Format("name_{0}", uid)));

  int32_t shards = 0;
  int32_t required = 0;
  // The two calls serve for the numbers they write to `shards` and `required`; their return values
  // are ignored. An unlocked hero is measured against his next rank, a locked one against his
  // unlocking.
  if (const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(uid)) {
    CharacterDataUtils::CanRankUp(character.get(), shards, required);
  } else {
    CharacterDataUtils::CanUnlock(uid, shards, required);
  }
  // A negative `required` marks a hero with no further rank, so the amount is left blank.
  const bool is_at_top = required < 0;
  elements.GetMtrShardProgressImage().SetFillAmount(UIUtils::GetShare(shards, required));
  elements.GetShardAmountLabel().SetText(
      is_at_top ? "" : StringFormatUtils::FormatShare(shards, required));
}

void ArenaEventSubView::SetupMilestones() const {
  const PvpLobbyElements& elements = GetElements();
  const auto player = PlayerMetaUtils::GetPlayer();
  const int32_t wins = player->Arena->EventWins;
  const std::vector<ArenaMilestone> milestones =
      ArenaClientUtils::GetEventMilestones(event_->EventId);
  // Finds the first milestone that needs more wins than the player has, so one reached exactly
  // counts as passed: with thresholds 5, 10 and 20 and 10 wins, `next` is the one for 20. The
  // search needs `milestones` in rising order of `Wins`.
  const auto next = std::ranges::upper_bound(milestones, wins, {}, &ArenaMilestone::Wins);

  const bool is_unclaimed =
      !TarvoShared::GetUnclaimedMilestoneRewards(*player, event_->EventId).empty();
  // Also true for an empty list, where the first position is the end.
  const bool is_complete = next == milestones.end();
  // Unclaimed rewards take precedence: even after the last milestone the claim button shows first,
  // and the completion mark appears once nothing is left to claim. The progress parts need both
  // flags to be false.
  elements.GetBtnClaimMilestoneTemplate().SetVisible(is_unclaimed);
  elements.GetMilestoneCompleteButton().SetVisible(is_complete && !is_unclaimed);
  elements.GetMilestoneTitleLabel().SetVisible(is_unclaimed || !is_complete);
  for (IElement* part : std::initializer_list<IElement*>{
           &elements.GetMilestoneRewardButton(), &elements.GetMilestoneProgressButton(),
           &elements.GetMilestoneLabel(), &elements.GetMilestoneArrowImage()}) {
    part->SetVisible(!is_complete && !is_unclaimed);
  }
  elements.GetMilestoneTitleLabel().SetText(
      GetText(is_unclaimed ? StringId::MILESTONE_REWARDS : StringId::MILESTONE_TITLE));
  // `next` may be dereferenced from here on, since a completed list, which leaves it at the end,
  // has returned.
  if (is_complete || is_unclaimed) return;
  elements.GetMilestoneProgressLabel().SetText(StringFormatUtils::FormatShare(wins, next->Wins));
  elements.GetMtrMilestonedProgressImage().SetFillAmount(UIUtils::GetShare(wins, next->Wins));
  // The progress is already set at this point; without an item or a count, just the picture and
  // the amount stay as they were. The lobby previews the first item of a milestone, even if it has
  // several.
  if (next->Items.empty() || next->Counts.empty()) return;
  ItemClientUtils::SetItemSprites(elements.GetNextRewardTemplate(),
                                  &elements.GetMilestoneRewardImage(),
                                  TarvoShared::ArenaUtils::ResolveFeaturedCharacterItemId(
                                      next->Items.front(), event_->EventId));
  elements.GetMilestoneRewardAmountLabel().SetText(
      StringFormatUtils::FormatAmount(next->Counts.front()));
}

}  // namespace Vantor
