#include "presentation/health_bar_true_system.h"

#include <algorithm>
#include <cmath>

#include "camera_input/camera_manager.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "combat/weapons/target_sim_component.h"
#include "entities/characters/character_component.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "platform/rendering/camera.h"
#include "teams/character_utils.h"

namespace Vantor {

static bool IsOnScreen(const Vector3& viewport_point) {
  constexpr float kReach = 0.5F + HealthBarTrueSystem::CULL_PADDING_PCT;
  return std::abs(viewport_point.X - 0.5F) < kReach && std::abs(viewport_point.Y - 0.5F) < kReach &&
         viewport_point.Z > 0;
}

/// The position of a figure's health bar or icon in the world.
static Vector3 GetPointAbove(const Entity& entity) {
  // The distance above the aimed point, as a share of that point's height: giants need more.
  constexpr float kClearOfHat = 0.65F;
  Vector3 point = CharacterUtils::GetEntityTargetPosition(entity);
  const Ref<SceneObject> model = EntityUtils::GetEntitySceneObject(entity);
  const float height = model ? point.Y - model->GetPosition().Y : 0;
  point.Y += std::max(HealthBarTrueSystem::HEALTH_BAR_VERTICAL_OFFSET, height * kClearOfHat);
  return point;
}

HealthBarTrueSystem::HealthBarTrueSystem() : TrueSystem(SystemId::HealthBarTrue) {
  for (const EventId id : {EventId::CharacterDeathTriggered, EventId::CharacterDeactivated,
                           EventId::CharacterDestroyed}) {
    events_.OnClient(id, [this](Entity& entity) { ClearEntity(entity); });
  }
}

void HealthBarTrueSystem::OnSystemTrueFrameTime(float, Entity& entity) {
  const EntityHandle& hero = GameService::GetView().LocalPlayerCharacter;
  const auto* aim = hero.Find<TargetSimComponent>();
  const auto* health = entity.Get<HealthSimComponent>();
  if (!aim || !health || health->IsDead() || health->WasDeathEventTriggered()) return;

  const bool is_target = aim->GetTarget() == &entity;
  const bool has_icon = !entity.Get<CharacterComponent>()->CombatIcon.empty();
  const bool is_enemy = !CharacterUtils::IsOnTeam(entity, CharacterUtils::GetTeam(*hero.Get()));
  if (!is_enemy || !(is_target || has_icon)) return ClearEntity(entity);

  HealthBarEventInfo icon(&entity);
  icon.Position = GetPointAbove(entity);
  const Vector3 point =
      GameService::Get().CameraManager->MainWorldCamera.GetCam()->WorldToViewportPoint(
          icon.Position);
  if (!IsOnScreen(point)) return ClearEntity(entity);

  if (std::ranges::count(visible_entities_, &entity, &EntityHandle::Get) == 0) {
    visible_entities_.emplace_back(&entity);
  }
  if (is_target) return ShowHealthBar(entity, point);
  SendClientEvent(EventId::CombatIconShown, icon);
  HideHealthBar(entity);
}

void HealthBarTrueSystem::ShowHealthBar(Entity& entity, const Vector3& viewport_point) {
  health_bar_owner_ = &entity;
  HealthBarEventInfo bar(&entity);
  bar.Position = viewport_point;
  bar.HealthPct = entity.Get<HealthSimComponent>()->GetPercentHealth();
  bar.IsVisible = true;
  for (const EventId id :
       {EventId::HealthBarPositioned, EventId::HealthAmtUpdated, EventId::HealthBarShown}) {
    SendClientEvent(id, bar);
  }
  SendClientEvent(EventId::CombatIconHidden, entity);
}

void HealthBarTrueSystem::HideHealthBar(Entity& entity) {
  if (health_bar_owner_.Get() != &entity) return;
  health_bar_owner_ = {};
  SendClientEvent(EventId::HealthBarShown, HealthBarEventInfo(&entity));
}

void HealthBarTrueSystem::ClearEntity(Entity& entity) {
  const auto is_him = [&](const EntityHandle& each) { return each.Get() == &entity; };
  if (std::erase_if(visible_entities_, is_him) == 0) return;
  HideHealthBar(entity);
  SendClientEvent(EventId::CombatIconHidden, entity);
}

}  // namespace Vantor
