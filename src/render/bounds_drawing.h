#pragma once

#include "framework/framework.h"

namespace game {

/// Draws and transforms axis-aligned boxes.
struct BoundsDrawing {
  static void DrawBounds(const Bounds& bounds, const Color& color, const Matrix4x4& matrix = Matrix4x4::Identity);
  static void DrawMinMaxBox(const Vector3& min, const Vector3& max, const Color& color, const Matrix4x4& matrix);
  static void DrawBoundsGizmo(const Bounds& bounds, const Color& color, const Matrix4x4& matrix);
  static void DrawMinMaxBoxGizmo(const Vector3& min, const Vector3& max, const Color& color, const Matrix4x4& matrix);

  /// Returns the axis-aligned box around the transformed corners.
  static Bounds TransformBounds(const Bounds& bounds, const Matrix4x4& matrix);
};

}  // namespace game
