/*
 * Shared setup for tests of beam weapons: a world with one weapon, a main camera, and helpers that
 * make textured materials and lines of two points. Fixtures derive from the class and hang their
 * effects on the weapon.
 */
#pragma once

#include "fx/effect_world.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/line_renderer.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/texture.h"

namespace test {

using namespace game;
using test::EffectWorld;
using test::Named;

inline const std::string LineShader = Shader::Define(
    {.Name = "BeamWeaponTest",
     .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1, 1)}, {"_MainTex", PropertyKind::Texture}}});

// Each call makes a new material, so tinting or scrolling one line does not change another that
// got its own.
inline Ref<Material> Textured() {
  Ref<Material> material = New<Material>(Shader::Find(LineShader));
  material->SetMainTexture(New<Texture2D>(4, 8));
  return material;
}

inline Ref<LineRenderer> AddLine(GameObject& parent) {
  Ref<LineRenderer> line = parent.Child("Line")->AddComponent<LineRenderer>();
  line->SetPositionCount(2);
  line->SetSharedMaterial(Textured());
  return line;
}

/// A weapon that points along the z axis. The camera looks at it from the side.
class BeamWeaponTest : public testing::Test {
 protected:
  explicit BeamWeaponTest(const Vector3& muzzle = {}) : weapon(world.AddWeapon(muzzle)) {
    GameObject::Create("Camera", [](GameObject& object) {
      // Camera::Main() finds the camera by this tag, and some tests destroy it through that call.
      object.Tag = "MainCamera";
      object.AddComponent<Camera>();
      object.GetTransform()->SetPose({30, 0, 0}, Quaternion::Euler(0, -90, 0));
    });
  }

  // The world must stay declared before the weapon, which is initialised from it.
  EffectWorld world;
  IEntity& weapon;
};

}  // namespace test
