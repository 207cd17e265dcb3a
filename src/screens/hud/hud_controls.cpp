/*
 * Turns presses of the HUD's buttons into client events and works out from the hero's components
 * and the scripts' locks which buttons are enabled. The trigger carries state from one update to
 * the next: a press made too early is remembered and sent once the hero is ready, and a release is
 * sent when he can no longer fire. Icons take a separate path: they change with the hero or his
 * weapon, and only after the sprites have loaded. Methods that take a hero rely on their caller to
 * have checked that there is one.
 */
#include "screens/hud/hud_controls.h"

#include <utility>

#include "combat/abilities/ability_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/melee/melee_attack_sim_component.h"
#include "combat/player_orders.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/content_database.h"
#include "content/schema/combat_sheets.h"
#include "core/collections/tuples.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "game/game_utils.h"
#include "match/running_battle.h"
#include "screens/hud/hud_reticle.h"
#include "screens/hud/hud_utils.h"
#include "screens/hud/widgets/tag_team_info_view.h"
#include "teams/character_utils.h"
#include "teams/tag_team_swap_component.h"
#include "ui/bindings/hud_elements.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

// An icon id that is empty, which is also the default passed to the lookup, gives way to
// `fallback`.
static std::string_view GetAbilityIcon(std::string_view ability_uid, std::string_view fallback) {
  const std::string_view icon =
      Service::GetContentDatabase().GetString(ability_uid, AbilitiesColumnId::IconId, "");
  return icon.empty() ? fallback : icon;
}

HudControls::HudControls(HudElements& elements, TagTeamInfoView& bench)
    : elements_(elements), bench_(bench), cover_cooldown_([this] {
        // Plays the animation only if the callback finds that the cooldown is no longer running.
        if (!cover_cooldown_.IsRunning()) {
          elements_.GetAbilitySWButton().SetAnimatorTrigger("Ready");
        }
      }) {
  BindButtons();
  ObserveScripts();

  events_.OnClient(EventId::StanceTransitionToDeflectStarted,
                   [this](const Entity& character) { HandleCoverButtonCooldownSet(character); });
  for (const EventId id : {EventId::CharacterActivated, EventId::WeaponChanged}) {
    // These events can concern any character, so those of others are ignored.
    events_.OnClient(id, [this](const Entity& character) {
      if (HudUtils::IsHero(&character)) RefreshIcons();
    });
  }
  // Binds each pair of opposite events to one handler, with `is_on` telling them apart. Note that
  // the thumbstick image is switched on by the release of the stick and off by its use.
  for (const bool is_on : {true, false}) {
    events_.OnClient(is_on ? EventId::CameraZoomInStarted : EventId::CameraZoomOutStarted,
                     [this, is_on] {
                       is_weapon_zoomed_in_ = is_on;
                       SetWeaponColorState();
                     });
    events_.OnClient(is_on ? EventId::ThumbStickReleased : EventId::ThumbStickInUse, [this, is_on] {
      HudUtils::SwitchTrigger(elements_.GetThumbstickImage(), is_on);
    });
  }
}

void HudControls::BindButtons() {
  elements_.GetTriggerButton().OnPress = lifetime_.Bind([this] {
    is_trigger_held_ = true;
    // Otherwise the press is sent as soon as the hero can fire, if the trigger is still held.
    if (can_fire_) SendClientEvent(EventId::UIAttackButtonPressed);
  });
  elements_.GetTriggerButton().OnRelease = lifetime_.Bind([this] { ReleaseTrigger(); });
  const std::pair<IButton&, EventId> clicks[] = {
      {elements_.GetAbilityPrimaryButton(), EventId::UIAbilityButtonClicked},
      {elements_.GetDashLeftButton(), EventId::DashLeftButtonClicked},
      {elements_.GetDashRightButton(), EventId::DashRightButtonClicked},
      {elements_.GetSpecialNEButton(), EventId::MeleeButtonClicked}};
  for (const auto& [button, event] : clicks) {
    // This handler captures just the event's id and not `this`, so unlike the others it needs no
    // binding to `lifetime_`.
    button.OnClick = [id = event] { SendClientEvent(id); };
  }
  elements_.GetAbilitySWButton().OnClick = lifetime_.Bind([this] {
    // The hero is looked up after the event has been sent, since its observers may have changed
    // who he is.
    SendClientEvent(EventId::UITakeCoverButtonClicked);
    // With the trigger still held, a hero who takes cover would get up again to fire.
    const Entity* hero = HudUtils::GetHero().Get();
    if (hero && EntityUtils::CanUseCover(*hero)) ReleaseTrigger();
  });
  // Stays hidden until an update finds a hero with a melee attack outside the arena.
  elements_.GetSpecialNEButton().SetVisible(false);
  // A script enables this button by sending `OptionsButtonDisabled` with false.
  elements_.GetSettingsButton().SetEnabled(false);
  elements_.GetSettingsButton().SetVisible(false);
}

