#pragma once

#include <memory>
#include <string>

#include "battle/flow/battle_manager.h"

namespace Vantor {

namespace TarvoShared {
struct BattleResult;
struct MissionEndResult;
}  // namespace TarvoShared
struct MissionBeginEventInfo;

/// A mission: one player against the enemies of the level's script. Only the client's simulation
/// runs. It pauses when the window loses the focus. The result is credited to the account when the
/// script ends the mission or the player gives up.
class CampaignBattleManager final : public BattleManager {
 public:
  CampaignBattleManager(std::shared_ptr<MapLoader> map_loader,
                        std::shared_ptr<BattleMatchInfo> match_info, std::string_view mission_uid);
  ~CampaignBattleManager() override;

  void OnEnter() override;
  void LoadLevel(std::function<void()> on_ready) override;
  void OnQuitBattlePromptShown() override;
  void OnQuitBattlePromptClosed(bool quit) override;

  // The result and its rewards; null until the mission has ended.
  const std::shared_ptr<TarvoShared::BattleResult>& GetBattleResult() const { return result_; }
  const std::shared_ptr<TarvoShared::MissionEndResult>& GetMissionResults() const {
    return mission_results_;
  }

 private:
  void ModeOnEnter() override { game_mode_ = VantorGameMode::ArenaPvE; }
  std::optional<std::span<const std::string>> GetCampaignPlayers() const override;
  std::optional<float> FinishLocalPlayerLoadedProfilerRegion() override;
  void StartAllPlayersLoadedProfilerRegion() override;
  std::optional<float> FinishAllPlayersLoadedProfilerRegion() override;
  void OnAllPlayersLoaded() override;
  void ModeOnMissionComplete(char winner) override;
  Ref<IScreen> InitEndScreen(const std::function<void()>& on_close) override;
  bool GetIsEndTransitionSuppressed() const override;
  void ModeOnExit() override;

  void OnScriptLevelStarted(const MissionBeginEventInfo& info);
  /// Called when the player closes the game: if he has seen his victory, the mission is won.
  void KeepCelebratedVictory() const;
  void BookResult();
  void PauseBattle() const;
  void ResumeBattle() const;
  void ResumeIfInControl() const;
  static void QuitBattle();

  bool is_quit_prompt_open_ = false;
  std::shared_ptr<TarvoShared::BattleResult> result_;
  std::shared_ptr<TarvoShared::MissionEndResult> mission_results_;
  /// Shown after a defeat.
  std::string advice_;
};

}  // namespace Vantor
