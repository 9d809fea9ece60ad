/*
 * Compares the lines of a box cast with the draw log, then hides and shows renderers by key
 * presses in simulated frames.
 */
#include "extras/devtools/physics/debug_drawing.h"

#include <gmock/gmock.h>

#include "devtools/scene/drawing_test.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"
#include "platform/physics/collider.h"
#include "platform/runtime/runtime.h"

namespace game {
namespace {

using namespace test;

TEST(DebugDrawing, ABoxCastIsDrawnAsTwoConnectedBoxes) {
  Runtime runtime;
  DebugShapes::DrawBoxCast({10, 0, 0}, {1, 2, 3}, Quaternion::Identity, {0, 5, 0}, 20, Color::Red);
  // Half extents of 1, 2 and 3 give edges of 2, 4 and 6, four of each per box. Eight more lines of
  // length 20 join the corners; the direction's own length of 5 does not count.
  EXPECT_EQ(Lengths(), (std::map<int, int>{{2, 8}, {4, 8}, {6, 8}, {20, 8}}));
  EXPECT_EQ(Drawn(0), (Points{{9, -2, 3}, {9, 18, 3}}));
  EXPECT_EQ(Drawn(8), (Points{{9, 2, -3}, {11, 2, -3}}));
  EXPECT_EQ(Drawn(31), (Points{{9, 18, -3}, {9, 18, 3}}));
  // A direction this short counts as zero, so the point stays at the start.
  EXPECT_EQ(DebugShapes::PointAlong({1, 2, 3}, {0, 1e-6f, 0}, 9), Vector3(1, 2, 3));

  // A quarter turn takes (x, z) to (z, -x): the corner offset (-1, 2, -3) becomes (-3, 2, 1).
  const Quaternion quarter = Quaternion::Euler(0, 90, 0);
  EXPECT_EQ(DebugBox({10, 0, 0}, {1, 2, 3}, quarter).NearTopLeft(), Vector3(7, 2, 1));
  EXPECT_EQ(DebugShapes::RotateAroundPivot({1, 0, 2}, {1, 0, 0}, quarter), Vector3(3, 0, 0));
}

TEST(DebugDrawing, HiddenRenderersStayHiddenUntilTheNextKeyPress) {
  Runtime runtime;
  const auto root = GameObject::Create("Root");
  root->AddComponent<RendererToggleKey>()->Key = KeyCode::H;
  const Ref<Renderer> kept = root->Child("Kept")->AddComponent<MeshRenderer>();
  const Ref<Renderer> lost = root->Child("Lost")->AddComponent<MeshRenderer>();
  Tap(KeyCode::H);
  runtime.Frame(0.1f);
  // Switching it on from outside is undone in the next frame.
  kept->Enabled = true;
  runtime.Frame(0.1f);
  EXPECT_FALSE(kept->Enabled);
  // The second key press must cope with a renderer that is gone.
  Object::DestroyImmediate(lost);
  Tap(KeyCode::H);
  runtime.Frame(0.1f);
  EXPECT_TRUE(kept->Enabled);
}

}  // namespace
}  // namespace game
