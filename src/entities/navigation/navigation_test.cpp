/*
 * Checks the mesh, the path search and the manager from the bottom up. The first tests build small
 * meshes or search a plain graph of numbers; those of `NavigationTest` draw floors as text, from
 * which `Lay` makes both the mesh and its regions for the map's manager. The last test has no
 * fixed results but compares random paths with the drawing itself.
 */
#include <gtest/gtest.h>

#include <random>

#include "entities/map/shared_map.h"
#include "entities/map/sim_map.h"
#include "entities/navigation/navigation_manager.h"
#include "game/game_service.h"
#include "testing/allocation_counter.h"
#include "testing/error_of.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(NavigationMesh, TrianglesShareVerticesAndEdgesWhateverTheirWindingOrder) {
  NavigationMesh mesh;
  // Clockwise from above, so the constructor swaps its second and third vertex; `BC` still is the
  // edge that both triangles share.
  const Triangle& clockwise = mesh.AddTriangle({0, 0, 0}, {0, 3, 1}, {1, 6, 0});
  const Triangle& other = mesh.AddTriangle({1, 6, 0}, {1, 0, 1}, {0, 3, 1});
  EXPECT_EQ(mesh.GetVertices().size(), 4);
  EXPECT_EQ(std::ranges::count(mesh.GetEdges(), true, &Edge::IsBorderEdge), 4);
  EXPECT_TRUE(clockwise.IsAdjacentTo(other));
  EXPECT_EQ(clockwise.BC->Left, &other);
  EXPECT_EQ(clockwise.BC->Right, &clockwise);
  EXPECT_TRUE(clockwise.Contains({0.5F, 9, 0.5F}));
  EXPECT_FALSE(clockwise.Contains({0.51F, 0, 0.5F}));
  // The weights are 0.5 for the height 6 and 0.25 for the height 3: 3 + 0.75.
  EXPECT_FLOAT_EQ(clockwise.HeightAt({0.5F, 0, 0.25F}), 3.75F);
  EXPECT_EQ(clockwise.GetCenter(), (Vector3{1, 9, 1} / 3));
  EXPECT_TRUE(clockwise.BC->Intersects({0, 0, 0}, {1, 0, 1}));
  EXPECT_FALSE(clockwise.BC->Intersects({0, 0, 0}, {0.5F, 0, 0.5F}));

  const auto add = [&](const Vector3& third) {
    return ErrorOf([&] { mesh.AddTriangle({0, 3, 1}, {1, 6, 0}, third); });
  };
  // (0, 1), (1, 0) and (2, -1) lie on one line from above, whatever the heights.
  EXPECT_EQ(add({2, 0, -1}), "The three vertices are collinear and do not form a triangle.");
  EXPECT_EQ(add({5, 0, 5}), "Edge already has assigned triangle to left side.");
}

TEST(NavPostProcess, ReturnsTheVerticesOfThePath) {
  NavigationMesh mesh;
  const Triangle& floor = mesh.AddTriangle({0, 0, 0}, {0, 0, 4}, {4, 0, 0});
  const NavQuery query{{{}, {}}, {1, 0, 1}, {9, 0, 9}, floor, floor};
  NavSearchState start;
  NavSearchState next;
  start.Set(query, nullptr, nullptr, *floor.A);
  next.Set(query, &start, floor.AB, *floor.B);
  EXPECT_EQ(NavPostProcess::ExtractWaypoints(query, std::array{&start, &next}),
            (std::vector{query.End, floor.B->Position, floor.A->Position}));
}

/// Numbers on a line; each step to a higher one costs the square of its length.
struct Hop : PriorityState<Hop> {
  bool IsGoal() const { return Hash == 3 || Hash == 5; }
  void Expand(Pool<Hop>& pool, std::vector<Hop*>& result) const {
    for (int to = Hash + 1; to <= 6; to++) {
      // Single steps are cheapest: from 0 to 3 they cost 1 + 1 + 1 = 3, one leap costs 9.
      const auto cost = static_cast<float>((to - Hash) * (to - Hash));
      result.emplace_back(pool.GetFromPool())->Set(this, to, Cost + cost, 0);
    }
  }
};

