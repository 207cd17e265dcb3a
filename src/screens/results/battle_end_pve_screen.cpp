/*
 * Presents the outcome of a story mission, fought or simulated, and chooses where the home goes
 * afterwards. The constructor derives the outcome, the mission and the leading hero from two
 * results that may each be missing, and later steps test those members. Filling the screen
 * collects statistics, rewards and an experience meter; the reveal then queues animations from
 * these lists, so it must run after the filling. Pressing the continue button plays the closing
 * animations and, after a real battle, sends the link to the next screen.
 */
#include "screens/results/battle_end_pve_screen.h"

#include <cassert>
#include <optional>
#include <utility>

#include "analytics/analytics.h"
#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "core/collections/tuples.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/home_link.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/tutorial_ids.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::View;

namespace {

// Null if the list is missing or empty. The result keeps ownership, so the pointer is valid only
// while the result is held.
template <class T>
const T* GetLeader(const std::optional<TarvoShared::RecordList<T>>& team) {
  return team && !team->empty() ? team->front().get() : nullptr;
}

const Row& GetMissionRow(std::string_view mission_uid) {
  return Service::GetContentDatabase().GetRow(SheetId::StoryMissions, mission_uid);
}

}  // namespace

// The initializers build on each other, so the order in which the members are declared matters:
// first the results, then the pointers into them, then the mission and the outcome. With a battle
// result, one star is enough for a victory; without one, only a simulated mission counts as won.
// Advice is dropped after a victory, so a text in `advice_` implies a defeat.
BattleEndPveScreen::BattleEndPveScreen(
    const std::function<void()>& on_close,
    std::shared_ptr<const TarvoShared::BattleResult> battle_result,
    std::shared_ptr<const TarvoShared::MissionEndResult> mission_result, bool is_sim_mission,
    std::string advice)
    : BattleEndScreenBase(on_close),
      battle_result_(std::move(battle_result)),
      mission_result_(std::move(mission_result)),
      character_stats_(battle_result_ ? GetLeader(battle_result_->Stats) : nullptr),
      character_result_(mission_result_ ? GetLeader(mission_result_->CharacterUpdates) : nullptr),
      mission_uid_(mission_result_ ? mission_result_->MissionUid.value_or("") : ""),
      is_canon_(mission_result_ &&
                CampaignUtils::GetMissionDifficulty(mission_uid_) == MissionDifficulty::Canon),
      is_sim_mission_(is_sim_mission),
      is_victory_(battle_result_ ? battle_result_->Stars > 0 : is_sim_mission),
      advice_(is_victory_ ? "" : std::move(advice)) {}

// Filling the screen

void BattleEndPveScreen::Initialize() {
  const BattleEndPveElements& elements = GetElements();
  elements.GetTitleLabel().SetText(GetText(is_victory_ ? StringId::VICTORY : StringId::DEFEAT));
  SetContinueButton(
      SetUpButton(elements.GetBtnContinueTemplate(), GetText(StringId::CONTINUE), nullptr));
  if (mission_result_) InitializeMissionTitle();
  elements.GetInfoElement().SetVisible(character_result_ != nullptr);
  if (character_result_) InitializeCharacter();
  InitializeRewards();
  InitializeStats();
  elements.GetSimLabel().SetText(is_sim_mission_ ? GetText(StringId::MISSION_SIMULATE_SUCCESS)
                                                 : advice_);

  Analytics::EndRegionDelayed(ProfilerRegionId::PveBattleResultsLoad);
  AnnounceOpening();
}

void BattleEndPveScreen::InitializeMissionTitle() const {
  const Row& mission = GetMissionRow(mission_uid_);
  std::string title_id(mission.GetString(StoryMissionsColumnId::TitleId, ""));
  // A mission without a title of its own in the content uses a text named after it: "M1" leads to
  // "M1_Title".
  if (title_id.empty()) title_id = mission_uid_ + "_Title";
  GetElements().GetMapLabel().SetText(GetText(StringId::MISSION_TITLE_FORMAT,
                                              mission.GetInt(StoryMissionsColumnId::MissionNumber),
                                              GetText(title_id)));
}

void BattleEndPveScreen::InitializeCharacter() {
  const BattleEndPveElements& elements = GetElements();
  const TarvoShared::MissionEndCharacterUpdates& hero = *character_result_;
  figure_.Initialize(elements.GetCharFullImage(), /*require_lighting=*/true);
  // Has no effect if the layout is not ready yet; `OnVisibleAndLayoutReady` then shows the figure.
  ShowFigure();
  elements.GetCharNameLabel().SetText(GetText(Format("name_{0}", GetHero())));
  // A lent hero gains no experience.
  elements.GetXpBarTemplate().SetVisible(!is_canon_);
  elements.GetLevelLabel().SetVisible(!is_canon_);
  elements.GetXpLabel().SetVisible(!is_canon_);
  if (is_canon_) return;
  // The meter gets both ends of the gain now, while the reveal queues the experience updates as
  // its last step.
  xp_meters_.push_back(std::make_unique<XpProgressWrapper>(
      elements.GetXpBarTemplate(),
      XpProgressWrapper::Parts{.FlyoutElement = &elements.GetTextFlyupElement(),
                               .FlyoutLabel = &elements.GetTextFlyupLabel(),
                               .LevelLabel = &elements.GetLevelLabel(),
                               .XpLabel = &elements.GetXpLabel()},
      QueueFlyoutText,
      XpProgressWrapper::Gain{hero.FromLevel, hero.FromXp, hero.ToLevel, hero.ToXp}));
}

