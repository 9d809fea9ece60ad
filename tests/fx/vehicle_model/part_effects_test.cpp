/*
 * Checks the effects that a vehicle's parts show while a marker component is on the vehicle.
 * Adding a marker starts a fade or a burst that drives materials, light and attached particles;
 * removing it gives the paint its extra colour back. The markers are also put on before the
 * vehicle appears, once together with EffectSkipMarker, which must keep the effects from playing.
 */
#include "fx/vehicle_model/part_effects.h"

#include "battle/vehicle/body/combined_parts.h"
#include "fx/vehicle_model/vehicle_looks_world.h"

using namespace test;
using PartEffectsTest = VehicleLooksTest;

TEST_F(PartEffectsTest, EffectsFadeWithTheirAnimationsAndRestoreThePaint) {
  BattleVehicle tank = world.Add({});
  auto& effect = tank.Weapon->GetComponentOf<MaterialFadeEffect>();
  auto glow = [&] { return effect.FadeMaterial->GetFloat(PaintShaderIds::FadeProgress); };
  auto extra = [&] { return effect.PaintMaterial->GetColor(PaintShaderIds::ExtraColor); };
  Color before = extra();
  tank.Vehicle->AddComponentOf<TurretEffectOn>();
  tank.Vehicle->AddComponentOf<HullEffectOn>();
  // Stops in the middle of the fade, where glow and light can be compared: the light has twice the
  // fade's value.
  world.Run(0.36f);
  EXPECT_NEAR(glow(), 0.5f, 0.05f);
  EXPECT_EQ(extra(), effect.ActiveExtraColor);
  EXPECT_NEAR(effect.LightGroup->Lights[0]->Intensity, 2 * glow(), 1e-5f);
  world.Run(0.5f);
  EXPECT_EQ(glow(), 1);
  EXPECT_FALSE(effect.Enabled()) << "it is updated only while it fades";
  auto& hull = tank.Vehicle->GetComponentOf<AttachedPrefabFadeEffect>();
  ASSERT_EQ(hull.AttachedParticles.size(), 4u);
  EXPECT_TRUE(hull.AttachedParticles[2]->IsPlaying());
  EXPECT_EQ(hull.AttachedParticles[2]->GetTransform()->LocalPosition(), Vector3::Zero);

  tank.Vehicle->RemoveComponentOf<TurretEffectOn>();
  tank.Vehicle->RemoveComponentOf<HullEffectOn>();
  // The colour has 0.1 s to return, while the glow gets 0.7 s in all to run down.
  world.Run(0.1f);
  EXPECT_EQ(extra(), before);
  world.Run(0.6f);
  EXPECT_EQ(glow(), 0);
  EXPECT_FALSE(effect.LightGroup->GetGameObject()->ActiveSelf());
  EXPECT_FALSE(hull.AttachedParticles[2]->IsPlaying());
}

TEST_F(PartEffectsTest, EffectsThatWereAlreadyOnPlayWhenTheVehicleAppears) {
  // Extras puts the markers on while the vehicle is being made, so no later change tells the
  // effects to start.
  BattleVehicle tank = world.Add({.Extras = [](IEntity& vehicle) {
    vehicle.AddComponentOf<HullEffectOn>();
    vehicle.AddComponentOf<TurretEffectOn>();
    vehicle.AddComponentOf<BurstEffectOn>();
  }});
  ASSERT_TRUE(tank.Vehicle->HasComponentOf<PartsShownMarker>());
  world.Run(1);
  EXPECT_EQ(tank.Weapon->GetComponentOf<MaterialFadeEffect>().Fade->Value, 1);
  EXPECT_EQ(tank.Vehicle->GetComponentOf<AttachedPrefabFadeEffect>().Fade->Value, 1);
  auto& burst = tank.Vehicle->GetComponentOf<AttachedBurstEffect>();
  ASSERT_EQ(burst.AttachedParticles.size(), 2u);
  EXPECT_TRUE(burst.AttachedParticles[0]->IsPlaying());
  EXPECT_EQ(burst.PaintMaterial->GetColor(PaintShaderIds::ExtraColor), burst.ActiveExtraColor);
  // The burst ends by itself while its marker is still on. The saved colour is checked only after
  // the marker has been removed.
  world.Run(1.5f);
  EXPECT_FALSE(burst.AttachedParticles[0]->IsPlaying());
  tank.Vehicle->RemoveComponentOf<BurstEffectOn>();
  world.Run(0.1f);
  EXPECT_EQ(burst.PaintMaterial->GetColor(PaintShaderIds::ExtraColor), burst.SavedExtraColor);
}

TEST_F(PartEffectsTest, VehicleThatSkipsEffectsPlaysNoneWhenItAppears) {
  BattleVehicle tank = world.Add({.Extras = [](IEntity& vehicle) {
    vehicle.AddComponentOf<HullEffectOn>();
    vehicle.AddComponentOf<TurretEffectOn>();
    vehicle.AddComponentOf<BurstEffectOn>();
    vehicle.AddComponentOf<EffectSkipMarker>();
  }});
  world.Run(1);
  const auto& hull = tank.Vehicle->GetComponentOf<AttachedPrefabFadeEffect>();
  // The fade may not have been created at all; the null test comes first so that Value is not read
  // then.
  EXPECT_TRUE(!hull.Fade || hull.Fade->Value == 0);
  for (const Ref<ParticleSystem>& sparks : tank.Vehicle->GetComponentOf<AttachedBurstEffect>().AttachedParticles)
    EXPECT_FALSE(sparks->IsPlaying());
}
