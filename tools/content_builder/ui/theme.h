#pragma once

#include <map>
#include <string>

#include "art/palette.h"
#include "platform/animation/animation_clip.h"

namespace Vantor {

/// What layouts can name, apart from parts.
struct Theme {
  struct SpritePlace {
    std::string Bundle;  // Its file name.
    std::string Name;    // Its name in that bundle.
  };

  Palette Colors;
  std::map<std::string, Pellix::AnimationClip> Clips;
  std::map<std::string, SpritePlace> Sprites;
};

}  // namespace Vantor
