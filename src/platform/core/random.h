#pragma once

#include <cstdint>

#include "platform/core/vector.h"

namespace platform {

/// One sequence for everyone, the same on every machine. Every function takes a fixed number of values from it.
namespace Random {

float Value();  // from 0 on, below 1
float Range(float low, float high);
std::int32_t Range(std::int32_t low, std::int32_t high);  // without the upper end; equal ends give it
Vector3 OnUnitSphere();
Vector3 InsideUnitSphere();
Vector2 InsideUnitCircle();

std::int32_t Seed();              // the one set last
void SetSeed(std::int32_t seed);  // starts the sequence anew

}  // namespace Random
}  // namespace platform
