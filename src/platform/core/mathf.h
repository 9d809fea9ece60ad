#pragma once

#include <bit>
#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

namespace platform {

/// Arithmetic with the same result, bit for bit, on every machine.
struct Mathf {
  static constexpr float Pi = 3.14159265358979f;
  static constexpr float Deg2Rad = 0.0174532924f;
  static constexpr float Rad2Deg = 57.29578f;
  static constexpr float Infinity = std::numeric_limits<float>::infinity();
  static constexpr float Epsilon = std::numeric_limits<float>::denorm_min();  // smallest positive float

  template <class T>
  static constexpr T Clamp(T x, std::type_identity_t<T> low, std::type_identity_t<T> high) {
    return x < low ? low : x > high ? high : x;  // NaN stays NaN; low > high is allowed
  }
  static constexpr float Clamp01(float x) { return Clamp(x, 0, 1); }
  static constexpr float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
  static float LerpAngle(float a, float b, float t) {
    float turn = Repeat(b - a, 360);
    return a + (turn > 180 ? turn - 360 : turn) * Clamp01(t);
  }
  static float Repeat(float x, float length) { return Clamp(x - std::floor(x / length) * length, 0, length); }
  static constexpr float Sign(float x) { return x >= 0 ? 1.0f : -1.0f; }
  static bool Approximately(float a, float b) {
    float scale = std::fmax(std::fabs(a), std::fabs(b));
    return std::fabs(a - b) < std::fmax(1e-6f * scale, 8 * Epsilon);
  }
  static float PerlinNoise(float x, float y);  // 0 to 1, smooth, 0.5 at whole numbers
  static float GammaToLinear(float value);
  static float LinearToGamma(float value);
  static constexpr std::int32_t NextPowerOfTwo(std::int32_t x) {
    return x <= 0 ? 0 : static_cast<std::int32_t>(std::bit_ceil(static_cast<std::uint32_t>(x)));
  }

  static std::int32_t RoundToInt(float x);  // halves are rounded to the even neighbour
  static double Round(double x, int digits = 0);
};

// Converts floats to integers by truncation. NaN and numbers out of range give the smallest integer.
constexpr std::int32_t TruncToInt32(double x) {
  return x > -2147483649.0 && x < 2147483648.0 ? static_cast<std::int32_t>(x)
                                               : std::numeric_limits<std::int32_t>::min();
}
constexpr std::int64_t TruncToInt64(double x) {
  return x >= -0x1p63 && x < 0x1p63 ? static_cast<std::int64_t>(x) : std::numeric_limits<std::int64_t>::min();
}
constexpr std::uint32_t TruncToUint32(double x) {
  return x > -1 && x < 4294967296.0 ? static_cast<std::uint32_t>(x) : 0;
}

// 32-bit arithmetic that wraps around on overflow.
constexpr std::int32_t WrapAdd(std::int32_t a, std::int32_t b) {
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) + static_cast<std::uint32_t>(b));
}
constexpr std::int32_t WrapMul(std::int32_t a, std::int32_t b) {
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) * static_cast<std::uint32_t>(b));
}

}  // namespace platform
