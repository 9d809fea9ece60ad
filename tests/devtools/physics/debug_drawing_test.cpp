/*
 * Checks drawn lines, bounds, collider gizmos and the scene helpers that react to a key or a
 * click. Drawing calls leave records in the draw log, which the helpers below read by index or sum
 * up by length. Exact points fix the order of the lines, while the length counts show that no edge
 * is missing or drawn twice. The component tests tap keys or move the pointer and then run frames,
 * since input takes effect there.
 */
#include "devtools/physics/debug_drawing.h"

#include <gmock/gmock.h>

#include "battle/world/objects/ground_object.h"
#include "devtools/scene/collider_gizmos.h"
#include "devtools/scene/effect_trials.h"
#include "platform/core/testing.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"
#include "platform/physics/collider.h"
#include "platform/runtime/runtime.h"
#include "render/bounds_drawing.h"

namespace game {
namespace {

using Points = std::vector<Vector3>;

const Points& Drawn(int index) { return At(DrawLog::Records(), index).Points; }

/// How often each length occurs among the lines.
std::map<int, int> Lengths() {
  std::map<int, int> lengths;
  for (const DrawRecord& line : DrawLog::Records()) {
    // Rounding puts lengths that differ by float error under one key.
    ++lengths[Mathf::RoundToInt(Vector3::Distance(line.Points[0], line.Points[1]))];
  }
  return lengths;
}

TEST(DebugShapes, ASweptBoxIsTwoBoxesWithTheirCornersJoined) {
  Runtime runtime;
  DebugShapes::DrawBoxCast({10, 0, 0}, {1, 2, 3}, Quaternion::Identity, {0, 5, 0}, 20, Color::Red);
  // Half extents of 1, 2 and 3 give edges of 2, 4 and 6, four of each per box. Eight more lines of
  // length 20 join the corners, which makes 32 in all.
  EXPECT_EQ(Lengths(), (std::map<int, int>{{2, 8}, {4, 8}, {6, 8}, {20, 8}}));
  // The direction has length 5 but only its heading counts: the corner moves by the distance, from
  // Y -2 to 18.
  EXPECT_EQ(Drawn(0), (Points{{9, -2, 3}, {9, 18, 3}}));
  EXPECT_EQ(Drawn(8), (Points{{9, 2, -3}, {11, 2, -3}}));
  EXPECT_EQ(Drawn(31), (Points{{9, 18, -3}, {9, 18, 3}}));
  // A direction this short has no usable heading, so the start point comes back unchanged.
  EXPECT_EQ(DebugShapes::PointAlong({1, 2, 3}, {0, 1e-6f, 0}, 9), Vector3(1, 2, 3));

  const Quaternion quarter = Quaternion::Euler(0, 90, 0);
  // A quarter turn about Y maps an offset (x, y, z) to (z, y, -x). The corner (-1, 2, -3) becomes
  // (-3, 2, 1), and adding the centre gives (7, 2, 1).
  EXPECT_EQ(DebugBox({10, 0, 0}, {1, 2, 3}, quarter).NearTopLeft(), Vector3(7, 2, 1));
  EXPECT_EQ(DebugShapes::RotateAroundPivot({1, 0, 2}, {1, 0, 0}, quarter), Vector3(3, 0, 0));
}

TEST(BoundsDrawing, DrawsAndEnclosesTheTransformedBox) {
  Runtime runtime;
  const Bounds box({0, 0, 0}, {2, 4, 6});
  const Matrix4x4 matrix = Matrix4x4::TRS({10, 0, 0}, Quaternion::Euler(0, 90, 0), Vector3::One);
  BoundsDrawing::DrawBounds(box, Color::Red);
  BoundsDrawing::DrawBoundsGizmo(box, Color::Blue, matrix);
  EXPECT_EQ(Lengths(), (std::map<int, int>{{2, 8}, {4, 8}, {6, 8}}));
  EXPECT_EQ(Drawn(0), (Points{{-1, -2, -3}, {1, -2, -3}}));
  // The first box takes records 0 to 11, so this is the first edge of the transformed one.
  EXPECT_EQ(Drawn(12), (Points{{7, -2, 1}, {7, -2, -1}}));
  EXPECT_EQ(DrawLog::Records().back().Color, Color::Blue);
  EXPECT_EQ(BoundsDrawing::TransformBounds(box, matrix).Extents, Vector3(3, 2, 1));
}

TEST(RendererToggleKey, KeepsRenderersHiddenAndShowsThoseThatAreLeft) {
  Runtime runtime;
  const auto root = GameObject::Create("Root");
  root->AddComponent<RendererToggleKey>()->Key = KeyCode::H;
  const Ref<Renderer> kept = root->Child("Kept")->AddComponent<MeshRenderer>();
  const Ref<Renderer> lost = root->Child("Lost")->AddComponent<MeshRenderer>();
  Tap(KeyCode::H);
  runtime.Frame(0.1f);
  kept->Enabled = true;
  // The renderer was switched on from outside, and the next frame must hide it again without
  // another key press.
  runtime.Frame(0.1f);
  EXPECT_FALSE(kept->Enabled);
  // The component still remembers this renderer, so showing the rest must cope with a destroyed
  // one.
  Object::DestroyImmediate(lost);
  Tap(KeyCode::H);
  runtime.Frame(0.1f);
  EXPECT_TRUE(kept->Enabled);
}

TEST(ColliderInspection, DrawsCollidersAndStraightensBoxes) {
  Runtime runtime;
  const auto object = GameObject::Create("Wall");
  object->GetTransform()->SetPosition({1, 0, 0});
  object->GetTransform()->SetEulerAngles({0, 1, 0});
  object->AddComponent<BoxCollider>()->Center = {0, 2, 0};
  object->AddComponent<SphereCollider>()->Radius = 3;
  object->AddComponent<ColliderTransformCheck>();
  runtime.Frame(0.1f);
  EXPECT_EQ(object->GetTransform()->Rotation(), Quaternion::Identity);
  EXPECT_EQ(LogLines().size(), 1u);

  object->AddComponent<ColliderGizmos>()->OnDrawGizmos();
  ASSERT_EQ(DrawLog::Count(DrawKind::Gizmo), 4);
  // The box record holds the world centre and the size; the sphere's holds the centre and the
  // radius in X.
  EXPECT_EQ(Drawn(1), (Points{{1, 2, 0}, {1, 1, 1}}));
  EXPECT_EQ(Drawn(3), (Points{{1, 0, 0}, {3, 0, 0}}));
}

TEST(ClickEffectTester, PlaysTheEffectOnlyWhereSomethingIsHit) {
  Runtime runtime;
  GameObject::Create("Eye", [](GameObject& eye) { eye.Tag = "MainCamera", eye.AddComponent<Camera>(); });
  Ref<ImpactRipple> ripple;
  GameObject::Create("Shield", [&](GameObject& shield) {
    shield.GetTransform()->SetPosition({0, 0, 10});
    shield.AddComponent<BoxCollider>();
    shield.AddComponent<ClickEffectTester>();
    ripple = shield.AddComponent<GroundObject>()->Ripple = shield.AddComponent<ImpactRipple>();
    ripple->Renderer = shield.AddComponent<MeshRenderer>();
    ripple->Renderer->SetSharedMaterial(New<Material>(Shader::Find(Shader::Define({.Name = "Shield"}))));
  });
  // The shield is straight ahead of the camera, so a click at x 10 misses it and one at x 960 hits
  // it. NextSlot moves on with each ripple played.
  for (auto [x, ripples] : {std::pair(10.0f, 0), {960.0f, 1}}) {
    MovePointer(x, 540);
    Tap(KeyCode::Mouse0);
    runtime.Advance(0.1f, 0.05f);
    EXPECT_EQ(ripple->NextSlot, ripples);
  }
}

}  // namespace
}  // namespace game
