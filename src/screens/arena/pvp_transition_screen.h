#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/states/map_loader_context.h"
#include "core/host/tickers.h"
#include "core/host/timers.h"
#include "screens/arena/arena_connection_view.h"
#include "screens/base/game_screen.h"
#include "screens/base/loading_screens.h"
#include "screens/base/ui_sequence.h"
#include "ui/bindings/matchmaking_elements.h"
#include "ui/bindings/template_character_card_elements.h"
#include "ui/widgets/atlas_manager.h"

namespace Vantor {

class BattleMatchManager;
class BattleState;
struct BattleMatchInfo;
class SequencedProgressMeter;

namespace TarvoShared {
struct CharacterData;
struct FindMatchResult;
}  // namespace TarvoShared

/// Searches for an opponent, shows him, and stays until the battle begins. Belongs to the
/// `StateTransitioner`, since it must outlive the home.
class PvPTransitionScreen final : public GameScreen<MatchmakingElements>, public ITransitionScreen {
 public:
  PvPTransitionScreen();
  ~PvPTransitionScreen() override;

  // For the lobby

  /// Preloads the battle's map while the player selects his team.
  void PrepareBattleAssets();
  /// Cancels `PrepareBattleAssets`, unless a search has started.
  void DropBattleAssets();
  void FindMatchAndPlayMission(std::vector<std::string> characters, std::string squad);
  /// Whether the search has started, and the match has not.
  bool IsSearchStarted() const { return stage_ == Stage::Searching || stage_ == Stage::Found; }

  /// Starts a search with the last team.
  void SetupDeepLink();

  /// Shows a message if the last match went on without the player and was lost.
  static void TellOfMissedDefeat();

  /// For tests: starts to measure the latency. Only allowed while the screen is visible.
  void StartPingTimer() { connection_->StartPingTimer(); }

  void ShowTransitionScreen(bool show) override;

  /// Cancels a running search, except during the first tutorials.
  bool OnBackButton() override;

 private:
  /// Seconds for which the opponent is shown before the loading bar.
  static constexpr float OPPONENT_FOUND_STATE_TIME = 1;
  /// Seconds for which the player waits for the opponent before the screen says so.
  static constexpr float OPPONENT_PATIENCE = 0.8F;
  // How full the loading bar is when a stage begins, from 0 to 1.
  static constexpr float LOAD_PROGRESS_CONNECTED = 0.25F;
  static constexpr float LOAD_PROGRESS_MAP_ASSETS = 0.4F;
  static constexpr float LOAD_PROGRESS_READY = 0.95F;

  /// The progress towards a match. After a match it keeps the last stage until the next search.
  enum class Stage { None, Searching, Found, LoadingBattle, WaitingForOpponent };

  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override { ToggleSpinner(false); }
  void OnVisibilityChanged() override;
  void OnHidden();

  // The search
  static std::string GetMapId();
  std::shared_ptr<BattleState> CreateBattleState() const;
  void OnGetMatchResult(const TarvoShared::FindMatchResult& result);
  void EndSearch();
  void StartBattle();
  void EnterBattle();
  void Stop();

  // The stages on the screen
  void ShowFindingOpponentState();
  void ShowOpponentFoundState();
  void ShowLoadingBattleState();
  /// Called when this device has loaded the battle. Reveals the map once the transition has ended.
  void WaitForOpponent();
  void TryShowWaitingForOpponentState();
  void FillLoadingBar(float from, float to);
  void UpdateUserInfo() const;
  void UpdateOpponentInfo() const;
  void AddCharacterCard(IListBox& team, const TarvoShared::CharacterData& character) const;
  void ToggleSpinner(bool show);
  BattleMatchInfo& GetMatchInfo() const;

  MapLoaderContext battle_preparation_;
  /// Shares its match info with the battle that is prepared.
  std::shared_ptr<BattleMatchManager> battle_match_manager_;
  TrueTimer search_failure_;
  Stage stage_ = Stage::None;
  /// Waits for the home to appear if a match is found before that.
  EventObservers home_arrival_;

  bool is_transition_finished_ = false;
  bool is_spinner_showing_ = false;
  ViewTimer state_timer_;
  std::optional<ArenaConnectionView> connection_;
  std::unique_ptr<SequencedProgressMeter> loading_bar_;
  UiSequence sequence_;
  TrueFrameTicker frames_;
  TemplateLoader<TemplateCharacterCardElements> card_template_{*this};
  std::vector<AtlasHold> atlases_;
};

}  // namespace Vantor
