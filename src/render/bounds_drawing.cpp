/*
 * Draws boxes as twelve lines each, directly or as gizmos, and finds the box around a transformed
 * one. All of this starts from CornersOf, which sends the eight corners through the matrix, so a
 * rotated box is also drawn rotated.
 */
#include "render/bounds_drawing.h"

#include "platform/graphics/gizmos.h"

namespace game {
namespace {

/// Returns the eight corners. Bits 4, 2 and 1 of an index tell whether x, y and z are the larger values.
std::array<Vector3, 8> CornersOf(const Vector3& min, const Vector3& max, const Matrix4x4& matrix) {
  std::array<Vector3, 8> corners;
  for (int i = 0; i < 8; ++i) {
    // Index 6 has bits 4 and 2, for example, and gives (max.X, max.Y, min.Z).
    corners[i] = matrix.MultiplyPoint3x4({i & 4 ? max.X : min.X, i & 2 ? max.Y : min.Y, i & 1 ? max.Z : min.Z});
  }
  return corners;
}

// Both ends of an edge differ in one bit: 4 and 6 differ in bit 2, so that line runs along y.
constexpr std::pair<int, int> Edges[] = {{0, 4}, {4, 6}, {6, 2}, {2, 0},   // the near face
                                         {1, 5}, {5, 7}, {7, 3}, {3, 1},   // the far face
                                         {0, 1}, {4, 5}, {2, 3}, {6, 7}};  // between both faces

}  // namespace

void BoundsDrawing::DrawBounds(const Bounds& bounds, const Color& color, const Matrix4x4& matrix) {
  DrawMinMaxBox(bounds.Min(), bounds.Max(), color, matrix);
}

void BoundsDrawing::DrawMinMaxBox(const Vector3& min, const Vector3& max, const Color& color, const Matrix4x4& matrix) {
  const auto corners = CornersOf(min, max, matrix);
  for (const auto& [from, to] : Edges) Gizmos::DrawLine(corners[from], corners[to], color);
}

void BoundsDrawing::DrawBoundsGizmo(const Bounds& bounds, const Color& color, const Matrix4x4& matrix) {
  DrawMinMaxBoxGizmo(bounds.Min(), bounds.Max(), color, matrix);
}

void BoundsDrawing::DrawMinMaxBoxGizmo(const Vector3& min, const Vector3& max, const Color& color,
                                       const Matrix4x4& matrix) {
  // This colour is shared by all gizmos and stays set after the call.
  Gizmos::Color = color;
  const auto corners = CornersOf(min, max, matrix);
  for (const auto& [from, to] : Edges) Gizmos::DrawLine(corners[from], corners[to]);
}

Bounds BoundsDrawing::TransformBounds(const Bounds& bounds, const Matrix4x4& matrix) {
  const auto corners = CornersOf(bounds.Min(), bounds.Max(), matrix);
  // Starts at a real corner with no size. A box that started at the origin would always include
  // the origin.
  Bounds result(corners[0], Vector3::Zero);
  for (const Vector3& corner : std::span(corners).subspan(1)) result.Encapsulate(corner);
  return result;
}

}  // namespace game