// The battle statistics name the hero who fought. If they are missing, even a canon mission falls
// back to the hero of the mission result.
std::string_view BattleEndPveScreen::GetHero() const {
  // A canon mission ignores the player's selection.
  return is_canon_ && character_stats_ ? View(character_stats_->CharacterUid)
                                       : View(character_result_->CharacterUid);
}

void BattleEndPveScreen::InitializeRewards() {
  const auto add = [this](const TarvoShared::OptionalText& item, int32_t amount) {
    // Items without a name or with an amount of zero or less get no row, so `rewards_` holds only
    // what can be counted up from 0.
    if (amount <= 0 || !item || item->empty()) return;
    rewards_.push_back({&AddRewardItem(GetElements().GetEndRewardsListBox(), *item), amount});
  };
  if (is_victory_ && character_result_) {
    // `character_result_` is not null here, which proves that both the mission result and its list
    // of updates exist.
    for (const auto& hero : *mission_result_->CharacterUpdates) {
      add(hero->RewardUidEarned, hero->RewardAmountEarned);
    }
    add(mission_result_->RivalBonusUidEarned, mission_result_->RivalBonusAmountEarned);
  }
  ILabel& title = GetElements().GetRewardTitleLabel();
  // After a defeat the player would like to try again, but tired heroes must rest first. A canon
  // mission tires nobody.
  const bool must_rest = !is_victory_ && character_result_ && !is_canon_;
  title.SetText(is_victory_ ? GetText(StringId::REWARDS_LABEL_TITLE)
                            : GetText(StringId::MISSION_HERO_REFRESH_TIMER,
                                      UIUtils::GetHeroRefreshDisplayTimerText()));
  // The title is hidden when it would have nothing to announce: after a victory without rewards,
  // or after a defeat in a canon mission.
  title.SetVisible(must_rest || !rewards_.empty());
}

void BattleEndPveScreen::InitializeStats() {
  using enum BattleEndStatDisplay::Kind;
  // A simulated mission ends here and shows no statistics.
  if (!battle_result_) return;
  const TarvoShared::BattleResult& battle = *battle_result_;
  AddStatDisplay(StringId::UNITS_DEFEATED, static_cast<float>(battle.UnitsDefeated), Count);
  // The line for bosses appears only if the mission has some; otherwise the next statistic moves
  // up into its place.
  if (!GetMissionRow(mission_uid_)
           .GetStringArray(StoryMissionsColumnId::BossCharacterIds)
           .empty()) {
    AddStatDisplay(StringId::BOSSES_DEFEATED, static_cast<float>(battle.BossUnitsDefeated), Count);
  }
  // A negative time means that there is no time to show, while 0 is still shown.
  if (battle.TimeRemaining >= 0) {
    AddStatDisplay(StringId::TIME_REMAINING, static_cast<float>(battle.TimeRemaining), Seconds);
  }
  if (!character_stats_) return;
  const auto hit = static_cast<float>(character_stats_->ShotsHit);
  const auto fired = static_cast<float>(character_stats_->ShotsFired);
  // 30 hits out of 40 shots give 75. Without a shot the accuracy is 0, which avoids a division by
  // zero.
  AddStatDisplay(StringId::BATTLE_ACCURACY, fired < 1 ? 0 : 100 * hit / fired, Percentage);
}

// Takes the next free pair of labels, so a statistic that was left out leaves no gap. There are
// four pairs, and `InitializeStats` adds at most four statistics.
void BattleEndPveScreen::AddStatDisplay(const char* description_id, float target,
                                        BattleEndStatDisplay::Kind kind) {
  const BattleEndPveElements& elements = GetElements();
  const std::pair<ILabel&, ILabel&> lines[] = {
      {elements.GetTeamStat1DescLabel(), elements.GetTeamStat1ValueLabel()},
      {elements.GetTeamStat2DescLabel(), elements.GetTeamStat2ValueLabel()},
      {elements.GetTeamStat3DescLabel(), elements.GetTeamStat3ValueLabel()},
      {elements.GetTeamStat4DescLabel(), elements.GetTeamStat4ValueLabel()}};
  assert(stat_displays_.size() < std::size(lines));
  const auto& [description, value] = lines[stat_displays_.size()];
  description.SetText(GetText(description_id));
  stat_displays_.emplace_back(value, 0, target, kind);
}

void BattleEndPveScreen::OnVisibleAndLayoutReady() {
  BattleEndScreen::OnVisibleAndLayoutReady();
  ShowFigure();
}

