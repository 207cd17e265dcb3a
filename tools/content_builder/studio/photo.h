#pragma once

#include "platform/rendering/picture.h"
#include "studio/depth_picture.h"

namespace Vantor {

/// How a stage is seen and lit. Lights are red, green and blue, where 1 leaves a colour as it is.
struct Shot {
  int Width = 1;
  int Height = 1;
  Viewpoint View;
  /// Shadows fall within this distance of the target.
  float Reach = 1;
  /// Surfaces within about this distance of each other get less light, as in corners.
  float CornerSize = 0.1F;

  Pellix::Vector3 ToSun = {0, 1, 0};
  Pellix::Vector3 Sunlight;
  Pellix::Vector3 FromAbove;
  Pellix::Vector3 FromBelow;
  /// The light on edges that are turned away from the sun.
  Pellix::Vector3 RimLight;
  /// The width of a dark line around things, in pixels.
  float Outline = 0;

  /// A cubemap; without one the background is transparent.
  const Pellix::PixelTexture* Sky = nullptr;
  Pellix::Vector3 SkyTint = Pellix::Vector3::One();
  Pellix::Vector3 FogColor;
  /// The distances at which fog begins and hides everything; no fog if they are equal.
  Pellix::Vector2 FogRange;
};

/// Needs no display, and gives the same picture on every machine.
Pellix::Picture TakePhoto(const Stage& stage, const Shot& shot);

}  // namespace Vantor
