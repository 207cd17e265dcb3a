#include "presentation/projectiles/projectile_view_system.h"

#include "combat/projectiles/projectile_protection.h"
#include "game/payloads/combat_payloads.h"
#include "presentation/projectiles/projectile_view_component.h"

namespace Vantor {

static ProjectileViewComponent* FindActiveView(const Entity* entity) {
  auto* view = entity ? entity->Get<ProjectileViewComponent>() : nullptr;
  return view && view->IsActive() ? view : nullptr;
}

ProjectileViewSystem::ProjectileViewSystem() : ViewSystem(SystemId::ProjectileView) {
  events_.OnClient(EventId::EntityDamaged, [](EntityDamagedEventInfo& info) {
    if (const auto* view = FindActiveView(info.ProjectileEntity)) view->SendDamagedEvent(info);
  });
  events_.OnClient(EventId::ProjectileDeflected, [](const ProjectileProtectionEventCookie& cookie) {
    if (auto* view = FindActiveView(&cookie.Entity)) view->ProcessDeflection(cookie);
  });
  for (const EventId id : {EventId::ProjectileFrozen, EventId::ProjectileUnFrozen}) {
    events_.OnClient(id, [id](Entity& entity) {
      if (auto* view = FindActiveView(&entity)) view->SetFrozen(id == EventId::ProjectileFrozen);
    });
  }
}

void ProjectileViewSystem::OnSystemViewFrameTime(float dt, Entity& entity) {
  if (auto* view = FindActiveView(&entity)) view->Update(dt);
}

}  // namespace Vantor
