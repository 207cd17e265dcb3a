/*
 * Compares the project's own collision shapes with Bullet's, for rays alone and for moved bodies
 * followed by a ray. Arena draws random bodies and rays; OurArena and BulletArena each turn the
 * bodies into a world of boxes, spheres and capsules. Both offer the same Move and Cast, which the
 * benchmark templates call. The comparison is fair only while the two constructors give a body the
 * same shape, size and place, so a change to one belongs in the other too.
 */
#include <btBulletCollisionCommon.h>

#include <memory>
#include <random>
#include <vector>

#include "compare.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene_object.h"
#include "platform/shapes/colliders.h"
#include "platform/shapes/shapes.h"

namespace Pellix {
namespace {

constexpr int kShapes = 1000;
// Move takes this many bodies from the front of the list, so it must not exceed kShapes.
constexpr int kMoving = 200;
constexpr int kRays = 10'000;

// Size holds whole extents, not halves. A sphere uses only X, as its diameter; a capsule uses X as
// its diameter and Y as the length between its caps.
struct Body {
  Vector3 Position;
  float Yaw;
  Vector3 Size;
};
struct Line {
  Vector3 From, To;
};

/// An arena of 100 by 100, with everything near the ground.
struct Arena {
  std::vector<Body> Bodies;
  std::vector<Line> Rays;

  Arena() {
    // The fixed seed gives both arenas the same bodies and rays. The order of the draws matters as
    // well: braced lists are evaluated from left to right, which function arguments need not be.
    std::mt19937 random(1);
    const auto draw = [&](float low, float high) {
      // Dropping 8 of the 32 bits leaves 24, which a float holds exactly. A draw of 2^23 is half
      // of the range, so draw(0, 5) gives 2.5.
      return low + (high - low) * static_cast<float>(random() >> 8) / (1 << 24);
    };
    const auto draw_point = [&] { return Vector3{draw(-50, 50), draw(0, 5), draw(-50, 50)}; };
    for (int i = 0; i < kShapes; i++) {
      Bodies.push_back({draw_point(), draw(0, 360), {draw(0.4F, 3), draw(0.4F, 3), draw(0.4F, 3)}});
    }
    for (int i = 0; i < kRays; i++) Rays.push_back({draw_point(), draw_point()});
  }
};

class OurArena : public Arena {
 public:
  OurArena() : application_({}) {
    for (const Body& body : Bodies) {
      const Ref<SceneObject> object = SceneObject::Create("body");
      object->SetPosition(body.Position);
      object->SetEulerAngles({0, body.Yaw, 0});
      // The size is the index of the current body, as each pass adds one object: body 0 is a box,
      // 1 a sphere, 2 a capsule, and 3 a box again.
      switch (objects_.size() % 3) {
        case 0:
          object->Add<BoxCollider>()->SetSize(body.Size);
          break;
        case 1:
          object->Add<SphereCollider>()->SetRadius(body.Size.X / 2);
          break;
        case 2:
          const Ref<CapsuleCollider> capsule = object->Add<CapsuleCollider>();
          capsule->SetRadius(body.Size.X / 2);
          capsule->SetHeight(body.Size.X + body.Size.Y);
          break;
      }
      objects_.push_back(object);
    }
  }

  void Move() {
    for (int i = 0; i < kMoving; i++) {
      // The shifts add up: after 1,000 calls these bodies are one unit further along X.
      objects_[i]->SetPosition(objects_[i]->GetPosition() + Vector3{0.001F, 0, 0});
    }
  }

  bool Cast(const Line& ray) const {
    RayHit hit;
    const Vector3 way = ray.To - ray.From;
    return Shapes::CastNearest(ray.From, way, Length(way), 1, hit);
  }

