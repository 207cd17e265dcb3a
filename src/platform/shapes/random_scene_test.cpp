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

Exact Clamp(const Exact& v, const Exact& half) {
  return {std::clamp(v.X, -half.X, half.X), std::clamp(v.Y, -half.Y, half.Y),
          std::clamp(v.Z, -half.Z, half.Z)};
}

enum class Answer { No, Yes, Unclear };

/// Answers by one means only, the nearest point of a shape, and slowly: by steps towards the shape.
/// What a shape a little smaller and one a little larger do not agree on is unclear.
class Reference {
 public:
  explicit Reference(const Collider& collider) {
    const Affine& world = collider.GetObject()->GetWorld();
    const Exact columns[] = {world.AxisX, world.AxisY, world.AxisZ};
    double scale[3];
    for (int i = 0; i < 3; i++) {
      scale[i] = Length(columns[i]);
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
      half_.Y = std::max(capsule->GetHeight() * scale[1] / 2 - radius_, 0.0);
    }
  }

  Answer IsHit(const Exact& origin, const Exact& direction, double distance) const {
    const auto is_inside = [&](double growth) { return GetDistance(origin, growth) < ZERO; };
    if (is_inside(-MARGIN)) return Answer::No;
    if (is_inside(MARGIN)) return Answer::Unclear;
    return Compare([&](double growth) {
      double way = 0;
      for (int i = 0; i < 2000 && way <= distance; i++) {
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
      // To and fro between the nearest points of both.
      Exact point = center;
      for (int i = 0; i < 2000; i++) {
        const Exact mine = GetNearest(point, growth);
        const Exact next = center + Clamp(mine - center, half_size);
        if (Length(next - mine) < ZERO) return true;
        if (Length(next - point) < ZERO / 1000) return false;
        point = next;
      }
      is_settled = false;
      return false;
    });
    return is_settled ? answer : Answer::Unclear;
  }

 private:
  static constexpr double MARGIN = 0.01;
  static constexpr double ZERO = 1e-4;

  static Answer Compare(const auto& test) {
    const bool answer = test(-MARGIN);
    return test(MARGIN) != answer ? Answer::Unclear : answer ? Answer::Yes : Answer::No;
  }

  Exact GetNearest(const Exact& point, double growth) const {
    const Exact offset = point - center_;
    const Exact local = {Dot(offset, axes_[0]), Dot(offset, axes_[1]), Dot(offset, axes_[2])};
    const double box_growth = radius_ > 0 ? 0 : growth;
    Exact nearest = Clamp(local, half_ + Exact(1, 1, 1) * box_growth);
    const Exact gap = local - nearest;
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

/// Bodies with limbs, of which anything may change at any time.
class RandomScene {
 public:
  RandomScene() {
    for (int i = 0; i < 30; i++) AddBody();
  }

  float Draw(float low, float high) {
    return low + (high - low) * static_cast<float>(random_() >> 8) / (1 << 24);
  }
  Vector3 DrawPoint() { return {Draw(-10, 10), Draw(-10, 10), Draw(-10, 10)}; }
  Vector3 DrawSize() { return {Draw(0.3F, 4), Draw(0.3F, 4), Draw(0.3F, 4)}; }

  void Change() {
    const Ref<SceneObject> body = Pick(bodies_);
    const Ref<SolidCollider> limb = Pick(limbs_);
    switch (random_() % 12) {
      case 0:
      case 1:
      case 2:
        return body->SetPosition(DrawPoint());
      case 3:
        return body->SetEulerAngles(DrawPoint() * 18);
      case 4:
        return body->SetLocalScale(DrawSize() * 0.5F);
      case 5:
        return limb->GetObject()->SetLocalPosition(DrawPoint() * 0.1F);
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
        std::erase(bodies_, nullptr);
        std::erase(limbs_, nullptr);
        return AddBody();
    }
  }

  /// Compares what a query has found, in this order, with what `ask` says of each shape.
  void Check(const char* query, const std::vector<Ref<Collider>>& found, uint32_t mask,
             const auto& ask) {
    for (const Ref<SolidCollider>& limb : limbs_) {
      const SceneObject& object = *limb->GetObject();
      const bool can_be_found =
          limb->IsEnabled() && object.IsActiveInHierarchy() && (mask >> object.GetLayer() & 1) != 0;
      const Answer answer = can_be_found ? ask(Reference(*limb)) : Answer::No;
      if (answer == Answer::Unclear) continue;
      const auto count = std::count(found.begin(), found.end(), limb);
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
    body->SetPosition(DrawPoint());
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
    limbs_.back()->SetCenter(DrawPoint() * 0.1F);
    Resize(*limbs_.back());
  }
  void Resize(SolidCollider& limb) {
    const Vector3 size = DrawSize();
    if (auto* box = dynamic_cast<BoxCollider*>(&limb)) box->SetSize(size);
    if (auto* sphere = dynamic_cast<SphereCollider*>(&limb)) sphere->SetRadius(size.X / 2);
    if (auto* capsule = dynamic_cast<CapsuleCollider*>(&limb)) {
      capsule->SetRadius(size.X / 3);
      capsule->SetHeight(size.Y * 2);
    }
  }

  std::mt19937 random_{1};
  std::vector<Ref<SceneObject>> bodies_;
  std::vector<Ref<SolidCollider>> limbs_;
  int clear_finds_ = 0;
};

TEST(Shapes, AgreeWithASlowReferenceWhileTheSceneChanges) {
  TestApplication application;
  RandomScene scene;
  for (int step = 0; step < 2000 && !testing::Test::HasFailure(); step++) {
    SCOPED_TRACE(step);
    for (int i = 0; i < 3; i++) scene.Change();
    const uint32_t mask = step % 2 == 0 ? 0b111 : 0b101;
    const Vector3 from = scene.DrawPoint();
    const Vector3 size = scene.DrawSize();

    const Vector3 way = scene.DrawPoint() - from;
    std::vector<RayHit> hits(200);
    hits.resize(Shapes::CastAll(from, way, Length(way), mask, hits));
    std::vector<Ref<Collider>> hit_colliders;
    for (const RayHit& hit : hits) {
      hit_colliders.push_back(hit.Collider);
      const Reference shape(*hit.Collider);
      EXPECT_EQ(shape.TouchesSphere(hit.Point, 0.001), Answer::Unclear) << "right on the surface";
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

TEST(Shapes, StopAMovingSphereWhereItFirstTouches) {
  TestApplication application;
  RandomScene scene;
  int clear_hits = 0;
  for (int step = 0; step < 300; step++) {
    scene.Change();
    const Vector3 from = scene.DrawPoint();
    const Vector3 along = Normalized(scene.DrawPoint() - from);
    const float radius = scene.Draw(0.1F, 1.5F);
    std::vector<RayHit> hits(200);
    hits.resize(Shapes::CastSphere(from, radius, along, 15, 0b111, hits));
    for (const RayHit& hit : hits) {
      const Reference shape(*hit.Collider);
      EXPECT_EQ(shape.TouchesSphere(from + along * hit.Distance, radius), Answer::Unclear);
      EXPECT_EQ(shape.TouchesSphere(hit.Point, 0.001), Answer::Unclear);
    }
    const auto at_start = Shapes::FindInSphere(from, radius + 0.01F, 0b111);
    for (int i = 1; i < 30; i++) {
      const float distance = static_cast<float>(i) / 2;
      for (const auto& met : Shapes::FindInSphere(from + along * distance, radius - 0.01F, 0b111)) {
        if (std::count(at_start.begin(), at_start.end(), met) > 0) continue;
        const auto hit = std::ranges::find(hits, met, &RayHit::Collider);
        ASSERT_TRUE(hit != hits.end() && hit->Distance <= distance) << step;
        clear_hits++;
      }
    }
  }
  EXPECT_GT(clear_hits, 500);
}

TEST(Shapes, FindTheMeshOfACubeAsTheyFindTheCube) {
  TestApplication application;
  std::vector<Triangle> triangles = {{}};  // One without an area does no harm.
  const Vector3 axes[] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};
  for (int i = 0; i < 6; i++) {
    const Vector3 face = axes[i % 3] * (i < 3 ? 0.5F : -0.5F);
    const Vector3 u = axes[(i + 1) % 3] / 2, v = axes[(i + 2) % 3] / 2;
    for (const Vector3& corner : {u - v, v - u}) {
      triangles.push_back({face + u + v, face - u - v, face + corner});
    }
  }
  RandomScene scene;
  const Ref<SceneObject> box = SceneObject::Create("box"), mesh = SceneObject::Create("mesh");
  box->Add<BoxCollider>();
  mesh->Add<MeshCollider>()->SetTriangles(triangles);
  box->SetLayer(4);
  mesh->SetLayer(5);
  constexpr uint32_t kBox = 1 << 4, kMesh = 1 << 5;
  int found = 0;
  for (int step = 0; step < 1000; step++) {
    SCOPED_TRACE(step);
    const Vector3 angles = scene.DrawPoint() * 18, scale = scene.DrawSize() * 2;
    for (const Ref<SceneObject>& object : {box, mesh}) {
      object->SetEulerAngles(angles);
      object->SetLocalScale(scale);
    }
    const Vector3 from = scene.DrawPoint() * 0.6F, size = scene.DrawSize();
    if (!Shapes::FindInSphere(from, 0, kBox).empty()) continue;  // A mesh has no inside.
    EXPECT_EQ(Shapes::FindInSphere(from, size.X, kMesh).size(),
              Shapes::FindInSphere(from, size.X, kBox).size());
    EXPECT_EQ(Shapes::FindInBox(from, size, kMesh).size(),
              Shapes::FindInBox(from, size, kBox).size());
    const Vector3 way = scene.DrawPoint() * 0.3F - from;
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

/// Both ends of a match must see the same, whatever compiler and options made them. A change of the
/// arithmetic gives a new sum, which then has to come out of all builds.
TEST(Shapes, GiveTheSameBitsInEveryBuild) {
  TestApplication application;
  RandomScene scene;
  uint64_t sum = 0;
  const auto add = [&](float value) { sum = sum * 31 + std::bit_cast<uint32_t>(value); };
  for (int step = 0; step < 1000; step++) {
    scene.Change();
    const Vector3 from = scene.DrawPoint();
    const Vector3 direction = scene.DrawPoint();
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
