#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "player_model/model/battle_result.h"
#include "screens/results/battle_end_screen_base.h"
#include "ui/bindings/battle_end_pve_elements.h"
#include "ui/widgets/character_geometry_control_wrapper.h"

namespace Vantor {

/// The result of a mission: statistics, rewards, and the leading hero's experience. After a battle,
/// the continue button may also set the screen that the home opens next.
class BattleEndPveScreen final : public BattleEndScreenBase<BattleEndPveElements> {
 public:
  /// A simulated mission has no `battle_result`, and is always won. `mission_result` is null if the
  /// mission could not be recorded. `advice` is shown after a defeat.
  BattleEndPveScreen(const std::function<void()>& on_close,
                     std::shared_ptr<const TarvoShared::BattleResult> battle_result,
                     std::shared_ptr<const TarvoShared::MissionEndResult> mission_result,
                     bool is_sim_mission, std::string advice = {});

  void CleanUpExtraMemory() override { figure_.Unload(); }

 private:
  static constexpr float ANIM_TIME_SHOW_STAT = 0.75F;
  static constexpr float ANIM_TIME_SHOW_REWARD = 0.5F;

  struct RewardRow {
    TemplateRewardHDescVfxElements* Elements;  // In `EndRewardsListBox`.
    int32_t Amount;
  };

  void Initialize() override;
  void InitializeMissionTitle() const;
  void InitializeCharacter();
  /// The leading hero. Requires `character_result_`.
  std::string_view GetHero() const;
  void InitializeRewards();
  void InitializeStats();
  void AddStatDisplay(const char* description_id, float target, BattleEndStatDisplay::Kind kind);
  void StartAnimations() override;
  void OnContinueButtonPressed() override;
  void SetupDeeplink() const;

  /// `Initialize` announces the screen once it is filled.
  void OnScreenOpened() override {}
  void OnVisibleAndLayoutReady() override;
  void OnGameScreenUnloaded() override;
  void ShowFigure();

  const std::shared_ptr<const TarvoShared::BattleResult> battle_result_;
  const std::shared_ptr<const TarvoShared::MissionEndResult> mission_result_;
  // The leading hero's parts of the two results; may be null.
  const TarvoShared::BattleCharacterStats* const character_stats_;
  const TarvoShared::MissionEndCharacterUpdates* const character_result_;
  const std::string mission_uid_;
  /// Whether this is a canon mission, for which the player gets a lent hero.
  const bool is_canon_;
  const bool is_sim_mission_;
  const bool is_victory_;
  const std::string advice_;

  CharacterGeometryControlWrapper figure_{CharacterGeometryControlWrapper::BATTLE_END_LIGHTPACK_UID,
                                          "GEOMCTRL_FOV_BATTLEENDSCREEN",
                                          /*allow_manipulation=*/false};
  std::vector<RewardRow> rewards_;
};

}  // namespace Vantor
