#pragma once

#include <deque>
#include <map>
#include <tuple>
#include <vector>

#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Vantor {

// The floor of a map as triangles. Sides, areas and intersections are those seen from above; only
// distances include heights. Inconsistent data throws.

struct Edge;
struct Triangle;

struct Vertex {
  Vector3 Position;
  /// Unique in its mesh.
  int Index = 0;
  /// All edges of the vertex, the oldest first.
  std::vector<Edge*> Edges = {};
};

struct Edge {
  /// Adds a pointer to itself to both vertices, so it must not move.
  Edge(Vertex& first, Vertex& second);
  Edge(const Edge&) = delete;
  Edge& operator=(const Edge&) = delete;

  /// Links the triangle to its side of the edge. Throws if that side has one already.
  void LinkAdjacent(const Triangle& triangle);
  void UnlinkAdjacent(const Triangle& triangle);

  Vector3 GetDelta() const { return Second.Position - First.Position; }
  bool IsBorderEdge() const { return (Left == nullptr) != (Right == nullptr); }
  bool HasRef(const Vertex& vertex) const { return &vertex == &First || &vertex == &Second; }
  const Vertex& GetOther(const Vertex& vertex) const;
  /// False if the segment only touches the edge.
  bool Intersects(const Vector3& p1, const Vector3& p2) const;

  const Vertex& First;
  const Vertex& Second;
  const float Distance;
  // The adjacent triangles, as seen from `First`; null where the floor ends.
  const Triangle* Left = nullptr;
  const Triangle* Right = nullptr;
};

struct Triangle {
  /// Accepts both windings. Doesn't link the triangle to its edges.
  Triangle(const Vertex& a, const Vertex& b, const Vertex& c, Edge& ab, Edge& bc, Edge& ca,
           int index);

  bool HasRef(const Vertex& vertex) const { return &vertex == A || &vertex == B || &vertex == C; }
  bool HasRef(const Edge& edge) const { return &edge == AB || &edge == BC || &edge == CA; }
  bool IsAdjacentTo(const Triangle& other) const;
  /// Includes the outline.
  bool Contains(const Vector3& position) const;
  const Vertex& GetClosestVertexTo(const Vector3& position) const;
  Vector3 GetCenter() const { return (A->Position + B->Position + C->Position) / 3; }
  /// The height of the triangle's plane, which continues beyond the outline.
  float HeightAt(const Vector3& query) const;

  // Counter-clockwise.
  const Vertex *A, *B, *C;
  Edge *AB, *BC, *CA;
  /// The index of the triangle in its mesh, and of its region.
  int Index;
  std::vector<int> BoundaryIds;
};

class NavigationMesh {
 public:
  /// Corners at the same position become one vertex, and triangles with two common vertices share
  /// an edge. If this throws, the mesh must not be used any more.
  Triangle& AddTriangle(const Vector3& a, const Vector3& b, const Vector3& c);

  const std::deque<Vertex>& GetVertices() const { return vertices_; }
  const std::deque<Edge>& GetEdges() const { return edges_; }
  const std::deque<Triangle>& GetTriangles() const { return triangles_; }

 private:
  Vertex& FindOrAddVertex(const Vector3& position);
  Edge& FindOrAddEdge(Vertex& first, Vertex& second);

  std::deque<Vertex> vertices_;
  std::deque<Edge> edges_;
  std::deque<Triangle> triangles_;
  std::map<std::tuple<float, float, float>, Vertex*> by_position_;
};

}  // namespace Vantor
