#pragma once

#include <span>
#include <string>

#include "core/vantor.h"
#include "platform/rendering/picture.h"

namespace Vantor {

class ICollisionVolume;

/// The world of the current simulation from above, as its queries find it; x grows to the right and
/// z upwards. Higher things are brighter: scenery grey, other colliders brown. Zones are green and
/// volumes, where they meet the ground, red. Links are blue, or dark red while they are disabled.
/// Endpoints are white, cover is yellow, or orange while it is claimed. Bodies are pink, with a
/// stroke in the direction that they face and a thin line to their destination.
class WorldPicture {
 public:
  static constexpr float PIXELS_PER_UNIT = 16;

  /// Shows the area of all nodes and bodies, with a margin.
  explicit WorldPicture(std::span<const ICollisionVolume* const> volumes = {});

  /// Writes "pictures/NAME.png" in the build folder.
  void Save(const std::string& name) const;
  /// The colour at a position, which must be in the picture.
  Color32 GetColor(const Vector3& place) const;

  static constexpr Color32 BODY = {255, 60, 200};
  static constexpr Color32 LINK = {70, 130, 255};
  static constexpr Color32 DISABLED_LINK = {150, 30, 30};

 private:
  void Frame();
  void DrawGround(std::span<const ICollisionVolume* const> volumes);
  void DrawNetworks();
  void DrawBodies();
  /// With round ends; `radius` in units.
  void DrawLine(const Vector3& from, const Vector3& to, float radius, Color32 color);
  /// The position of a pixel's centre.
  Vector3 GetPlace(int x, int y) const;
  /// The pixel that shows a position, or the nearest one if it is outside.
  std::pair<int, int> GetPixel(const Vector3& place) const;

  Vector3 corner_;  // The lower left one.
  Picture picture_;
};

}  // namespace Vantor
