/*
 * Reads the draw log for tests, either the points of one record or a count of lines by rounded
 * length.
 */
#pragma once

#include <gmock/gmock.h>

#include "platform/core/testing.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"
#include "platform/physics/collider.h"
#include "platform/runtime/runtime.h"

namespace test {

using namespace game;

using Points = std::vector<Vector3>;

inline const Points& Drawn(int index) { return At(DrawLog::Records(), index).Points; }

/// Counts the drawn lines of each length.
inline std::map<int, int> Lengths() {
  std::map<int, int> lengths;
  for (const DrawRecord& line : DrawLog::Records()) {
    // A length of 1.9999 counts as 2. Each record in the log needs at least two points here, so
    // clear out other kinds first.
    ++lengths[Mathf::RoundToInt(Vector3::Distance(line.Points[0], line.Points[1]))];
  }
  return lengths;
}

}  // namespace test
