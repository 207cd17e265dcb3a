#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "backend/results/battle_results.h"
#include "player_model/model/battle_result.h"
#include "screens/results/battle_end_screen_base.h"
#include "ui/bindings/battle_end_pvp_elements.h"

namespace Vantor {

/// The result of an arena match: both teams, their statistics, and the player's rewards. The
/// continue button leads to the arena.
class BattleEndPvpScreen final : public BattleEndScreenBase<BattleEndPvpElements> {
 public:
  /// Results and `opponent` may be null if unknown. A missing battle result counts as zeros.
  BattleEndPvpScreen(const std::function<void()>& on_close,
                     std::shared_ptr<const TarvoShared::BattleResult> own_result,
                     std::shared_ptr<const TarvoShared::BattleResult> opponent_result,
                     std::shared_ptr<const TarvoShared::OpponentMatchmakingInfoResult> opponent,
                     std::shared_ptr<const TarvoShared::ArenaEndResult> arena_result);

  /// Adds a result that was null in the constructor. Later calls and null change nothing.
  void SetArenaResult(std::shared_ptr<const TarvoShared::ArenaEndResult> arena_result);

 private:
  static constexpr float ANIM_TIME_SHOW = 1.2F;
  static constexpr size_t TEAM_SIZE = 3;

  using CardSlot = ITemplate<class TemplateCharacterCardElements>;

  /// A hero of either team.
  struct Fighter {
    std::string Uid;
    /// Null if unknown.
    std::shared_ptr<const TarvoShared::CharacterData> Data = {};
    TemplateCharacterCardElements* Card = nullptr;
    /// Whether he is a rival of somebody in the opposing team.
    bool IsRival = false;

    // Only for the player's own heroes:

    /// One of `xp_meters_`; null without `Data`.
    XpProgressWrapper* Meter = nullptr;
    Ref<IElement> Flyout = {};
    Ref<ILabel> FlyoutLabel = {};
    /// Whether he was rested, and has earned the bonus for that.
    bool HasBonus = false;
  };

  void Initialize() override;
  void SetUpNames() const;
  void SetUpTeams();
  void SetUpStats();
  static void SetUpCards(std::vector<Fighter>& team, const std::vector<Fighter>& others,
                         const std::array<CardSlot, TEAM_SIZE>& slots);
  void SetUpMeter(size_t place, IElement& bar, IElement& delta_bar,
                  const XpProgressWrapper::Parts& parts);
  void InitializeElementsFromArenaData();

  void StartAnimations() override;
  void ShowCards() const;
  UiStep MakeStatsReveal();
  UiStep MakeRewardsReveal();
  void OnContinueButtonPressed() override;
  /// `Initialize` announces the screen once it is filled.
  void OnScreenOpened() override {}

  const std::shared_ptr<const TarvoShared::BattleResult> own_result_;
  const std::shared_ptr<const TarvoShared::BattleResult> opponent_result_;
  const std::shared_ptr<const TarvoShared::OpponentMatchmakingInfoResult> opponent_;
  std::shared_ptr<const TarvoShared::ArenaEndResult> arena_result_;
  /// Whether both players have stars.
  const bool is_draw_;
  const bool is_victory_;
  bool is_filled_ = false;

  std::vector<Fighter> own_team_;
  std::vector<Fighter> opponent_team_;

  // The labels for the amounts of the rewards; null if the reward isn't listed.
  Ref<ILabel> trophy_count_;
  Ref<ILabel> currency_count_;
  /// Equals `currency_count_` if the bonus for rivals is paid in the same currency.
  Ref<ILabel> rival_bonus_count_;
};

}  // namespace Vantor