void HudControls::ObserveScripts() {
  constexpr std::pair<EventId, Lock> kLocks[LockCount] = {
      {EventId::AttackButtonDisabled, Attack},   {EventId::MeleeButtonDisabled, Melee},
      {EventId::AbilityButtonDisabled, Ability}, {EventId::MovementButtonsDisabled, Movement},
      {EventId::SwapButtonsDisabled, Swap},      {EventId::CoverButtonDisabled, Cover},
      {EventId::OptionsButtonDisabled, Options}};
  for (const auto& [event, control] : kLocks) {
    events_.OnClient(event, [this, lock = control](const Boxed<bool>& is_locked) {
      // The events are named after disabling, so true locks a control and false frees it. A lock
      // belongs to the control and not to a hero, so it outlasts a swap.
      is_locked_[lock] = is_locked.Value;
      // Applied here because `UpdateButtonStates` doesn't handle the settings button, and returns
      // early without a hero.
      if (lock == Options) elements_.GetSettingsButton().SetEnabled(!is_locked.Value);
      UpdateButtonStates();
    });
  }

  struct Spotlight {
    EventId Event;
    IElement* Element;
    const char* Parameter;
  };
  const Spotlight spotlights[] = {
      {EventId::HudFireWeaponButtonFlashToggled, &elements_.GetTriggerButton(), "Spotlight"},
      {EventId::HudFireSpecialButtonFlashToggled, &elements_.GetAbilityPrimaryButton(),
       "Spotlight"},
      {EventId::HudDashLeftButtonFlashToggled, &elements_.GetDashElement(), "LeftSpotlight"},
      {EventId::HudDashRightButtonFlashToggled, &elements_.GetDashElement(), "RightSpotlight"}};
  for (const Spotlight& spotlight : spotlights) {
    // The payload's mere presence is the signal: an object turns the spotlight on and null turns
    // it off. The row is captured by copy, since the table is local to this method. Both dash rows
    // share one element and differ in the animator parameter.
    events_.OnClient(spotlight.Event, [spotlight](Object* is_on) {
      spotlight.Element->SetAnimatorBool(spotlight.Parameter, is_on != nullptr);
    });
  }
}

void HudControls::ReleaseTrigger() {
  // The flag is cleared before the event is sent, so each press is released at most once here,
  // even if the button, taking cover and hiding the HUD all call this, or an observer calls it
  // again.
  if (std::exchange(is_trigger_held_, false)) SendClientEvent(EventId::UIAttackButtonReleased);
}

// Enabling and disabling the buttons

void HudControls::UpdateButtonStates() {
  const Entity* hero = HudUtils::GetHero().Get();
  if (!hero) return;
  // A lock can only take away: the hero's own component must be enabled too.
  bench_.EnableSwapping(EntityUtils::IsEnabled<TagTeamSwapComponent>(*hero) && !is_locked_[Swap]);
  UpdateButtonStateForAbility(*hero);
  UpdateButtonStateForMovement(*hero);
  UpdateButtonStateForSpecial(*hero);
  UpdateButtonStateForCover(*hero);
  // Last, since it may send an event, whose observers may destroy the hero.
  UpdateButtonStateForWeapon(*hero);
}

// Judges the trigger at two levels. `can_fire_` decides whether it is lit, and `shooter_` is set
// only if a press would take effect right now. A hero who runs thus has a lit trigger but isn't a
// shooter.
void HudControls::UpdateButtonStateForWeapon(const Entity& hero) {
  const auto* weapon = hero.Get<WeaponSimComponent>();
  // A null weapon makes this false, which is what lets the conditions below use `weapon` without
  // another check.
  can_fire_ = weapon && weapon->IsEnabled() && !weapon->IsCoolingFromHeat() && !is_locked_[Attack];
  elements_.GetTriggerButton().ToggleVisuallyDisabledState(!can_fire_);
  // A press can't fire while the hero runs or his charging weapon cools down, and would end a
  // deflection. If the trigger is still held afterwards, or when another hero takes over, the HUD
  // sends a new press.
  const bool is_ready = can_fire_ && !hero.Is(&MovementSimComponent::IsMoving) &&
                        !hero.Is(&StanceSimComponent::IsDeflecting) &&
                        (!weapon->GetInfo().IsChargeShot || weapon->IsCooledDown());
  const InstanceId shooter = is_ready ? hero.GetInstanceId() : InstanceId();
  // True only in the update in which this hero becomes ready. If the trigger is held during a run,
  // `shooter_` is empty; when he stops, it changes to his id and one press is sent. In the next
  // update the ids are equal and nothing is sent. A swap to another ready hero changes the id too.
  const bool is_new = std::exchange(shooter_, shooter) != shooter && is_ready;
  // The held flag stays set, because the finger is still down and a new press must follow when the
  // hero can fire again. The two events exclude each other within an update, as `is_new` requires
  // `can_fire_`.
  if (is_trigger_held_ && !can_fire_) SendClientEvent(EventId::UIAttackButtonReleased);
  if (is_trigger_held_ && is_new) SendClientEvent(EventId::UIAttackButtonPressed);
}

