/*
 * Fills the mission details panel and keeps it in step with the chosen difficulty, the chosen hero
 * and the clock. `SetupData` stores the story and mission number, loading wires the buttons and
 * creates the team panel, and becoming visible draws the mission and picks a difficulty.
 * `OnDifficultySelected` then sets `current_mission_uid_`, which the rewards, power, role and
 * requirement methods read, so they must run after it. The team panel reports a changed hero
 * through `OnCharacterSelectionChanged`, which redraws what depends on the hero. `OnHidden`
 * releases what showing the screen started.
 */
#include "screens/campaign/mission_details_screen.h"

#include <algorithm>

#include "analytics/analytics.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/missions_sheets.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "platform/text/text.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "screens/base/flyover_text_screen.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/character_role_utils.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

/// A red that can be read on the dark panel.
static constexpr Color kMissedBonusColor = UIUtils::FromBytes(255, 138, 120);

MissionDetailsScreen::MissionDetailsScreen() {
  // The heroes are just stored here. They take effect when `OnDifficultySelected` next passes them
  // to the team panel, so an event that arrives while a mission is on display changes nothing at
  // once.
  events_.OnClient(
      EventId::CharactersPreSelected,
      [this](const Boxed<std::vector<std::string>>& heroes) { pre_selected_ = heroes.Value; });
}

void MissionDetailsScreen::SetupData(const CampaignUtils::AdventureData& adventure_data) {
  adventure_data_ = adventure_data;
  // The data must be assigned first, because `GetMissionUid` reads it. In a story with missions 1
  // to 10, number 12 gives an empty uid and becomes 1. If the story has no mission 1 either, the
  // uid stays empty and `OnVisibilityChanged` stops early.
  if (GetMissionUid(MissionDifficulty::Normal).empty()) adventure_data_.MissionNumber = 1;
}

void MissionDetailsScreen::OnGameScreenLoaded() {
  const MissionDetailsElements& elements = GetElements();
  // This has to be read before the image is tinted for a hero. `UpdateCharacterInfo` puts the
  // colour back before it sets up a role.
  role_default_color_ = elements.GetRecommendedRoleImage().GetColor();
  // The panel's constructor reads the screen's elements, so it can't be built together with the
  // screen. The button handlers below dereference it, so it must exist before a tap can reach
  // them.
  team_select_view_.emplace(*this, role_template_, [this] { OnCharacterSelectionChanged(); });
  events_.OnClient(EventId::CharacterHealed, [this] { UpdateFatigueRefreshTimer(); });
  ShowCaptions();

  // `difficulty` is copied into the handler as `chosen`, since the tuples are gone by the time the
  // button is tapped. The click event follows even when the choice is refused: a tap on a locked
  // Hard tab sends `MissionPlayDenied` and then `MissionDifficultyButtonClicked`.
  for (const auto& [tab, difficulty, label] :
       {std::tuple(elements.GetBtnNormalTemplate(), MissionDifficulty::Normal,
                   std::string_view(StringId::MISSION_NORMAL)),
        std::tuple(elements.GetBtnHardTemplate(), MissionDifficulty::Hard,
                   std::string_view(StringId::MISSION_HARD))}) {
    SetUpButton(tab, GetText(label), [this, chosen = difficulty] {
      OnDifficultySelected(chosen);
      SendClientEvent(EventId::MissionDifficultyButtonClicked);
    });
  }
  const auto choose_team = [this] {
    team_select_view_->OnShowSelection();
    SendClientEvent(EventId::TeamSelectOpenButtonClicked);
  };
  IButton& choose = SetUpButton(elements.GetBtnChooseTemplate(),
                                GetText(StringId::MISSION_TEAM_CHOOSE), choose_team);
  elements.GetOpenTeamSelectButton().OnClick = choose_team;
  elements.GetRecommendedRoleButton().OnClick = [] {
    SendClientEvent(EventId::CharacterRoleClicked);
  };
  SetUpButton(elements.GetBtnSimTemplate(), GetText(StringId::MISSION_SIMULATE_BUTTON),
              [this] { OnSimulateSelected(); });
  IButton& play =
      SetUpButton(elements.GetBtnPlayTemplate(), GetText(StringId::MISSION_PLAY_BUTTON), [this] {
        // The region begins before `PlayMission` so that the work done there is measured too. The
        // click event is sent after it returns, whatever its outcome.
        Analytics::BeginRegion(ProfilerRegionId::BattleClick);
        PlayMission();
        SendClientEvent(EventId::MissionPlayButtonClicked);
      });
  GetMappedElements()->AddScriptableElement("chooseTeamButton", &choose);
  GetMappedElements()->AddScriptableElement("playButton", &play);
}

