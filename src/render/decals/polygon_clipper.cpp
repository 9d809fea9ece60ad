/*
 * Cuts a polygon down to the part on the kept side of the given edges, one edge after another,
 * with interpolated vertices at the crossings.
 */
#include "render/decals/polygon_clipper.h"

namespace game {

bool PolygonClipper::IntersectEdge(const ClipVertex& a, const ClipVertex& b, const Vector2& edgeStart,
                                   const Vector2& edgeEnd, ClipVertex& crossing) {
  const Vector2 line = b.Point - a.Point, edge = edgeEnd - edgeStart, way = edgeStart - a.Point;
  const float across = line.X * edge.Y - line.Y * edge.X;
  if (Mathf::Approximately(across, 0)) {
    crossing = {};
    return false;
  }
  // For a at (0, 0), b at (4, 0) and an edge from (1, -1) to (1, 1), the share is 2 / 8, so the
  // crossing is at (1, 0).
  crossing = ClipVertex::Lerp(a, b, (way.X * edge.Y - way.Y * edge.X) / across);
  return true;
}

std::vector<ClipVertex> PolygonClipper::Clip(std::vector<ClipVertex> vertices, std::span<const ClipEdge> edges) {
  for (const ClipEdge& edge : edges) {
    scratch.swap(vertices);
    vertices.clear();
    if (scratch.empty()) break;
    // Starting from the last vertex includes the side that closes the polygon.
    const ClipVertex* previous = &scratch.back();
    for (const ClipVertex& vertex : scratch) {
      const bool isKept = IsKept(edge, vertex.Point);
      if (isKept != IsKept(edge, previous->Point)) {
        ClipVertex crossing;
        if (!IntersectEdge(*previous, vertex, edge.Start, edge.End, crossing)) return {};
        vertices.push_back(crossing);
      }
      if (isKept) vertices.push_back(vertex);
      previous = &vertex;
    }
  }
  return vertices;
}

}  // namespace game
