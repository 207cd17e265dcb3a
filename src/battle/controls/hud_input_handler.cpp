#include "battle/controls/hud_input_handler.h"

#include "camera_input/camera_manager.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/motion/node_movement_system.h"
#include "combat/player_orders.h"
#include "combat/weapons/weapon_sim_component.h"
#include "core/collections/tuples.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/nodes/node_network.h"
#include "entities/zones/interactables.h"
#include "game/game_service.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_swap_component.h"

namespace Vantor {
namespace {

MainCamera& GetBattleCamera() { return GameService::Get().CameraManager->MainWorldCamera; }

bool IsLocalCharacter(const Entity& entity) {
  return GameService::GetView().LocalPlayerCharacter.Get() == &entity;
}

void LowerWeapon(Entity& player) {
  if (auto* stance = player.Get<StanceSimComponent>()) stance->CommandSwitchToIdle();
}

/// Returns false if this press of the trigger only takes aim.
bool RaiseWeapon(Entity& player, const WeaponSimComponent& weapon) {
  const bool fires_at_once =
      weapon.GetInfo().IsAutoFire || weapon.GetInfo().CanAttackWhileZoomingIn;
  MainCamera& camera = GetBattleCamera();
  const std::optional<Vector3> assist = camera.CheckAimAssist();
  if (auto* stance = player.Get<StanceSimComponent>()) stance->CommandSwitchToReady();
  return !camera.ZoomInForWeapon(weapon.GetWeaponId(), assist) || fires_at_once;
}

void PressTrigger(Entity& player) {
  const EntityHandle handle(&player);
  auto* weapon = player.Get<WeaponSimComponent>();
  if (!weapon || !PlayerOrders::IsAllowed(player, HeroOrder::Fire)) return;
  // An overheated weapon can't fire until it has cooled down, so there is no shot to aim yet.
  const bool takes_aim = !GetBattleCamera().IsZoomedIn() && !weapon->IsCoolingFromHeat();
  if (takes_aim && !RaiseWeapon(player, *weapon)) return;
  weapon = handle.Find<WeaponSimComponent>();
  if (weapon) weapon->OnTriggerWeapon();
}

void ReleaseTrigger(Entity& player) {
  if (auto* weapon = player.Get<WeaponSimComponent>()) weapon->OnWeaponReleased();
}

void UseAbility(Entity& player) {
  auto* ability = player.Get<AbilitySimComponent>();
  if (ability && PlayerOrders::IsAllowed(player, HeroOrder::UseAbility)) {
    ability->TryActivateAbility();
  }
}

void Interact(Entity& player) {
  if (auto* interactable = player.Get<InteractableSimComponent>()) interactable->StartInteraction();
}

void TakeCover(Entity& player) {
  if (!PlayerOrders::IsAllowed(player, HeroOrder::TakeCover)) return;
  if (EntityUtils::CanUseCover(player)) return LowerWeapon(player);
  if (auto* stance = player.Get<StanceSimComponent>()) stance->CommandSwitchToDeflect();
}

void Dash(Entity& player, NodeLinkType direction) {
  const auto* movement = player.Get<NodeMovementComponent>();
  if (!movement || !movement->IsDirectionAvailable(direction) ||
      !PlayerOrders::IsAllowed(player, HeroOrder::Run)) {
    return;
  }
  // While the hero runs along a link, any direction other than the link's turns him back.
  NodeLink* link = movement->GetCurrentLink();
  const NodeOrder order = {.Direction = link ? link->Type : direction,
                           .IsReversed = link && link->Type != direction,
                           .StartLink = link,
                           .StartNode = movement->GetCurrentNode()};
  GetBattleCamera().ZoomOut();
  LowerWeapon(player);
  NodeMovementSystem::OrderNodeMoveTo(player, order);
}

}  // namespace

HudInputHandler::HudInputHandler(Entity& player) : player_(&player) {
  for (const EventId id : {EventId::CharacterDeathTriggered, EventId::CharacterDeactivated}) {
    events_.OnClient(id, [this](const Entity& character) { OnCharacterGone(character); });
  }
  events_.OnClient(EventId::CharacterActivated, [this](Entity& character) {
    if (IsLocalCharacter(character)) player_ = &character;
  });
  events_.OnClient(EventId::IncapacitateStateChanged, [](const Entity& character) {
    if (!IsLocalCharacter(character)) return;
    MainCamera& camera = GetBattleCamera();
    const auto* weapon = character.Get<WeaponSimComponent>();
    if (EntityUtils::IsIncapacitated<LookSimComponent>(character)) {
      camera.ZoomOut();
    } else if (weapon && weapon->IsTriggerHeld() && !camera.IsZoomedIn()) {
      // The hero has recovered, for example from being blinded, and is still firing.
      camera.ZoomInForWeapon(weapon->GetWeaponId(), camera.CheckAimAssist());
    }
  });

  OnEvent(EventId::DashLeftButtonClicked, [](Entity& hero) { Dash(hero, NodeLinkType::Left); });
  OnEvent(EventId::DashRightButtonClicked, [](Entity& hero) { Dash(hero, NodeLinkType::Right); });
  OnEvent(EventId::UIAbilityButtonClicked, UseAbility);
  OnEvent(EventId::UIInteractableButtonClicked, Interact);
  OnEvent(EventId::UIAttackButtonPressed, PressTrigger);
  OnEvent(EventId::UIAttackButtonReleased, ReleaseTrigger);
  events_.OnClient(EventId::UITakeCoverButtonClicked, [] { GetBattleCamera().ZoomOut(); });
  OnEvent(EventId::UITakeCoverButtonClicked, TakeCover);
  events_.OnClient(EventId::UIBenchedCharacterButtonTapped,
                   [this](const Boxed<int32_t>& index) { RequestSwap(index.Value); });
}

void HudInputHandler::OnEvent(EventId id, void (*order)(Entity&)) {
  events_.OnClient(id, [this, order] {
    if (Entity* player = player_.Get()) order(*player);
  });
}

void HudInputHandler::OnCharacterGone(const Entity& character) {
  if (player_.Get() != &character) return;
  GetBattleCamera().ZoomOut();
  player_ = {};
}

void HudInputHandler::RequestSwap(int32_t index) const {
  Entity* player = player_.Get();
  PlayerManagerComponent* manager = PlayerManagerComponent::Of(player);
  auto* swap = player_.Find<TagTeamSwapComponent>();
  if (!manager || !swap || !swap->IsSwapAllowed()) return;
  TagTeamInfo& team = manager->TagTeamInfo;
  if (index == team.ActiveIndex) return;
  if (swap->GetDesiredCharacterIndex() == team.ActiveIndex) swap->CommandSwapRequest(team, index);
  if (Entity* leader = player_.Get()) LowerWeapon(*leader);
}

}  // namespace Vantor
