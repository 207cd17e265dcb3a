/*
 * Shows the arena's HUD with a match that contains nothing but an opponent's name, so that it can
 * be explained without a battle, and returns control through a callback when the screen unloads.
 */
#include "screens/arena/pvp_hud_tutorial_screen.h"

#include <utility>

#include "backend/results/battle_results.h"
#include "match/battle_match_info.h"

namespace Vantor {

static std::shared_ptr<BattleMatchInfo> MakeMatch(std::string opponent) {
  auto match = std::make_shared<BattleMatchInfo>();
  match->OpponentInfo = std::make_shared<TarvoShared::OpponentMatchmakingInfoResult>();
  match->OpponentInfo->OpponentName = std::move(opponent);
  return match;
}

PvPHudTutorialScreen::PvPHudTutorialScreen(std::vector<std::string> team,
                                           std::function<void()> on_done)
    : team_(std::move(team)),
      hud_(AddChildScreen(CreateScreen<HudScreen>(
          VantorGameMode::ArenaPvP, MakeMatch(GetText(StringId::OBF_ARENA_HUD_OPPONENT_NAME))))),
      on_done_(std::move(on_done)) {}

void PvPHudTutorialScreen::OnGameScreenLoaded() {
  hud_->SetUpTutorialState(team_);
  hud_->ToggleEnemyPlayerView(true);
  AnnounceOpening();
}

void PvPHudTutorialScreen::OnVisibilityChanged() {
  // The HUD is closed but not destroyed, so that the same one can open again when this screen
  // becomes visible once more.
  IsVisible() ? hud_->Open() : hud_->Close(/*destroy=*/false);
}

void PvPHudTutorialScreen::OnGameScreenUnloaded() {
  // The callback is taken out of the member before it runs, so a repeated unload can't call it
  // twice.
  if (const auto on_done = std::exchange(on_done_, nullptr)) on_done();
}

}  // namespace Vantor
