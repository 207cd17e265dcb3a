/*
 * Lists the stories as cards and marks the one chosen last. Each time the screen becomes visible,
 * the cards are rebuilt, and `HightlightMostRecentAdventure` finds the right one by comparing its
 * `Tag` with `most_recent_adventure_`. For a new story, `OnNewAdventureUnlocked` sets two flags;
 * the animation then starts when the wipe has finished and the screen is visible, whichever comes
 * last.
 */
#include "screens/campaign/campaign_screen.h"

#include "analytics/analytics.h"
#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "core/collections/tuples.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void CampaignScreen::OnNewAdventureUnlocked(const TarvoShared::AdventureModel& adventure) {
  most_recent_adventure_ = adventure;
  // Also called if no story was unlocked, for instance after a story's last hard mission.
  should_play_unlock_ = CampaignUtils::GetStarsEarned(adventure) == 0;
  is_waiting_for_wipe_ = true;
  // Drops the handler of an earlier call, so two unlocks before the wipe's end leave one handler.
  events_.Clear();
  events_.OnClient(EventId::WipeInFinished, [this] {
    events_.Clear();
    is_waiting_for_wipe_ = false;
    if (IsInstantiated() && IsVisible()) HightlightMostRecentAdventure();
  });
}

void CampaignScreen::OnVisibilityChanged() {
  if (!IsVisible()) return;
  GetElements().GetInstructionsLabel().SetText(GetText(StringId::CAMPAIGN_SELECT_ADVENTURE));
  // Recreated each time, since a story has its missions only once it is unlocked.
  GetElements().GetAdventuresListBox().ClearItems(/*destroy=*/true);
  // Read before the loop, which sets `most_recent_adventure_` itself. A check inside would keep
  // the first unlocked story instead of the last.
  const bool has_choice = most_recent_adventure_.has_value();
  for (const auto& [order, adventure] : CampaignUtils::LoadAdventureDetails()) {
    const bool is_unlocked = adventure.IsUnlocked(*PlayerMetaUtils::GetPlayer()->Campaign);
    AddCard(adventure, is_unlocked);
    if (is_unlocked && !has_choice) most_recent_adventure_ = adventure;
  }
  HightlightMostRecentAdventure();
  AnnounceOpening();
  Analytics::EndRegionDelayed(ProfilerRegionId::CampaignLoad);
}

void CampaignScreen::AddCard(const TarvoShared::AdventureModel& adventure, bool is_unlocked) {
  TemplateStoryElements& card =
      GetElements().GetAdventuresListBox().CreateItem(adventure_template_, true, adventure.Uid);
  card.Tag = adventure;
  const Row& story = Service::GetContentDatabase().GetRow(SheetId::Stories, adventure.Uid);
  const int stars = CampaignUtils::GetStarsEarned(adventure);
  card.GetTitleLabel().SetText(GetText(story.GetString(StoriesColumnId::TitleId, "")));
  card.GetTagTitleLabel().SetText(GetText(StringId::CAMPAIGN_NEW_MODE_UNLOCKED));
  card.GetUnlockedLabel().SetText(GetText(StringId::CAMPAIGN_MODE_UNLOCKED));
  card.GetLockedLabel().SetText(GetText(StringId::CAMPAIGN_MODE_LOCKED));
  card.GetNumberLabel().SetText(
      StringFormatUtils::FormatShare(stars, CampaignUtils::GetTotalStarsPossible(adventure)));
  if (const auto picture = story.GetString(StoriesColumnId::AssetName, ""); !picture.empty()) {
    UIUtils::SetSprite(picture, card.GetStoryImage());
  }

  IButton& button = card.GetStoryCardButton();
  button.SetAnimatorBool("Locked", !is_unlocked);
  // New means unlocked without a star: 0 stars set the mark, 1 star clears it.
  button.SetAnimatorBool("New", is_unlocked && stars == 0);
  if (!is_unlocked) return;
  // The story is captured by value, since the reference need not outlive this call.
  button.OnClick = [this, adventure] {
    Analytics::BeginRegion(ProfilerRegionId::MissionSelectLoad);
    most_recent_adventure_ = adventure;
    SendClientEvent(EventId::MissionSelectButtonClicked, Boxed(adventure));
  };
}

void CampaignScreen::HightlightMostRecentAdventure() {
  IListBox& list = GetElements().GetAdventuresListBox();
  for (int i = 0; i < list.GetItemCount(); i++) {
    const auto& card = *list.GetItem<TemplateStoryElements>(i);
    // The cast throws if the tag holds another type, so it must match what `AddCard` stores. If no
    // story is chosen, the empty optional equals no card and nothing is marked.
    if (std::any_cast<const TarvoShared::AdventureModel&>(card.Tag) != most_recent_adventure_) {
      continue;
    }
    list.ScrollToItemAt(i);
    // During the wipe the list is only scrolled. `should_play_unlock_` stays set for the call that
    // follows the wipe.
    if (is_waiting_for_wipe_) return;
    IButton& button = card.GetStoryCardButton();
    button.SetAnimatorBool("Highlighted", true);
    // Read and cleared in one step, so the unlocking plays once and later visits only highlight
    // the card.
    if (!std::exchange(should_play_unlock_, false)) continue;
    // The animation begins with the lock, which falls off.
    button.SetAnimatorBool("New", false);
    button.SetAnimatorBool("Locked", true);
    button.SetAnimatorTrigger("ShowUnlock");
  }
}

}  // namespace Vantor