void MissionDetailsScreen::ShowCaptions() const {
  const MissionDetailsElements& elements = GetElements();
  // These captions depend on neither the mission nor the hero, so setting them once after loading
  // is enough. Labels whose text varies are filled by the update methods.
  const std::pair<ILabel&, std::string_view> captions[] = {
      {elements.GetMissionInfoEnemiesRewardsTitleLabel(), StringId::MISSION_ENEMIES},
      {elements.GetRecommendedRoleLabel(), StringId::MISSION_RECOMMENDED_ROLE_LABEL},
      {elements.GetRequiredPowerTitleLabel(), StringId::MISSION_REQUIRED_POWER_LABEL},
      {elements.GetRequiredTagTitleLabel(), StringId::MISSION_REQUIRED_TAG_LABEL},
      {elements.GetMissionInfoRewardsRewardsTitleLabel(), StringId::MISSION_REWARDS_LABEL},
      {elements.GetRewardsTitleRightLabel(), StringId::MISSION_RIVAL_BONUS_LABEL},
      {elements.GetCollectedLabel(), StringId::MISSION_RIVAL_BONUS_COLLECTED_LABEL},
      {elements.GetSlotDescriptionLabel(), StringId::MISSION_SELECT_HERO_DESCRIPTION},
      {elements.GetRequirementLabel(), StringId::MISSION_REQUIRED_TRAIT}};
  for (const auto& [label, id] : captions) label.SetText(GetText(id));
}

void MissionDetailsScreen::OnVisibilityChanged() {
  if (!IsVisible()) return OnHidden();
  // Without a normal mission, nothing below is started. `seconds_` in particular isn't started
  // here, and `OnGameScreenUnloaded` uses it to tell whether `OnHidden` is still due.
  if (GetMissionUid(MissionDifficulty::Normal).empty()) return;
  ShowMission();
  team_select_view_->OnVisibilityChanged(true);
  // The panel may be open from an earlier visit. It is closed before a difficulty is chosen,
  // because `OnCharacterSelectionChanged`, which that choice calls, shows the choose button only
  // while the selection isn't showing.
  team_select_view_->OnHideSelection();
  // Hard is requested only when it is unlocked, so opening the screen can't trigger the "locked"
  // message.
  OnDifficultySelected(IsUnlocked(MissionDifficulty::Hard) ? MissionDifficulty::Hard
                                                           : MissionDifficulty::Normal);
  // The map loads after the lighting, so that the hero's model appears sooner.
  team_select_view_->LoadLighting([this] { PrepareBattleAssets(); });
  // Hero refresh times run down without an event, so these two parts are redrawn by the clock as
  // well as after a change of hero.
  seconds_.Start([this](int) {
    UpdateFatigueRefreshTimer();
    SetupSimVisualState();
  });
  // The player may come from a battle or from the mission list, which begins `MissionDetailsLoad`
  // on a tap. This method doesn't know which, so it ends both regions.
  Analytics::EndRegionDelayed(ProfilerRegionId::ReturnFromBattleToMissionDetailsLoad);
  Analytics::EndRegionDelayed(ProfilerRegionId::MissionDetailsLoad);
}

void MissionDetailsScreen::OnHidden() {
  // Stopping the ticker also marks the cleanup as done: `OnGameScreenUnloaded` calls this method
  // only while the ticker runs. Without the stop, unloading would clean up and announce the
  // closing a second time.
  seconds_.Stop();
  battle_preparation_.CleanupBattlePreparation();
  team_select_view_->OnVisibilityChanged(false);
  AnnounceClosing();
}