 private:
  // Declared before the objects, so that it exists when they are created and is destroyed after
  // them.
  Application application_;
  std::vector<Ref<SceneObject>> objects_;
};

class BulletArena : public Arena {
 public:
  BulletArena() {
    for (const Body& body : Bodies) {
      switch (objects_.size() % 3) {
        case 0:
          // Bullet's boxes take half extents.
          shapes_.push_back(std::make_unique<btBoxShape>(ToBullet(body.Size / 2)));
          break;
        case 1:
          shapes_.push_back(std::make_unique<btSphereShape>(body.Size.X / 2));
          break;
        case 2:
          // Bullet's height leaves out the caps. An X of 1 and a Y of 2 give a radius of 0.5 and a
          // total of 3, the height that OurArena sets.
          shapes_.push_back(std::make_unique<btCapsuleShape>(body.Size.X / 2, body.Size.Y));
          break;
      }
      objects_.push_back(std::make_unique<btCollisionObject>());
      btCollisionObject& object = *objects_.back();
      // Bullet stores only the pointer, so shapes_ has to keep the shape for as long as the object
      // uses it.
      object.setCollisionShape(shapes_.back().get());
      object.setWorldTransform(btTransform(btQuaternion({0, 1, 0}, body.Yaw * SIMD_RADS_PER_DEG),
                                           ToBullet(body.Position)));
      world_.addCollisionObject(&object);
    }
  }
  ~BulletArena() {
    // The world doesn't own its objects, and objects_ is destroyed before world_. Without the
    // removal, the world's destructor would reach for objects that are gone.
    for (const auto& object : objects_) world_.removeCollisionObject(object.get());
  }

  void Move() {
    for (int i = 0; i < kMoving; i++) {
      btTransform& place = objects_[i]->getWorldTransform();
      place.setOrigin(place.getOrigin() + btVector3(0.001F, 0, 0));
      // Writing to the transform doesn't reach the broadphase. Without this update, rays would be
      // tested against the old bounds.
      world_.updateSingleAabb(objects_[i].get());
    }
  }

  bool Cast(const Line& ray) const {
    const btVector3 from = ToBullet(ray.From);
    const btVector3 to = ToBullet(ray.To);
    btCollisionWorld::ClosestRayResultCallback result(from, to);
    world_.rayTest(from, to, result);
    return result.hasHit();
  }

 private:
  static btVector3 ToBullet(const Vector3& v) { return {v.X, v.Y, v.Z}; }

  // The order of these members matters: the dispatcher and the world take the addresses of those
  // before them.
  btDefaultCollisionConfiguration configuration_;
  btCollisionDispatcher dispatcher_{&configuration_};
  btDbvtBroadphase broadphase_;
  btCollisionWorld world_{&dispatcher_, &broadphase_, &configuration_};
  std::vector<std::unique_ptr<btCollisionShape>> shapes_;
  std::vector<std::unique_ptr<btCollisionObject>> objects_;
};

template <class TestedArena>
void CastRays(benchmark::State& state) {
  const TestedArena arena;
  int hits = 0;
  for ([[maybe_unused]] const auto _ : state) {
    for (const Line& ray : arena.Rays) hits += arena.Cast(ray);
  }
  benchmark::DoNotOptimize(hits);
}

template <class TestedArena>
void MoveAndCast(benchmark::State& state) {
  TestedArena arena;
  size_t ray = 0;
  for ([[maybe_unused]] const auto _ : state) {
    arena.Move();
    // One ray for each round of moves, starting over after ray 9,999. Both arenas thus meet the
    // same rays in the same order.
    benchmark::DoNotOptimize(arena.Cast(arena.Rays[ray++ % kRays]));
  }
}

}  // namespace

void RegisterShapeBenchmarks() {
  Compare("10,000 rays against 1,000 shapes", CastRays<OurArena>, "Bullet's rays",
          CastRays<BulletArena>);
  Compare("200 shapes moved, then a ray", MoveAndCast<OurArena>, "Bullet's moves and ray",
          MoveAndCast<BulletArena>);
}

}  // namespace Pellix