void HudControls::UpdateButtonStateForAbility(const Entity& hero) {
  const auto* ability = hero.Get<AbilitySimComponent>();
  const bool is_in_cooldown = ability && ability->IsInCooldown();
  const bool is_ready = ability && ability->IsEnabled() && !is_in_cooldown && !is_locked_[Ability];
  IButton& button = elements_.GetAbilityPrimaryButton();
  button.SetEnabled(is_ready && PlayerOrders::IsAllowed(hero, HeroOrder::UseAbility));
  // The mask shows the share of the cooldown that is left: 2000 of 8000 gives 0.25. The lower
  // limit of 1 prevents a division by zero when the total is 0.
  elements_.GetBotRightAbilityPrimaryCooldownMaskImage().SetFillAmount(
      is_in_cooldown ? static_cast<float>(ability->GetRemainingCooldownTime()) /
                           static_cast<float>(std::max(ability->GetTotalAbilityCooldown(), 1U))
                     : 0);
  // The exchange stores the new state in every update, so the animation can play only in the one
  // in which the cooldown has just ended. If the ability is locked or disabled at that moment, the
  // animation is skipped and not made up for later.
  if (std::exchange(was_ability_in_cooldown_, is_in_cooldown) && is_ready) {
    button.SetAnimatorTrigger("Ready");
  }
}

void HudControls::UpdateButtonStateForMovement(const Entity& hero) const {
  const auto* nodes = hero.Get<NodeMovementComponent>();
  const bool can_move = nodes && nodes->IsEnabled() &&
                        EntityUtils::IsEnabled<MovementSimComponent>(hero) && !is_locked_[Movement];
  // Being enabled and being visible are independent: a lock disables both dash buttons, while a
  // missing link hides the button of that side alone. Without a node component the buttons are
  // disabled but their visibility is left as it was.
  const auto update = [&](IButton& button, NodeLinkType direction, std::string_view no_way) {
    button.SetEnabled(can_move);
    if (!nodes) return;
    button.SetVisible(nodes->IsDirectionAvailable(direction));
    elements_.GetDashElement().SetAnimatorBool(no_way, !button.IsVisible());
  };
  update(elements_.GetDashLeftButton(), NodeLinkType::Left, "LeftDisabled");
  update(elements_.GetDashRightButton(), NodeLinkType::Right, "RightDisabled");
}

void HudControls::UpdateButtonStateForSpecial(const Entity& hero) const {
  const auto& battle = GameService::Get().Battle;
  // In the arena heroes can't leap at enemies.
  const bool can_leap = !battle || battle->GetGameMode() != VantorGameMode::ArenaPvP;
  // A null `melee` covers both the arena and a hero without this attack, and hides the button.
  const auto* melee = can_leap ? hero.Get<MeleeAttackSimComponent>() : nullptr;
  elements_.GetSpecialNEButton().SetVisible(melee != nullptr);
  float readiness = 0;
  if (melee && melee->IsEnabled() && !is_locked_[Melee]) {
    const MeleeWeapon& weapon = melee->GetWeapon();
    // This mask fills up as the cooldown passes, the reverse of the ability's: with 3 of 12
    // seconds left it is 1 - 0.25 = 0.75. After the cooldown it is 1 or 0, depending on whether an
    // attack is possible now.
    readiness = weapon.IsInCooldown()
                    ? 1 - weapon.GetCooldownTimeRemainingSec() / weapon.GetCooldownTimeSec()
                    : static_cast<float>(melee->IsReadyToAttack());
  }
  elements_.GetBotRightSpecialNESpecialNECooldownMaskImage().SetFillAmount(readiness);
}

