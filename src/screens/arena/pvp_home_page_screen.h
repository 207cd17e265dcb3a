#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/host/tickers.h"
#include "screens/arena/arena_event_results_popup.h"
#include "screens/arena/arena_event_sub_view.h"
#include "screens/arena/arena_ladder_popup_screen.h"
#include "screens/arena/arena_milestone_rewards_popup_screen.h"
#include "screens/arena/pvp_hud_tutorial_screen.h"
#include "screens/arena/pvp_squad_select_sub_view.h"
#include "screens/arena/pvp_team_select_sub_view.h"
#include "screens/base/game_screen.h"
#include "ui/widgets/radio_group.h"

namespace Vantor {

class PvPTransitionScreen;

/// The lobby of the arena: today's map, the season's rewards, and the selection of the team.
class PvPHomePageScreen final : public GameScreen<PvpLobbyElements> {
 public:
  enum class ArenaDeepLinkState {
    None,
    // The lobby opens with the list of heroes or squads.
    Heroes,
    Troops,
  };
  /// Chooses what the lobby shows when it opens next.
  void SetDeepLink(ArenaDeepLinkState state) { deep_link_ = state; }

  // Open the list of heroes or squads to select from.
  void ShowTeamSelect() { ShowSelectionGrid(/*is_squad=*/false); }
  void ShowSquadSelect() { ShowSelectionGrid(/*is_squad=*/true); }

  void CleanUpExtraMemory() override;

 private:
  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override {
    // Only if the lobby is still visible, since hiding it calls `OnHidden`, too.
    if (seconds_.IsRunning()) OnHidden();
  }
  void OnVisibilityChanged() override;
  void OnVisibleAndLayoutReady() override {
    AnnounceOpening();
    CheckIfRewardsReceived();
  }
  void OnHidden();
  void OnViewClockTime();

  void RefreshMap();
  void RefreshMapTimer() const;
  /// Shows the rewards of the last season, once.
  void CheckIfRewardsReceived() const;

  void ShowSelectionGrid(bool is_squad);
  void CloseSelectionGrid();
  void UpdateSelectionView();
  void OnCharacterSelectionChanged();
  void UpdateFatigueTimer() const;

  // Starting a match
  static Ref<PvPTransitionScreen> GetTransitionScreen();
  static bool IsPvpDisabled();
  /// Searches for a match. Before the player's very first one, explains the HUD.
  void OnPlaySelected();
  bool NeedsHudTutorial() const;
  void BeginMission(const std::vector<std::string>& team, const std::string& squad);
  void PlayMission(const std::vector<std::string>& team, const std::string& squad);

  PvPSquadSelectSubView::RowTemplate squad_row_template_{*this};
  PvPSquadSelectSubView::CardTemplate squad_card_template_{*this};
  Ref<ArenaLadderPopupScreen> ladder_popup_ =
      AddChildScreen(CreateScreen<ArenaLadderPopupScreen>());
  Ref<ArenaMilestoneRewardsPopupScreen> milestone_rewards_popup_ =
      AddChildScreen(CreateScreen<ArenaMilestoneRewardsPopupScreen>());
  Ref<ArenaEventResultsPopup> event_results_popup_ =
      AddChildScreen(CreateScreen<ArenaEventResultsPopup>());
  // Created once the screen has its elements.
  std::optional<PvpTeamSelectSubView> team_select_view_;
  std::optional<PvPSquadSelectSubView> squad_select_view_;
  std::optional<ArenaEventSubView> event_view_;
  /// The tabs of the heroes (false) and the squads (true).
  RadioGroup<bool> tabs_{[this](bool is_squad) {
                           ShowSelectionGrid(is_squad);
                           SendClientEvent(EventId::ArenaTeamSelectTabClicked);
                         },
                         /*use_pressed_state=*/true};
  OwnedScreen<PvPHudTutorialScreen> hud_tutorial_;
  /// Loaded while the player chooses a team, so that the tutorial doesn't have to wait for it.
  AssetHandle hud_script_;
  AtlasHold maps_atlas_;
  ViewClockTicker seconds_;
  /// The map that the lobby shows.
  std::string map_id_;
  ArenaDeepLinkState deep_link_ = ArenaDeepLinkState::None;
  bool has_shown_hud_ = false;
  bool is_selection_grid_shown_ = false;
  bool is_squad_shown_ = false;
};

}  // namespace Vantor