// Draws what both difficulties share, so switching tabs doesn't repeat it. The title and the
// enemies come from the normal mission, while the medal count covers the whole story.
void MissionDetailsScreen::ShowMission() const {
  const MissionDetailsElements& elements = GetElements();
  const TarvoShared::AdventureModel& adventure = adventure_data_.Adventure;
  const std::string_view normal = GetMissionUid(MissionDifficulty::Normal);
  elements.GetMissionTitleTopLabel().SetText(
      GetText(StringId::MISSION_NUMBER_FORMAT, adventure_data_.MissionNumber));
  elements.GetUiMissionInfoLocationMissionTitleLabel().SetText(
      Text::ToUpper(CampaignUtils::GetMissionTitle(normal)));
  elements.GetUiMissionTitleMissionTitleLabel().SetText(
      Text::ToUpper(GetText(adventure.Uid + "_Title")));
  elements.GetMedalCountLabel().SetText(StringFormatUtils::FormatShare(
      CampaignUtils::GetStarsEarned(adventure), CampaignUtils::GetTotalStarsPossible(adventure)));
  enemy_icons_.PopulateEnemyIcons(elements.GetSrcEnemiesListBox(), normal);
  // A story may lack a hard variant of this mission. Its tab is then hidden rather than shown as
  // locked.
  elements.GetBtnHardTemplate().SetVisible(!GetMissionUid(MissionDifficulty::Hard).empty());
}

void MissionDetailsScreen::OnDifficultySelected(MissionDifficulty difficulty) {
  // A refusal returns before any state changes, so the mission chosen earlier stays on display. A
  // locked normal mission isn't refused: it can be viewed, but `OnCharacterSelectionChanged` hides
  // its play button.
  if (difficulty == MissionDifficulty::Hard && !IsUnlocked(difficulty)) {
    SendClientEvent(EventId::MissionPlayDenied, Boxed<std::string>("hard_locked"));
    return FlyoverTextScreen::ShowMessage(GetText(StringId::MISSION_HARD_MODE_LOCKED));
  }
  const MissionDetailsElements& elements = GetElements();
  current_mission_uid_ = GetMissionUid(difficulty);
  UpdateMissionTab(elements.GetBtnNormalTemplate().GetInstance(), MissionDifficulty::Normal,
                   difficulty);
  UpdateMissionTab(elements.GetBtnHardTemplate().GetInstance(), MissionDifficulty::Hard,
                   difficulty);
  // The team panel must learn of the mission before the hero is read back from it below. The
  // explicit call of `OnCharacterSelectionChanged` is needed because the panel keeps a hero who is
  // already chosen, while the power, role and bonus texts still have to follow the new mission.
  team_select_view_->SetMission(current_mission_uid_, pre_selected_);
  RefreshRewards();
  UpdateRequirement();
  OnCharacterSelectionChanged();
  PrepareBattleAssets();
  SendClientEvent(EventId::MissionDifficultySelected, Boxed(current_mission_uid_));
}

void MissionDetailsScreen::UpdateMissionTab(const BtnTemplateTabMissionElements& tab,
                                            MissionDifficulty difficulty,
                                            MissionDifficulty selected) const {
  const bool is_unlocked = IsUnlocked(difficulty);
  tab.GetLockElement().SetVisible(!is_unlocked);
  tab.GetStarsElement().SetVisible(is_unlocked);
  tab.GetTabMissionButton().ToggleVisuallyDisabledState(!is_unlocked);
  // A locked tab isn't drawn as pressed, even if its mission is the selected one.
  tab.GetTabMissionButton().TogglePressedState(is_unlocked && difficulty == selected);
  if (!is_unlocked) return;
  int stars = PlayerMetaUtils::GetMissionStars(GetMissionUid(difficulty));
  // The count falls by one per star. With 2 stars the tests are 2 > 0, 1 > 0 and 0 > 0, so two
  // stars are white and the third is dimmed.
  for (ISpriteImage* star : {&tab.GetStar1Image(), &tab.GetStar2Image(), &tab.GetStar3Image()}) {
    star->SetColor(stars-- > 0 ? Color{1, 1, 1, 1} : UIUtils::STARS_DIMMED);
  }
}

void MissionDetailsScreen::RefreshRewards() const {
  using Columns = StoryMissionsColumnId;
  const MissionDetailsElements& elements = GetElements();
  const Row& mission = GetMission();
  // Once the rivalry is complete, the "collected" label replaces both the bonus list and the hint
  // on how to earn it. The lists below are filled in either case.
  const bool is_settled = PlayerMetaUtils::IsMissionRivalryComplete(current_mission_uid_);
  elements.GetRewardsRivalElement().SetVisible(
      !mission.GetString(Columns::RecommendedCharacterId, "").empty());
  elements.GetCollectedLabel().SetVisible(is_settled);
  elements.GetBonusListBox().SetVisible(!is_settled);
  elements.GetBonusFeedbackLabel().SetVisible(!is_settled);
  PopulateRewardList("Normal", elements.GetRewardsListBox(),
                     mission.GetStringArray(Columns::HighlightedRewards),
                     mission.GetIntArray(Columns::HighlightedQuantity));
  PopulateRewardList("Rival", elements.GetBonusListBox(),
                     mission.GetStringArray(Columns::HighlightedRivalRewards),
                     mission.GetIntArray(Columns::HighlightedRivalRewardQuantity));
}

