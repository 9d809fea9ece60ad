/*
 * Draws one box plainly and once through a matrix, then checks the logged lines and the enclosing
 * bounds.
 */
#include "render/bounds_drawing.h"

#include <gmock/gmock.h>

#include "devtools/scene/drawing_test.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/physics/collider.h"
#include "platform/runtime/runtime.h"

namespace game {
namespace {

using namespace test;

TEST(BoundsDrawing, DrawsAndEnclosesTheTransformedBox) {
  Runtime runtime;
  const Bounds box({0, 0, 0}, {2, 4, 6});
  const Matrix4x4 matrix = Matrix4x4::TRS({10, 0, 0}, Quaternion::Euler(0, 90, 0), Vector3::One);
  BoundsDrawing::DrawBounds(box, Color::Red);
  BoundsDrawing::DrawBoundsGizmo(box, Color::Blue, matrix);
  // Each box has four edges per axis, so two boxes give eight lines of each length.
  EXPECT_EQ(Lengths(), (std::map<int, int>{{2, 8}, {4, 8}, {6, 8}}));
  EXPECT_EQ(Drawn(0), (Points{{-1, -2, -3}, {1, -2, -3}}));
  EXPECT_EQ(Drawn(12), (Points{{7, -2, 1}, {7, -2, -1}}));
  EXPECT_EQ(DrawLog::Records().back().Color, Color::Blue);
  EXPECT_EQ(BoundsDrawing::TransformBounds(box, matrix).Extents, Vector3(3, 2, 1));
}

}  // namespace
}  // namespace game
