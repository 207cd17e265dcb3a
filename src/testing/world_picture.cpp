/*
 * Paints a top view of the running simulation into a picture that can be saved or probed for
 * colours. The constructor does all the drawing: Frame sets the corner and the size, DrawGround
 * appends the pixels, and the networks and then the bodies are painted over them. GetPlace and
 * GetPixel convert between pixels and world positions, and both rely on the corner that Frame has
 * set. The result is a snapshot, so later changes in the simulation do not show in it.
 */
#include "testing/world_picture.h"

#include <algorithm>

#include "camera_input/camera_layer.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/system_manager.h"
#include "entities/zones/collision_volumes.h"
#include "game/game_service.h"
#include "platform/math/numbers.h"
#include "platform/scenes/scene_object.h"
#include "platform/shapes/shapes.h"
#include "testing/picture_application.h"

namespace Vantor {
namespace {

// In units of the world, added on all sides. At 16 pixels per unit it makes a border of 112
// pixels.
constexpr float kMargin = 7;
// Height at which the rays for the ground start. They are twice as long, so from a place at height
// 0 they cover heights from 100 down to -100; colliders outside that range do not show.
constexpr float kSky = 100;
// Limit for the width and for the height, which corresponds to 4096 / 16 = 256 units. A larger
// area is cut off on the right and at the top, because the lower left corner stays where it is.
constexpr int kMostPixels = 4096;

// Calls the visitor for the entities of the movement system. Without that system there are no
// bodies to visit, and the callers simply draw nothing.
void VisitBodies(const auto& visit) {
  SimSystem* system = Service::GetSim().GetSimSystems().GetSimSystem(SystemId::MovementSim);
  if (system) system->PeekEntities(visit);
}

// Without a current network manager the span is empty, so the loops over it need no check of their
// own.
std::span<NodePoint* const> GetPoints() {
  const NodeNetworkManager* networks = NodeNetworkManager::GetCurrent();
  return networks ? networks->GetNodePoints() : std::span<NodePoint* const>();
}

/// The colour of the highest object at a position.
Color GetShade(const Vector3& place) {
  // The layer of the opposite simulation is masked out: a client's picture leaves out server
  // colliders, and a server's picture leaves out client colliders. Otherwise the ray could stop at
  // an object of the wrong simulation.
  const int other_sim =
      Service::GetSim().IsClient() ? CameraLayer::SERVERSIM : CameraLayer::CLIENTSIM;
  RayHit hit;
  // The ray goes straight down from above, so the nearest hit is the highest surface. Where it
  // hits nothing, the pixel is black.
  if (!Shapes::CastNearest(place + Vector3::Up() * kSky, -Vector3::Up(), 2 * kSky,
                           ~CameraLayer::ToMask(other_sim), hit)) {
    return {0, 0, 0, 1};
  }
  // Height 0 gives a brightness of 0.15 and height 1 gives 0.35. The clamp holds everything above
  // 3.25 at 0.8 and everything below -0.25 at 0.1, so differences in height beyond these limits
  // are not visible.
  const float light = std::clamp(0.15F + hit.Point.Y * 0.2F, 0.1F, 0.8F);
  const bool is_scenery = hit.Collider->GetObject()->GetLayer() == CameraLayer::STATICENVIRONMENT;
  // More red and half the blue turn the grey into brown: at height 1 the colour is (0.55, 0.35,
  // 0.175) instead of 0.35 for all three.
  return is_scenery ? Color{light, light, light, 1} : Color{light + 0.2F, light, light / 2, 1};
}

// Points that are neither spots nor endpoints get the colour of the links, so they look like
// thicker joints in the network. For spots, the colour depends on whether an entity claims them at
// the moment of drawing.
Color32 GetNodeColor(const NodePoint& point) {
  if (!point.IsSpot()) {
    return point.Type == NodePointType::Endpoint ? Color32() : WorldPicture::LINK;
  }
  return point.GetClaimingEntity() ? Color32(255, 130, 0) : Color32(240, 230, 60);
}

}  // namespace

// The order is required. Frame provides the size and corner that the other steps use, and
// DrawGround creates the pixels that DrawLine later overwrites by index. Bodies come last so that
// the network does not cover them.
WorldPicture::WorldPicture(std::span<const ICollisionVolume* const> volumes) {
  Frame();
  DrawGround(volumes);
  DrawNetworks();
  DrawBodies();
}

void WorldPicture::Save(const std::string& name) const { SavePicture(picture_, name); }

// The height of the position plays no part. Rows follow one another in the pixel list, hence the
// index y * Width + x.
Color32 WorldPicture::GetColor(const Vector3& place) const {
  const auto [x, y] = GetPixel(place);
  return picture_.Pixels[y * picture_.Width + x];
}

// Nodes and bodies alone decide the area. Zones, volumes and scenery do not enlarge it, so their
// parts outside it are cut off.
void WorldPicture::Frame() {
  Box box;
  for (const NodePoint* point : GetPoints()) box.Add(point->Position);
  VisitBodies([&](Entity& body) { box.Add(body.Get<LocationSimComponent>()->GetPosition()); });
  Bounds bounds = box.GetBounds();
  // The margin must be added before the corner is taken, or it would appear on the far sides only.
  // A single point with no extent gives a half size of 7, thus 14 * 16 = 224 pixels each way.
  bounds.HalfSize += Vector3::One() * kMargin;
  corner_ = bounds.GetMin();
  const auto count = [](float half_size) {
    return std::min(Numbers::ToInt32(2 * half_size * PIXELS_PER_UNIT), kMostPixels);
  };
  picture_.Width = count(bounds.HalfSize.X);
  picture_.Height = count(bounds.HalfSize.Z);
}

// Appends the pixels row by row with x in the inner loop, which is the layout that the index y *
// Width + x expects. Swapping the loops would break GetColor and DrawLine.
void WorldPicture::DrawGround(std::span<const ICollisionVolume* const> volumes) {
  SimMap* map = GameService::GetSim().Map.Get();
  for (int y = 0; y < picture_.Height; y++) {
    for (int x = 0; x < picture_.Width; x++) {
      // This place has height 0. Zones and volumes are tested at that height, even where the shade
      // comes from the top of something higher.
      const Vector3 place = GetPlace(x, y);
      Color color = GetShade(place);
      if (map) {
        for (const TriggerZone& zone : map->GetTriggerZoneManager().GetAll()) {
          // The tint is added once per zone, so places where zones overlap are greener. The red of
          // the volumes below adds up in the same way, and a place in both kinds gets both tints.
          if (zone.Encloses(place)) color.G += 0.15F;
        }
      }
      for (const ICollisionVolume* volume : volumes) {
        if (volume->IsInside(place)) color.R += 0.3F;
      }
      picture_.Pixels.emplace_back(color);
    }
  }
}

// Draws the links of all points first and the points in a second pass, so that no link runs over a
// point. Where two points link to each other, both links cover the same pixels and the one drawn
// later decides the colour.
void WorldPicture::DrawNetworks() {
  for (const NodePoint* point : GetPoints()) {
    for (const NodeLink* link : point->OutgoingLinks) {
      DrawLine(point->Position, link->Destination.Position, 0.07F,
               link->IsEnabled() ? LINK : DISABLED_LINK);
    }
  }
  for (const NodePoint* point : GetPoints()) {
    // A line from a point to itself becomes a disc; see DrawLine.
    DrawLine(point->Position, point->Position, 0.2F, GetNodeColor(*point));
  }
}

void WorldPicture::DrawBodies() {
  VisitBodies([this](Entity& body) {
    const SceneObject& object = *body.Get<LocationSimComponent>()->GetSimObject();
    const Vector3& place = object.GetPosition();
    // A radius of 0.04 is 0.64 of a pixel. Since that is more than half a pixel, the thin line has
    // no gaps at any angle.
    DrawLine(place, body.Get<MovementSimComponent>()->GetLeg().GetDestination(), 0.04F, BODY);
    DrawLine(place, place + object.GetForward(), 0.1F, BODY);
    DrawLine(place, place, 0.4F, BODY);
  });
}

// Colours the pixels whose centres lie within the radius of the segment. It overwrites them
// without blending, so the last line drawn over a pixel wins.
void WorldPicture::DrawLine(const Vector3& from, const Vector3& to, float radius, Color32 color) {
  // Heights are dropped, because GetPlace returns places at height 0. A difference in height would
  // otherwise add to the distance and thin out or hide the line.
  const Vector3 start = {from.X, 0, from.Z};
  const Vector3 way = Vector3{to.X, 0, to.Z} - start;
  // The box around both ends, widened by the radius, limits which pixels are tested. GetPixel
  // clamps its corners, so a line that leaves the picture writes nothing outside the pixel list.
  Box box;
  for (const Vector3& end : {from, to}) box.Add(Bounds{end, Vector3::One() * radius});
  const auto [left, bottom] = GetPixel(box.GetBounds().GetMin());
  const auto [right, top] = GetPixel(box.GetBounds().GetMax());
  for (int y = bottom; y <= top; y++) {
    for (int x = left; x <= right; x++) {
      const Vector3 offset = GetPlace(x, y) - start;
      // Share of the way at which the segment is closest to the pixel, from 0 at the start to 1 at
      // the end. For a way of (4, 0, 0) and an offset of (5, 0, 1) it is 20 / 16 = 1.25, clamped
      // to 1, so the distance is measured from the end; this makes the ends round. A way of length
      // zero would divide by zero, so it uses 0 and yields a disc.
      const float along =
          Dot(way, way) > 0 ? std::clamp(Dot(offset, way) / Dot(way, way), 0.0F, 1.0F) : 0;
      if (Length(offset - way * along) <= radius) picture_.Pixels[y * picture_.Width + x] = color;
    }
  }
}

// The half moves from the pixel's edge to its centre: pixel 0 lies 0.5 / 16 = 0.03125 units from
// the corner.
Vector3 WorldPicture::GetPlace(int x, int y) const {
  return {corner_.X + (static_cast<float>(x) + 0.5F) / PIXELS_PER_UNIT, 0,
          corner_.Z + (static_cast<float>(y) + 0.5F) / PIXELS_PER_UNIT};
}

// Reverses GetPlace: one unit from the corner is 16 pixels. The clamp lets callers pass positions
// outside the picture. It needs a width and height of at least 1, which the margin in Frame
// provides as soon as there is a node or a body.
std::pair<int, int> WorldPicture::GetPixel(const Vector3& place) const {
  const Vector3 pixels = (place - corner_) * PIXELS_PER_UNIT;
  return {std::clamp(Numbers::ToInt32(pixels.X), 0, picture_.Width - 1),
          std::clamp(Numbers::ToInt32(pixels.Z), 0, picture_.Height - 1)};
}

}  // namespace Vantor