void MissionDetailsScreen::PopulateRewardList(std::string_view kind, IListBox& list,
                                              std::span<const std::string_view> items,
                                              std::span<const int32_t> amounts) const {
  // The list is cleared before the lengths are compared, so that bad content leaves it empty
  // instead of showing the previous mission's rewards.
  list.ClearItems(/*destroy=*/true);
  // The two arrays are parallel: `amounts[i]` belongs to `items[i]`. With 3 items and 2 amounts
  // the pairing is unknown, so nothing is listed and a warning is logged.
  if (items.size() != amounts.size()) {
    return Debug::LogWarningFormat(
        "{0} Rewards Highlight Item and Quantity Length Mismatch for {1}", kind,
        current_mission_uid_);
  }
  for (size_t i = 0; i < items.size(); i++) {
    const auto& reward = list.CreateItem(reward_template_);
    ItemClientUtils::SetItemSprites(reward.GetRewardDatatapeTemplate(), &reward.GetRewardImage(),
                                    items[i]);
    // An amount of 0 or less shows the icon without a number.
    reward.GetRewardLabel().SetText(amounts[i] < 1 ? ""
                                                   : StringFormatUtils::FormatAmount(amounts[i]));
  }
}

void MissionDetailsScreen::OnCharacterSelectionChanged() {
  const MissionDetailsElements& elements = GetElements();
  const std::vector<std::string> team = team_select_view_->GetSelectedCharacters();
  // The first hero counts as the leader. An empty string stands for "no hero", which both update
  // methods below expect.
  const std::string leader = team.empty() ? "" : team.front();
  // At most one of these is shown: first the button to choose a hero, then the one to play.
  elements.GetBtnChooseTemplate().SetVisible(team.empty() &&
                                             !team_select_view_->IsSelectionShowing());
  // With a hero chosen for a locked mission, neither button is visible. The same holds while the
  // selection is open and no hero is chosen yet.
  elements.GetBtnPlayTemplate().SetVisible(
      !team.empty() && PlayerMetaUtils::IsMissionUnlocked(current_mission_uid_));
  SetupSimVisualState();
  UpdateBonusFeedback(leader);
  UpdateCharacterInfo(leader);
  UpdateFatigueRefreshTimer();
}

void MissionDetailsScreen::UpdateBonusFeedback(std::string_view leader) const {
  const auto rival = GetMission().GetString(StoryMissionsColumnId::RecommendedCharacterId, "");
  // Returning here also keeps the comparison below correct: an empty `leader` can't equal a
  // rival's uid, so having no hero counts as a missed bonus.
  if (rival.empty()) return;
  ILabel& label = GetElements().GetBonusFeedbackLabel();
  label.SetText(leader == rival ? GetText(StringId::MISSION_RIVAL_BONUS_UNLOCKED_LABEL)
                                : GetText(StringId::MISSION_RIVAL_BONUS_LOCKED_LABEL,
                                          LangUtils::GetCharacterAndDescription(rival)));
  label.SetColor(leader == rival ? UIUtils::ENOUGH_POWER_COLOR : kMissedBonusColor);
}

