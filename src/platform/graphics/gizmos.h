/*
 * Offers marks for cubes, spheres and lines that share one current colour, which a caller sets
 * before the calls it should apply to.
 */
#pragma once

#include "platform/core/color.h"
#include "platform/core/per_run.h"
#include "platform/core/vector.h"

namespace platform {

/// Marks for developers, recorded in the DrawLog.
struct Gizmos {
  static inline PerRun<platform::Color> Color = platform::Color::White;
  static void DrawCube(const Vector3& center, const Vector3& size);
  static void DrawWireCube(const Vector3& center, const Vector3& size);
  static void DrawSphere(const Vector3& center, float radius);
  static void DrawWireSphere(const Vector3& center, float radius);
  static void DrawLine(const Vector3& from, const Vector3& to);
  // Takes its own colour and leaves the shared one as it is.
  static void DrawLine(const Vector3& from, const Vector3& to, const platform::Color& color, float seconds = 0,
                       bool depthTest = true);
};

}  // namespace platform
