/*
 * Tests the visible and audible side of beam weapons: a continuous beam, an arc to a vehicle, and
 * effects spawned by shots and projectiles. The fixtures build a weapon with prefabs made in code
 * and hand the instance in use to the tests. The tests then act as the battle would, adding and
 * removing the trigger and target components, sending events and letting time pass. Starting and
 * stopping follows the components directly, while fading, scrolling and aiming need frames.
 */
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/gun_elevation.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/projectiles/projectile_state.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/weapons/targeting/targeting_data.h"
#include "battle/weapons/weapon_state.h"
#include "battle/world/battle_progress.h"
#include "fx/beams/arc_shot.h"
#include "fx/beams/beam_effect.h"
#include "fx/beams/beam_emitter.h"
#include "fx/beams/beam_weapon.h"
#include "fx/effect_world.h"
#include "fx/hits/surface_spawners.h"
#include "fx/weapons/shot_sounds.h"
#include "platform/graphics/shader.h"

using namespace game;
using test::EffectWorld;
using test::Named;

namespace {

// Holds the name under which the shader is found again. The tests read the tint and the texture
// scale of materials that use it, so it declares both a colour and a main texture.
const std::string LineShader = Shader::Define(
    {.Name = "BeamWeaponTest",
     .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1, 1)}, {"_MainTex", PropertyKind::Texture}}});

Ref<Material> Textured() {
  Ref<Material> material = New<Material>(Shader::Find(LineShader));
  material->SetMainTexture(New<Texture2D>(4, 8));
  return material;
}

Ref<LineRenderer> AddLine(GameObject& parent) {
  // Each line gets its own child object and its own material, so several lines can hang on one
  // parent.
  Ref<LineRenderer> line = parent.Child("Line")->AddComponent<LineRenderer>();
  line->SetPositionCount(2);
  line->SetSharedMaterial(Textured());
  return line;
}

/// A weapon that points along z, seen from the side.
class BeamWeaponTest : public testing::Test {
 protected:
  explicit BeamWeaponTest(const Vector3& muzzle = {}) : weapon(world.AddWeapon(muzzle)) {
    GameObject::Create("Camera", [](GameObject& object) {
      // The tag marks this camera as the main one.
      object.Tag = "MainCamera";
      object.AddComponent<Camera>();
      object.GetTransform()->SetPose({30, 0, 0}, Quaternion::Euler(0, -90, 0));
    });
  }

  // Must be declared before weapon, which is created from it in the constructor's initializer
  // list.
  EffectWorld world;
  IEntity& weapon;
};

class ContinuousBeamTest : public BeamWeaponTest {
 protected:
  ContinuousBeamTest() {
    BeamGroup& group = world.AddBehaviour<BeamGroup>(weapon);
    group.BeamPrefab = GameObject::Prefab("Beam", [](GameObject& object) {
      object.Child("Spot")->AddComponent<CameraFacingQuad>()->DrawMaterial = Textured();
      // Two lines of each kind, so the tests can see that the effect handles more than the first.
      for (int i = 0; i < 2; ++i) {
        AddLine(object)->GetGameObject()->AddComponent<StartLineMarker>();
        AddLine(object)->GetGameObject()->AddComponent<BodyLineMarker>();
      }
      // Comes after the children, so the lines and the spot exist when the effect is added.
      object.AddComponent<BeamEffect>();
    });
    world.AddBehaviour<BeamStartAnchor>(weapon);
    world.AddBehaviour<BeamTint>(weapon).Tint = Color::Red;
    // The beam gets its end from this ray targeting, and its height from the published aim point
    // below.
    weapon.AddComponent(std::make_shared<RayTargeting>(weapon));
    weapon.AddComponentOf<PublishedAimPoint>().Point = {0, 0, 50};
    weapon.AddComponentOf<SceneObjectComponent>([](auto& scene) { scene.GameObject = GameObject::Create("Hull"); });
    weapon.AddComponentOf<PartsShownMarker>();
    // Read once the whole setup is done, when the group has its copy of the prefab. The reference
    // becomes empty when that copy is destroyed, which the fading test relies on.
    beam = group.First();
  }
  // Position 0 of a line is its near end and position 1 its far end.
  Vector3 End() const { return beam->BodyLines[0]->GetPosition(1); }

