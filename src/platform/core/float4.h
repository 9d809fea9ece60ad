#pragma once

#include <emmintrin.h>

#include "platform/core/vector.h"

namespace platform {

/// Four floats for SIMD operations.
struct Float4 {
  __m128 V;

  Float4() = default;
  Float4(__m128 v) : V(v) {}
  explicit Float4(float all) : V(_mm_set1_ps(all)) {}
  static Float4 Load(const float* aligned) { return _mm_load_ps(aligned); }

  friend Float4 operator+(Float4 a, Float4 b) { return _mm_add_ps(a.V, b.V); }
  friend Float4 operator-(Float4 a, Float4 b) { return _mm_sub_ps(a.V, b.V); }
  friend Float4 operator*(Float4 a, Float4 b) { return _mm_mul_ps(a.V, b.V); }
  friend Float4 operator/(Float4 a, Float4 b) { return _mm_div_ps(a.V, b.V); }
  friend Float4 operator&(Float4 a, Float4 b) { return _mm_and_ps(a.V, b.V); }
  friend Float4 operator<=(Float4 a, Float4 b) { return _mm_cmple_ps(a.V, b.V); }
  friend Float4 operator<(Float4 a, Float4 b) { return _mm_cmplt_ps(a.V, b.V); }
  static Float4 Min(Float4 a, Float4 b) { return _mm_min_ps(a.V, b.V); }  // returns b if either is NaN
  static Float4 Max(Float4 a, Float4 b) { return _mm_max_ps(a.V, b.V); }
  int Mask() const { return _mm_movemask_ps(V); }  // bit i: the sign bit of lane i
};

}  // namespace platform