void HudControls::UpdateButtonStateForCover(const Entity& hero) {
  const bool uses_cover = EntityUtils::CanUseCover(hero);
  // The cooldown belongs to deflecting. One left over from a previous hero would otherwise keep
  // the button disabled for a hero who uses cover.
  if (uses_cover) cover_cooldown_.Stop();
  const auto* stance = hero.Get<StanceSimComponent>();
  // With the trigger held, the hero would get up again to fire, for instance after a run.
  const bool is_hidden_already = uses_cover && EntityUtils::IsInIdleMode(hero) && !is_trigger_held_;
  // A hero without a stance component counts as enabled here, whereas a missing weapon or ability
  // disables its button.
  elements_.GetAbilitySWButton().SetEnabled((!stance || stance->IsEnabled()) &&
                                            !is_locked_[Cover] && !is_hidden_already &&
                                            !cover_cooldown_.IsRunning());
  // Fills from 0 towards 1 while the cooldown runs, so a quarter left gives 0.75, and drops to 0
  // when it ends.
  elements_.GetCooldownMaskSWImage().SetFillAmount(
      cover_cooldown_.IsRunning() ? 1 - cover_cooldown_.GetShareLeft() : 0);
}

void HudControls::HandleCoverButtonCooldownSet(const Entity& character) {
  // Heroes who can use cover have no cooldown on this button, so only a hero who can't gets past
  // this check.
  if (!HudUtils::IsHero(&character) || EntityUtils::CanUseCover(character)) return;
  if (const std::optional<int> time = CharacterUtils::TryGetCoverAbilityCooldown(character)) {
    // The time is configured in milliseconds, so 4000 starts a cooldown of 4 seconds. Without a
    // configured time the button stays usable.
    cover_cooldown_.Start(static_cast<float>(*time) * GameUtils::MS_TO_S);
  }
}

// Icons

void HudControls::OnSpritesLoaded() {
  // Earlier calls of `RefreshIcons` returned without effect, so the flag must be set before the
  // refresh that makes up for them.
  has_sprites_ = true;
  RefreshIcons();
}

void HudControls::RefreshIcons() {
  const Entity* hero = HudUtils::GetHero().Get();
  if (!hero || !has_sprites_) return;
  const auto* ability = hero->Get<AbilitySimComponent>();
  const std::string_view icon = ability ? GetAbilityIcon(ability->GetAbilityUid(), "") : "";
  elements_.GetIcnAbilityImage().SetVisible(!icon.empty());
  if (!icon.empty()) UIUtils::SetSprite(icon, elements_.GetIcnAbilityImage());
  // Unlike the ability's image, which is hidden when it has no icon, this one falls back to a
  // general cover icon.
  UIUtils::SetSprite(
      GetAbilityIcon(CharacterUtils::TryGetCoverAbilityId(*hero).value_or(""), "img_cover"),
      elements_.GetIcnGrenadeBaseImage());
  RefreshWeaponIcons(*hero);
}

void HudControls::RefreshWeaponIcons(const Entity& hero) {
  const auto* weapon = hero.Get<WeaponSimComponent>();
  if (!weapon || !weapon->HasWeapon()) return;
  // Kept in a field because zoom events recolour the icon later without looking at the hero. It
  // must be up to date before the call of `SetWeaponColorState` below.
  is_weapon_sniper_ = HudReticle::HasScope(hero);
  UIUtils::SetSprite(is_weapon_sniper_ ? "TriggerInnerSniper" : "TriggerInnerStandard",
                     elements_.GetTriggerInnerImage());
  elements_.GetButtonRimChargedImage().SetVisible(weapon->GetInfo().IsChargeShot);
  elements_.GetButtonRimStandardImage().SetVisible(!weapon->GetInfo().IsChargeShot);
  const std::string_view icon =
      Service::GetContentDatabase().GetString(weapon->GetWeaponId(), WeaponsColumnId::IconId, "");
  // Without an icon the image keeps the sprite that it has.
  if (!icon.empty()) UIUtils::SetSprite(icon, elements_.GetWeaponIconImage());
  SetWeaponColorState();
}

/// The icon of a weapon with a scope is dark while a press would only zoom in.
void HudControls::SetWeaponColorState() const {
  // Zoom matters only for a weapon with a scope; any other counts as firing in both states.
  const bool fires = !is_weapon_sniper_ || is_weapon_zoomed_in_;
  elements_.GetWeaponIconImage().SetColor(fires ? UIUtils::WEAPON_ICON_FIRE_COLOR
                                                : UIUtils::WEAPON_ICON_SCOPE_COLOR);
  elements_.GetTriggerInnerImage().SetColor(fires ? UIUtils::WEAPON_TRIGGER_FIRE_COLOR
                                                  : UIUtils::WEAPON_TRIGGER_SCOPE_COLOR);
}

}  // namespace Vantor
