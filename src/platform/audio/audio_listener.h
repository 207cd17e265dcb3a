#pragma once

#include "platform/math/affine.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

/// The player's ears. The last one that was enabled counts.
class AudioListener final : public CopyableComponent<AudioListener> {
 public:
  /// Where the ears are; the middle of the world if there are none.
  static Affine GetEars();

 private:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace Pellix::inline Platform
