#pragma once

#include "camera_input/camera_layer.h"
#include "combat/health/health_sim_component.h"
#include "entities/zones/world_queries.h"
#include "game/game_service.h"

namespace Vantor {

/// Calls `visit` with each entity of the current simulation that is in the volume and has health.
/// `visit` must not start another volume query, which would throw.
void VisitHealthIn(ICollisionVolume& volume, auto&& visit) {
  GameService::Get().VolumesManager->GetAndProcessCollidingEntities(
      volume, CameraLayer::ToMask(CameraLayer::GetSimLayer()), [&](Entity& entity) {
        if (entity.Has<HealthSimComponent>()) visit(entity);
      });
}

}  // namespace Vantor
