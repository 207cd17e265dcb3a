/*
 * Lists a story's missions as cards, marks one of them and scrolls to it. `Setup` must supply the
 * story and the number to mark before the screen becomes visible, because the list is rebuilt from
 * these two fields at that moment. A tap on an unlocked card sends the story and the mission
 * number in an event. It also stores the number, so the same card is marked when the player
 * returns, unless `Setup` is called again.
 */
#include "screens/campaign/mission_select_screen.h"

#include "analytics/analytics.h"
#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/player_meta_utils.h"
#include "screens/base/flyover_text_screen.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void MissionSelectScreen::OnVisibilityChanged() {
  if (!IsVisible()) return;
  IListBox& list = GetElements().GetGrdMissionsListBox();
  // The cards are built anew at each showing, so stars and unlocks gained in the meantime appear.
  // Clearing comes before the check for missions, so that a story without any doesn't show the
  // previous story's cards.
  list.ClearItems(/*destroy=*/true);
  if (!adventure_.Missions) return;
  ShowStory();
  const int highlighted = GetNumberToHighlight();
  int highlighted_index = 0;
  for (const auto& [number, variants] : *adventure_.Missions) {
    // `AddCard` takes the uid, title and enemies from the normal variant, so a mission without one
    // can't have a card.
    if (!variants.contains(MissionDifficulty::Normal)) continue;
    // The position is taken before the card is added and can differ from the number. If mission 2
    // of 3 has no normal variant, mission 3 is at index 1. If the marked number has no card, the
    // list scrolls to index 0.
    if (number == highlighted) highlighted_index = list.GetItemCount();
    AddCard(number, number == highlighted);
  }
  // Scrolls only now, since the position depends on the number of items.
  if (list.GetItemCount() > 0) list.ScrollToItemAt(highlighted_index);
  Analytics::EndRegionDelayed(ProfilerRegionId::ReturnFromBattleToMissionSelectLoad);
  Analytics::EndRegionDelayed(ProfilerRegionId::MissionSelectLoad);
}

void MissionSelectScreen::ShowStory() const {
  const MissionSelectElements& elements = GetElements();
  const Row& story = Service::GetContentDatabase().GetRow(SheetId::Stories, adventure_.Uid);
  elements.GetInstructionsLabel().SetText(GetText(StringId::CAMPAIGN_SELECT_MISSION));
  GetButton(elements.GetInfoAdventuresTemplate().GetInstance()).OnClick = [] {
    SendClientEvent(EventId::MissionSelectInfoClicked);
  };
  const std::string_view picture = story.GetString(StoriesColumnId::MissionImage, "");
  if (picture.empty()) {
    // A missing picture is logged and the image is left as it was. The texts below are still set.
    Debug::LogWarningFormat("Unable to set mission image for {0}", adventure_.Uid);
  } else {
    UIUtils::SetSprite(picture, elements.GetMissionImage());
  }
  elements.GetFeaturedItemLabel().SetText(GetText(story.GetString(StoriesColumnId::TitleId, "")));
  elements.GetStoryDescriptionLabel().SetText(
      GetText(story.GetString(StoriesColumnId::DescriptionId, "")));
  elements.GetNumberLabel().SetText(StringFormatUtils::FormatShare(
      CampaignUtils::GetStarsEarned(adventure_), CampaignUtils::GetTotalStarsPossible(adventure_)));
}

// Requires `adventure_.Missions` to be set, which `OnVisibilityChanged` checks beforehand. A
// number given by `Setup` or by the last tap wins, even if that mission is locked.
int MissionSelectScreen::GetNumberToHighlight() const {
  if (mission_number_ != NO_MISSION) return mission_number_;
  // Hard is searched first. With normal missions 1 to 5 and hard missions 1 and 2 unlocked, the
  // result is 2. Only when no hard mission is unlocked does the search use the normal ones, which
  // would give 5.
  for (const MissionDifficulty difficulty : {MissionDifficulty::Hard, MissionDifficulty::Normal}) {
    int last = NO_MISSION;
    for (const auto& [number, variants] : *adventure_.Missions) {
      if (CampaignUtils::IsMissionUnlocked(adventure_, number, difficulty)) last = number;
    }
    if (last != NO_MISSION) return last;
  }
  return 1;
}

void MissionSelectScreen::AddCard(int number, bool is_highlighted) {
  const auto uid = CampaignUtils::GetMissionUid(adventure_, number, MissionDifficulty::Normal);
  IListBox& list = GetElements().GetGrdMissionsListBox();
  TemplateMissionElements& card = list.CreateItem(mission_template_, true, uid);
  card.GetMissionNumberLabel().SetText(GetText(StringId::CAMPAIGN_MISSION_HEADER_FORMAT, number));
  card.GetTitleLabel().SetText(CampaignUtils::GetMissionTitle(uid));
  card.GetMissionNormalLabel().SetText(GetText(StringId::MISSION_NORMAL));
  card.GetMissionHardLabel().SetText(GetText(StringId::MISSION_HARD));
  enemy_icons_.PopulateEnemyIcons(card.GetSrcEnemiesListBox(), uid);

  IElement& look = card.GetTemplateMissionElement();
  const auto show = [&](MissionDifficulty difficulty, const char* lock, const char* stars) {
    const bool is_unlocked = CampaignUtils::IsMissionUnlocked(adventure_, number, difficulty);
    // Despite the parameter's name, true means unlocked. For a locked variant the star count isn't
    // set at all.
    look.SetAnimatorBool(lock, is_unlocked);
    if (!is_unlocked) return;
    look.SetAnimatorInteger(stars, PlayerMetaUtils::GetMissionStars(CampaignUtils::GetMissionUid(
                                       adventure_, number, difficulty)));
  };
  show(MissionDifficulty::Normal, "isNormalUnlocked", "starsNormal");
  show(MissionDifficulty::Hard, "isHardUnlocked", "starsHard");
  look.SetAnimatorBool("isHighlighted", is_highlighted);

  // `number` is copied because the handler runs long after `AddCard` has returned. The lock is
  // tested at the tap instead of being remembered from when the card was built.
  card.GetMissionButton().OnClick = [this, number] {
    if (!CampaignUtils::IsMissionUnlocked(adventure_, number, MissionDifficulty::Normal)) {
      return FlyoverTextScreen::ShowMessage(GetText(StringId::MISSION_LOCKED));
    }
    // The region begins before the event so that it covers whatever the event sets off. The
    // details screen ends it once it is shown.
    Analytics::BeginRegion(ProfilerRegionId::MissionDetailsLoad);
    mission_number_ = number;
    SendClientEvent(EventId::MissionDetailsButtonClicked,
                    Boxed(CampaignUtils::AdventureData{adventure_, number}));
  };
}

}  // namespace Vantor
