/*
 * Supplies a prefab of the smallest useful layered beam: a line of two points whose material has a
 * plain shader, registered as the beam's single layer. Tests instantiate it and replace the period
 * or curves they need.
 */
#pragma once

#include "fx/beams/layered_line_beam.h"
#include "fx/effect_world.h"
#include "platform/graphics/shader.h"

namespace test {

using namespace game;
using test::EffectWorld;
using test::Named;

inline const std::string BeamShader = Shader::Define({.Name = "BeamTest"});

inline Ref<GameObject> Piece(const char* name) {
  return GameObject::Prefab(name, [](GameObject& object) {
    auto line = object.AddComponent<LineRenderer>();
    line->SetPositionCount(2);
    line->SetSharedMaterial(New<Material>(Shader::Find(BeamShader)));
    auto beam = object.AddComponent<LayeredLineBeam>();
    beam->Period = 0.5f;
    beam->Layers.push_back({.Line = line, .TextureLength = 2, .StretchTexture = true});
  });
}

}  // namespace test
