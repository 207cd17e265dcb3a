#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/states/map_loader_context.h"
#include "core/host/tickers.h"
#include "player_meta/campaign_utils.h"
#include "screens/base/game_screen.h"
#include "screens/campaign/enemy_icons.h"
#include "screens/campaign/pve_team_select_sub_view.h"
#include "ui/bindings/mission_details_elements.h"
#include "ui/bindings/template_reward_horizontal_elements.h"

namespace Pellix {
class Row;
}

namespace Vantor {

/// The last screen before a mission: its difficulty, enemies, rewards, and the selection of the
/// hero. Loads the mission's map while it is shown.
class MissionDetailsScreen final : public GameScreen<MissionDetailsElements> {
 public:
  MissionDetailsScreen();

  /// Call this before the screen is shown. An unknown mission number stands for the first mission.
  void SetupData(const CampaignUtils::AdventureData& adventure_data);

 private:
  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override {
    // Only if the screen is still visible, since hiding it calls `OnHidden`, too.
    if (seconds_.IsRunning()) OnHidden();
  }
  void OnVisibilityChanged() override;
  void OnVisibleAndLayoutReady() override { AnnounceOpening(); }
  void OnHidden();

  // Updating parts of the screen, in mission_details_screen.cpp.
  void ShowCaptions() const;
  void ShowMission() const;
  void UpdateMissionTab(const BtnTemplateTabMissionElements& tab, MissionDifficulty difficulty,
                        MissionDifficulty selected) const;
  void OnDifficultySelected(MissionDifficulty difficulty);
  void RefreshRewards() const;
  /// `kind`: for the log.
  void PopulateRewardList(std::string_view kind, IListBox& list,
                          std::span<const std::string_view> items,
                          std::span<const int32_t> amounts) const;
  void OnCharacterSelectionChanged();
  /// `leader`: empty while no hero is chosen.
  void UpdateBonusFeedback(std::string_view leader) const;
  void UpdateCharacterInfo(std::string_view leader) const;
  void UpdateRequirement() const;
  void UpdateFatigueRefreshTimer() const;
  std::string_view GetMissionUid(MissionDifficulty difficulty) const;
  bool IsUnlocked(MissionDifficulty difficulty) const;
  const Row& GetMission() const;

  // Starting or simulating the mission, in mission_details_play.cpp.
  void PrepareBattleAssets();
  void SetupSimVisualState() const;
  void PlayMission();
  void OnSimulateSelected();
  void OnSimulateDone();
  bool CheckIsValidTeam(bool is_sim);

  TemplateLoader<TemplateRewardHorizontalElements> reward_template_{*this};
  PveTeamSelectSubView::RoleTemplate role_template_{*this};
  EnemyIcons enemy_icons_{*this};
  /// Created once the screen has its elements.
  std::optional<PveTeamSelectSubView> team_select_view_;
  CampaignUtils::AdventureData adventure_data_ = {};
  /// The mission of the chosen difficulty.
  std::string current_mission_uid_;
  /// Heroes that a script has preselected.
  std::vector<std::string> pre_selected_;
  Color role_default_color_;
  MapLoaderContext battle_preparation_;
  ViewClockTicker seconds_;
  OwnedScreen<IScreen> sim_end_screen_;
};

}  // namespace Vantor
