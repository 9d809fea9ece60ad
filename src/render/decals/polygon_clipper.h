#pragma once

#include "framework/framework.h"

namespace game {

/// A corner of a triangle of a decal.
struct DecalVertex {
  Vector3 Position, Normal;
  int SurfaceKind = 0;

  static DecalVertex Lerp(const DecalVertex& a, const DecalVertex& b, float t) {
    return {a.Position + (b.Position - a.Position) * t, a.Normal + (b.Normal - a.Normal) * t, a.SurfaceKind};
  }
};

/// A vertex with its position in the decal's plane.
struct ClipVertex {
  Vector2 Point;
  DecalVertex Vertex;
  int Index = 0;

  static ClipVertex Lerp(const ClipVertex& a, const ClipVertex& b, float t) {
    return {a.Point + (b.Point - a.Point) * t, DecalVertex::Lerp(a.Vertex, b.Vertex, t)};
  }
};

/// An edge of a convex outline. Points strictly to its right are inside.
struct ClipEdge {
  Vector2 Start, End;
};

/// Clips polygons to convex outlines, one edge after the other.
class PolygonClipper {
 public:
  PolygonClipper() { scratch.reserve(10); }

  std::vector<ClipVertex> Clip(std::vector<ClipVertex> vertices, std::span<const ClipEdge> edges);

  static bool IsKept(const ClipEdge& edge, const Vector2& point) { return Side(edge, point) < 0; }
  static bool IsInside(const ClipEdge& edge, const Vector2& point) { return Side(edge, point) >= 0; }
  /// Finds where the line through a and b crosses the line through the edge. Returns false if the lines are parallel.
  static bool IntersectEdge(const ClipVertex& a, const ClipVertex& b, const Vector2& edgeStart, const Vector2& edgeEnd,
                            ClipVertex& crossing);

 private:
  static float Side(const ClipEdge& edge, const Vector2& point) {
    return (edge.End.X - edge.Start.X) * (point.Y - edge.End.Y) - (edge.End.Y - edge.Start.Y) * (point.X - edge.End.X);
  }
  std::vector<ClipVertex> scratch;
};

}  // namespace game
