/*
 * Points three buff icon trays and a list of buff texts at the right characters and passes them
 * the buff updates. Each update goes to all of them unfiltered; the handlers here decide only
 * which character a tray stands for. The hero and an arena opponent are looked up afresh when a
 * character is swapped or the HUD is shown, while the target's tray follows the hero's aim.
 */
#include "screens/hud/hud_buff_trays.h"

#include "combat/buffs/buff_events.h"
#include "entities/characters/character_component.h"
#include "game/game_utils.h"
#include "game/payloads/combat_payloads.h"
#include "screens/hud/hud_team_panels.h"
#include "screens/hud/hud_utils.h"
#include "teams/player_manager_component.h"
#include "ui/bindings/hud_elements.h"

namespace Vantor {

HudBuffTrays::HudBuffTrays(HudElements& elements, bool is_arena,
                           const HudBuffIconTrayWrapper::IconMaker& make_icon)
    : is_arena_(is_arena),
      player_(elements.GetStatusTrayPlayer1Element(), make_icon,
              GameUtils::GetGameConstantAsInt("MAX_ITEMS_BUFF_TRAY_MAIN"), true),
      under_reticle_(elements.GetStatusTrayEnemyElement(), make_icon,
                     GameUtils::GetGameConstantAsInt("MAX_ITEMS_BUFF_TRAY_HEALTHBAR"), false),
      opponent_(elements.GetStatusTrayPlayer2Element(), make_icon,
                GameUtils::GetGameConstantAsInt("MAX_ITEMS_BUFF_TRAY_MAIN"), false),
      player_texts_(elements.GetFlyoutMessageLabel()) {
  // The constructor assigns no character itself, so the HUD's appearance has to trigger the first
  // lookup as well.
  for (const EventId id : {EventId::CharacterSwapped, EventId::HudShown}) {
    events_.OnClient(id, [this] { FollowActiveCharacters(); });
  }
  events_.OnClient(EventId::TargetChanged, [this](const TargetEventInfo& aim) {
    // Losing the target, or aiming at something that is no character, leaves the tray on the last
    // character aimed at.
    if (HudUtils::IsHero(aim.Targeter) && aim.Target && aim.Target->Get<CharacterComponent>()) {
      under_reticle_.SetEntity(aim.Target);
    }
  });
  events_.OnClient(EventId::BuffUpdated, [this](const BuffUpdateInfo& update) {
    for (auto* tray : {&player_, &under_reticle_, &opponent_}) tray->UpdateBuffToView(update);
    player_texts_.UpdateBuffToView(update);
  });
}

void HudBuffTrays::FollowActiveCharacters() {
  player_.SetEntity(HudUtils::GetHero().Get());
  player_texts_.OnCharacterSwap(HudUtils::GetHero().Get());
  // Outside the arena the search is skipped. If no enemy player is found, the tray keeps its
  // character.
  if (const auto* enemy = is_arena_ ? HudTeamPanels::FindEnemyPlayer() : nullptr) {
    opponent_.SetEntity(enemy->TagTeamInfo.GetActiveCharacter());
  }
}

}  // namespace Vantor
