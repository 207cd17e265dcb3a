#pragma once

#include <algorithm>
#include <string_view>

#include "entities/entity.h"
#include "game/game_service.h"
#include "teams/character_utils.h"
#include "ui/framework/element.h"

namespace Vantor::HudUtils {

/// The character that the player controls at this moment; may be empty.
inline const EntityHandle& GetHero() { return GameService::GetView().LocalPlayerCharacter; }
inline bool IsHero(const Entity* entity) { return entity && entity == GetHero().Get(); }
/// Whether `player` is the player entity of the hero.
inline bool IsHerosPlayer(const Entity& player) {
  return GetHero() && CharacterUtils::GetPlayerManager(*GetHero().Get()) == &player;
}

/// How much of a health bar is full, from 0 to 1; never empty while the character lives.
inline float GetHealthFill(float health) {
  constexpr float kLeast = 0.05F;
  return health > 0 ? std::clamp(health, kLeast, 1.F) : 0;
}

/// Sets one of two triggers, and resets the other one, which could still fire later.
inline void SwitchTrigger(IAnimator& animator, bool show, std::string_view on = "Show",
                          std::string_view off = "Hide") {
  animator.ResetAnimatorTrigger(show ? off : on);
  animator.SetAnimatorTrigger(show ? on : off);
}

}  // namespace Vantor::HudUtils
