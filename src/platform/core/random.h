#pragma once

#include <cstdint>

#include "platform/core/vector.h"

namespace platform {

/// One sequence for the whole game, the same on every machine. Every function takes a fixed number of values from it.
namespace Random {

float Value();  // in [0, 1)
float Range(float low, float high);
std::int32_t Range(std::int32_t low, std::int32_t high);  // excludes `high`, unless both are equal
Vector3 OnUnitSphere();
Vector3 InsideUnitSphere();
Vector2 InsideUnitCircle();

std::int32_t Seed();              // the last seed that was set
void SetSeed(std::int32_t seed);  // restarts the sequence

}  // namespace Random
}  // namespace platform
