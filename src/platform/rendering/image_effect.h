#pragma once

#include "platform/rendering/render_texture.h"
#include "platform/scenes/behaviour.h"

namespace Pellix::inline Platform {

/// Post-processes the picture of the camera on the same object. Several effects run in the order of
/// the components.
class ImageEffect : public Behaviour {
 public:
  /// Fills `target` (null: the screen), usually by a `Draw` of `source`.
  virtual void OnRenderImage(const Ref<RenderTexture>& source,
                             const Ref<RenderTexture>& target) = 0;
};

}  // namespace Pellix::inline Platform
