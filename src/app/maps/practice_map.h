#pragma once

#include "framework/framework.h"

namespace game {

/// The walls to hide behind. The practice server uses them, too.
struct PracticeWalls {
  static constexpr float Height = 3;  // metres
  static constexpr struct {
    float X, Z, Width, Depth;  // centre and size, in metres
  } All[] = {{-40, 0, 14, 2}, {0, -40, 2, 14}, {40, 0, 14, 2}, {0, 40, 2, 14}};

  static constexpr float Border = 100;  // metres from the middle of the map

  static float RoomBefore(const Vector3& from, const Vector3& direction, float length);  // at most `length`
  static bool StandBetween(const Vector3& from, const Vector3& to);
};

}  // namespace game
