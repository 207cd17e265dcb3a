#pragma once

#include <span>
#include <string>

#include "core/vantor.h"
#include "platform/rendering/picture.h"

namespace Vantor {

class ICollisionVolume;

/// The current simulation seen from above; x grows to the right and z upwards. Scenery is grey and
/// other colliders are brown, brighter the higher they are. Zones are green. Volumes are red where
/// they meet the ground. Links are blue, or dark red while they are disabled. Endpoints are white.
/// Cover is yellow, or orange while it is claimed. Bodies are pink, with a stroke in the direction
/// that they face and a thin line to their destination.
class WorldPicture {
 public:
  static constexpr float PIXELS_PER_UNIT = 16;

  /// Shows the area of all nodes and bodies, with a margin.
  explicit WorldPicture(std::span<const ICollisionVolume* const> volumes = {});

  /// Writes "pictures/NAME.png" in the build folder.
  void Save(const std::string& name) const;
  /// The colour at a position; outside the picture, the colour of the nearest pixel.
  Color32 GetColor(const Vector3& place) const;

  static constexpr Color32 BODY = {255, 60, 200};
  static constexpr Color32 LINK = {70, 130, 255};
  static constexpr Color32 DISABLED_LINK = {150, 30, 30};

 private:
  void Frame();
  void DrawGround(std::span<const ICollisionVolume* const> volumes);
  void DrawNetworks();
  void DrawBodies();
  /// Draws a line with round ends. `radius`: half the line's width, in units of the world.
  void DrawLine(const Vector3& from, const Vector3& to, float radius, Color32 color);
  /// The position of a pixel's centre.
  Vector3 GetPlace(int x, int y) const;
  /// The pixel that shows a position, or the nearest one if it is outside.
  std::pair<int, int> GetPixel(const Vector3& place) const;

  Vector3 corner_;  // The lower left one.
  Picture picture_;
};

}  // namespace Vantor
