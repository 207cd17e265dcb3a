/*
 * Checks the 3D queries against boxes, spheres and capsules: where rays enter or miss them, how
 * scale, movement and hierarchy change the result, how results are sorted, and what invalid
 * numbers and repeated queries do. Each test makes its own TestApplication before any object. The
 * expected distances follow from the centers and sizes in the scene, so both must be changed
 * together.
 */
#include "platform/shapes/shapes.h"

#include <gtest/gtest.h>

#include <functional>
#include <limits>

#include "platform/scenes/scene_object.h"
#include "platform/shapes/colliders.h"
#include "testing/allocation_counter.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

constexpr float kInfinity = std::numeric_limits<float>::infinity();
constexpr float kNoNumber = std::numeric_limits<float>::quiet_NaN();
constexpr uint32_t kAllLayers = ~0U;

template <class T>
Ref<T> AddObject(const Vector3& position) {
  const Ref<SceneObject> object = SceneObject::Create("object");
  object->SetPosition(position);
  return object->Add<T>();
}

Ref<BoxCollider> AddBox(const Vector3& position, const Vector3& size) {
  const Ref<BoxCollider> box = AddObject<BoxCollider>(position);
  box->SetSize(size);
  return box;
}

Ref<SphereCollider> AddSphere(const Vector3& position, float radius) {
  const Ref<SphereCollider> sphere = AddObject<SphereCollider>(position);
  sphere->SetRadius(radius);
  return sphere;
}

Ref<CapsuleCollider> AddCapsule(const Vector3& position, float radius, float height) {
  const Ref<CapsuleCollider> capsule = AddObject<CapsuleCollider>(position);
  capsule->SetRadius(radius);
  capsule->SetHeight(height);
  return capsule;
}

/// -1 when nothing is hit.
float CastFar(const Vector3& origin, const Vector3& direction) {
  RayHit hit;
  return Shapes::CastNearest(origin, direction, kInfinity, kAllLayers, hit) ? hit.Distance : -1;
}

TEST(Shapes, ReportWhereARayEntersThem) {
  TestApplication application;
  AddBox({10, 0, 0}, {2, 4, 6});
  AddSphere({0, 10, 0}, 2);
  AddCapsule({0, 0, 10}, 1, 6);
  struct Case {
    const char* name;
    Vector3 origin, direction;
    float distance;
    Vector3 point, normal;
  };
  // The box at x = 10 with width 2 begins at x = 9. A capsule's height includes its caps, so
  // height 6 ends at y = 3. The ray at x = 2 only grazes the sphere of radius 2, which counts as a
  // hit.
  for (const Case& c : {
           Case{"box", {0, 1, 1}, {1, 0, 0}, 100, {9, 1, 1}, {-1, 0, 0}},
           Case{"box from above", {10, 5, 0}, {0, -1, 0}, 100, {10, 2, 0}, {0, 1, 0}},
           Case{"box, just reached", {0, 0, 0}, {1, 0, 0}, 9, {9, 0, 0}, {-1, 0, 0}},
           Case{"box, along its edge", {0, 2, 3}, {1, 0, 0}, 100, {9, 2, 3}, {-1, 0, 0}},
           Case{"box, from its surface", {10, 2, 0}, {0, -1, 0}, 0, {10, 2, 0}, {0, 1, 0}},
           Case{"sphere", {0, 0, 0}, {0, 1, 0}, 100, {0, 8, 0}, {0, -1, 0}},
           Case{"sphere, touched", {2, 0, 0}, {0, 1, 0}, 100, {2, 10, 0}, {1, 0, 0}},
           Case{"capsule's side", {0, 2, 0}, {0, 0, 1}, 100, {0, 2, 9}, {0, 0, -1}},
           Case{"capsule's cap", {0, 9, 10}, {0, -1, 0}, 100, {0, 3, 10}, {0, 1, 0}},
           Case{"long direction", {0, 0, 0}, {1e30F, 0, 0}, kInfinity, {9, 0, 0}, {-1, 0, 0}},
           Case{"short direction", {0, 0, 0}, {1e-30F, 0, 0}, kInfinity, {9, 0, 0}, {-1, 0, 0}},
       }) {
    SCOPED_TRACE(c.name);
    RayHit hit;
    ASSERT_TRUE(Shapes::CastNearest(c.origin, c.direction, c.distance, kAllLayers, hit));
    EXPECT_EQ(hit.Point, c.point);
    EXPECT_EQ(hit.Normal, c.normal);
    EXPECT_FLOAT_EQ(hit.Distance, Length(c.point - c.origin));
  }
}

