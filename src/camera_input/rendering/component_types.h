#pragma once

#include "camera_input/rendering/scene_gi_data.h"
#include "camera_input/rendering/weapon_trail.h"

namespace Pellix {

/// Makes these components available to content.
inline void RegisterLightPacksAndTrails() {
  SceneGIData::Register();
  WeaponTrail::Register();
}

}  // namespace Pellix
