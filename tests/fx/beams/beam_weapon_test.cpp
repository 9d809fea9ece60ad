/*
 * Tests a continuous beam from its creation to its removal: fading with the trigger, ending at
 * surfaces and turning with the muzzle and the aim point. The fixture builds a prefab with a spot,
 * two start lines and two body lines, puts the beam behaviours and the targeting on the weapon and
 * keeps the group's first beam. The tests change components of the weapon, run the world and read
 * the ends of the lines.
 */
#include "fx/beams/beam_weapon.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/weapons/barrels/gun_elevation.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "fx/beams/beam_effect.h"
#include "fx/beams/beam_weapon_world.h"
#include "fx/effect_world.h"
#include "platform/graphics/shader.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

namespace {

class ContinuousBeamTest : public BeamWeaponTest {
 protected:
  ContinuousBeamTest() {
    BeamGroup& group = world.AddBehaviour<BeamGroup>(weapon);
    group.BeamPrefab = GameObject::Prefab("Beam", [](GameObject& object) {
      object.Child("Spot")->AddComponent<CameraFacingQuad>()->DrawMaterial = Textured();
      // The markers sit on the objects of the lines and tell start lines from body lines. There
      // are two of each, and tests look at both indices.
      for (int i = 0; i < 2; ++i) {
        AddLine(object)->GetGameObject()->AddComponent<StartLineMarker>();
        AddLine(object)->GetGameObject()->AddComponent<BodyLineMarker>();
      }
      object.AddComponent<BeamEffect>();
    });
    world.AddBehaviour<BeamStartAnchor>(weapon);
    world.AddBehaviour<BeamTint>(weapon).Tint = Color::Red;
    weapon.AddComponent(std::make_shared<RayTargeting>(weapon));
    weapon.AddComponentOf<PublishedAimPoint>().Point = {0, 0, 50};
    weapon.AddComponentOf<SceneObjectComponent>([](auto& scene) { scene.GameObject = GameObject::Create("Hull"); });
    // This marker comes last, when the weapon has everything else the beam uses. The beam is
    // fetched right afterwards, without a frame.
    weapon.AddComponentOf<PartsShownMarker>();
    beam = group.First();
  }
  Vector3 End() const { return beam->BodyLines[0]->GetPosition(1); }

  Ref<BeamEffect> beam;
};

}  // namespace

TEST_F(ContinuousBeamTest, FadesWithTheTriggerAndIsDestroyedWithItsWeapon) {
  EXPECT_EQ(beam->BodyLines[0]->Material()->Color(), Color(1, 0, 0, 0));
  weapon.AddComponentOf<TriggerFiringState>();
  // Half the opacity after 1.5 s means that a full fade-in takes about 3 s, hence the 3.1 s
  // further down.
  world.Run(1.5f);
  EXPECT_NEAR(beam->StartLines[1]->Material()->Color().A, 0.5f, 0.02f);
  weapon.RemoveComponentOf<TriggerFiringState>();
  world.Run(0.1f);
  // Fading out is much quicker: 0.1 s takes the opacity from 0.5 to about 0.25, and 0.2 s later
  // the lines and the spot are off.
  EXPECT_NEAR(beam->Alpha, 0.25f, 0.05f);
  world.Run(0.2f);
  EXPECT_FALSE(beam->Enabled() || beam->BodyLines[0]->Enabled || beam->EndSpot->Enabled());

  weapon.AddComponentOf<TriggerFiringState>();
  world.Run(3.1f);
  EXPECT_EQ(beam->Alpha, 1);
  // The beam outlives its weapon for a moment: it still exists after 0.1 s and is gone after 0.3
  // s.
  world.Engine().DeleteEntity(weapon);
  world.Run(0.1f);
  EXPECT_TRUE(beam);
  world.Run(0.2f);
  EXPECT_FALSE(beam);
}

TEST_F(ContinuousBeamTest, EndsAtTheSurfaceThatItHits) {
  weapon.AddComponentOf<TriggerFiringState>();
  world.Frame();
  // With nothing in the way the beam ends at 1000 m and shows no spot there.
  EXPECT_EQ(End(), Vector3(0, 0, 1000));
  EXPECT_FALSE(beam->EndSpot->Enabled());
  EXPECT_EQ(beam->StartLines[0]->GetPosition(0), Vector3(0, 0, 6));
  EXPECT_EQ(beam->BodyLines[1]->GetPosition(0), Vector3(0, 0, 7));

  for (auto [distance, hasLines] : {std::pair(20.0f, true), {5.0f, false}}) {
    // The box is 2 m thick and centred 1 m behind the wanted distance, so its near face is exactly
    // at that distance. The first box stays, but the second is nearer and takes the hit. At 5 m
    // the surface lies before the body line's start at 7 m, so the lines are off.
    world.Ground({0, 0, distance + 1}, {10, 10, 2});
    world.Frame();
    EXPECT_NEAR(End().Z, distance, 0.01f);
    EXPECT_TRUE(beam->EndSpot->Enabled());
    EXPECT_EQ(beam->BodyLines[0]->Enabled, hasLines) << distance;
  }
  Object::Destroy(Camera::Main()->GetGameObject());  // the camera is destroyed with the map
  world.Run(0.1f);
  EXPECT_NEAR(End().Z, 5, 0.01f);
}

TEST_F(ContinuousBeamTest, FollowsTheAimPointOnlyVertically) {
  weapon.AddComponentOf<TriggerFiringState>();
  Vector3& aim = weapon.GetComponentOf<PublishedAimPoint>().Point;
  aim = {0, 50, 0};
  world.Frame();
  // After one frame the direction has gone a third of the way from straight ahead to straight up:
  // 0.667 forward and 0.333 up.
  EXPECT_NEAR(End().Y / End().Z, 0.333f / 0.667f, 0.001f);
  // The 40 m to the side must have no effect; the longer run lets the direction settle level
  // again.
  aim = {40, 0, 50};
  world.Run(1);
  EXPECT_NEAR(End().X, 0, 0.01f);
  EXPECT_NEAR(End().Z, 1000, 0.01f);
}

TEST_F(ContinuousBeamTest, TurnsWithTheTurretAndIgnoresAnOldAimPoint) {
  weapon.AddComponentOf<TriggerFiringState>();
  const Ref<Transform> muzzle = weapon.GetComponentOf<MuzzlePoints>().Current();
  // The aim point at Z = 50 is now behind the muzzle, and the beam has to go with the muzzle.
  muzzle->SetRotation(Quaternion::Euler(0, 180, 0));
  world.Run(1);
  EXPECT_NEAR(End().Z, -1000, 0.01f) << "never backwards through the vehicle";
  muzzle->SetRotation(Quaternion::Identity);
  weapon.AddComponentOf<AimPoint>().Point = {0, 50, 50};  // ignored for the player's own weapon
  world.Run(1);
  // Equal height and depth at the far end is the 45 degree direction of {0, 50, 50}; the point {0,
  // 0, 50} would give a level beam.
  EXPECT_NEAR(End().Y, End().Z, 1);
}

TEST_F(ContinuousBeamTest, WeaponHasOnlyOneBeamAfterSeveralVehicles) {
  for (int vehicle = 0; vehicle < 2; ++vehicle) {
    // Taking the marker away and adding it again stands for a change of vehicle, which must not
    // leave a second copy of the beam.
    weapon.RemoveComponentOf<PartsShownMarker>();
    weapon.AddComponentOf<PartsShownMarker>();
  }
  EXPECT_EQ(Named("Beam (copy)").size(), 1u);
}