TEST(Shapes, AreMissedByRaysThatStartInsideOrEndBeforeThem) {
  TestApplication application;
  AddBox({10, 0, 0}, {2, 4, 6});
  AddSphere({0, 10, 0}, 2);
  AddCapsule({0, 0, 10}, 1, 6);
  struct Case {
    const char* name;
    Vector3 origin, direction;
    float distance;
  };
  // 8.99 ends just before the box's face at 9. The ray past the cap is 0.8 and 0.9 away from the
  // cap's center; 0.64 + 0.81 is more than 1, so it misses, though it crosses the box around the
  // capsule.
  for (const Case& c : {
           Case{"inside the box", {10, 0, 0}, {1, 0, 0}, 100},
           Case{"out of the box's surface", {10, 2, 0}, {0, 1, 0}, 100},
           Case{"inside the sphere", {0, 9, 0}, {0, 1, 0}, 100},
           Case{"inside the capsule's cap", {0, 2.5F, 10}, {0, 1, 0}, 100},
           Case{"away from the box", {0, 0, 0}, {-1, 0, 0}, 100},
           Case{"too short", {0, 0, 0}, {1, 0, 0}, 8.99F},
           Case{"past the capsule's cap", {0.8F, 2.9F, 0}, {0, 0, 1}, 100},
           Case{"no direction", {0, 0, 0}, {0, 0, 0}, 100},
           Case{"back", {0, 0, 0}, {1, 0, 0}, -100},
       }) {
    RayHit hit;
    hit.Distance = 7;
    EXPECT_FALSE(Shapes::CastNearest(c.origin, c.direction, c.distance, kAllLayers, hit)) << c.name;
    EXPECT_EQ(hit.Distance, 7) << c.name;
  }
}

TEST(Shapes, ScaleWithTheirObject) {
  TestApplication application;
  const Ref<SceneObject> body = SceneObject::Create("body");
  // Shoots from 100 away towards the center, so 100 minus the distance is how far the surface
  // reaches: a hit at 97 gives 3. A miss gives 101, which matches no case.
  const auto measure = [](const Vector3& axis) { return 100 - CastFar(axis * 100, -axis); };
  struct Case {
    const char* name;
    Ref<Collider> collider;
    Vector3 reach;
  };
  const Ref<BoxCollider> box = body->Add<BoxCollider>();
  const Ref<SphereCollider> sphere = body->Add<SphereCollider>();
  const Ref<CapsuleCollider> capsule = body->Add<CapsuleCollider>();
  box->SetSize({2, 2, 2});
  sphere->SetRadius(1);
  capsule->SetRadius(1);
  capsule->SetHeight(6);
  // The box scales per axis, and the sign of -3 is dropped. The sphere uses the largest factor, 3.
  // The capsule's radius also becomes 3 while its height stays 6, which makes it a ball.
  body->SetLocalScale({2, 1, -3});
  for (const Case& c : {
           Case{"box", box, {2, 1, 3}},
           Case{"sphere", sphere, {3, 3, 3}},
           Case{"capsule", capsule, {3, 3, 3}},
       }) {
    SCOPED_TRACE(c.name);
    // All three sit on one object around the same center, so only the one under test may be
    // enabled.
    box->SetEnabled(c.collider == box);
    sphere->SetEnabled(c.collider == sphere);
    capsule->SetEnabled(c.collider == capsule);
    EXPECT_FLOAT_EQ(measure({1, 0, 0}), c.reach.X);
    EXPECT_FLOAT_EQ(measure({0, 1, 0}), c.reach.Y);
    EXPECT_FLOAT_EQ(measure({0, 0, 1}), c.reach.Z);
  }
}

