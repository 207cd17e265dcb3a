/*
 * Shows a tag team in a row of HUD slots, the first of which belongs to the active character.
 * Slots are registered before the first update; each update then assigns the members to them,
 * refreshes health and portraits, and notes who is alive. That availability, the switch for
 * swapping and the running cooldown are combined in one place, which sets the masks, buttons and
 * animators.
 */
#include "screens/hud/widgets/tag_team_info_view.h"

#include <algorithm>

#include "combat/health/health_sim_component.h"
#include "core/collections/tuples.h"
#include "entities/characters/character_component.h"
#include "game/event_observers.h"
#include "game/game_utils.h"
#include "screens/hud/hud_utils.h"
#include "teams/character_utils.h"
#include "teams/tag_team_info.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {
namespace {

struct HealthBand {
  Color Fill;
  Color TopGlow;
  Color BackGlow;
};

// `health` is a share from 0 to 1. Each limit belongs to the band above it: 0.32 is low, 0.33 is
// medium, and 0.66 is already high.
HealthBand GetHealthBand(float health) {
  using namespace UIUtils;
  if (health < 0.33F) {
    return {HEALTH_LOW_COLOR, HEALTH_TOP_GLOW_LOW_COLOR, HEALTH_BACK_GLOW_LOW_COLOR};
  }
  if (health < 0.66F) {
    return {HEALTH_MEDIUM_COLOR, HEALTH_TOP_GLOW_MEDIUM_COLOR, HEALTH_BACK_GLOW_MEDIUM_COLOR};
  }
  return {HEALTH_HIGH_COLOR, HEALTH_TOP_GLOW_HIGH_COLOR, HEALTH_BACK_GLOW_HIGH_COLOR};
}

}  // namespace

TagTeamInfoView::TagTeamInfoView(IAnimator* swap_animator)
    : swap_animator_(swap_animator),
      swap_cooldown_time_(GameUtils::GetGameConstantAsFloat("TAG_TEAM_SWAP_COOLDOWN")),
      health_bar_delay_(GameUtils::GetGameConstantAsFloat("HEALTH_BAR_UPDATE_DELAY")),
      swap_cooldown_([this] { UpdateSwapCooldownElements(); }) {}

void TagTeamInfoView::AddSlot(const SlotElements& elements) {
  const size_t place = slots_.size();
  EntityInfoSlot& slot = slots_.emplace_back(EntityInfoSlot{elements, static_cast<int>(place)});
  // The full size is kept because `ShowHealth` overwrites the element's own size, and would
  // otherwise shrink a glow that is already shrunken.
  if (slot.HealthGlowTop) slot.HealthGlowTopSize = slot.HealthGlowTop->GetSize();
  if (slot.HealthGlowBack) slot.HealthGlowBackSize = slot.HealthGlowBack->GetSize();
  if (!slot.InteractButton) return;
  // Captures the place, not the slot: the vector may move its slots when it grows. The member is
  // looked up at the tap, since swaps change who is in the slot.
  slot.InteractButton->OnClick = lifetime_.Bind([this, place] {
    SendClientEvent(EventId::UIBenchedCharacterButtonTapped,
                    Boxed<int32_t>(slots_[place].CharacterIndex));
  });
}

void TagTeamInfoView::UpdateUsingTagTeamInfo(const TagTeamInfo& team) {
  // Exchanges two indices. With slots 0, 1, 2 and member 2 active, the slots become 2, 1, 0. If
  // the active member is already in front, nothing changes.
  const auto active = std::ranges::find(slots_, team.ActiveIndex, &EntityInfoSlot::CharacterIndex);
  if (active != slots_.end()) active->CharacterIndex = slots_.front().CharacterIndex;
  slots_.front().CharacterIndex = team.ActiveIndex;

  for (EntityInfoSlot& slot : slots_) {
    const Entity* character = team.GetCharacterAt(slot.CharacterIndex);
    slot.InfoContainer->SetVisible(character != nullptr);
    slot.IsAvailable = character && !CharacterUtils::IsCharacterDead(*character);
    if (character) UpdateUsingEntityInfo(slot, *character);
  }
  // Comes last because it reads the `IsAvailable` flags that the loop has just set.
  UpdateSwapCooldownElements();
}

