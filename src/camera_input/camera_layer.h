#pragma once

#include <cstdint>

#include "core/host/service.h"
#include "core/vantor.h"

namespace Vantor {

/// The layers of scene objects that mean something to the program.
class CameraLayer {
 public:
  static constexpr int DEFAULT = 0;
  static constexpr int WORLD = 9;
  // Colliders of the simulations, each for itself.
  static constexpr int CLIENTSIM = 12;
  static constexpr int SERVERSIM = 13;
  /// Scenery, which both simulations share.
  static constexpr int STATICENVIRONMENT = 16;
  static constexpr int CHARACTER = 19;

  /// Parts of a model on these layers go where the model goes; others stay where art has put them.
  static constexpr int WHITELISTED_CHANGEABLE_LAYERS[] = {DEFAULT};

  /// That of the current simulation.
  static int GetSimLayer() { return Service::GetSim().IsClient() ? CLIENTSIM : SERVERSIM; }
  static constexpr uint32_t ToMask(int layer) { return 1U << layer; }
};

}  // namespace Vantor