  Ref<BeamEffect> beam;
};

class ArcShotTest : public BeamWeaponTest {
 protected:
  // Away from the origin, so a local position mistaken for a world position would give wrong
  // results.
  static constexpr Vector3 Place{80, 0, 60};

  ArcShotTest() : BeamWeaponTest(Place) {
    IEntity& side = world.Engine().CreateEntity("Side");
    // The side is the head of its own group, so its id serves as the key with which others join.
    // The tests use ownSide + 1 as the key of another team.
    side.AddOwnGroup<TeamGroupComponent>();
    side.AddComponentOf<TeamScoreComponent>();
    ownSide = side.Id();
    weapon.JoinGroup<TeamGroupComponent>(ownSide);
    Ref<ArcShotEffectHolder> holder = GameObject::Create("Part")->AddComponent<ArcShotEffectHolder>();
    holder->Prefab = GameObject::Prefab("Arc", &BuildArc);
    weapon.AddComponent(holder);
    // The holder has made its copy of the prefab by the time AddComponent returns.
    arc = holder->Instance;
  }

  static void BuildArc(GameObject& object) {
    Ref<ArcShotEffect> effect = object.AddComponent<ArcShotEffect>();
    // Goes through pointers to the two fields, so that one callback can build both ends and store
    // each in its place.
    for (Ref<ParticleSystem>* side : {&effect->SideA, &effect->SideB}) {
      object.Child("Side", [&](GameObject& end) {
        *side = end.AddComponent<ParticleSystem>();
        end.AddComponent<ParticleSystemRenderer>();
        end.AddComponent<Light>();
        end.AddComponent<EffectCompanion>();
      });
    }
    effect->Lines = {AddLine(object)};
    // One entry for each line, as with ScrollSpeeds. A texture covers 4 m, so an arc of 10 m
    // repeats it 2.5 times.
    effect->TextureLengths = {4};
    effect->ScrollSpeeds = {0.5f};
    effect->ForwardParticleMaterial = effect->ReverseParticleMaterial = Textured();
    effect->ForwardLineMaterial = effect->ReverseLineMaterial = Textured();
    effect->ForwardLightColor = Color::Red;
    effect->ReverseLightColor = Color::Green;
  }

  /// At a vehicle 10 m ahead.
  void Aim(std::optional<EntityId> side) {
    IEntity& target = world.Engine().CreateEntity("Target");
    // Without a side the target belongs to no team at all, which is a case of its own.
    if (side) target.JoinGroup<TeamGroupComponent>(*side);
    Ref<Rigidbody> body = GameObject::Create("Body")->AddComponent<Rigidbody>();
    body->IsKinematic = true;
    body->GetTransform()->SetPosition(Place + Vector3(0, 0, 10));
    target.AddComponentOf<RigidbodyComponent>([&](auto& component) { component.Rigidbody = body; });
    // The arc reacts to the arrival of the component, so an earlier one is removed and a new one
    // added instead of changing its value.
    weapon.RemoveComponentIfPresent<CurrentTarget>();
    // The entity is filled in by the initializer, so the target is already known when the arc
    // reacts.
    weapon.AddComponentOf<CurrentTarget>([&](CurrentTarget& aim) { aim.Target.emplace().Entity = target.Share(); });
  }

  EntityId ownSide;
  Ref<ArcShotEffect> arc;
};

}  // namespace

