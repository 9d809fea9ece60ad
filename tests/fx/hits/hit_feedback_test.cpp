
/*
 * Checks what can be seen and heard after a hit or a shot: the hull flash, surface sounds, side
 * materials, spawned objects and a trigger sound. Most tests build an EffectWorld, put settings
 * and components on an entity, then schedule an event or change a component and read the renderer,
 * object or audio source. The order of additions matters, since the effects respond to components
 * as they come and go. The distance fade is called directly and needs only a Runtime.
 */
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/world/effects/surface_effects.h"
#include "fx/effect_world.h"
#include "fx/hits/effect_object_set.h"
#include "fx/hits/hit_flash.h"
#include "fx/hits/hit_sign.h"
#include "fx/hits/hit_sounds.h"
#include "fx/vehicle_model/materials/side_material.h"
#include "fx/weapons/trigger_sound.h"
#include "model/battle/team.h"
#include "platform/audio/testing.h"
#include "platform/graphics/shader.h"
#include "platform/machine/quality.h"

using namespace game;
using test::EffectWorld;
using test::Named;

namespace {

const std::string PlainShader = Shader::Define({.Name = "FeedbackTest"});

// Makes a new material on each call, so a value set on one does not show up on another.
Ref<Material> Plain(const char* name) {
  Ref<Material> material = New<Material>(Shader::Find(PlainShader));
  material->SetName(name);
  return material;
}
void AddBody(IEntity& entity, const Ref<GameObject>& object) {
  Ref<Rigidbody> body = object->AddComponent<Rigidbody>();
  body->IsKinematic = true;
  entity.AddComponentOf<RigidbodyComponent>([&](auto& component) { component.Rigidbody = body; });
}

}  // namespace

TEST(HitFeedback, AHitFlashesForASecond) {
  EffectWorld world;
  Ref<MeshRenderer> renderer = GameObject::Create("Model")->AddComponent<MeshRenderer>();
  renderer->SetMaterial(Plain("Hull"));
  IEntity& vehicle = world.AddModel(renderer->GetGameObject());
  AddBody(vehicle, renderer->GetGameObject());
  vehicle.AddComponentOf<RendererHolder>([&](auto& holder) { holder.Renderer = renderer; });
  auto intensity = [&] { return renderer->Material()->GetFloat(HitFlash::IntensityProperty); };

  world.Engine().ScheduleEvent(ImpactEvent(), vehicle);
  world.Frame(0.25f);
  EXPECT_NEAR(intensity(), 0.5f, 0.01f);
  world.Engine().ScheduleEvent(ImpactEvent(), vehicle);  // another one
  // Brightness is expected to rise for half a second and fall for another half, counted here from
  // the second hit: at ages 0.5, 0.75 and 1.05 s it is 1, 0.5 and 0.
  world.Frame(0.5f);
  EXPECT_NEAR(intensity(), 1, 0.01f);
  world.Frame(0.25f);
  EXPECT_NEAR(intensity(), 0.5f, 0.01f);
  world.Frame(0.3f);
  EXPECT_EQ(intensity(), 0);
  EXPECT_FALSE(vehicle.HasComponentOf<FlashStart>());
}

TEST(HitFeedback, FadesWithTheDistance) {
  Runtime runtime;
  RendererHolder holder;
  holder.Renderer = GameObject::Create("Model")->AddComponent<MeshRenderer>();
  Ref<DistanceFade> fade = GameObject::Create("Fade")->AddComponent<DistanceFade>();
  fade->Start = 10;
  fade->Range = 5;
  // With Start 10 and Range 5, a distance of 12.5 gives 1 - (12.5 - 10) / 5 = 0.5, and the result
  // stays within 0 and 1 beyond either end. The near distance follows two faded ones, so it also
  // checks that a disabled renderer is enabled again.
  for (auto [distance, alpha] : {std::pair(10.0f, 1.0f), {12.5f, 0.5f}, {15.0f, 0.0f}, {99.0f, 0.0f}, {1.0f, 1.0f}}) {
    EXPECT_NEAR(fade->Evaluate({0, distance, 0}, holder, {}), alpha, 1e-5f);
    EXPECT_EQ(holder.Renderer->Enabled, alpha > 0);
  }
}

TEST(HitFeedback, TheSurfaceDecidesTheSound) {
  EffectWorld world;
  QualitySettings::SetQualityLevel(3);
  world.LevelGround();
  IEntity& map = world.AddMap();
  Ref<SurfaceEffectTable> table = world.MapRoot()->AddComponent<SurfaceEffectTable>();
  Ref<SurfaceEffectVariant> surface = GameObject::Create("Surface")->AddComponent<SurfaceEffectVariant>();
  table->Default = surface;
  map.AddComponent(table);
  IEntity& weapon = world.AddWeapon();
  auto& sounds = world.AddBehaviour<SurfaceSoundHolder>(weapon);
  sounds.First = GameObject::Create("First")->AddComponent<AudioSource>();
  sounds.Second = GameObject::Create("Second")->AddComponent<AudioSource>();

  // Kind 3 is expected to play First and kind 4 Second, while 0 and 6 stay silent. The list of
  // recorded calls outlives a round, so without clearing it the count would include earlier
  // sounds.
  for (int kind : {0, 3, 4, 6}) {
    surface->Kind = kind;
    SoundCalls().clear();
    HitListEvent shot({}, StaticHit{{3, 0, 3}, Vector3::Up});
    world.Engine().ScheduleEvent(shot, weapon);
    ASSERT_EQ(SoundCalls().size(), kind == 3 || kind == 4 ? 1u : 0u) << kind;
    if (!SoundCalls().empty()) {
      EXPECT_EQ(SoundCalls()[0].Source, kind == 3 ? sounds.First : sounds.Second);
    }
  }
  SoundCalls().clear();
  HitListEvent miss;
  world.Engine().ScheduleEvent(miss, weapon);
  EXPECT_TRUE(SoundCalls().empty());
}