TEST(Shapes, ReflectEveryChangeInTheNextQuery) {
  TestApplication application;
  const Ref<SceneObject> crowd = SceneObject::Create("crowd");
  const Ref<SceneObject> body = SceneObject::Create("body");
  const Ref<SceneObject> limb = SceneObject::Create("limb");
  body->SetParent(crowd);
  limb->SetParent(body);
  const Ref<BoxCollider> box = limb->Add<BoxCollider>();
  const Ref<SceneObject> inactive = SceneObject::Create("inactive");
  inactive->SetActive(false);

  const auto move = [](const Ref<SceneObject>& object, float x) { object->SetPosition({x, 0, 0}); };
  const Vector3 wide = {3, 1, 1};
  const Vector3 deep = {1, 1, 3};
  const Vector3 turn = {0, 90, 0};
  struct Step {
    const char* name;
    std::function<void()> change;
    float distance;
  };
  // The steps build on each other, so their order matters. The ray starts at x = -10: a distance
  // of 9.5 puts the near face at -0.5. Scaling the parent by 3 along x moves the face from 1.5 to
  // 0.5; the quarter turn then lays that long side along z, and the face returns to 1.5. The new
  // size and center act along local z, which now lies on the world's x.
  for (const Step& step : std::initializer_list<Step>{
           {"at first", [] {}, 9.5F},
           {"moved", [&] { move(limb, 1); }, 10.5F},
           {"parent moved", [&] { move(body, 2); }, 12.5F},
           {"parent's parent moved", [&] { move(crowd, 3); }, 15.5F},
           {"both moved", [&] { move(crowd, 0), limb->SetLocalPosition({}); }, 11.5F},
           {"parent scaled", [&] { body->SetLocalScale(wide); }, 10.5F},
           {"parent turned", [&] { body->SetEulerAngles(turn); }, 11.5F},
           {"resized", [&] { box->SetSize(deep); }, 10.5F},
           {"shifted", [&] { box->SetCenter(Vector3::Forward()); }, 11.5F},
           {"on another layer", [&] { limb->SetLayer(3); }, -1},
           {"back", [&] { limb->SetLayer(0); }, 11.5F},
           {"disabled", [&] { box->SetEnabled(false); }, -1},
           {"moved while disabled", [&] { move(crowd, 1); }, -1},
           {"enabled", [&] { box->SetEnabled(true); }, 12.5F},
           {"parent inactive", [&] { crowd->SetActive(false); }, -1},
           {"parent active", [&] { crowd->SetActive(true); }, 12.5F},
           {"below an inactive parent", [&] { limb->SetParent(inactive); }, -1},
           {"at the root", [&] { limb->SetParent(nullptr); }, 12.5F},
           {"destroyed", [&] { limb->Destroy(); }, -1},
       }) {
    // The query follows at once, with no other call in between that could bring the colliders up
    // to date.
    step.change();
    RayHit hit;
    const bool is_hit = Shapes::CastNearest({-10, 0, 0}, {1, 0, 0}, 100, 1, hit);
    EXPECT_NEAR(is_hit ? hit.Distance : -1, step.distance, 1e-5F) << step.name;
    // The box reaches 50 each way and so holds every position in the steps; both kinds of query
    // must agree on whether the collider is there.
    EXPECT_EQ(Shapes::FindInBox({0, 0, 0}, {50, 50, 50}, 1).size(), is_hit ? 1 : 0) << step.name;
  }
}