TEST_F(ContinuousBeamTest, FadesWithTheTriggerAndGoesWithItsWeapon) {
  // The tint gives the colour, and alpha starts at 0 because the trigger is not held yet.
  EXPECT_EQ(beam->BodyLines[0]->Material()->Color(), Color(1, 0, 0, 0));
  weapon.AddComponentOf<TriggerFiringState>();
  world.Run(1.5f);
  // Fading in is slow: half the strength after 1.5 seconds, and all of it by 3.1 seconds.
  EXPECT_NEAR(beam->StartLines[1]->Material()->Color().A, 0.5f, 0.02f);
  weapon.RemoveComponentOf<TriggerFiringState>();
  world.Run(0.1f);
  // Fading out is much faster: 0.5 has fallen to about 0.25 after 0.1 seconds, and 0.2 seconds
  // later the beam is off with its lines and its spot.
  EXPECT_NEAR(beam->Alpha, 0.25f, 0.05f);
  world.Run(0.2f);
  EXPECT_FALSE(beam->Enabled() || beam->BodyLines[0]->Enabled || beam->EndSpot->Enabled());

  weapon.AddComponentOf<TriggerFiringState>();
  world.Run(3.1f);
  EXPECT_EQ(beam->Alpha, 1);
  world.Engine().DeleteEntity(weapon);
  world.Run(0.1f);
  // The beam outlives its deleted weapon for a moment so that it can fade out, and then destroys
  // itself.
  EXPECT_TRUE(beam);
  world.Run(0.2f);
  EXPECT_FALSE(beam);
}

TEST_F(ContinuousBeamTest, EndsOnWhatItHits) {
  weapon.AddComponentOf<TriggerFiringState>();
  world.Frame();
  // With nothing in the way the beam reaches 1000 m and shows no spot at its end.
  EXPECT_EQ(End(), Vector3(0, 0, 1000));
  EXPECT_FALSE(beam->EndSpot->Enabled());
  EXPECT_EQ(beam->StartLines[0]->GetPosition(0), Vector3(0, 0, 6));
  // The start lines begin at 6 m and the body lines at 7 m.
  EXPECT_EQ(beam->BodyLines[1]->GetPosition(0), Vector3(0, 0, 7));

  for (auto [distance, hasLines] : {std::pair(20.0f, true), {5.0f, false}}) {
    // The block is 2 m deep, so its near face lies 1 m before its centre: a centre at 21 gives a
    // hit at 20. The second block stands before the first. Its face at 5 m is nearer than the
    // start of the lines, so they are hidden while the spot remains.
    world.Ground({0, 0, distance + 1}, {10, 10, 2});
    world.Frame();
    EXPECT_NEAR(End().Z, distance, 0.01f);
    EXPECT_TRUE(beam->EndSpot->Enabled());
    EXPECT_EQ(beam->BodyLines[0]->Enabled, hasLines) << distance;
  }
}

TEST_F(ContinuousBeamTest, FollowsTheAimUpAndDownOnly) {
  weapon.AddComponentOf<TriggerFiringState>();
  Vector3& aim = weapon.GetComponentOf<PublishedAimPoint>().Point;
  // The aim is straight up, but the beam rises just 1 m for every 2 m ahead.
  aim = {0, 50, 0};
  world.Frame();
  EXPECT_NEAR(End().Y / End().Z, 0.333f / 0.667f, 0.001f);
  // Now the aim is level but far to the side. The beam comes back down within the second and
  // ignores the sideways part.
  aim = {40, 0, 50};
  world.Run(1);
  EXPECT_NEAR(End().X, 0, 0.01f);
  EXPECT_NEAR(End().Z, 1000, 0.01f);
}

TEST_F(ArcShotTest, RunsToEnemiesAndBackFromFriends) {
  struct Case {
    std::optional<EntityId> Side;
    float Direction;
    Color Light;
  };
  world.Frame();
  weapon.AddComponentOf<TriggerFiringState>();
  for (auto& [side, direction, light] :
       {Case{ownSide + 1, 1, Color::Red}, Case{ownSide, -1, Color::Green}, Case{std::nullopt, 1, Color::Red}}) {
    Aim(side);
    // No frame has passed since Aim, so the arc must be complete as soon as the target arrives.
    EXPECT_TRUE(arc->Lines[0]->Enabled);
    EXPECT_EQ(arc->Direction, direction);
    EXPECT_EQ(arc->End.Lamp->Color, light);
    EXPECT_EQ(weapon.HasComponentOf<ArcForwardMarker>(), direction > 0);
  }
}

