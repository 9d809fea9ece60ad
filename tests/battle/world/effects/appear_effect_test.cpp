/*
 * Runs the appear effect through its whole cycle on a simulated clock: it is created hidden around
 * an owner, shown, hidden, and then switches itself off. The helpers build what Init needs, an
 * animator prefab with short timed states and a renderer whose mesh has known bounds. Time passes
 * in the calls of Advance, so the checks between them meet a known state of the animator.
 */
#include "battle/world/effects/appear_effect.h"

#include <gtest/gtest.h>

#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/shader.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

const std::string AppearShader = Shader::Define({.Name = "TestAppear"});

Ref<Animator> EffectPrefab() {
  return GameObject::Prefab(
             "AppearLight",
             [](GameObject& effect) {
               Controller states;
               states.State(AppearEffect::HiddenStateName);
               states.State(AppearEffect::ShowStateName, 0.5f);
               // Hide lasts 0.2 s and then leads to Hidden. After PlayHide the test looks at 0.1
               // s, still within Hide, and at 0.4 s, well past it, when the object must be off.
               states.State(AppearEffect::HideStateName, 0.2f).Then(AppearEffect::HiddenStateName);
               effect.AddComponent<Animator>()->Controller = states;
               effect.Child("Body", [](GameObject& body) {
                 body.AddComponent<AppearEffectBody>();
                 body.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(AppearShader)));
               });
             })
      ->GetComponent<Animator>();
}

Ref<Renderer> BodyOfSize(const Vector3& extents) {
  return GameObject::Create("Body",
                            [&](GameObject& body) {
                              Ref<Mesh> mesh = New<Mesh>();
                              // Two opposite corners set the bounds, centred on zero: extents of
                              // {1, 2, 0.5} span 2 x 4 x 1. The third vertex lies inside them and
                              // just completes the triangle.
                              mesh->SetVertices({-extents, extents, {extents.X, 0, 0}});
                              mesh->SetTriangles({0, 1, 2});
                              body.AddComponent<MeshFilter>()->SetSharedMesh(mesh);
                              body.AddComponent<MeshRenderer>();
                            })
      ->GetComponent<Renderer>();
}

}  // namespace

TEST(AppearEffect, SurroundsItsOwnerAndDeactivatesItself) {
  Runtime runtime;
  Ref<GameObject> vehicle = GameObject::Create("Vehicle");
  Ref<AppearEffect> effect = vehicle->AddComponent<AppearEffect>();
  effect->Prefab = EffectPrefab();
  Ref<GameObject> light = effect->Init(vehicle->GetTransform(), BodyOfSize({1, 2, 0.5f}), 11);
  EXPECT_FALSE(light->ActiveSelf());
  EXPECT_FALSE(effect->Enabled());
  EXPECT_EQ(light->GetTransform()->LocalScale().X, 2.2222224f);
  EXPECT_EQ(light->GetTransform()->LocalPosition(), Vector3(0, 0.5f, 0));
  EXPECT_EQ(effect->LayerTarget->GetGameObject()->Layer, 11) << "found although it is inactive";
  effect->SetProgress(0.25f);
  EXPECT_EQ(effect->EffectMaterial->GetFloat(AppearEffect::ProgressName), 0.25f);

  // The second round proves that an effect that has disabled itself can be shown again.
  for (int round = 0; round < 2; ++round) {
    effect->Show();
    runtime.Advance(1, 0.05f);
    EXPECT_TRUE(light->ActiveSelf());
    effect->PlayHide();
    runtime.Advance(0.1f, 0.05f);
    EXPECT_TRUE(light->ActiveSelf());
    runtime.Advance(0.3f, 0.05f);
    EXPECT_FALSE(light->ActiveSelf());
    EXPECT_FALSE(effect->Enabled());
  }
  // Without a renderer there are no bounds to measure, and the scale is one.
  EXPECT_EQ(effect->Init(vehicle->GetTransform(), {}, 11)->GetTransform()->LocalScale(), Vector3::One);
}
