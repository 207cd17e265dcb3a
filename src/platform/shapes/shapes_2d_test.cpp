/*
 * Checks the polygon queries against two triangles that share a diagonal, so that points on it
 * belong to both. The fixture makes the triangles anew for each test, low_ before high_, and the
 * tests rely on low_ having the lower number. Rays run in the plane of x and z, whatever the
 * height of an object.
 */
#include <gtest/gtest.h>

#include <limits>

#include "platform/scenes/scene_object.h"
#include "platform/shapes/polygon_collider_2d.h"
#include "platform/shapes/shapes.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

constexpr float kNan = std::numeric_limits<float>::quiet_NaN();

/// Two triangles that make a square from 0 to 10.
class Shapes2D : public testing::Test {
 protected:
  Ref<PolygonCollider2D> AddPolygon(const std::vector<Vector2>& path) {
    const Ref<PolygonCollider2D> polygon =
        SceneObject::Create("triangle")->Add<PolygonCollider2D>();
    polygon->SetPath(path);
    return polygon;
  }

  // Declared before the polygons, so it is built before them and destroyed after them.
  TestApplication application_;
  Ref<Collider> low_ = AddPolygon({{0, 0}, {10, 0}, {10, 10}});
  Ref<Collider> high_ = AddPolygon({{0, 0}, {10, 10}, {0, 10}});
};

TEST_F(Shapes2D, FindThePolygonAtAPoint) {
  struct Case {
    Vector2 point;
    Ref<Collider> polygon;
  };
  // (5, 5) lies on the shared diagonal and touches both triangles; the lower number wins.
  for (const Case& c : {Case{{5, 1}, low_},
                        {{5, 9}, high_},
                        {{5, 5}, low_},
                        {{0, 10}, high_},
                        {{10, 5}, low_},
                        {{10.1F, 5}, nullptr},
                        {{-1, -1}, nullptr},
                        {{kNan, 5}, nullptr}}) {
    EXPECT_EQ(Shapes::FindAtPoint2D(c.point, 1), c.polygon) << c.point.X << " " << c.point.Y;
    EXPECT_EQ(Shapes::FindAtPoint2D(c.point, 2), nullptr);
  }
  // There is no gap between the two triangles.
  for (float x = 0.001F; x < 10; x += 0.0137F) {
    EXPECT_TRUE(Shapes::FindAtPoint2D({x, x}, 1)) << x;
    // The next larger float puts the point just off the diagonal, where rounding could make both
    // triangles miss it.
    EXPECT_TRUE(Shapes::FindAtPoint2D({x, std::nextafter(x, 99.0F)}, 1)) << x;
  }
}

TEST_F(Shapes2D, IgnorePathsWithoutArea) {
  low_->Destroy();
  high_->Destroy();
  for (const std::vector<Vector2>& path : std::initializer_list<std::vector<Vector2>>{
           {}, {{0, 0}}, {{0, 0}, {9, 9}}, {{0, 0}, {5, 5}, {9, 9}}, {{0, 0}, {9, 0}, {9, kNan}}}) {
    AddPolygon(path);
    EXPECT_EQ(Shapes::FindAtPoint2D({5, 0}, 1), nullptr) << path.size();
    EXPECT_EQ(Shapes::FindAtPoint2D({5, 5}, 1), nullptr) << path.size();
  }
}

TEST_F(Shapes2D, RaysHitPolygonsThatContainTheirOriginOrLieAhead) {
  const Ref<Collider> hollow = AddPolygon({{20, 0}, {30, 0}, {30, 10}, {25, 1}, {20, 10}});
  // Only the shift by 1 in x matters: the left edge moves from 20 to 21, which is 19 from the
  // ray's origin at x = 2. The height 99 has no effect.
  hollow->GetObject()->SetPosition({1, 99, 0});
  std::vector<RayHit> hits(5);
  // At y = 6 the diagonal is at x = 6: the origin is inside high_, and low_ begins 4 further on.
  ASSERT_EQ(Shapes::CastAll2D({2, 6}, {1, 0}, 100, 1, hits), 3);
  EXPECT_EQ(hits[0].Collider, high_);
  EXPECT_EQ(hits[0].Distance, 0);
  EXPECT_EQ(hits[1].Collider, low_);
  EXPECT_FLOAT_EQ(hits[1].Distance, 4);
  EXPECT_EQ(hits[2].Collider, hollow);
  EXPECT_FLOAT_EQ(hits[2].Distance, 19);
  EXPECT_EQ(hits[2].Point, (Vector3{21, 0, 6}));
  EXPECT_EQ(hits[2].Normal, (Vector3{-1, 0, 0}));

  EXPECT_EQ(Shapes::CastAll2D({2, 6}, {1, 0}, 3.9F, 1, hits), 1);
  EXPECT_EQ(Shapes::CastAll2D({26, 6}, {0, 1}, 100, 1, hits), 0) << "between the horns";
  RayHit hit;
  EXPECT_FALSE(Shapes::CastNearest({2, 0, 6}, {1, 0, 0}, 100, 1, hit)) << "3D rays see no polygons";
}

}  // namespace
}  // namespace Pellix