// Called when the atlases have loaded and when the layout is ready, since the figure needs both.
void BattleEndPveScreen::ShowFigure() {
  // `GetHero` reads `character_result_`, so this check must come first.
  if (!character_result_ || !IsVisibleAndLayoutReady()) return;
  figure_.Show(GetHero(), /*is_idle=*/true);
}

// The reveal

void BattleEndPveScreen::StartAnimations() {
  IElement& screen = GetElements().GetBattleEndPveElement();
  const int stat_count = static_cast<int>(stat_displays_.size());
  screen.SetAnimatorTrigger(ANIMATION_TRIGGER_SHOW);
  screen.SetAnimatorBool("Victory", is_victory_);
  screen.SetAnimatorTrigger(is_sim_mission_ ? "ShowSim" : "ShowStats");
  screen.SetAnimatorInteger("Stats", stat_count);
  if (!advice_.empty()) screen.SetAnimatorTrigger("ShowAdvice");
  // Gives the animator time to bring in the lines before the counting starts: 4 statistics take 4
  // * 0.75 = 3 seconds, and a simulated mission always takes 0.75.
  sequence_.Enqueue<UiSequenceTimedStep>(ANIM_TIME_SHOW_STAT *
                                         static_cast<float>(is_sim_mission_ ? 1 : stat_count));

  for (const BattleEndStatDisplay& stat : stat_displays_) QueueCount(stat);
  if (!rewards_.empty()) {
    sequence_.Enqueue<UiSequenceAnimator>(ANIM_TIME_SHOW_REWARD, screen,
                                          AnimCommand::SetupTrigger("ShowReward"));
  }
  // Two passes over the rewards: the first reveals all rows with steps of no duration, the second
  // counts up their amounts. In a single pass, later rows would wait for the counts of earlier
  // ones.
  for (const RewardRow& row : rewards_) {
    sequence_.Enqueue<UiSequenceAnimator>(0, row.Elements->GetUiDivRewardHDescElement(),
                                          AnimCommand::SetupTrigger("show"));
  }
  for (const RewardRow& row : rewards_) {
    sequence_.Enqueue(MakeCount(row.Elements->GetRewardCountLabel(), 0, row.Amount));
  }
  QueueXPUpdates();
}

// The continue button

void BattleEndPveScreen::OnContinueButtonPressed() {
  // After a simulated mission, the home is still open: the link would only take effect much later.
  if (!is_sim_mission_) SetupDeeplink();
  GetElements().GetBattleEndPveElement().SetAnimatorTrigger("HideParticles");
  for (const RewardRow& row : rewards_) {
    row.Elements->GetUiDivRewardHDescElement().SetAnimatorTrigger("hide");
  }
}

// Sends no link if the mission was not recorded, if tutorials still lead the player, or if the
// mission has no place in the campaign.
void BattleEndPveScreen::SetupDeeplink() const {
  // Until this tutorial is complete, tutorials control the navigation.
  constexpr const char* kLastGuidingTutorial = TutorialIds::STORE3_TUTORIAL_INTRO;
  if (!mission_result_ || !PlayerMetaUtils::HasCompletedTutorial(kLastGuidingTutorial)) return;
  auto place = CampaignUtils::CreateAdventureDataForMission(mission_uid_);
  if (!place) return;

  // Stays the choice after a defeat, so that the player can retry the same mission, and after a
  // victory without character statistics.
  ScreenTypes screen = ScreenTypes::MissionDetails;
  if (is_canon_) {
    screen = ScreenTypes::Campaign;
  } else if (is_victory_ && character_stats_) {
    if (!CampaignUtils::IsMissionLastInAdventure(mission_uid_)) {
      // In the middle of an adventure the details of the following mission open: after mission 3,
      // those of mission 4.
      ++place->MissionNumber;
    } else if (CampaignUtils::GetMissionDifficulty(mission_uid_) == MissionDifficulty::Hard) {
      screen = ScreenTypes::Campaign;
    } else if (mission_result_->IsFirstTimeCompleted) {
      screen = ScreenTypes::Campaign;
      // The first completion of the last mission leads on to the next story. If there is none, the
      // place remains that of the mission just played.
      place = CampaignUtils::CreateAdventureDataForNextStory(mission_uid_).value_or(*place);
    } else {
      screen = ScreenTypes::MissionSelect;
    }
  }
  // Only two regions are measured: the campaign screen counts under the one for mission selection.
  Analytics::BeginRegion(screen == ScreenTypes::MissionDetails
                             ? ProfilerRegionId::ReturnFromBattleToMissionDetailsLoad
                             : ProfilerRegionId::ReturnFromBattleToMissionSelectLoad);
  SendClientEvent(EventId::HomeLinkChosen, Boxed(ScreenDeepLinkInfo{screen, *place}));
}

void BattleEndPveScreen::OnGameScreenUnloaded() {
  figure_.Unload();
  BattleEndScreen::OnGameScreenUnloaded();
}

}  // namespace Vantor
