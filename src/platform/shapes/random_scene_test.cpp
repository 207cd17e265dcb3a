/*
 * Compares the shape queries with slow double-precision ones while scenes change at random.
 * `RandomScene` owns the bodies and their limbs and rolls its numbers from one seeded generator;
 * `Reference` recomputes a collider's shape from its settings and transform, and answers with a
 * margin, so that cases within rounding are left out. Further tests compare a mesh with a box and
 * sum up the bits of ray hits. Changes and queries share the generator, so an added or reordered
 * roll alters what follows, including the expected sum.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <bit>
#include <random>

#include "platform/scenes/scene_object.h"
#include "platform/scenes/type.h"
#include "platform/shapes/colliders.h"
#include "platform/shapes/mesh_collider.h"
#include "platform/shapes/shapes.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

/// A vector of double precision.
struct Exact {
  Exact() = default;
  Exact(double x, double y, double z) : X(x), Y(y), Z(z) {}
  Exact(const Vector3& v) : X(v.X), Y(v.Y), Z(v.Z) {}

  friend Exact operator+(const Exact& a, const Exact& b) {
    return {a.X + b.X, a.Y + b.Y, a.Z + b.Z};
  }
  friend Exact operator*(const Exact& v, double f) { return {v.X * f, v.Y * f, v.Z * f}; }
  friend Exact operator-(const Exact& a, const Exact& b) { return a + b * -1; }
  friend double Dot(const Exact& a, const Exact& b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
  friend double Length(const Exact& v) { return std::sqrt(Dot(v, v)); }

  double X = 0, Y = 0, Z = 0;
};

// The point of a box around the origin that is nearest to `v`.
Exact Clamp(const Exact& v, const Exact& half) {
  return {std::clamp(v.X, -half.X, half.X), std::clamp(v.Y, -half.Y, half.Y),
          std::clamp(v.Z, -half.Z, half.Z)};
}

enum class Answer { No, Yes, Unclear };

/// Slow but simple shape queries, which only step towards the nearest point of a shape.
/// `Unclear` if a slightly smaller and a slightly larger shape give different answers.
class Reference {
 public:
  explicit Reference(const Collider& collider) {
    const Affine& world = collider.GetObject()->GetWorld();
    const Exact columns[] = {world.AxisX, world.AxisY, world.AxisZ};
    double scale[3];
    for (int i = 0; i < 3; i++) {
      scale[i] = Length(columns[i]);
      // The scale goes into the sizes below, so the axes have length 1 and `GetNearest` can use
      // plain dot products. No scale may be 0 here.
      axes_[i] = columns[i] * (1 / scale[i]);
    }
    const Exact center = dynamic_cast<const SolidCollider&>(collider).GetCenter();
    center_ =
        Exact(world.Origin) + columns[0] * center.X + columns[1] * center.Y + columns[2] * center.Z;
    if (const auto* box = dynamic_cast<const BoxCollider*>(&collider)) {
      const Vector3& size = box->GetSize();
      half_ = {size.X * scale[0] / 2, size.Y * scale[1] / 2, size.Z * scale[2] / 2};
    } else if (const auto* sphere = dynamic_cast<const SphereCollider*>(&collider)) {
      radius_ = sphere->GetRadius() * std::max({scale[0], scale[1], scale[2]});
    } else if (const auto* capsule = dynamic_cast<const CapsuleCollider*>(&collider)) {
      radius_ = capsule->GetRadius() * std::max(scale[0], scale[2]);
      // The capsule is the segment between the centers of its caps plus a radius, so `half_` has
      // only a y. A height of 2 and a radius of 0.5 leave 0.5 up and down.
      half_.Y = std::max(capsule->GetHeight() * scale[1] / 2 - radius_, 0.0);
    }
  }

  Answer IsHit(const Exact& origin, const Exact& direction, double distance) const {
    // A ray from inside must not hit. Close to the surface it isn't clear whether it starts
    // inside, so no answer is expected there.
    const auto is_inside = [&](double growth) { return GetDistance(origin, growth) < ZERO; };
    if (is_inside(-MARGIN)) return Answer::No;
    if (is_inside(MARGIN)) return Answer::Unclear;
    return Compare([&](double growth) {
      double way = 0;
      for (int i = 0; i < 2000 && way <= distance; i++) {
        // No point of the shape is nearer than `step`, so the ray can go that far without passing
        // it: 10 away from the center of a sphere of radius 1, the first step is 9.
        const double step = GetDistance(origin + direction * way, growth);
        if (step < ZERO) return true;
        way += step;
      }
      return false;
    });
  }

  Answer TouchesSphere(const Exact& center, double radius) const {
    return Compare([&](double growth) { return GetDistance(center, growth) <= radius; });
  }

  Answer TouchesBox(const Exact& center, const Exact& half_size) const {
    bool is_settled = true;
    const Answer answer = Compare([&](double growth) {
      // Alternates between the nearest points of both shapes.
      Exact point = center;
      // Both shapes are convex, so the steps close in on a nearest pair of points. They end when
      // the gap closes, or when the point hardly moves any more though a gap is left.
      for (int i = 0; i < 2000; i++) {
        const Exact mine = GetNearest(point, growth);
        const Exact next = center + Clamp(mine - center, half_size);
        if (Length(next - mine) < ZERO) return true;
        if (Length(next - point) < ZERO / 1000) return false;
        point = next;
      }
      // Steps that neither met nor came to rest prove nothing.
      is_settled = false;
      return false;
    });
    return is_settled ? answer : Answer::Unclear;
  }

 private:
  static constexpr double MARGIN = 0.01;
  static constexpr double ZERO = 1e-4;

  static Answer Compare(const auto& test) {
    // Yes needs a hit even with the shape 0.01 smaller, No a miss even with it 0.01 larger.
    const bool answer = test(-MARGIN);
    return test(MARGIN) != answer ? Answer::Unclear : answer ? Answer::Yes : Answer::No;
  }

  Exact GetNearest(const Exact& point, double growth) const {
    const Exact offset = point - center_;
    const Exact local = {Dot(offset, axes_[0]), Dot(offset, axes_[1]), Dot(offset, axes_[2])};
    // Growth goes into the radius if there is one, or spheres and capsules would grow twice.
    const double box_growth = radius_ > 0 ? 0 : growth;
    Exact nearest = Clamp(local, half_ + Exact(1, 1, 1) * box_growth);
    const Exact gap = local - nearest;
    // For a gap of 5 and a radius of 1, this goes a fifth of the way. A point within the radius is
    // its own nearest point; a gap of 0 gives infinity, which `min` turns into 1.
    if (radius_ > 0) nearest = nearest + gap * std::min(1.0, (radius_ + growth) / Length(gap));
    return center_ + axes_[0] * nearest.X + axes_[1] * nearest.Y + axes_[2] * nearest.Z;
  }
  double GetDistance(const Exact& point, double growth) const {
    return Length(point - GetNearest(point, growth));
  }

  Exact center_;
  Exact axes_[3];
  Exact half_;
  double radius_ = 0;
};

/// Bodies with colliders, which `Change` moves, resizes, disables or replaces at random.
class RandomScene {
 public:
  RandomScene() {
    for (int i = 0; i < 30; i++) AddBody();
  }

  float Roll(float low, float high) {
    // Dropping 8 of the 32 bits leaves 24, which a float holds exactly, so the factor is in [0,
    // 1). The standard distributions may differ between libraries, which would break the fixed sum
    // at the end.
    return low + (high - low) * static_cast<float>(random_() >> 8) / (1 << 24);
  }
  // Braces evaluate from left to right, so x, y and z get the same rolls in every build.
  Vector3 RollPoint() { return {Roll(-10, 10), Roll(-10, 10), Roll(-10, 10)}; }
  // The least size times the least body scale is 0.3 * 0.15 = 0.045, and half of it 0.0225, so
  // boxes stay thicker than the margin of 0.01 by which `Reference` shrinks them.
  Vector3 RollSize() { return {Roll(0.3F, 4), Roll(0.3F, 4), Roll(0.3F, 4)}; }

  void Change() {
    const Ref<SceneObject> body = Pick(bodies_);
    const Ref<SolidCollider> limb = Pick(limbs_);
    switch (random_() % 12) {
      case 0:
      case 1:
      case 2:
        return body->SetPosition(RollPoint());
      case 3:
        // Only bodies are turned or scaled here, not limbs, so a limb's world axes stay
        // perpendicular, as `Reference` needs.
        return body->SetEulerAngles(RollPoint() * 18);
      case 4:
        return body->SetLocalScale(RollSize() * 0.5F);
      case 5:
        return limb->GetObject()->SetLocalPosition(RollPoint() * 0.1F);
      case 6:
        return Resize(*limb);
      case 7:
        return limb->GetObject()->SetLayer(static_cast<int>(random_() % 3));
      case 8:
        return limb->SetEnabled(random_() % 4 != 0);
      case 9:
        return body->SetActive(random_() % 4 != 0);
      case 10:
        return limb->GetObject()->SetParent(body, Keep::Local);
      case 11:
        body->Destroy();
        // References to destroyed objects and components are expected to equal null. Limbs that
        // have moved to another body stay in the list, and the new body keeps both lists from
        // being empty for `Pick`.
        std::erase(bodies_, nullptr);
        std::erase(limbs_, nullptr);
        return AddBody();
    }
  }

  /// Expects `found` to contain all shapes for which `ask` says yes, but none for which it says no.
  void Check(const char* query, const std::vector<Ref<Collider>>& found, uint32_t mask,
             const auto& ask) {
    for (const Ref<SolidCollider>& limb : limbs_) {
      const SceneObject& object = *limb->GetObject();
      const bool can_be_found =
          limb->IsEnabled() && object.IsActiveInHierarchy() && (mask >> object.GetLayer() & 1) != 0;
      // A collider that is disabled, inactive or on another layer has the clear answer No, so
      // finding it fails the test.
      const Answer answer = can_be_found ? ask(Reference(*limb)) : Answer::No;
      if (answer == Answer::Unclear) continue;
      const auto count = std::count(found.begin(), found.end(), limb);
      // Compares a count with 0 or 1, so a collider that is listed twice fails too.
      ASSERT_EQ(count, answer == Answer::Yes) << query << " " << Type::Of(*limb).GetFullName();
      clear_finds_ += static_cast<int>(count);
    }
  }
  int GetClearFinds() const { return clear_finds_; }

 private:
  template <class T>
  const Ref<T>& Pick(const std::vector<Ref<T>>& list) {
    return list[random_() % list.size()];
  }

  void AddBody() {
    const Ref<SceneObject> body = SceneObject::Create("body");
    body->SetPosition(RollPoint());
    bodies_.push_back(body);
    AddLimb<BoxCollider>(body);
    AddLimb<SphereCollider>(body);
    AddLimb<CapsuleCollider>(body);
  }
  template <class T>
  void AddLimb(const Ref<SceneObject>& body) {
    const Ref<SceneObject> object = SceneObject::Create("limb");
    object->SetParent(body, Keep::Local);
    limbs_.push_back(object->Add<T>());
    limbs_.back()->SetCenter(RollPoint() * 0.1F);
    Resize(*limbs_.back());
  }
  void Resize(SolidCollider& limb) {
    const Vector3 size = RollSize();
    if (auto* box = dynamic_cast<BoxCollider*>(&limb)) box->SetSize(size);
    if (auto* sphere = dynamic_cast<SphereCollider*>(&limb)) sphere->SetRadius(size.X / 2);
    if (auto* capsule = dynamic_cast<CapsuleCollider*>(&limb)) {
      // A roll such as x = 4 and y = 0.3 gives a radius of 1.33 and a height of 0.6, so capsules
      // that shrink to spheres are tested as well.
      capsule->SetRadius(size.X / 3);
      capsule->SetHeight(size.Y * 2);
    }
  }

  std::mt19937 random_{1};
  std::vector<Ref<SceneObject>> bodies_;
  std::vector<Ref<SolidCollider>> limbs_;
  int clear_finds_ = 0;
};

TEST(Shapes, MatchASlowReferenceImplementationWhileTheSceneChanges) {
  TestApplication application;
  RandomScene scene;
  for (int step = 0; step < 2000 && !testing::Test::HasFailure(); step++) {
    SCOPED_TRACE(step);
    for (int i = 0; i < 3; i++) scene.Change();
    // Every other step leaves out layer 1, so that the mask matters.
    const uint32_t mask = step % 2 == 0 ? 0b111 : 0b101;
    const Vector3 from = scene.RollPoint();
    const Vector3 size = scene.RollSize();

    const Vector3 way = scene.RollPoint() - from;
    std::vector<RayHit> hits(200);
    hits.resize(Shapes::CastAll(from, way, Length(way), mask, hits));
    std::vector<Ref<Collider>> hit_colliders;
    for (const RayHit& hit : hits) {
      hit_colliders.push_back(hit.Collider);
      const Reference shape(*hit.Collider);
      // At the surface, the shape shrunk by 0.01 misses this tiny sphere and the grown one touches
      // it, so the answer must be unclear.
      EXPECT_EQ(shape.TouchesSphere(hit.Point, 0.001), Answer::Unclear) << "right on the surface";
      // A tenth along the normal has to be clearly outside, so the normal must point away from the
      // shape.
      EXPECT_EQ(shape.TouchesSphere(hit.Point + hit.Normal * 0.1F, 0.001), Answer::No);
      EXPECT_NEAR(Length(hit.Point - from), hit.Distance, 1e-4F);
    }
    EXPECT_TRUE(std::is_sorted(hits.begin(), hits.end(), [](const RayHit& a, const RayHit& b) {
      return a.Distance < b.Distance;
    }));
    scene.Check("ray", hit_colliders, mask, [&](const Reference& shape) {
      return shape.IsHit(from, Exact(way) * (1 / Length(Exact(way))), Length(Exact(way)));
    });
    scene.Check("sphere", Shapes::FindInSphere(from, size.X, mask), mask,
                [&](const Reference& shape) { return shape.TouchesSphere(from, size.X); });
    scene.Check("box", Shapes::FindInBox(from, size, mask), mask,
                [&](const Reference& shape) { return shape.TouchesBox(from, size); });
  }
  EXPECT_GT(scene.GetClearFinds(), 8000);
}

TEST(Shapes, SphereCastsHitEachShapeWhereTheSphereFirstTouchesIt) {
  TestApplication application;
  RandomScene scene;
  int clear_hits = 0;
  for (int step = 0; step < 300; step++) {
    scene.Change();
    const Vector3 from = scene.RollPoint();
    const Vector3 along = Normalized(scene.RollPoint() - from);
    const float radius = scene.Roll(0.1F, 1.5F);
    std::vector<RayHit> hits(200);
    hits.resize(Shapes::CastSphere(from, radius, along, 15, 0b111, hits));
    for (const RayHit& hit : hits) {
      const Reference shape(*hit.Collider);
      EXPECT_EQ(shape.TouchesSphere(from + along * hit.Distance, radius), Answer::Unclear);
      EXPECT_EQ(shape.TouchesSphere(hit.Point, 0.001), Answer::Unclear);
    }
    // Shapes at or near the start are left out below, as the cast needn't report them.
    const auto at_start = Shapes::FindInSphere(from, radius + 0.01F, 0b111);
    for (int i = 1; i < 30; i++) {
      const float distance = static_cast<float>(i) / 2;
      for (const auto& met : Shapes::FindInSphere(from + along * distance, radius - 0.01F, 0b111)) {
        if (std::count(at_start.begin(), at_start.end(), met) > 0) continue;
        const auto hit = std::ranges::find(hits, met, &RayHit::Collider);
        // A sphere that is 0.01 smaller meets the shape at this distance, so the full one must
        // have hit it no later.
        ASSERT_TRUE(hit != hits.end() && hit->Distance <= distance) << step;
        clear_hits++;
      }
    }
  }
  EXPECT_GT(clear_hits, 500);
}

TEST(Shapes, TreatAMeshOfACubeLikeABox) {
  TestApplication application;
  std::vector<Triangle> triangles = {{}};  // The first has no area, and is ignored.
  const Vector3 axes[] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};
  for (int i = 0; i < 6; i++) {
    const Vector3 face = axes[i % 3] * (i < 3 ? 0.5F : -0.5F);
    const Vector3 u = axes[(i + 1) % 3] / 2, v = axes[(i + 2) % 3] / 2;
    // The third corners of the two triangles that share a diagonal of the face. Six faces give 12
    // triangles that span -0.5 to 0.5, like a box of the default size.
    for (const Vector3& corner : {u - v, v - u}) {
      triangles.push_back({face + u + v, face - u - v, face + corner});
    }
  }
  RandomScene scene;
  const Ref<SceneObject> box = SceneObject::Create("box"), mesh = SceneObject::Create("mesh");
  box->Add<BoxCollider>();
  mesh->Add<MeshCollider>()->SetTriangles(triangles);
  // The random scene moves its limbs among layers 0 to 2, so each mask below finds just one of
  // these two.
  box->SetLayer(4);
  mesh->SetLayer(5);
  constexpr uint32_t kBox = 1 << 4, kMesh = 1 << 5;
  int found = 0;
  for (int step = 0; step < 1000; step++) {
    SCOPED_TRACE(step);
    const Vector3 angles = scene.RollPoint() * 18, scale = scene.RollSize() * 2;
    for (const Ref<SceneObject>& object : {box, mesh}) {
      object->SetEulerAngles(angles);
      object->SetLocalScale(scale);
    }
    const Vector3 from = scene.RollPoint() * 0.6F, size = scene.RollSize();
    if (!Shapes::FindInSphere(from, 0, kBox).empty()) continue;  // A mesh has no inside.
    EXPECT_EQ(Shapes::FindInSphere(from, size.X, kMesh).size(),
              Shapes::FindInSphere(from, size.X, kBox).size());
    EXPECT_EQ(Shapes::FindInBox(from, size, kMesh).size(),
              Shapes::FindInBox(from, size, kBox).size());
    const Vector3 way = scene.RollPoint() * 0.3F - from;
    const float radius = step % 2 == 0 ? 0 : size.Y / 4;
    RayHit expected, hit;
    const int count = Shapes::CastSphere(from, radius, way, 30, kBox, {&expected, 1});
    ASSERT_EQ(Shapes::CastSphere(from, radius, way, 30, kMesh, {&hit, 1}), count);
    EXPECT_NEAR(hit.Distance, expected.Distance, 0.01F);
    EXPECT_LT(Length(hit.Normal - expected.Normal), 0.02F);
    found += count;
  }
  EXPECT_GT(found, 300);
}

/// Both peers of a match must get the same results, whatever compiler and options built their
/// programs. If you change the arithmetic, all builds must agree on the new sum.
TEST(Shapes, GiveBitIdenticalResultsInEveryBuild) {
  TestApplication application;
  RandomScene scene;
  uint64_t sum = 0;
  // Unsigned overflow wraps in a defined way. The order of the values counts, and as 31 is odd, a
  // single differing value can't vanish in later steps.
  const auto add = [&](float value) { sum = sum * 31 + std::bit_cast<uint32_t>(value); };
  for (int step = 0; step < 1000; step++) {
    scene.Change();
    const Vector3 from = scene.RollPoint();
    const Vector3 direction = scene.RollPoint();
    std::vector<RayHit> hits(200);
    hits.resize(Shapes::CastAll(from, direction, 20, 0b111, hits));
    for (const RayHit& hit : hits) {
      for (const Vector3& v : {hit.Point, hit.Normal}) {
        add(v.X);
        add(v.Y);
        add(v.Z);
      }
    }
  }
  EXPECT_EQ(sum, 5862766767630589450U);
}

}  // namespace
}  // namespace Pellix