TEST(GraphSolver, FindsTheCheapestPathsAndReusesItsMemory) {
  GraphSolver<Hop> solver;
  const auto start_at = [&](int hash) {
    solver.Clear();
    solver.GetStart().Set(nullptr, hash, 0, 0);
  };
  EXPECT_EQ(ErrorOf([&] { solver.Solve(); }), "State must be initialized.");
  start_at(0);
  ASSERT_TRUE(solver.FindPath());
  EXPECT_EQ(solver.GetResult().size(), 4);
  EXPECT_EQ(ErrorOf([&] { solver.FindPath(); }), "Must clear solver before running again!");
  start_at(6);
  EXPECT_FALSE(solver.FindPath());
  EXPECT_EQ(solver.GetResult().size(), 1);

  start_at(0);
  // Lets the solver's memory grow, so that the same search can then run without allocating.
  solver.Solve();
  start_at(0);
  const AllocationCounter allocations;
  solver.Solve();
  EXPECT_EQ(allocations.GetCount(), 0);
  ASSERT_EQ(solver.GetResult().size(), 2);
  // Unlike `FindPath`, `Solve` goes on past the first goal: the results are the goals 3 and 5.
  EXPECT_EQ(solver.GetResult()[0]->Cost, 3);
  EXPECT_EQ(solver.GetResult()[1]->Cost, 5);
}

/// `Lay` makes a floor of squares that are 10 wide: "#" is an obstacle, "a" is for AI characters
/// only, and a blank is no floor. The first row begins at z = 0.
class NavigationTest : public testing::Test {
 protected:
  void Lay(const std::vector<std::string>& rows) {
    auto mesh = std::make_unique<NavigationMesh>();
    std::vector<NavRegion> regions;
    for (size_t z = 0; z < rows.size(); z++) {
      for (size_t x = 0; x < rows[z].size(); x++) {
        const char square = rows[z][x];
        if (square == ' ') continue;
        // The corner of the square that lies `right` and `up` steps from its lowest one; the floor
        // rises with x by `slope_`.
        const auto at = [&](size_t right, size_t up) {
          const auto across = static_cast<float>(x + right) * 10;
          return Vector3{across, across * slope_, static_cast<float>(z + up) * 10};
        };
        // Both triangles have the diagonal from (0, 0) to (1, 1) in common; the corner off it
        // makes one counter-clockwise and the other clockwise.
        for (const Vector3& corner : {at(1, 0), at(0, 1)}) {
          const int index = mesh->AddTriangle(at(0, 0), corner, at(1, 1)).Index;
          // Pushed right after each triangle, so a region's place in the vector equals the
          // triangle's index.
          regions.push_back({true, square != 'a', square == '#', index});
        }
      }
    }
    GameService::Get().Map->SetNavMesh(std::move(mesh));
    navigation_.Set(std::move(regions));
  }

  static constexpr NavCriteria PLAYER = {.RestrictToPlayer = true, .RestrictUsingObstacles = true};
  TestWorld world_;
  NavigationManager& navigation_ = TestWorld::GetMap().GetNavigationManager();
  float slope_ = 0;
};

TEST_F(NavigationTest, APositionIsValidOnlyForWalkersThatItsRegionAllows) {
  EXPECT_FALSE(navigation_.GetPath({}, {}, {}));
  slope_ = 0.5F;
  Lay({".a#"});
  const NavCriteria computer = {.RestrictToAI = true};
  // The positions lie in the three squares and beyond them. `computer` doesn't restrict obstacles,
  // so it may stand at 23.
  for (const auto& [x, for_player, for_computer] :
       {std::tuple{3.0F, true, true}, {13, false, true}, {23, false, true}, {33, false, false}}) {
    EXPECT_EQ(navigation_.IsValidLocation({x, 0, 5}, PLAYER), for_player) << x;
    EXPECT_EQ(navigation_.IsValidLocation({x, 0, 5}, computer), for_computer) << x;
  }
  EXPECT_FLOAT_EQ(navigation_.GetHeightAt({13, 0, 5}), 6.5F);
  EXPECT_FLOAT_EQ(navigation_.GetHeightAt({33, 7, 5}), 7);
}

TEST_F(NavigationTest, WallsStopMovesOrMakeThemSlide) {
  Lay({"..#"});
  struct Case {
    const char* name;
    Vector3 start, end, reached;
  };
  // The floor ends at z = 0 and, for the player, at x = 20. Into the corner, the first slide would
  // end at x = 24, behind the second wall, so the move stops 0.05 from (20, 0, 0) along the
  // bisector, 0.0354 on each axis.
  for (const Case& c : {
           Case{"free", {1, 0, 5}, {18, 0, 4}, {18, 0, 4}},
           {"head-on", {18, 0, 4}, {24, 0, 5}, {19.95F, 0, 4}},
           {"glancing", {4, 0, 1.5F}, {8, 0, -1.5F}, {11, 0, 0.05F}},
           {"into a corner", {18, 0, 0.75F}, {22, 0, -2.25F}, {19.9646F, 0, 0.0354F}},
           {"from off the floor", {25, 0, 4}, {40, 0, 4}, {40, 0, 4}},
       }) {
    EXPECT_LT(Length(navigation_.AdjustMove(c.start, c.end, PLAYER) - c.reached), 0.001F) << c.name;
  }
}