TEST_F(ArcShotTest, RipplesAlongItsWayUntilTheTriggerIsLetGo) {
  world.Frame();
  weapon.AddComponentOf<TriggerFiringState>();
  Aim(ownSide);
  LineRenderer& line = *arc->Lines[0];
  // The way of 10 m is cut into steps of 0.5 m, which makes 20 pieces and 21 points.
  ASSERT_EQ(line.PositionCount(), 21);
  for (int i = 0; i < 21; ++i) {
    EXPECT_NEAR(line.GetPosition(i).Z, 60 + 0.5f * static_cast<float>(i), 0.01f);
    EXPECT_LE(std::fabs(line.GetPosition(i).Y), 0.1f);
  }
  EXPECT_FLOAT_EQ(line.SharedMaterial()->MainTextureScale().X, 2.5f);
  world.Run(1);
  // The texture moves by 0.5 per second. The offset is negative here, where the target is a friend
  // and Direction is -1.
  EXPECT_NEAR(line.SharedMaterial()->MainTextureOffset().X, -0.5f, 0.02f);
  // The points of the arc wander around their places: the last one stays within about 1 m of the
  // target, and the middle one has left the centre of the way.
  EXPECT_LE(Vector3::Distance(arc->Points[2], Place + Vector3(0, 0, 10)), 1.01f);
  EXPECT_GT(Vector3::Distance(arc->Points[1], Place + Vector3(0, 0, 5)), 0);

  weapon.RemoveComponentOf<CurrentTarget>();
  EXPECT_FALSE(line.Enabled || arc->End.System->IsPlaying());
  // The end at the weapon depends on the trigger alone, so it goes on without a target.
  EXPECT_TRUE(arc->Start.System->IsPlaying());
  weapon.RemoveComponentOf<TriggerFiringState>();
  EXPECT_FALSE(arc->Start.System->IsPlaying());
}

TEST_F(BeamWeaponTest, AnEffectStandsBeforeTheSurfaceThatTheFirstRayMet) {
  auto& settings = world.AddBehaviour<AlongAimEffectSettings>(weapon);
  settings.Prefab = GameObject::Prefab("Splash", [](GameObject&) {});
  settings.Distance = 2;
  RayTargetingResult ray;
  TargetingData pass;
  pass.Direction = Vector3::Forward;
  // The pass holds a pointer, so a hit written to ray later shows in the same event. The variable
  // has to outlive the uses of shot.
  pass.Results = {&ray};
  ShotFinishedEvent shot(pass);
  world.Engine().ScheduleEvent(shot, weapon);
  // A ray that met nothing leaves no effect.
  EXPECT_TRUE(Named("Splash (copy)").empty());

  ray.StaticHit = {{0, 0, 30}, Vector3::Back};
  world.Engine().ScheduleEvent(shot, weapon);
  const auto splashes = Named("Splash (copy)");
  ASSERT_EQ(splashes.size(), 1u);
  // The effect stands Distance = 2 before the surface along its normal, at 30 - 2 = 28, and looks
  // along that normal.
  EXPECT_EQ(splashes[0]->GetTransform()->Position(), Vector3(0, 0, 28));
  EXPECT_EQ(splashes[0]->GetTransform()->Forward(), Vector3::Back);
}

