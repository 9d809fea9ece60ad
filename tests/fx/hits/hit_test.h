/*
 * Shared helpers for hit tests: a named material, a kinematic body for an entity, and an impact
 * event that carries both the vehicle and a weapon.
 */
#pragma once

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/hits/impact_event.h"
#include "fx/effect_world.h"
#include "platform/audio/testing.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/machine/quality.h"

namespace test {

using namespace game;
using test::EffectWorld;
using test::Named;

// Being inline, this is one variable for all source files that include the header, so the shader
// is defined once.
inline const std::string PlainShader = Shader::Define({.Name = "FeedbackTest"});

inline Ref<Material> Plain(const char* name) {
  Ref<Material> material = New<Material>(Shader::Find(PlainShader));
  material->SetName(name);
  return material;
}
/// Lets a weapon of another vehicle hit this vehicle.
inline void Hit(EffectWorld& world, IEntity& vehicle) {
  ImpactEvent impact;
  // Each call adds another weapon to the world, so repeated hits come from different weapons.
  world.Engine().NewEvent(impact).Attach(vehicle).Attach(world.AddWeapon()).Schedule();
}
inline void AddBody(IEntity& entity, const Ref<GameObject>& object) {
  Ref<Rigidbody> body = object->AddComponent<Rigidbody>();
  body->IsKinematic = true;
  entity.AddComponentOf<RigidbodyComponent>([&](auto& component) { component.Rigidbody = body; });
}

}  // namespace test
