#pragma once

#include "platform/math/affine.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

/// The player's ears. The listener that was enabled last counts.
class AudioListener final : public CopyableComponent<AudioListener> {
 public:
  /// The placement of the ears; the world's origin if there is no listener.
  static Affine GetEars();

 private:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace Pellix::inline Platform
