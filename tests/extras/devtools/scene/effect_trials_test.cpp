/*
 * Drives helpers for trying out effects with simulated keys and clicks. Held keys scatter pieces
 * under the pointer and spin a body, and a click starts a ripple if its ray meets the shield. Both
 * tests first show that nothing happens without the right input.
 */
#include "extras/devtools/scene/effect_trials.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battle/world/objects/ground_object.h"
#include "fx/hits/scatter_test.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"
#include "platform/physics/collider.h"
#include "platform/runtime/runtime.h"

using namespace game;
using namespace test;

TEST(EffectTrials, KeysSpawnObjectsAndSpinABody) {
  Runtime runtime;
  Slope(0);
  // The camera looks straight down, so a pointer in the middle of the screen meets the ground
  // below it.
  GameObject::Create("Camera", [](GameObject& object) {
    object.Tag = "MainCamera";
    object.AddComponent<Camera>();
    object.GetTransform()->SetPose({0, 10, 0}, Quaternion::Euler(90, 0, 0));
  });
  GameObject::Create("Spawner")->AddComponent<ScatterTestSpawner>()->Prefabs = {Stone()};
  auto wheel = GameObject::Create("Wheel", [](GameObject& object) {
    // Far from the scattered pieces, so that they cannot push the wheel.
    object.GetTransform()->SetPosition({500, 0, 0});
    object.AddComponent<Rigidbody>()->UseGravity = false;
    object.AddComponent<KeySpinBody>()->Torque = 30;
  });
  // The parent is looked up on each call, and counts as zero pieces while it does not exist.
  auto count = [] {
    Ref<GameObject> pieces = GameObject::Find("Scattered pieces");
    return pieces ? pieces->GetTransform()->ChildCount() : 0;
  };
  MovePointer(960, 540);
  runtime.Advance(0.1f, 0.02f);
  EXPECT_EQ(count(), 0);
  // The keys are not released, so the second run adds more pieces without another press.
  Press(KeyCode::P);
  Press(KeyCode::UpArrow);
  Press(KeyCode::DownArrow);
  runtime.Advance(0.1f, 0.02f);
  const int burst = count();
  EXPECT_GT(burst, 0);
  EXPECT_LE(burst, 7);
  runtime.Advance(0.3f, 0.02f);
  EXPECT_GT(count(), burst);
  EXPECT_LE(count(), 14);
  EXPECT_LT(wheel->GetComponent<Rigidbody>()->AngularVelocity().X, -1);
}

TEST(EffectTrials, TheEffectPlaysOnlyWhereARayHits) {
  Runtime runtime;
  GameObject::Create("Eye", [](GameObject& eye) { eye.Tag = "MainCamera", eye.AddComponent<Camera>(); });
  Ref<ImpactRipple> ripple;
  GameObject::Create("Shield", [&](GameObject& shield) {
    shield.GetTransform()->SetPosition({0, 0, 10});
    shield.AddComponent<BoxCollider>();
    shield.AddComponent<ClickEffectTester>();
    const auto object = shield.AddComponent<GroundObject>();
    ripple = object->Ripple = shield.AddComponent<ImpactRipple>();
    ripple->Renderer = object->SurfaceRenderer = shield.AddComponent<MeshRenderer>();
    ripple->Renderer->SetSharedMaterial(New<Material>(Shader::Find(Shader::Define({.Name = "Shield"}))));
  });
  // The miss at x = 10 comes first because the slot number is not reset between the passes: it
  // stays 0, and the hit at 960 moves it to 1.
  for (auto [x, ripples] : {std::pair(10.0f, 0), {960.0f, 1}}) {
    MovePointer(x, 540);
    Tap(KeyCode::Mouse0);
    runtime.Advance(0.1f, 0.05f);
    EXPECT_EQ(ripple->NextSlot, ripples);
  }
}