TEST_F(NavigationTest, PathsLeadAroundObstaclesAndTheirCorners) {
  Lay({".#. .",  //
       "..."});
  EXPECT_EQ(navigation_.GetPath({7, 0, 4}, {27, 0, 3}, {}), (std::vector<Vector3>{{27, 0, 3}}));
  EXPECT_FALSE(navigation_.GetPath({7, 0, 4}, {15, 0, 3}, PLAYER));
  // The square at x = 40 to 50 touches no other, so the search finds no way.
  EXPECT_FALSE(navigation_.GetPath({7, 0, 4}, {45, 0, 3}, PLAYER));

  const auto path = navigation_.GetPath({7, 0, 6}, {27, 0, 3}, PLAYER);
  // The obstacle from x = 10 to 20 ends at z = 10, so the way bends at both its corners.
  ASSERT_TRUE(path && path->size() == 3);
  EXPECT_EQ((*path)[0], (Vector3{27, 0, 3}));
  EXPECT_NEAR(Length((*path)[1] - Vector3{20, 0, 10}), 0.25F, 0.001F);
  EXPECT_NEAR(Length((*path)[2] - Vector3{10, 0, 10}), 0.25F, 0.001F);
  for (const Vector3& point : *path) EXPECT_TRUE(navigation_.IsValidLocation(point, PLAYER));
}

TEST_F(NavigationTest, PathsStayOnTheFloorAndHaveNoNeedlessBends) {
  constexpr int kSize = 6;
  std::mt19937 random(1);
  // From 0.55 to 59.45 in steps of 0.1, so a point is never on a line between squares.
  const auto draw = [&] { return 0.55F + static_cast<float>(random() % 590) * 0.1F; };
  int ways = 0;
  int needless = 0;
  for (int run = 0; run < 1000; run++) {
    std::vector<std::string> rows(kSize, std::string(kSize, '.'));
    const auto is_obstacle = [&](int x, int z) { return rows[z][x] == '#'; };
    for (int i = 0; i < 10; i++) rows[random() % kSize][random() % kSize] = '#';
    // No walker fits between two obstacles that touch at a corner.
    for (int i = 0; i < kSize * kSize * kSize; i++) {
      // Every 30 steps visit all 25 blocks of 2 by 2 squares; 216 steps repeat this seven times,
      // since a filled square can touch another one at a corner.
      const int x = i % (kSize - 1);
      const int z = i / kSize % (kSize - 1);
      const bool falls = is_obstacle(x, z + 1) && is_obstacle(x + 1, z);
      const bool rises = is_obstacle(x, z) && is_obstacle(x + 1, z + 1);
      if (falls != rises) rows[z][x] = rows[z][x + 1] = '#';
    }
    Lay(rows);
    const Vector3 start = {draw(), 0, draw()};
    auto way = navigation_.GetPath(start, {draw(), 0, draw()}, PLAYER);
    if (!way) continue;
    ways++;
    // The path leaves out the start; with it, each pair of neighbours is a stretch to check.
    way->push_back(start);
    const auto is_free = [&](const Vector3& from, const Vector3& to) {
      for (int step = 0; step <= 200; step++) {
        const Vector3 place = Lerp(from, to, static_cast<float>(step) / 200) * 0.1F;
        if (is_obstacle(static_cast<int>(place.X), static_cast<int>(place.Z))) return false;
      }
      return true;
    };
    for (size_t i = 1; i < way->size(); i++) {
      EXPECT_TRUE(is_free((*way)[i], (*way)[i - 1])) << "run " << run << ", point " << i;
      // If a point sees the one after the next, the one between them was needless.
      needless += i > 1 && is_free((*way)[i], (*way)[i - 2]);
    }
  }
  // Keeps the test from passing with hardly any paths to check.
  EXPECT_GT(ways, 300);
  EXPECT_LT(needless, ways / 20) << "but for rays that go exactly through a corner of the mesh";
}

}  // namespace
}  // namespace Vantor