TEST(HitFeedback, MaterialsShowTheSide) {
  EffectWorld world;
  Ref<GameObject> model = GameObject::Create("Model");
  Ref<MeshRenderer> renderer = model->Child("Look")->AddComponent<MeshRenderer>();
  renderer->SetMaterial(Plain("Own"));
  IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
  auto& settings = world.AddBehaviour<TemporaryMaterialSettings>(vehicle);
  settings.MaterialA = Plain("A");
  settings.MaterialB = Plain("B");
  settings.MaterialC = Plain("C");
  // Each material gets its own number, so shown() tells which one the renderer uses. "Own" is
  // never given one and reads 0.
  for (auto [material, value] : {std::pair(settings.MaterialA, 1), {settings.MaterialB, 2}, {settings.MaterialC, 3}}) {
    material->SetInt("Number", value);
  }
  auto shown = [&] { return renderer->Material()->GetInt("Number"); };
  vehicle.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  EXPECT_EQ(shown(), 0);
  vehicle.AddComponentOf<TeamComponent>([](TeamComponent& side) { side.Team = 2; });
  EXPECT_EQ(shown(), 2);
  vehicle.AddComponentOf<GhostComponent>();
  EXPECT_EQ(shown(), 3);
  // The side leaves and comes back while the vehicle is a ghost, so the ghost material must win
  // whichever of the two components arrived last.
  vehicle.RemoveComponentOf<TeamComponent>();
  vehicle.AddComponentOf<TeamComponent>([](TeamComponent& side) { side.Team = 2; });
  EXPECT_EQ(shown(), 3) << "a ghost from the start";
  // The side counts again as soon as the ghost component goes, without TeamComponent being added
  // anew.
  vehicle.RemoveComponentOf<GhostComponent>();
  EXPECT_EQ(shown(), 2);
  vehicle.RemoveComponentOf<TeamComponent>();
  vehicle.AddComponentOf<TeamComponent>([](TeamComponent& side) { side.Team = 1; });
  EXPECT_EQ(shown(), 1);
  EXPECT_NE(renderer->Material(), settings.MaterialA);  // a copy
}

TEST(HitFeedback, AHitShowsMoreThanAFlash) {
  EffectWorld world;
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetPosition({2, 0, 0});
  IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
  AddBody(vehicle, model);
  world.AddBehaviour<HitSpawnSettings>(vehicle).Prefab = GameObject::Prefab("Star", [](GameObject&) {});
  auto& objects = world.AddBehaviour<EffectObjectSetSettings>(vehicle);
  objects.First = objects.Second = objects.Third = objects.Fourth = GameObject::Prefab("Lamp", [](GameObject&) {});
  vehicle.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  const EffectObjectSet& set = vehicle.GetComponentOf<EffectObjectSet>();
  // Passing false also finds inactive objects: the four copies exist from the start, but none of
  // them is active yet.
  EXPECT_EQ(Named("Lamp (copy)", false).size(), 4u);
  EXPECT_TRUE(Named("Lamp (copy)").empty());
  // Third is switched on by hand, so the test covers only the switching off, which must fall
  // between 0.2 and 0.4 s after the hit.
  set.Third->SetActive(true);

  world.Engine().ScheduleEvent(ImpactEvent(), vehicle);
  Ref<GameObject> star = Named("Star (copy)").at(0);
  EXPECT_EQ(star->GetTransform()->Position(), Vector3(2, 1, 0));
  world.Run(0.2f);
  EXPECT_TRUE(set.Third->ActiveSelf());
  world.Run(0.2f);
  EXPECT_FALSE(set.Third->ActiveSelf());
  world.Run(1.7f);
  // The reference turns false once its object is destroyed; 0.2 + 0.2 + 1.7 = 2.1 s have passed
  // since the hit.
  EXPECT_FALSE(star);
}

TEST(HitFeedback, AWeaponHumsWhileItsTriggerIsHeld) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon();
  Ref<AudioSource> source = GameObject::Create("Hum")->AddComponent<AudioSource>();
  source->Clip = New<AudioClip>("Hum", 10.0f);
  world.AddBehaviour<HeldTriggerSound>(weapon).Source = source;
  weapon.AddComponentOf<TriggerFiringState>();
  // No frame runs in this test, so the sound has to start and stop within the calls that add and
  // remove the component.
  EXPECT_TRUE(source->IsPlaying());
  weapon.RemoveComponentOf<TriggerFiringState>();
  EXPECT_FALSE(source->IsPlaying());
}
