/*
 * Builds a mesh of linked vertices, edges and triangles and answers geometric questions about it.
 * `AddTriangle` finds or creates the vertices, then the edges, then the triangle, and links it to
 * its edges last, because its constructor settles the winding order that tells left from right.
 * Sides, outlines and heights rest on `GetSide`. The links are raw pointers into deques, whose
 * elements stay in place as they grow.
 */
#include "entities/navigation/navigation_mesh.h"

#include <algorithm>
#include <utility>

#include "platform/system/exception.h"

namespace Vantor {

/// Above 0 if `point` lies to the left of the line from `start` to `end`.
static float GetSide(const Vector3& start, const Vector3& end, const Vector3& point) {
  // Twice the signed area of the triangle of the three points: from (0, 0, 0) to (1, 0, 0) with
  // the point (0, 0, 1) it is 1.
  return (end.X - start.X) * (point.Z - start.Z) - (end.Z - start.Z) * (point.X - start.X);
}

/// A point on the line is on both sides.
static bool IsABOnSameSide(const Vector3& start, const Vector3& end, const Vector3& a,
                           const Vector3& b) {
  const float side_a = GetSide(start, end, a);
  const float side_b = GetSide(start, end, b);
  return (side_a >= 0 && side_b >= 0) || (side_a <= 0 && side_b <= 0);
}

Edge::Edge(Vertex& first, Vertex& second)
    : First(first), Second(second), Distance(Length(GetDelta())) {
  first.Edges.push_back(this);
  second.Edges.push_back(this);
}

void Edge::LinkAdjacent(const Triangle& triangle) {
  if (!triangle.HasRef(*this)) {
    throw ArgumentException("Triangle can't be linked to edge - does not share same verts.");
  }
  // The vertex at which a counter-clockwise walk around the triangle enters this edge. If it is
  // `First`, the walk follows the edge's own direction and the triangle lies on the left.
  const Vertex* start = this == triangle.BC ? triangle.B : triangle.C;
  const bool is_left = &First == (this == triangle.AB ? triangle.A : start);
  const Triangle*& side = is_left ? Left : Right;
  if (side) {
    throw ArgumentException(is_left ? "Edge already has assigned triangle to left side."
                                    : "Edge already has assigned triangle to right side.");
  }
  side = &triangle;
}

void Edge::UnlinkAdjacent(const Triangle& triangle) {
  if (&triangle != Left && &triangle != Right) {
    throw ArgumentException("Unlinking triangle from edge that is not already linked to it");
  }
  (&triangle == Left ? Left : Right) = nullptr;
}

const Vertex& Edge::GetOther(const Vertex& vertex) const {
  if (!HasRef(vertex)) {
    throw ArgumentException("Error: Edge requested invalid vertex to get other vertex");
  }
  return &vertex == &First ? Second : First;
}

bool Edge::Intersects(const Vector3& p1, const Vector3& p2) const {
  return !IsABOnSameSide(p1, p2, First.Position, Second.Position) &&
         !IsABOnSameSide(First.Position, Second.Position, p1, p2);
}

Triangle::Triangle(const Vertex& a, const Vertex& b, const Vertex& c, Edge& ab, Edge& bc, Edge& ca,
                   int index)
    : A(&a), B(&b), C(&c), AB(&ab), BC(&bc), CA(&ca), Index(index) {
  if (!ab.HasRef(a) || !ab.HasRef(b) || !bc.HasRef(b) || !bc.HasRef(c) || !ca.HasRef(c) ||
      !ca.HasRef(a)) {
    throw ArgumentException("Triangle edges do not line up with triangle's vertices!");
  }
  const float side = GetSide(a.Position, b.Position, c.Position);
  if (side == 0) {
    throw ArgumentException("The three vertices are collinear and do not form a triangle.");
  }
  // Reverses the order. The edge between the swapped vertices stays `BC`, while the other two
  // trade places, so `AB` still joins `A` and `B`.
  if (side < 0) {
    std::swap(B, C);
    std::swap(AB, CA);
  }
}

bool Triangle::IsAdjacentTo(const Triangle& other) const {
  // Counts common vertices: the triangle itself has 3, one that touches at a corner 1.
  return other.HasRef(*A) + other.HasRef(*B) + other.HasRef(*C) == 2;
}

bool Triangle::Contains(const Vector3& position) const {
  return GetSide(A->Position, B->Position, position) >= 0 &&
         GetSide(B->Position, C->Position, position) >= 0 &&
         GetSide(C->Position, A->Position, position) >= 0;
}

const Vertex& Triangle::GetClosestVertexTo(const Vector3& position) const {
  return *std::min({A, B, C}, [&](const Vertex* a, const Vertex* b) {
    const Vector3 to_a = a->Position - position;
    const Vector3 to_b = b->Position - position;
    return Dot(to_a, to_a) < Dot(to_b, to_b);
  });
}

float Triangle::HeightAt(const Vector3& query) const {
  const Vector3 &a = A->Position, &b = B->Position, &c = C->Position;
  // The areas opposite `b` and `c` are the weights of their heights; the factor 2 of `GetSide`
  // cancels out.
  const float area = GetSide(a, b, c);
  return a.Y + (b.Y - a.Y) * (GetSide(a, query, c) / area) +
         (c.Y - a.Y) * (GetSide(a, b, query) / area);
}

Triangle& NavigationMesh::AddTriangle(const Vector3& a, const Vector3& b, const Vector3& c) {
  Vertex& first = FindOrAddVertex(a);
  Vertex& second = FindOrAddVertex(b);
  Vertex& third = FindOrAddVertex(c);
  Edge& ab = FindOrAddEdge(first, second);
  Edge& bc = FindOrAddEdge(second, third);
  Edge& ca = FindOrAddEdge(third, first);
  // The size is read before the triangle is added, so the index equals its position in the deque.
  Triangle& triangle = triangles_.emplace_back(first, second, third, ab, bc, ca,
                                               static_cast<int>(triangles_.size()));
  for (Edge* edge : {&ab, &bc, &ca}) edge->LinkAdjacent(triangle);
  return triangle;
}

Vertex& NavigationMesh::FindOrAddVertex(const Vector3& position) {
  // A new key gets a null pointer, which is filled through the reference. Keys compare exactly, so
  // corners that differ by a rounding error stay apart.
  Vertex*& vertex = by_position_[{position.X, position.Y, position.Z}];
  if (!vertex) {
    vertex = &vertices_.emplace_back(Vertex{position, static_cast<int>(vertices_.size())});
  }
  return *vertex;
}

Edge& NavigationMesh::FindOrAddEdge(Vertex& first, Vertex& second) {
  // Each edge is listed at both its vertices, so the list of one is enough, and the order of the
  // two doesn't matter.
  for (Edge* edge : first.Edges) {
    if (edge->HasRef(second)) return *edge;
  }
  return edges_.emplace_back(first, second);
}

}  // namespace Vantor
