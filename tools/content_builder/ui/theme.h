#pragma once

#include <map>
#include <string>

#include "art/palette.h"
#include "platform/animation/animation_clip.h"

namespace Vantor {

/// The colours, sprites and animation clips that layouts can name.
struct Theme {
  struct SpritePlace {
    std::string Bundle;  // The bundle's file name.
    std::string Name;    // The sprite's name in that bundle.
  };

  Palette Colors;
  std::map<std::string, Pellix::AnimationClip> Clips;
  std::map<std::string, SpritePlace> Sprites;
};

}  // namespace Vantor
