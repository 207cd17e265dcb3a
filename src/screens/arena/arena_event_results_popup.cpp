/*
 * Turns the finished season's rank and milestone rewards into one flat list of loot and shows it
 * as a row of reward cards. `SetupForPreviousEvent` fills the list, and `ShowCards` draws it when
 * the popup becomes visible, or at once if it already is. Cards from index `rank_reward_count_` on
 * carry the milestone mark, so the order of the list matters.
 */
#include "screens/arena/arena_event_results_popup.h"

#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "core/collections/tuples.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/loot.h"
#include "player_model/rules/arena_rules.h"

namespace Vantor {

void ArenaEventResultsPopup::SetupForPreviousEvent() {
  const std::string event = PlayerMetaUtils::GetPreviousArenaEventId();
  const auto add = [&](std::string_view item, int32_t quantity) {
    rewards_.push_back(std::make_shared<TarvoShared::Loot>(TarvoShared::Loot{
        .Uid = std::string(TarvoShared::ArenaUtils::ResolveFeaturedCharacterItemId(item, event)),
        .Quantity = quantity}));
  };
  // A second call replaces the older season's rewards instead of adding to them.
  rewards_.clear();
  rank_ = PlayerMetaUtils::GetPreviousArenaEventRank();
  for (const auto& loot : PlayerMetaUtils::GetPreviousArenaEventRankRewards()) {
    add(TarvoShared::View(loot->Uid), loot->Quantity);
  }
  // Taken between the two loops, so it is the index of the first milestone reward: with 2 rank
  // rewards and 3 milestone items, cards 2 to 4 get the mark.
  rank_reward_count_ = rewards_.size();
  const ContentDatabase& content = Service::GetContentDatabase();
  for (const std::string& milestone : PlayerMetaUtils::GetPreviousArenaEventMilestoneRewards()) {
    const auto items = content.GetStringArray(milestone, EventMilestoneColumnId::ItemUids);
    const auto counts = content.GetIntArray(milestone, EventMilestoneColumnId::ItemCounts);
    // Lists of unequal length give complete pairs only: 3 items with 2 counts add 2 rewards.
    for (size_t i = 0; i < items.size() && i < counts.size(); i++) add(items[i], counts[i]);
  }
  // The receiver claims all rewards, after which the account no longer lists them.
  SendClientEvent(EventId::ArenaEventRewardsPopupToggled, Boxed(true));
  // The popup may still be open from the season before.
  if (IsVisible()) ShowCards();
}

void ArenaEventResultsPopup::OnGameScreenLoaded() {
  const ArenaRewardsElements& elements = GetElements();
  SetPopupTitle(GetText(StringId::ARENA_EVENT_REWARDS));
  elements.GetTitleRewardLabel().SetText(GetText(StringId::ARENA_EVENT_REWARDS));
  elements.GetRankTitleLabel().SetText(GetText(StringId::FINAL_RANK));
  SetUpButton(elements.GetBtnConfirmTemplate(), GetText(StringId::OKAY), [this] { ClosePopup(); });
  cards_.emplace(elements.GetHlgRewardsListBox());
  // The popup reappears after the celebration of a hero whom one of its cards has unlocked.
  events_.OnClient(EventId::CharacterUnlockScreenDismissed, [this] {
    for (int i = 0; i < cards_->GetCount(); i++) {
      cards_->GetCard(i).Refresh();
      cards_->GetCard(i).ShowAnimation(RewardCardWrapper::ANIM_ITEM_SHOW_MIDDLE);
    }
  });
}

void ArenaEventResultsPopup::OnVisibilityChanged() {
  if (IsVisible()) return ShowCards();
  // The next showing builds the cards and their steps anew from `rewards_`, so nothing queued has
  // to survive hiding.
  frames_.Stop();
  sequence_.Clear();
}

// `OnVisibilityChanged` can't send the event: a hero's celebration may hide the open popup.
void ArenaEventResultsPopup::OnScreenClosed() {
  SendClientEvent(EventId::ArenaEventRewardsPopupToggled);
}

void ArenaEventResultsPopup::ShowCards() {
  sequence_.Clear();
  GetElements().GetRankLabel().SetText(std::to_string(rank_));
  cards_->Show(rewards_, {});
  const IListBox& list = GetElements().GetHlgRewardsListBox();
  for (int i = 0; i < cards_->GetCount(); i++) {
    // Relies on list item `i` being the element of card `i`, and on the cards keeping the order of
    // `rewards_`.
    const auto& card = *list.GetItem<TemplateRewardCardElements>(i);
    card.GetMilestoneElement().SetVisible(i >= static_cast<int>(rank_reward_count_));
    card.GetMilestoneRewardLabel().SetText(GetText(StringId::MILESTONE_REWARD));
    cards_->GetCard(i).ShowAnimation(RewardCardWrapper::ANIM_ITEM_SHOW_MIDDLE);
  }
  // An empty step is not queued; the ticker below then runs over an empty sequence.
  if (const UiStep meters = cards_->GetMeters()) sequence_.Enqueue(meters);
  frames_.Start([this](float dt) { sequence_.OnUpdate(dt); });
}

}  // namespace Vantor
