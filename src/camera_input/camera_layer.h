#pragma once

#include <cstdint>

#include "core/host/service.h"
#include "core/vantor.h"

namespace Vantor {

/// The layers of scene objects that mean something to the program.
class CameraLayer {
 public:
  // Colliders of the simulations, each for itself.
  static constexpr int CLIENTSIM = 12;
  static constexpr int SERVERSIM = 13;
  /// Scenery, which both simulations share.
  static constexpr int STATICENVIRONMENT = 16;

  /// That of the current simulation.
  static int GetSimLayer() { return Service::GetSim().IsClient() ? CLIENTSIM : SERVERSIM; }
  static constexpr uint32_t ToMask(int layer) { return 1U << layer; }
};

}  // namespace Vantor