void MissionDetailsScreen::UpdateCharacterInfo(std::string_view leader) const {
  const MissionDetailsElements& elements = GetElements();
  const Lang& lang = Service::GetLang();
  elements.GetSlotDescriptionLabel().SetVisible(leader.empty());
  elements.GetTitleElement().SetVisible(!leader.empty());
  elements.GetTagImage().SetColor(leader.empty() ? UIUtils::DEFAULT_POWER_COLOR
                                                 : UIUtils::ENOUGH_POWER_COLOR);

  const int suggested = GetMission().GetInt(StoryMissionsColumnId::SuggestedPower);
  // Without a hero this is the suggested power alone. With a hero of power 1200 and a suggestion
  // of 1500, it becomes a fraction of 1200 over 1500. With a suggestion of 0 there is nothing to
  // compare with, and just 1200 is shown.
  std::string power_text = lang.InjectNumericCommas(suggested);
  if (!leader.empty()) {
    elements.GetCharNameLabel().SetText(GetText(Format("name_{0}", leader)));
    const int power = PlayerMetaUtils::GetTotalMissionCharacterPower(leader);
    const char* color = PlayerMetaUtils::IsMissionPowerRequirementMet(current_mission_uid_, power)
                            ? UIUtils::ENOUGH_POWER_COLOR_STRING
                            : UIUtils::NOT_ENOUGH_POWER_COLOR_STRING;
    // `power_text` still holds the suggested power when it is passed as the denominator, and is
    // overwritten afterwards. The numerator's colour comes from the mission's own power check, not
    // from comparing these two numbers.
    power_text = suggested > 0 ? GetText(StringId::FRACTION_FORMAT_COLORED_NUMERATOR, color,
                                         lang.InjectNumericCommas(power), power_text)
                               : lang.InjectNumericCommas(power);
  }
  elements.GetRequiredPowerLabel().SetText(power_text);

  const auto roles = GetMission().GetStringArray(StoryMissionsColumnId::SuggestedRole);
  ISpriteImage& role_image = elements.GetRecommendedRoleImage();
  role_image.SetVisible(!roles.empty());
  // The colour is reset first so that a tint left from another hero or mission doesn't remain.
  role_image.SetColor(role_default_color_);
  if (roles.empty()) return;
  // Just the first suggested role is shown here, whereas the team panel lists them all. The hero's
  // own role is passed along, or an empty one if none is found.
  CharacterRoleUtils::Setup(
      roles.front(), nullptr, &role_image,
      Service::GetContentDatabase().GetString(leader, CharactersColumnId::Role, ""));
}

void MissionDetailsScreen::UpdateRequirement() const {
  const MissionDetailsElements& elements = GetElements();
  const auto tags = CampaignUtils::GetTagRestrictionsForMission(current_mission_uid_);
  elements.GetRequiredTagElement().SetVisible(!tags.empty());
  if (!tags.empty()) {
    // Only the first tag is named, although the check below is given all of them.
    elements.GetRequiredTagLabel().SetText(LangUtils::GetTagDisplayIfItExists(tags.front()));
  }
  // The hint appears when not one of the player's characters meets the tags. `none_of` is true for
  // an empty range, so it also appears for a player without characters.
  elements.GetRequirementElement().SetVisible(
      std::ranges::none_of(PlayerMetaUtils::GetCharacters(), [&](const auto& character) {
        return CharacterCardWrapper::IsTagRequirementMet(*character->Uid, tags);
      }));
}

// Called by the ticker, after a hero is healed and after a change of hero. It reads no mission
// uid, so it may run before a difficulty is chosen.
void MissionDetailsScreen::UpdateFatigueRefreshTimer() const {
  const MissionDetailsElements& elements = GetElements();
  const std::string rest = UIUtils::GetHeroRefreshDisplayTimerText();
  elements.GetMissionLabel().SetText(GetText(StringId::MISSION_STARS_RULE, rest));
  const bool is_fatigued = team_select_view_->IsAnyCharacterFatigued();
  elements.GetFatigueElement().SetVisible(is_fatigued);
  elements.GetNameElement().SetVisible(!is_fatigued);
  // This changes the button's look and leaves its handler in place, so a tap still reaches
  // `PlayMission`.
  GetButton(elements.GetBtnPlayTemplate().GetInstance()).ToggleVisuallyDisabledState(is_fatigued);
  if (!is_fatigued) return;
  elements.GetFatigueLabel().SetText(GetText(StringId::MISSION_HERO_REFRESH_TIMER, rest));
}

// An empty result means that the story has no such mission. `SetupData`, `OnVisibilityChanged` and
// `ShowMission` rely on this as their test for existence.
std::string_view MissionDetailsScreen::GetMissionUid(MissionDifficulty difficulty) const {
  return CampaignUtils::GetMissionUid(adventure_data_.Adventure, adventure_data_.MissionNumber,
                                      difficulty);
}

bool MissionDetailsScreen::IsUnlocked(MissionDifficulty difficulty) const {
  return CampaignUtils::IsMissionUnlocked(adventure_data_.Adventure, adventure_data_.MissionNumber,
                                          difficulty);
}

// Valid once `OnDifficultySelected` has set `current_mission_uid_`, since that uid is the key of
// the row.
const Row& MissionDetailsScreen::GetMission() const {
  return Service::GetContentDatabase().GetRow(SheetId::StoryMissions, current_mission_uid_);
}

}  // namespace Vantor