TEST_F(BeamWeaponTest, ProjectilesLeaveOneEffectForAllGunsOfTheirVehicle) {
  IEntity& second = world.Engine().CreateEntity("Second gun");
  second.JoinGroup<VehicleGroupComponent>(weapon);
  Ref<RotatingClipSoundEffect> spawner = GameObject::Create("Spawner")->AddComponent<RotatingClipSoundEffect>();
  spawner->EffectPrefab =
      GameObject::Prefab("Splash", [](GameObject& object) { object.AddComponent<AudioSource>(); })->GetTransform();
  spawner->Clips = {New<AudioClip>()};
  // Both guns share one spawner. A second request at the same moment would fall into the rest that
  // a spawner takes after each sound, which the last test measures.
  for (IEntity* gun : {&weapon, &second}) world.AddBehaviour<SurfaceSpawnerComponent>(*gun).Spawner = spawner;
  IEntity& projectile = world.Engine().CreateEntity("Projectile");
  // The projectile finds the guns through the group of their vehicle, as it is linked to neither
  // gun directly.
  projectile.JoinGroup<VehicleGroupComponent>(weapon);
  projectile.AddComponentOf<ProjectileState>();
  ProjectileSurfaceEvent hit;
  hit.Point = {1, 2, 3};
  world.Engine().ScheduleEvent(hit, projectile);
  ASSERT_EQ(Named("Splash (copy)").size(), 1u);
  EXPECT_EQ(Named("Splash (copy)")[0]->GetTransform()->Position(), Vector3(1, 2, 3));
}

TEST_F(BeamWeaponTest, AnEmitterShinesTheMoreTheLessChargeIsLeft) {
  world.AddBehaviour<BeamEmitter>(weapon).GetTransform()->SetPosition({1, 2, 3});
  WeaponCharge& charge = weapon.AddComponentOf<WeaponCharge>();
  weapon.AddComponentOf<TriggerFiringState>();
  // The strength does not grow evenly: a tenth of the charge used already gives 0.75, and the
  // maximum of 1 is reached by the time half is used.
  for (auto [level, strength] : {std::pair(1.0f, 0.0f), {0.9f, 0.75f}, {0.5f, 1.0f}}) {
    charge.Value = level;
    world.Frame();
    EXPECT_NEAR(Shader::GetGlobalVector("_BeamEmitter").W, strength, 1e-5f) << level;
  }
  weapon.RemoveComponentOf<TriggerFiringState>();
  // Letting go of the trigger sets the strength in W to 0 at once and leaves the position in the
  // other three values.
  EXPECT_EQ(Shader::GetGlobalVector("_BeamEmitter"), Vector4(1, 2, 3, 0));
}

TEST_F(BeamWeaponTest, SoundsTakeTurnsAndRestInBetween) {
  Ref<RotatingClipSoundEffect> spawner = GameObject::Create("Spawner")->AddComponent<RotatingClipSoundEffect>();
  spawner->EffectPrefab =
      GameObject::Prefab("Sound", [](GameObject& object) { object.AddComponent<AudioSource>(); })->GetTransform();
  // Longer than the 1.4 seconds of the loop, so all copies still exist when they are collected.
  spawner->Lifetime = 10;
  spawner->Clips = {New<AudioClip>(), New<AudioClip>()};
  for (int i = 0; i < 7; ++i) {
    // The x position records which attempt made a sound, since refused attempts leave no copy.
    spawner->SpawnAt({static_cast<float>(i), 0, 0});
    world.Run(0.2f);
  }
  std::map<float, Ref<AudioClip>> played;  // by place
  for (const Ref<GameObject>& sound : Named("Sound (copy)")) {
    played[sound->GetTransform()->Position().X] = sound->GetComponent<AudioSource>()->Clip;
  }
  // Attempts come 0.2 seconds apart. Those at 0.2 and 0.4 fall into the rest and the one at 0.6 is
  // heard, so 0, 3 and 6 remain. Refused attempts do not use up a clip, so the two clips
  // alternate.
  EXPECT_EQ(played, (decltype(played){{0, spawner->Clips[0]}, {3, spawner->Clips[1]}, {6, spawner->Clips[0]}}));
}
