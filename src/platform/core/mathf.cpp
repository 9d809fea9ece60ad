/*
 * Computes smooth noise, converts colours between gamma and linear values, and rounds halves to
 * the even neighbour. The noise blends the slopes at the four grid corners around a point. Lift
 * picks each slope through a table that is shuffled at compile time, so a point has the same value
 * in each run.
 */
#include "platform/core/mathf.h"

#include <array>
#include <utility>

namespace platform {
namespace {

/// Returns the numbers 0 to 255 in a fixed pseudo-random order.
constexpr std::array<std::uint8_t, 256> Shuffled() {
  std::array<std::uint8_t, 256> numbers{};
  for (int i = 0; i < 256; ++i) numbers[i] = static_cast<std::uint8_t>(i);
  std::uint32_t state = 1;
  for (int i = 255; i > 0; --i) {
    state = state * 1664525 + 1013904223;
    // Takes the upper bits, because the low bits of such a generator repeat after a few steps.
    std::swap(numbers[i], numbers[(state >> 16) % static_cast<std::uint32_t>(i + 1)]);
  }
  return numbers;
}
constexpr auto Shuffle = Shuffled();

/// Returns the height at (x, y) that results from the slope at one corner of the grid.
float Lift(int cornerX, int cornerY, float x, float y) {
  constexpr float Slopes[8][2] = {{1, 1},          {-1, 1},          {1, -1},         {-1, -1},
                                  {1.4142135f, 0}, {-1.4142135f, 0}, {0, 1.4142135f}, {0, -1.4142135f}};
  // The mask also wraps negative corners: -1 becomes 255.
  auto& slope = Slopes[Shuffle[(Shuffle[cornerX & 255] + cornerY) & 255] & 7];
  return slope[0] * x + slope[1] * y;
}

float Ease(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}  // namespace

float Mathf::PerlinNoise(float x, float y) {
  float left = std::floor(x), bottom = std::floor(y);
  x -= left, y -= bottom;
  // fmod keeps the numbers within the range of int, so the pattern repeats every 256 units.
  int column = TruncToInt32(std::fmod(left, 256.0f)), row = TruncToInt32(std::fmod(bottom, 256.0f));
  float u = Ease(x), v = Ease(y);
  float low = std::lerp(Lift(column, row, x, y), Lift(column + 1, row, x - 1, y), u);
  float high = std::lerp(Lift(column, row + 1, x, y - 1), Lift(column + 1, row + 1, x - 1, y - 1), u);
  return Clamp01(0.5f + 0.5f * std::lerp(low, high, v));
}

float Mathf::GammaToLinear(float value) {
  return value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
}

float Mathf::LinearToGamma(float value) {
  return value <= 0.0031308f ? value * 12.92f : 1.055f * std::pow(value, 1 / 2.4f) - 0.055f;
}

std::int32_t Mathf::RoundToInt(float x) { return TruncToInt32(std::nearbyint(x)); }

double Mathf::Round(double x, int digits) {
  double scale = std::pow(10.0, digits), scaled = x * scale;
  // 0.125 with two digits is scaled to 12.5, rounded to the even 12 and returned as 0.12.
  return std::fabs(scaled) < 0x1p52 ? std::nearbyint(scaled) / scale : x;  // larger numbers have no digits to round
}

}  // namespace platform
