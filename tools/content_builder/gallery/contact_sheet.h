#pragma once

#include <span>

#include "art/atlas.h"

namespace Vantor {

/// The middle part of a picture, no larger than the picture; opaque, as on a display.
Pellix::Picture Crop(const Pellix::Picture& picture, PictureSize size);
/// Scales the picture down to half its width and half its height.
Pellix::Picture Halve(const Pellix::Picture& picture);
/// Arranges the pictures in rows, from left to right.
Pellix::Picture MakeContactSheet(std::span<const Pellix::Picture> pictures);

}  // namespace Vantor