TEST(Shapes, RayHitsAreSortedByDistanceThenByColliderNumber) {
  TestApplication application;
  // The boxes first and second share a place, so only their numbers tell them apart at distance 4.
  // The third begins at 2 but is made last, so the two sort orders differ.
  const Ref<SceneObject> first = AddBox({5, 0, 0}, {2, 2, 2})->GetObject();
  const Ref<SceneObject> second = AddBox({5, 0, 0}, {2, 2, 2})->GetObject();
  const Ref<SceneObject> near = AddBox({3, 0, 0}, {2, 2, 2})->GetObject();
  const auto list = [&](const auto& results) {
    std::string names;
    for (const auto& result : results) {
      const Ref<SceneObject> object = result->GetObject();
      names += object == first ? '1' : object == second ? '2' : object == near ? 'n' : 'c';
    }
    return names;
  };
  const auto list_hits = [&](size_t length) {
    std::vector<RayHit> hits(length);
    // Cuts the list to the number written, so that unused entries with null colliders don't reach
    // list.
    hits.resize(Shapes::CastAll({0, 0, 0}, {1, 0, 0}, 100, 1, hits));
    std::vector<Ref<Collider>> colliders;
    for (const RayHit& hit : hits) colliders.push_back(hit.Collider);
    return list(colliders);
  };
  const auto list_touched = [&](size_t length) {
    std::vector<Ref<Collider>> colliders(length);
    colliders.resize(Shapes::FindInSphere({4, 0, 0}, 1, 1, colliders));
    return list(colliders);
  };
  EXPECT_EQ(list_hits(9), "n12");
  EXPECT_EQ(list_hits(2), "n1");
  EXPECT_EQ(list_hits(0), "");
  // The sphere spans x = 3 to 5 and touches all three; without distances, the nearest box comes
  // last by its number.
  EXPECT_EQ(list_touched(9), "12n");
  EXPECT_EQ(list_touched(1), "1");
  EXPECT_EQ(list_touched(0), "");

  first->SetActive(false);
  first->SetActive(true);
  EXPECT_EQ(list_touched(9), "12n") << "activity changes no number";
  const Ref<SceneObject> body = SceneObject::Create("body");
  // The object gets a new number behind the others, so 1 moves to the end.
  first->SetParent(body);
  EXPECT_EQ(list_touched(9), "2n1") << "a new parent does";
  body->SetParent(SceneObject::Create("crowd"));
  // The copy shows up as c and takes the highest number. It lies where second does, so rays meet
  // it at distance 4, too.
  SceneObject::Copy(second);
  EXPECT_EQ(list_touched(9), "2n1c");
  EXPECT_EQ(list(Shapes::FindInSphere({4, 0, 0}, 1, 1)), "2n1c");
  EXPECT_EQ(list_hits(9), "n21c");
}

