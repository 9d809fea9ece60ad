/*
 * Gives the fading tests an object with a colour they can measure, whose alpha starts at 1.
 */
#pragma once

#include "fx/effect_world.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"

namespace test {

using namespace game;
using test::EffectWorld;
using test::Named;

inline const std::string FadeShader =
    Shader::Define({.Name = "FadeTest", .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1, 1)}}});

inline void AddLook(GameObject& object) {
  // Each object gets a material of its own, so fading one does not change another.
  object.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(FadeShader)));
}
inline float AlphaOf(const Ref<GameObject>& object) { return object->GetComponent<Renderer>()->Material()->Color().A; }

}  // namespace test
