/*
 * Tests the values that an emitter hands to shaders while its weapon fires. A global vector
 * carries the emitter's position in its first three components and a strength that depends on the
 * weapon's charge in the fourth, and a colour on the weapon's own renderer is switched with the
 * trigger.
 */
#include "fx/beams/beam_emitter.h"

#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "fx/beams/beam_weapon_world.h"
#include "fx/effect_world.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/shader.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;
using BeamEmitterTest = BeamWeaponTest;

TEST_F(BeamEmitterTest, EmitterIsBrighterWithLessCharge) {
  world.AddBehaviour<BeamEmitter>(weapon).GetTransform()->SetPosition({1, 2, 3});
  WeaponCharge& charge = weapon.AddComponentOf<WeaponCharge>();
  const std::string shader =
      Shader::Define({.Name = "Emitter", .Properties = {{"_BeamRange", PropertyKind::Color, Color::Clear}}});
  const Ref<Renderer> look = GameObject::Create("Look")->AddComponent<MeshRenderer>();
  look->SetMaterial(New<Material>(Shader::Find(shader)));
  weapon.AddComponentOf<PartRendererComponent>([&](auto& part) { part.Renderer = look; });
  weapon.AddComponentOf<TriggerFiringState>();
  // The strength does not grow evenly: a tenth of the charge used already gives 0.75, and half of
  // it gives 1.
  for (auto [level, strength] : {std::pair(1.0f, 0.0f), {0.9f, 0.75f}, {0.5f, 1.0f}}) {
    charge.Value = level;
    world.Frame();
    EXPECT_NEAR(Shader::GetGlobalVector("_BeamEmitter").W, strength, 1e-5f) << level;
  }
  EXPECT_EQ(look->Material()->GetColor("_BeamRange"), Color(30, 100, 1, 0));
  weapon.RemoveComponentOf<TriggerFiringState>();
  // Releasing the trigger resets the third colour component and the strength at once, without a
  // frame, while the position stays in the vector.
  EXPECT_EQ(look->Material()->GetColor("_BeamRange"), Color(30, 100, 0, 0));
  EXPECT_EQ(Shader::GetGlobalVector("_BeamEmitter"), Vector4(1, 2, 3, 0));
}