void TagTeamInfoView::UpdateUsingEntityInfo(EntityInfoSlot& slot, const Entity& character) {
  const auto* who = character.Get<CharacterComponent>();
  const auto* body = character.Get<HealthSimComponent>();
  // An event may cause this update before the member's entity has all components.
  if (!who || !body) return;
  const float health = std::clamp(body->GetPercentHealth(), 0.F, 1.F);
  ShowHealth(slot, health);
  if (has_sprites_) UIUtils::SetSprite(who->CharacterUid, *slot.IconProfile, "charGeneric");

  // When a slot gets another member, the delayed bar must not trail from the health of the
  // previous one, so the timer is triggered below.
  const bool is_new = slot.CharacterUid != who->CharacterUid;
  if (is_new) slot.CharacterUid = who->CharacterUid;
  if (!slot.HealthDelayedBar) return;
  // Only the first slot has a `HealthDelayedBar`.
  delayed_health_timer_.Start(health_bar_delay_, [this] {
    slots_.front().HealthDelayedBar->SetFillAmount(slots_.front().HealthBar->GetFillAmount());
  });
  if (is_new) delayed_health_timer_.Trigger();
}

void TagTeamInfoView::ShowHealth(const EntityInfoSlot& slot, float health) {
  const HealthBand band = GetHealthBand(health);
  slot.HealthBar->SetFillAmount(HudUtils::GetHealthFill(health));
  slot.HealthFill->SetColor(band.Fill);
  const auto set_glow = [health](ISpriteImage* glow, Vector2 full_size, const Color& color) {
    if (!glow) return;
    // Only the width follows the health: a glow of 200 by 10 becomes 50 by 10 at a health of 0.25.
    glow->SetSize({full_size.X * health, full_size.Y});
    UIUtils::UpdateRGB(*glow, color);
  };
  set_glow(slot.HealthGlowTop, slot.HealthGlowTopSize, band.TopGlow);
  set_glow(slot.HealthGlowBack, slot.HealthGlowBackSize, band.BackGlow);
  if (slot.InfoAnimator) slot.InfoAnimator->SetAnimatorBool("alive", health > 0);
}

void TagTeamInfoView::OnSwapTriggered() {
  if (swap_animator_) swap_animator_->SetAnimatorTrigger("swap");
  swap_cooldown_.Start(swap_cooldown_time_);
}

void TagTeamInfoView::EnableSwapping(bool is_enabled) {
  // `std::exchange` returns the former value, so the elements are refreshed only if the switch has
  // changed.
  if (std::exchange(is_swapping_enabled_, is_enabled) != is_enabled) UpdateSwapCooldownElements();
}

void TagTeamInfoView::UpdateSwapCooldownElements() const {
  const bool is_waiting = swap_cooldown_.IsRunning();
  if (swap_animator_) swap_animator_->SetAnimatorBool("ready", !is_waiting);
  for (const EntityInfoSlot& slot : slots_) {
    if (!slot.CooldownMask) continue;
    const bool can_come = slot.IsAvailable && is_swapping_enabled_;
    // A member who cannot come is covered fully, whatever the cooldown; otherwise the mask shrinks
    // with the share that is left. The button also needs the cooldown to be over.
    slot.CooldownMask->SetFillAmount(can_come ? swap_cooldown_.GetShareLeft() : 1);
    if (slot.InteractButton) slot.InteractButton->SetEnabled(can_come && !is_waiting);
    if (slot.InfoAnimator) slot.InfoAnimator->SetAnimatorBool("swap", is_waiting);
  }
}

}  // namespace Vantor