TEST(Shapes, FindNothingForInvalidNumbers) {
  TestApplication application;
  const Ref<BoxCollider> box = AddBox({5, 0, 0}, {2, 2, 2});
  const Ref<SphereCollider> sphere = AddSphere({5, 0, 0}, 1);
  const Ref<CapsuleCollider> capsule = AddCapsule({5, 0, 0}, 1, 4);
  // An infinite sphere touches every collider with valid numbers, so the count shows which ones
  // are left out for bad ones.
  const auto count_all = [] {
    return Shapes::FindInSphere({0, 0, 0}, kInfinity, kAllLayers).size();
  };
  ASSERT_EQ(count_all(), 3);
  // 1e30 is finite, but a collider that far out is not found either, even by the infinite sphere.
  for (const float bad : {kNoNumber, kInfinity, -kInfinity, 1e30F}) {
    SCOPED_TRACE(bad);
    for (const Vector3& v : {Vector3{bad, 0, 0}, {0, bad, 0}, {0, 0, bad}, {bad, bad, bad}}) {
      RayHit hit;
      std::vector<Ref<Collider>> found(9);
      EXPECT_FALSE(Shapes::CastNearest(v, {1, 0, 0}, kInfinity, kAllLayers, hit));
      EXPECT_EQ(Shapes::FindInSphere(v, 100, kAllLayers, found), 0);
      EXPECT_EQ(Shapes::FindInBox(v, {100, 100, 100}, kAllLayers, found), 0);
      // As a direction, 1e30 is valid: (1e30, 0, 0) would hit the box.
      if (!std::isfinite(bad)) {
        EXPECT_FALSE(Shapes::CastNearest({0, 0, 0}, v, kInfinity, kAllLayers, hit));
      }

      for (const Ref<SolidCollider>& collider :
           std::initializer_list<Ref<SolidCollider>>{box, sphere, capsule}) {
        collider->SetCenter(v);
        // The other two must stay findable, and the third must return once its center is restored:
        // a bad value may not have a lasting effect.
        EXPECT_EQ(count_all(), 2);
        collider->SetCenter({});
        collider->GetObject()->SetPosition(v);
        EXPECT_EQ(count_all(), 2);
        collider->GetObject()->SetPosition({5, 0, 0});
        EXPECT_EQ(count_all(), 3);
      }
    }
  }
  // Infinity is not in this list because it is a valid size and distance for a query.
  for (const float bad : {kNoNumber, -1.0F, -kInfinity}) {
    EXPECT_TRUE(Shapes::FindInSphere({5, 0, 0}, bad, kAllLayers).empty());
    EXPECT_TRUE(Shapes::FindInBox({5, 0, 0}, {1, bad, 1}, kAllLayers).empty());
    RayHit hit;
    EXPECT_FALSE(Shapes::CastNearest({0, 0, 0}, {1, 0, 0}, bad, kAllLayers, hit));
  }
  // For the colliders' own sizes, 0 and infinity are invalid, too.
  for (const float bad : {0.0F, -1.0F, kNoNumber, kInfinity, -kInfinity}) {
    SCOPED_TRACE(bad);
    box->SetSize({2, bad, 2});
    sphere->SetRadius(bad);
    capsule->SetRadius(bad);
    EXPECT_EQ(count_all(), 0);
    // Radius and height are spoiled in turn: with the radius repaired, the bad height alone must
    // hide the capsule.
    capsule->SetRadius(1);
    capsule->SetHeight(bad);
    EXPECT_EQ(count_all(), 0);
    capsule->SetHeight(2);
    EXPECT_EQ(count_all(), 1);
  }
  // No bit of a mask stands for layer -1, so even kAllLayers leaves the capsule out.
  capsule->GetObject()->SetLayer(-1);
  EXPECT_EQ(count_all(), 0);
}

TEST(Shapes, AreFoundWithoutAllocating) {
  TestApplication application;
  std::vector<Ref<SceneObject>> bodies;
  for (int i = 0; i < 100; i++) {
    bodies.push_back(AddSphere({static_cast<float>(i), 0, 0}, 0.4F)->GetObject());
  }
  // Twice as many entries as spheres, so a count of 100 can't come from a full buffer.
  std::vector<RayHit> hits(200);
  std::vector<Ref<Collider>> colliders(200);
  const auto ask = [&] {
    for (const Ref<SceneObject>& body : bodies) {
      // Moving every body first makes each round also cover the work that changed positions cause.
      body->SetPosition(body->GetPosition() + Vector3{0.1F, 0, 0});
    }
    EXPECT_EQ(Shapes::CastAll({-5, 0, 0}, {1, 0, 0}, kInfinity, 1, hits), 100);
    EXPECT_EQ(Shapes::FindInSphere({50, 0, 0}, 100, 1, colliders), 100);
    EXPECT_EQ(Shapes::FindInBox({50, 0, 0}, {100, 1, 1}, 1, colliders), 100);
  };
  // Lets the reused memory grow to the needed size; only the second round is counted.
  ask();
  const AllocationCounter allocations;
  ask();
  EXPECT_EQ(allocations.GetCount(), 0);
}

}  // namespace
}  // namespace Pellix
