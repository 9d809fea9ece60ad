/*
 * Produces the random numbers of a run from one shared state. Every public draw goes through Draw,
 * which uses up scripted values before it advances the generator, so the order of calls decides
 * what each caller gets.
 */
#include "platform/core/random.h"

#include <deque>

#include "platform/core/errors.h"
#include "platform/core/per_run.h"
#include "platform/core/testing.h"

namespace platform::Random {
namespace {

struct Sequence {
  std::int32_t Seed = 1;
  std::uint64_t State = 1;
  std::deque<double> Scripted;
};
PerRun<Sequence> sequence;

constexpr float FullTurn = 2 * Mathf::Pi;

/// Returns a number in [0, 1), in steps of 2^-32.
double Draw() {
  // Scripted values leave State untouched; the generated sequence resumes where it stopped.
  if (!sequence->Scripted.empty()) {
    double value = sequence->Scripted.front();
    sequence->Scripted.pop_front();
    return value;
  }
  std::uint64_t x = sequence->State += 0x9e3779b97f4a7c15;  // SplitMix64
  x = (x ^ (x >> 30)) * 0xbf58476d1ce4e5b9;
  x = (x ^ (x >> 27)) * 0x94d049bb133111eb;
  return static_cast<double>((x ^ (x >> 31)) >> 32) * 0x1p-32;
}

}  // namespace

float Value() {
  auto value = static_cast<float>(Draw());
  return value < 1 ? value : 0x1.fffffep-1f;  // rounding must not reach 1
}

float Range(float low, float high) { return low + (high - low) * Value(); }

std::int32_t Range(std::int32_t low, std::int32_t high) {
  auto span = static_cast<double>(high) - low;  // negative if the limits are swapped
  // The cast cuts toward zero, so `low` can be returned and `high` cannot. With low 5, high 2 and
  // a draw of 0.5, -1.5 becomes -1 and the result is 4.
  return static_cast<std::int32_t>(low + static_cast<std::int64_t>(span * Draw()));
}

Vector3 OnUnitSphere() {
  float z = 1 - 2 * Value(), angle = FullTurn * Value(), radius = std::sqrt(1 - z * z);
  return {radius * std::cos(angle), radius * std::sin(angle), z};
}

Vector3 InsideUnitSphere() {
  Vector3 direction = OnUnitSphere();
  // Volume grows with the cube of the radius; without the cube root, points would crowd at the
  // centre.
  return direction * std::cbrt(Value());
}

Vector2 InsideUnitCircle() {
  float angle = FullTurn * Value(), radius = std::sqrt(Value());
  return {radius * std::cos(angle), radius * std::sin(angle)};
}

std::int32_t Seed() { return sequence->Seed; }

// Replaces the whole record, so scripted values still waiting are dropped too.
void SetSeed(std::int32_t seed) { *sequence = {.Seed = seed, .State = static_cast<std::uint32_t>(seed)}; }

void Script(std::initializer_list<double> values) {
  for (double value : values) {
    if (!(value >= 0 && value < 1)) throw ArgumentRangeError("random values must be at least 0 and below 1");
    sequence->Scripted.push_back(value);
  }
}

}  // namespace platform::Random
