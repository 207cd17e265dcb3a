/*
 * Turns the local player's tracked battle result into a banner when the screen becomes visible: a
 * text, a number for the animator and, for some results, extra effects. While visible, a frame
 * ticker advances the particles. The owner later asks for the fade-out, whose end is set by a
 * timer and not by the animation.
 */
#include "screens/results/battle_end_vfx_screen.h"

#include <algorithm>
#include <utility>

#include "combat/timelines/timeline_sim_manager.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "match/running_battle.h"
#include "platform/animation/particle_system.h"
#include "player_model/model/battle_result.h"
#include "teams/battle_results_tracker.h"
#include "teams/player_manager_component.h"
#include "ui/widgets/ui_vfx_manager.h"

namespace Vantor {

void BattleEndVfxScreen::OnVisibilityChanged() {
  if (!IsVisible()) return effect_frames_.Stop();
  PlayAnimation();
  effect_frames_.Start([this](float dt) {
    // Collected anew in each frame, since effects such as the victory one can join the banner
    // later.
    std::vector<Ref<ParticleSystem>> effects;
    GetRoot()->FindAll(effects);
    for (const Ref<ParticleSystem>& effect : effects) effect->Advance(dt);
  });
}

void BattleEndVfxScreen::PlayAnimation() {
  PlayerManagerComponent* player = PlayerManagerComponent::GetLocal();
  if (!player) return;
  const BattleResultsTracker& tracker = player->GetBattleResultsTracker();
  const auto& result = tracker.GetBattleResults();
  if (!result) return;
  // A draw has the colours of neither a victory nor a defeat.
  if (!tracker.IsWinner()) return GetElements().GetVictoryLabel().SetText(GetText(StringId::DRAW));

  const int stars = result->Stars;
  GetElements().GetVictoryLabel().SetText(
      GetText(stars > 0 ? StringId::VICTORY : StringId::DEFEAT));
  IElement& banner = GetElements().GetRootElement();
  if (stars > 0) {
    GameService::Get().UIVfxManager->AddVfxElementToUiElement(*this, "vfx_ui_victory", banner, {});
  }
  // The arena ends here with 5 for a win or 4 for a loss, so no star timeline is triggered on a
  // hero.
  if (GameService::Get().Battle->GetGameMode() == VantorGameMode::ArenaPvP) {
    return banner.SetAnimatorInteger(ANIM_PARAM_STARS,
                                     stars > 0 ? PVP_STAR_PARAM_WIN : PVP_STAR_PARAM_LOSE);
  }
  banner.SetAnimatorInteger(ANIM_PARAM_STARS, stars);
  Entity* hero = player->TagTeamInfo.GetActiveCharacter();
  // Two stars trigger `timeline_battle_end_vfx_star2`; other counts than 1 to 3 trigger nothing.
  if (hero && stars >= 1 && stars <= 3) {
    GameService::GetSim().TimelineManager->TriggerTimelineAction(
        *hero, Format("timeline_battle_end_vfx_star{0}", stars));
  }
}

void BattleEndVfxScreen::PlayWipeInAnimation(std::function<void()> on_wipe_complete) {
  // Without a loaded banner the trigger is skipped, but the timer still starts, so the owner isn't
  // left waiting. A negative duration counts as 0.
  if (IsInstantiated()) GetElements().GetRootElement().SetAnimatorTrigger(ANIM_PARAM_WIPE_IN);
  // The timer can still fire in the frame in which the screen and its owner are destroyed.
  wipe_timer_.Start(std::max(0.0F, GameUtils::GetGameConstantAsFloat("EXIT_FINISH_DURATION")),
                    [self = Ref<IScreen>(this), on_complete = std::move(on_wipe_complete)] {
                      if (self) on_complete();
                    });
}

}  // namespace Vantor
