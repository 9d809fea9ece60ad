/*
 * Plays practice battles and checks that what the server knows about a vehicle becomes visible and
 * audible in the game. Each test enters a battle and takes the client's entity of the vehicle;
 * most then change the server's entity with the same id. The checks usually follow a run of some
 * length, which gives the change time to arrive and the effect time to develop. Other steps press
 * keys instead, or wait for the other vehicles to act, and then watch shells, sounds, materials
 * and the camera.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "app/scenes/error_reporter.h"
#include "audio/surroundings/reverb_blend.h"
#include "audio/vehicle/hit_sounds.h"
#include "audio/vehicle/part_sounds.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "content/pictures/sprite_by_key_image.h"
#include "extras/fx/pose_effects.h"
#include "extras/fx/screen/screen_effect_entity.h"
#include "extras/fx/vehicle_model/materials/appearance_mode.h"
#include "extras/fx/vehicle_model/owner_links.h"
#include "extras/fx/vehicle_model/world/global_effect.h"
#include "fx/hits/hit_flash.h"
#include "fx/particles/particle_copies.h"
#include "fx/particles/particle_groups.h"
#include "fx/screen/battle_end_view.h"
#include "fx/screen/damage_screen.h"
#include "fx/vehicle_model/animators/appear_driving.h"
#include "fx/vehicle_model/badge_effects.h"
#include "fx/vehicle_model/carried_part.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "fx/vehicle_model/materials/curve_material.h"
#include "fx/vehicle_model/materials/sheet_animators.h"
#include "fx/vehicle_model/materials/staged_material.h"
#include "fx/vehicle_model/materials/transparency_fade.h"
#include "fx/vehicle_model/part_effects.h"
#include "fx/vehicle_model/world/revealed_vehicles.h"
#include "model/groups.h"
#include "model/options/game_settings.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"
#include "practice/practice_player.h"
#include "services/boot/engine_access.h"
#include "ui/looks/number_pictures.h"

using namespace game;

namespace {

// Matches once an entity has an `OutcomeRecord`, which the first test takes as the sign that the
// battle is over.
struct ResultNode : Node {
  Has<OutcomeRecord> Outcome;
};

// Picks the weapon out of the vehicle's group, as the entity that has muzzle points.
struct WeaponNode : Node {
  Has<MuzzlePoints> Muzzles;
};

// Matches the model slots of the whole battle, so a test still has to check to which vehicle a
// slot belongs.
struct PlaceNode : Node {
  Has<ModelSlotComponent> Place;
};

// Makes one component of each listed class with its default values, in the order of the list.
template <class... T>
std::vector<std::shared_ptr<IComponent>> MakeAll() {
  return {std::make_shared<T>()...};
}
std::vector<Ref<Transform>> Cases() {
  auto all = Object::FindObjectsOfType<Transform>();
  std::erase_if(all, [](const Ref<Transform>& place) { return place->Name() != "ShellCase (copy)"; });
  return all;
}

}  // namespace

TEST(EffectsRoad, VehicleShowsAndPlaysTheStatesFromTheServer) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  IEntity& vehicle = test::EnterBattle(run);

  ServerClient& server = machine.Server.Player().Client;
  ServerEntity& served = server.Get(vehicle.Id());
  const float full = served.GetComponentOf<HealthRangeComponent>().Value;
  // A fifth of the health is left, so the damage screen is expected at 1 - 1/5 = 0.8.
  server.Change<HealthComponent>(served, [=](auto& health) { health.Value = full / 5; });
  server.Send(std::make_shared<HealthChangedEvent>(), {&served});
  server.Add(served, std::make_shared<BurstEffectOn>());
  server.Add(served, std::make_shared<HullEffectOn>());
  EngineAccess::CreateEntity("Table").AddComponent(GameObject::Create("Table")->AddComponent<KindPrefabsComponent>());
  // Kind 5 has no prefab in the table. Added directly to an entity, it throws an
  // `ArgumentRangeError`, as the test of the kinds shows; here it comes from the server and must
  // not end the battle.
  auto unknown = std::make_shared<EffectKindComponent>();
  unknown->Kind = 5;
  server.Add(served, unknown);
  auto owner = std::make_shared<OwnerRefComponent>();
  auto carrier = std::make_shared<PartOwnerLink>();
  owner->Owner = carrier->Owner = std::make_shared<ServerEntity>(vehicle.Id());  // sent as its id
  std::vector<std::shared_ptr<IComponent>> odd =
      MakeAll<ScreenEffectMarker, DropPointComponent, MaterialEffectOn, AppearanceProgress, AppearanceParameter,
              AppearanceModeOn, BadgeValueComponent, ClockedParticleCopy, EffectPoseComponent, EffectAimPoseComponent,
              ProgressValueComponent, ElapsedTotalComponent, RemainingTotalComponent, FadeRenderQueue, FadeRange,
              FadeInSpeed, FadeOutProgress, RevealedMarker, WorldEffectOn, WorldEffectEnding, FanOutInput,
              PlainMaterialEffect, TurretEffectOn, EffectSkipMarker>();
  // These two carry an owner instead of default values. They join the list so that the loop below
  // removes them together with the others.
  odd.insert(odd.end(), {owner, carrier});
  for (auto& component : odd) server.Add(served, component);  // the game must survive all of these values
  run.Run(1);
  EXPECT_FLOAT_EQ(Camera::Main()->GetComponent<DamageScreen>()->Value, 0.8f);
  EXPECT_GE(vehicle.GetComponentOf<ReverbBlend>().Blend(), 1);
  EXPECT_TRUE(vehicle.GetComponentOf<AttachedBurstEffect>().AttachedParticles.at(0)->IsPlaying());
  EXPECT_EQ(vehicle.GetComponentOf<AttachedPrefabFadeEffect>().Fade->Value, 1);

  server.Change<HealthComponent>(served, [=](auto& health) { health.Value = full; });
  for (auto& component : odd) {  // some effects end by themselves
    if (served.HasComponent(ClassOf(*component))) server.Remove(served, ClassOf(*component));
  }
  run.Run(1);

  Press(KeyCode::Space);
  EXPECT_TRUE(run.Until([] { return !Cases().empty(); }));
  Release(KeyCode::Space);
  // A shell that fell through the ground would be far below -0.5 after 3 seconds, so the limit
  // tells it from one that has come to rest.
  run.Run(3);
  for (const Ref<Transform>& shell : Cases()) EXPECT_GT(shell->Position().Y, -0.5f) << "it lies on the ground";

  // Moving the clock spares the test most of the battle. Only the remainder is run, until an
  // outcome arrives.
  machine.Now += PracticeRules().Length - 15;  // shortly before the end of the battle
  ASSERT_TRUE(run.Until([] { return !IEngine::Select<ResultNode>().empty(); }));
  const Vector3 view = Camera::Main()->GetTransform()->Position();
  // The offsets of the pose points are relative to the vehicle, so the position of the camera is
  // converted to the vehicle's space before they are compared. The camera must be within 0.5 of
  // one of the points.
  const Vector3 place =
      vehicle.GetComponentOf<SceneObjectComponent>().GameObject->GetTransform()->InverseTransformPoint(view);
  const std::vector<PosePoint>& points = Camera::Main()->GetComponent<PosePointList>()->Points;
  EXPECT_TRUE(std::any_of(points.begin(), points.end(), [&](const PosePoint& point) {
    return Vector3::Distance(point.Offset, place) < 0.5f;
  })) << place.ToText();
}

TEST(EffectsRoad, ServerChangesTheLookOfVehiclesAndMap) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  IEntity& vehicle = test::EnterBattle(run);
  run.Run(1);
  // The weapon is an entity of its own that shares the vehicle's group. The index requires that
  // the group already contains it, which is why the battle has run for a moment.
  const IEntity& weapon = *IEngine::GroupNodesOfType<VehicleGroupComponent, WeaponNode>(vehicle)[0].Entity;
  ServerClient& server = machine.Server.Player().Client;
  ServerEntity& hull = server.Get(vehicle.Id());

  // The vehicle freezes and thaws.
  auto level = [](const IEntity& part) {
    return part.GetComponentOf<PartRendererComponent>().Renderer->Materials().at(0)->GetFloat("_TransitionLevel");
  };
  server.Add(hull, std::make_shared<MaterialEffectOn>());
  // After 0.7 seconds the transition is still on its way, so the level has to lie between the two
  // limits. Another second completes it.
  run.Run(0.7f);
  EXPECT_TRUE(vehicle.HasComponentOf<MaterialFadingInState>());
  EXPECT_GT(level(vehicle), 0.2f);
  EXPECT_LT(level(vehicle), 0.9f);
  run.Run(1);
  EXPECT_TRUE(vehicle.HasComponentOf<MaterialOnState>());
  // The component was added to the hull alone, yet the weapon must change as well. `as_const`
  // gives both pointers the same type, which the list in braces needs.
  for (const IEntity* part : {&std::as_const(vehicle), &weapon}) {
    EXPECT_FLOAT_EQ(level(*part), 1.01f);
    EXPECT_EQ(part->GetComponentOf<PartRendererComponent>().Renderer->SharedMaterial()->Shader(),
              vehicle.GetComponentOf<StagedMaterialEffect>().OnShader);
  }
  server.Remove(hull, ClassOf<MaterialEffectOn>());
  // Thawing is gradual too, so the level is checked only after 1.5 seconds, with a small tolerance
  // around 0.
  run.Run(1.5f);
  EXPECT_TRUE(vehicle.HasComponentOf<MaterialOffState>());
  EXPECT_NEAR(level(vehicle), 0, 0.05f);
}

TEST(EffectsRoad, ServerHeatsHidesAndAwardsAVehicle) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  IEntity& vehicle = test::EnterBattle(run);
  const IEntity& weapon = *IEngine::GroupNodesOfType<VehicleGroupComponent, WeaponNode>(vehicle)[0].Entity;
  ServerClient& server = machine.Server.Player().Client;
  ServerEntity& hull = server.Get(vehicle.Id());

  // The vehicle is heated and cools down.
  auto isHot = [&] { return vehicle.GetComponentOf<FanOutHolder>().FanOut->GetComponentInChildren<ParticleSystem>(); };
  auto heat = std::make_shared<FanOutInput>();
  heat->Value = 0.8f;
  server.Add(hull, heat);
  run.Run(0.5f);
  // `isHot` looks for a particle system below the fan-out object. The value in the material is
  // checked separately, because the same input feeds both.
  EXPECT_TRUE(isHot());
  EXPECT_NEAR(vehicle.GetComponentOf<PartRendererComponent>().Renderer->SharedMaterial()->GetFloat("_FadeProgress"),
              0.8f, 0.05f);
  // The input may already have left the server's entity, so it is removed only if it is still
  // there.
  if (hull.HasComponentOf<FanOutInput>()) server.Remove(hull, ClassOf<FanOutInput>());
  run.Run(0.5f);
  EXPECT_FALSE(isHot());

  // The vehicle becomes invisible and reappears.
  auto isSeen = [&] { return weapon.GetComponentOf<PartRendererComponent>().Renderer->Enabled; };
  auto gone = std::make_shared<FadeOutProgress>();
  gone->Amount = 1;
  // The settings are added before the fade-out itself and stay on the hull when the fade-out is
  // removed, so the way back can still use them.
  for (std::shared_ptr<IComponent> part : MakeAll<FadeRenderQueue, FadeRange, FadeInSpeed>()) server.Add(hull, part);
  auto shader = [&] { return vehicle.GetComponentOf<PartRendererComponent>().Renderer->SharedMaterial()->Shader(); };
  // Remembered before the fade-out begins, because this shader must return when the vehicle is
  // solid again.
  const Ref<Shader> solid = shader();
  server.Add(hull, gone);
  run.Run(0.5f);
  EXPECT_TRUE(isSeen()) << "players always see their own vehicle";
  EXPECT_EQ(shader(), vehicle.GetComponentOf<FadeShaderSetting>().FadeShader);
  server.Remove(hull, ClassOf<FadeOutProgress>());
  run.Run(1);
  EXPECT_TRUE(isSeen());
  EXPECT_EQ(shader(), solid);

  // The vehicle gets a badge, which disappears by itself.
  auto badge = std::make_shared<BadgeValueComponent>();
  // The number in the picture's key is one higher than the value, so 3 leads to "level4" below.
  badge->BadgeValue = 3;
  server.Add(hull, badge);
  run.Run(1);
  const Ref<GameObject>& model = vehicle.GetComponentOf<SceneObjectComponent>().GameObject;
  ASSERT_TRUE(model->GetComponentInChildren<BadgeLink>());
  const SpriteByKeyImage& sign = *model->GetComponentInChildren<BadgeLink>()->Badge->Image;
  EXPECT_EQ(sign.Key, "level4") << "the first badge is for two kills";
  // World corners include the scale of all parents, so the distance of 0.64 is the size that the
  // badge really has beside the vehicle.
  const auto corners = sign.GetComponent<RectTransform>()->GetWorldCorners();
  EXPECT_NEAR(Vector3::Distance(corners[0], corners[3]), 0.64f, 0.01f);
  const Camera& eye = *Camera::Main();
  // Viewport coordinates run from 0 at the left edge to 1 at the right. All corners must be to the
  // right of 0.6, which leaves the middle of the screen free.
  for (const Vector3& corner : corners) EXPECT_GT(eye.WorldToViewportPoint(corner).X, 0.6f) << "it hides the gun";
  // Turning the vehicle forces the camera to move around it. A badge that simply turned along with
  // the model or stood still would not prove that it follows the view.
  vehicle.GetComponentOf<RigidbodyComponent>().Rigidbody->SetRotation(Quaternion::Euler(0, 130, 0));
  run.Run(0.5f);  // until the camera is behind the vehicle again
  // This points from the camera to the badge, so a badge that can be read has its forward axis in
  // about the same direction.
  Vector3 way = sign.GetTransform()->Position() - eye.GetTransform()->Position();
  way.Y = 0;  // ignores the height of the camera
  // Both vectors have length 1, so the product is the cosine of the angle between them: 0.8 allows
  // about 37 degrees.
  EXPECT_GT(Vector3::Dot(sign.GetTransform()->Forward(), way.Normalized()), 0.8f) << "it is read from each side";
  run.Run(4);
  // The argument includes inactive objects, so the badge must be gone and not just hidden. The
  // test never removes the value on the server; the component has to disappear from the vehicle
  // without that.
  EXPECT_FALSE(model->GetComponentInChildren<BadgeLink>(true));
  EXPECT_FALSE(vehicle.HasComponentOf<BadgeValueComponent>());
}

TEST(EffectsRoad, VehiclesAndMapHaveAnimatedDetails) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  IEntity& vehicle = test::EnterBattle(run);
  const IEntity& weapon = *IEngine::GroupNodesOfType<VehicleGroupComponent, WeaponNode>(vehicle)[0].Entity;
  const Ref<Transform> model = vehicle.GetComponentOf<SceneObjectComponent>().GameObject->GetTransform();

  const Material& fan = *vehicle.GetComponentOf<TextureStepScroller>().ScrollMaterial;
  // A copy of the offset, because `fan` refers to the live material, which keeps scrolling.
  const Vector2 offset = fan.GetTextureOffset("_MainTex");
  run.Run(0.5f);
  EXPECT_NE(fan.GetTextureOffset("_MainTex"), offset);
  EXPECT_EQ(vehicle.GetComponentOf<AttachedObjectComponent>().Instance->GetTransform()->Parent(), model);
  EXPECT_EQ(vehicle.GetComponentOf<AttachedPrefabFadeEffect>().MountRoot->Parent(), model);
  bool hasPlace = false;
  // The nodes include the slots of other vehicles, so one slot below this model is enough.
  for (auto& place : IEngine::NodesOfType<PlaceNode>()) hasPlace |= place.Place->Slot->IsChildOf(model);
  EXPECT_TRUE(hasPlace);

  const Ref<AudioSource> breech = At(weapon.GetComponentOf<PartSoundPoints>().Sources, 0);
  // The sound must be silent before the shot, otherwise the wait below would succeed without one.
  EXPECT_FALSE(breech->IsPlaying());
  Press(KeyCode::Z);  // turns the gun to the middle of the wall
  // The length of the key press decides how far the gun turns, and the impact on the wall at the
  // end depends on that direction.
  run.Run(0.3f);
  Release(KeyCode::Z);
  Press(KeyCode::Space);
  // The three waits follow the course of a shot: the sound at the breech, the recoil, then the
  // impact. Each starts where the previous one ended, so their order matters.
  EXPECT_TRUE(run.Until([&] { return breech->IsPlaying(); }, 300));
  const Ref<Transform> barrel = weapon.GetComponentOf<PartRendererComponent>().Renderer->GetTransform()->Find("Barrel");
  // The local position leaves out the movement of the vehicle, so only the barrel sliding back
  // along its own axis counts.
  EXPECT_TRUE(run.Until([&] { return barrel->LocalPosition().Z < -0.1f; }, 30)) << "it recoils";
  const SurfaceSoundHolder& surfaces = weapon.GetComponentOf<SurfaceSoundHolder>();
  EXPECT_TRUE(run.Until([&] { return surfaces.Second->IsPlaying(); }, 300)) << "it hits the wall";
  Release(KeyCode::Space);

  // The graphics options decide whether these details are visible.
  const GameSettings& options = *GameSettings::Instance.Get();
  const Ref<Transform> pennant =
      vehicle.GetComponentOf<AttachedObjectComponent>().Instance->GetTransform()->Find("Pennant");
  // The expected values come from the current options, so these checks hold for each quality
  // level. The pennant needs a level of at least 2.
  EXPECT_EQ(pennant->GetGameObject()->ActiveSelf(), options.QualityLevelIndex > 1);
  // Inactive objects are included, because the options may have switched the posters off and they
  // must be found even then.
  const Ref<OptionalSceneObject> posters = Object::FindObjectsOfType<OptionalSceneObject>(true).at(0);
  const Ref<ShadowCasterPair> poster = posters->GetComponentInChildren<ShadowCasterPair>(true);
  EXPECT_EQ(posters->GetGameObject()->ActiveSelf(), options.DecorationExtra);
  EXPECT_EQ(poster->ShadowObject->GetGameObject()->ActiveSelf(), options.DecorationObjects);
  EXPECT_EQ(poster->Renderer->ReceiveShadows, options.DecorationShadows);
}

TEST(EffectsRoad, WreckLooksDestroyedUntilItIsRepaired) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  IEntity& vehicle = test::EnterBattle(run);
  // Fetches the material at each call, because the renderer gets another one when the vehicle is
  // destroyed or repaired.
  auto nameOfLook = [&] { return vehicle.GetComponentOf<PartRendererComponent>().Renderer->SharedMaterial()->Name(); };
  const std::string whole = nameOfLook();
  const IEntity& weapon = *IEngine::GroupNodesOfType<VehicleGroupComponent, WeaponNode>(vehicle)[0].Entity;
  // This reference is used until the end of the test, so the weapon has to keep the same particle
  // system through destruction and repair.
  const ParticleSystem& smoke = *weapon.GetComponentOf<ParticleGroup>().Particles.at(0);
  EXPECT_FALSE(smoke.IsPlaying());
  const Ref<AudioSource>& explosion = vehicle.GetComponentOf<HitSoundHolder>().Explosion;
  ServerClient& server = machine.Server.Player().Client;
  // A fixed value makes the time until the destruction independent of the full health of the
  // vehicle.
  server.Change<HealthComponent>(server.Get(vehicle.Id()), [](auto& health) { health.Value = 200; });
  bool isHitSeen = false, hasLitUp = false;
  ASSERT_TRUE(run.Until(
      [&] {
        // Dust and flash are short and may be over when the vehicle is destroyed. They are
        // therefore looked for at each step, and `|=` keeps a sighting.
        isHitSeen |= !!GameObject::Find("HitDust (copy)");
        hasLitUp |= vehicle.HasComponentOf<FlashStart>();
        return vehicle.HasComponentOf<DestroyedComponent>();
      },
      180 * 60))
      << "the others shoot at it";
  EXPECT_TRUE(isHitSeen && hasLitUp);
  // Checked directly after the wait, before another step can let the sound end.
  EXPECT_TRUE(explosion->IsPlaying());
  // The lowest quality level, 0, does without the smoke.
  EXPECT_EQ(smoke.IsPlaying(), GameSettings::Existing().QualityLevelIndex > 0);
  run.Run(0.2f);
  EXPECT_EQ(nameOfLook().substr(0, 5), "Wreck");
  // Nothing in the test repairs the vehicle; the battle itself has to bring it back.
  ASSERT_TRUE(run.Until([&] { return !vehicle.HasComponentOf<DestroyedComponent>(); }));
  run.Run(0.2f);
  EXPECT_EQ(nameOfLook(), whole);
  EXPECT_FALSE(smoke.IsPlaying());
}

TEST(EffectsRoad, VehicleCarriesAFlagAndDropsIt) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  IEntity& vehicle = test::EnterBattle(run);
  ServerClient& server = machine.Server.Player().Client;
  ServerEntity& carrier = server.Get(vehicle.Id());
  auto link = [](EntityId owner) {
    auto made = std::make_shared<PartOwnerLink>();
    made->Owner = std::make_shared<ServerEntity>(owner);  // sent as its id
    return made;
  };
  // The two links differ: the vehicle's names the vehicle itself, the flag's names the user of the
  // player.
  server.Add(carrier, link(vehicle.Id()));
  auto model = std::make_shared<CarriedPartModel>();
  model->Name = "PracticeFlag";
  ServerEntity& flag = server.Share(987654, {model, link(machine.Server.Player().User().Id())}, "flag");
  // The flag has neither a group nor a drop point yet, but its model must already appear.
  ASSERT_TRUE(run.Until([] { return !!GameObject::Find("PracticeFlag (copy)"); }));
  Ref<GameObject> object = GameObject::Find("PracticeFlag (copy)");

  // Joining the vehicle's group is what picks the flag up: it hangs on the mount, and its material
  // shows 0.5 instead of the 1 it has on the ground.
  server.Add(flag, std::make_shared<VehicleGroupComponent>(vehicle.Id()));
  run.Run(0.5f);
  EXPECT_EQ(object->GetTransform()->Parent(), vehicle.GetComponentOf<MountPointComponent>().Mount);
  EXPECT_EQ(object->GetComponentInChildren<Renderer>()->SharedMaterial()->GetFloat("_EffectFloat"), 0.5f);

  // The flag leaves the group before it gets a drop point, so it is never carried and dropped at
  // the same time.
  server.Remove(flag, ClassOf<VehicleGroupComponent>());
  auto place = std::make_shared<DropPointComponent>();
  place->Position = {5, 0, 7};
  server.Add(flag, place);
  run.Run(0.5f);
  EXPECT_EQ(object->GetTransform()->Position(), place->Position);
  EXPECT_EQ(object->GetComponentInChildren<Renderer>()->SharedMaterial()->GetFloat("_EffectFloat"), 1);

  // The flag stays when its carrier is removed.
  server.Remove(flag, ClassOf<DropPointComponent>());
  // The flag is picked up again, because only a child of the vehicle's model is at risk when that
  // model is removed.
  server.Add(flag, std::make_shared<VehicleGroupComponent>(vehicle.Id()));
  run.Run(0.5f);
  // Confirms the attachment first; without it, the check after the removal would prove nothing.
  EXPECT_TRUE(object->GetTransform()->Parent());
  server.Unshare(vehicle.Id());
  run.Run(0.5f);
  // The reference becomes false when its object is destroyed, so this shows that the flag was
  // detached in time.
  ASSERT_TRUE(object) << "it stays";

  auto view = std::make_shared<CarriedPartModel>();
  view->Name = "PracticeTurretView";
  server.Share(987655, {view}, "no part to carry");
  run.Run(0.5f);
  // A model without a part to carry must not lead to the error screen.
  EXPECT_FALSE(ErrorReporter::Shown());
}
