#pragma once

#include <cstdint>

#include "core/host/service.h"
#include "core/vantor.h"

namespace Vantor {

/// The layers of scene objects that the program uses.
class CameraLayer {
 public:
  static constexpr int DEFAULT = 0;
  static constexpr int TRANS_VFX = 1;
  static constexpr int UI = 5;
  static constexpr int UI_VFX = 8;
  static constexpr int WORLD = 9;
  /// Models that are shown in images of UI screens.
  static constexpr int GEOMETRY = 10;
  static constexpr int WIPE = 11;
  // The colliders of each simulation.
  static constexpr int CLIENTSIM = 12;
  static constexpr int SERVERSIM = 13;
  static constexpr int NAVIGATION = 14;
  static constexpr int BACKGROUND = 15;
  /// Scenery, with colliders that the client and server simulations share.
  static constexpr int STATICENVIRONMENT = 16;
  static constexpr int AIMASSIST = 17;
  static constexpr int CINEMATIC = 18;
  static constexpr int CHARACTER = 19;

  /// When a map, effect, projectile or cinematic is moved to another layer, only its parts on these
  /// layers move. Its other parts keep the layer that art gave them.
  static constexpr int WHITELISTED_CHANGEABLE_LAYERS[] = {DEFAULT};

  /// The layer with the colliders of the current simulation.
  static int GetSimLayer() { return Service::GetSim().IsClient() ? CLIENTSIM : SERVERSIM; }
  static constexpr uint32_t ToMask(auto... layers) { return ((1U << layers) | ...); }
};

/// Cameras with a higher depth draw later.
class CameraDepth {
 public:
  static constexpr int WORLD = 0;
  static constexpr int UI = 1;
  static constexpr int GEOMETRY = 1;
  static constexpr int UI_VFX = 2;
  static constexpr int UI_BASED_CINEMATIC = 3;
  static constexpr int WIPE = 4;
};

}  // namespace Vantor
