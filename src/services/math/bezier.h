#pragma once

#include "framework/framework.h"

namespace game {

/// Calculates points of Bezier curves, of numbers or vectors. The curve runs from t = 0 to t = 1; other values extend
/// it.
struct Bezier {
  template <class P>
  static constexpr P Quadratic(float t, const P& p0, const P& p1, const P& p2) {
    float u = 1 - t;
    return (p0 * u + p1 * (2 * t)) * u + p2 * (t * t);
  }
  template <class P>
  static constexpr P Cubic(float t, const P& p0, const P& p1, const P& p2, const P& p3) {
    float u = 1 - t;
    return (p0 * u + p1 * (3 * t)) * (u * u) + (p2 * (3 * u) + p3 * t) * (t * t);
  }
  /// Returns a point of a curve of any degree. Overwrites `points`.
  template <class P>
  static P Evaluate(float t, std::span<P> points) {
    for (std::size_t last = points.size(); last > 1; --last) {
      for (std::size_t i = 0; i + 1 < last; ++i) points[i] = points[i + 1] * t + points[i] * (1 - t);
    }
    return At(points, 0);
  }
};

}  // namespace game
