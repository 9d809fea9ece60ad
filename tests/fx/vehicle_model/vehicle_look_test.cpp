// What is seen of a vehicle from its first moment to its last.

#include <gtest/gtest.h>

#include "audio/surroundings/reverb_blend.h"
#include "battle/teams/relation_marker.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/world/effects/appear_effect.h"
#include "battle/world/entity_link.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "fx/screen/damage_screen.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "fx/vehicle_model/animators/model_animator.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/part_effects.h"
#include "fx/vehicle_model/part_sounds.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/animator_param_names.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/camera.h"
#include "render/materials/paint_shader.h"
#include "support/battle_world.h"
#include "ui/looks/ui_surface.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

void InstallLooks(IEngineService& engine) {
  static const std::set<std::string_view> needed{
      "ModelBindSystem",      "PartRendererSystem",    "MaterialSwapSystem",    "VehicleRendererSystem",
      "EffectMaterialSystem", "TimedColourFadeSystem", "RendererFadeSystem",    "BurstSwitchSystem",
      "PartFadeSystem",       "AttachedFadeSystem",    "AnimatorBindSystem",    "ClipFitSystem",
      "AppearEffectSystem",   "DamageScreenSystem",    "ConditionReverbSystem", "CameraRigSystem",
      "SoundPointSystem",     "PartMarkerSystem",      "EntityObjectSystem",    "ValueFanOutSystem",
      "SideColourSystem"};
  for (std::string_view list : {"EffectsInstaller.Install", "GameSceneSetup.RegisterSystems"}) {
    for (const Installers::Entry& entry : Installers::ListOf(list)) {
      if (needed.contains(entry.Name)) entry.Install(engine);
    }
  }
  Installers::Run("GameSceneSetup.RegisterTemplates", engine);
}

class VehicleLookTest : public testing::Test {
 protected:
  VehicleLookTest() {
    world.LevelGround();
    world.Options().AddComponentOf<ScreenEffectOptions>();
    IEntity& map = world.Engine().CreateEntity("Map");
    Ref<GameObject> root = GameObject::Create("Map");
    map.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = root; });
    map.AddComponentOf<MapRootComponent>([&](auto& component) { component.Root = root; });
  }

  static Renderer& Look(IEntity* entity) { return *entity->GetComponentOf<PartRendererComponent>().Renderer; }
  static float Effect(IEntity* entity) { return Look(entity).Material()->GetFloat(PaintShaderIds::EffectFloat); }
  static Color Paint(IEntity* entity) {
    return VehiclePaintUtil::FindPaintMaterial(Ref<Renderer>(&Look(entity)))->GetColor(PaintShaderIds::PaintColor);
  }

  BattleWorld world{&InstallLooks};
};

}  // namespace

TEST_F(VehicleLookTest, AppearsInItsPaintAsAGhostAndBecomesSolid) {
  BattleVehicle tank = world.Add({.IsGhost = true});
  for (IEntity* part : {tank.Vehicle, tank.Weapon}) {
    EXPECT_TRUE(Look(part).Enabled);
    EXPECT_EQ(Paint(part), Color(Color32(194, 178, 128))) << "the turret takes the hull's paint";
    EXPECT_EQ(Effect(part), 0.5f);
    EXPECT_EQ(Look(part).ShadowCastingMode, ShadowCasting::Off);
  }
  Ref<GameObject> glow = tank.Vehicle->GetComponentOf<AppearEffect>().Instance->GetGameObject();
  EXPECT_TRUE(glow->ActiveInHierarchy());
  EXPECT_EQ(glow->GetComponent<EntityLink>()->Entity.get(), tank.Vehicle);
  tank.Vehicle->RemoveComponentOf<GhostComponent>();
  world.Run(0.25f);
  EXPECT_NEAR(Effect(tank.Weapon), 0.75f, 0.03f);
  world.Run(0.5f);
  EXPECT_EQ(Effect(tank.Weapon), 1);
  EXPECT_FALSE(tank.Weapon->HasComponentOf<RendererFadeComponent>());
  EXPECT_FALSE(glow->ActiveSelf());
  EXPECT_EQ(Look(tank.Vehicle).ShadowCastingMode, ShadowCasting::On);
}

TEST_F(VehicleLookTest, WearsTheColourOfItsSide) {
  BattleVehicle tank = world.Add({});
  auto expectOnAllParts = [&](const Color& color) {
    for (IEntity* part : {tank.Vehicle, tank.Weapon}) {
      EXPECT_EQ(VehiclePaintUtil::FindSideMaterial(Ref<Renderer>(&Look(part)))->GetColor(PaintShaderIds::PaintColor),
                color);
    }
  };
  for (auto [kind, color] : {std::pair{1, UiSurface::Foe}, {2, UiSurface::Friend}}) {
    tank.Vehicle->RemoveComponentIfPresent<RelationMarkerComponent>();
    tank.Vehicle->AddComponentOf<RelationMarkerComponent>([&](auto& relation) { relation.Kind = kind; });
    expectOnAllParts(color);
  }
  tank.Vehicle->AddComponentOf<DriveInputComponent>();
  expectOnAllParts(UiSurface::Own);
}

TEST_F(VehicleLookTest, AGunThatComesLaterLooksLikeTheOthers) {
  BattleVehicle tank = world.Add({});
  IEntity& second = world.AddGun(*tank.Vehicle);
  world.Run(0.1f);
  for (IEntity* part : {tank.Weapon, &second}) {
    EXPECT_TRUE(Look(part).Enabled);
    EXPECT_EQ(Paint(part), Paint(tank.Vehicle));
  }
}

TEST_F(VehicleLookTest, FadesOutWithItsWreckAndIsBackAfterwards) {
  BattleVehicle tank = world.Add({});
  std::vector<Ref<Material>> own = Look(tank.Vehicle).Materials();
  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  world.Run(4.4f);
  EXPECT_EQ(Effect(tank.Vehicle), 1);
  world.Run(0.35f);
  EXPECT_NEAR(Effect(tank.Vehicle), 0.5f, 0.1f);
  world.Run(0.5f);
  EXPECT_FALSE(Look(tank.Vehicle).Enabled);
  EXPECT_FALSE(Look(tank.Weapon).Enabled);

  tank.Vehicle->RemoveComponentOf<DestroyedComponent>();
  world.Run(0.1f);
  EXPECT_TRUE(Look(tank.Vehicle).Enabled);
  EXPECT_EQ(Effect(tank.Weapon), 1);
  EXPECT_EQ(Look(tank.Vehicle).Materials(), own);
}

TEST_F(VehicleLookTest, ItsEffectsFadeWithTheirAnimationsAndGiveThePaintBack) {
  BattleVehicle tank = world.Add({});
  auto& effect = tank.Weapon->GetComponentOf<MaterialFadeEffect>();
  auto glow = [&] { return effect.FadeMaterial->GetFloat(PaintShaderIds::FadeProgress); };
  auto extra = [&] { return effect.PaintMaterial->GetColor(PaintShaderIds::ExtraColor); };
  Color before = extra();
  tank.Vehicle->AddComponentOf<TurretEffectOn>();
  tank.Vehicle->AddComponentOf<HullEffectOn>();
  world.Run(0.36f);
  EXPECT_NEAR(glow(), 0.5f, 0.05f);
  EXPECT_EQ(extra(), effect.ActiveExtraColor);
  EXPECT_NEAR(effect.LightGroup->Lights[0]->Intensity, 2 * glow(), 1e-5f);
  world.Run(0.5f);
  EXPECT_EQ(glow(), 1);
  EXPECT_FALSE(effect.Enabled()) << "it is updated only while it fades";
  auto& hull = tank.Vehicle->GetComponentOf<AttachedPrefabFadeEffect>();
  ASSERT_EQ(hull.AttachedParticles.size(), 3u);
  EXPECT_TRUE(hull.AttachedParticles[2]->IsPlaying());
  EXPECT_EQ(hull.AttachedParticles[2]->GetTransform()->LocalPosition(), Vector3::Zero);

  tank.Vehicle->RemoveComponentOf<TurretEffectOn>();
  tank.Vehicle->RemoveComponentOf<HullEffectOn>();
  world.Run(0.1f);
  EXPECT_EQ(extra(), before);
  world.Run(0.6f);
  EXPECT_EQ(glow(), 0);
  EXPECT_FALSE(effect.LightGroup->GetGameObject()->ActiveSelf());
  EXPECT_FALSE(hull.AttachedParticles[2]->IsPlaying());
}

TEST_F(VehicleLookTest, EveryShotPlaysTheWeaponsAnimation) {
  BattleVehicle tank = world.Add({});
  Animator& animator = *tank.Weapon->GetComponentOf<AnimatorComponent>().Animator;
  EXPECT_EQ(animator.GetFloat(AnimatorParamNames[4]), 1) << "the clip is shorter than the time between two shots";
  BarrelDirectionEvent shot;
  tank.Weapon->ScheduleEvent(shot);
  world.Run(0.1f);
  EXPECT_TRUE(animator.GetCurrentAnimatorStateInfo(0).IsName("Recoil"));
  world.Run(0.6f);
  EXPECT_TRUE(animator.GetCurrentAnimatorStateInfo(0).IsName("Ready"));
}

TEST_F(VehicleLookTest, TheEffectsOfAVehicleThatWasThereBeforeRunWhenItAppears) {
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
  ASSERT_EQ(burst.AttachedParticles.size(), 1u);
  EXPECT_TRUE(burst.AttachedParticles[0]->IsPlaying());
  EXPECT_EQ(burst.PaintMaterial->GetColor(PaintShaderIds::ExtraColor), burst.ActiveExtraColor);
  world.Run(1.5f);
  EXPECT_FALSE(burst.AttachedParticles[0]->IsPlaying());
  tank.Vehicle->RemoveComponentOf<BurstEffectOn>();
  world.Run(0.1f);
  EXPECT_EQ(burst.PaintMaterial->GetColor(PaintShaderIds::ExtraColor), burst.SavedExtraColor);
}

TEST_F(VehicleLookTest, AVehicleCanHaveTwoGuns) {
  IEntity* second = nullptr;
  BattleVehicle tank =
      world.Add({.IsGhost = true, .Extras = [&](IEntity& vehicle) { second = &world.AddGun(vehicle); }});
  tank.Vehicle->RemoveComponentOf<GhostComponent>();
  tank.Vehicle->AddComponentOf<TurretEffectOn>();
  world.Run(1);
  for (IEntity* gun : {tank.Weapon, second}) {
    ASSERT_TRUE(gun->HasComponentOf<PartRendererComponent>());
    EXPECT_TRUE(Look(gun).Enabled);
    EXPECT_EQ(Effect(gun), 1);
    EXPECT_EQ(gun->GetComponentOf<MaterialFadeEffect>().Fade->Value, 1);
  }
  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  world.Run(5.5f);
  tank.Vehicle->RemoveComponentOf<DestroyedComponent>();
  world.Run(0.1f);
  EXPECT_TRUE(Look(second).Enabled);
}

TEST_F(VehicleLookTest, ItsModelCanSoundAndShineAtSeveralPlaces) {
  BattleVehicle tank = world.Add({}), other = world.Add({.Position = {20, 0, 0}});
  auto add = [&](const BattleVehicle& to, const auto& behaviour) { to.Vehicle->AddComponent(behaviour); };
  Ref<Transform> place = GameObject::Create("Place")->GetTransform();
  place->SetPosition({1, 2, 3});
  Ref<PartSoundPoints> sounds = place->GetGameObject()->AddComponent<PartSoundPoints>();
  sounds->Prefab = GameObject::Prefab(
      "Clank", [](GameObject& object) { object.AddComponent<AudioSource>()->Clip = New<AudioClip>("Clank", 1.0f); });
  Ref<SoundPointList> points = place->GetGameObject()->AddComponent<SoundPointList>();
  points->Points = {place, place};
  add(tank, sounds);
  add(tank, points);
  ASSERT_TRUE(tank.Vehicle->HasComponentOf<PartSoundsReady>());
  EXPECT_EQ(sounds->Sources.at(1)->GetTransform()->Position(), Vector3(1, 2, 3));
  add(tank, place->GetGameObject()->AddComponent<SoundIndex>());
  BarrelDirectionEvent shot;
  tank.Vehicle->ScheduleEvent(shot);
  EXPECT_TRUE(sounds->Sources[0]->IsPlaying());
  EXPECT_FALSE(sounds->Sources[1]->IsPlaying());

  for (const BattleVehicle& each : {tank, other}) {  // each has a cycle of its own
    IEntity& gun = world.AddGun(*each.Vehicle);
    Ref<MaterialHolder> paint = GameObject::Create("Paint")->AddComponent<MaterialHolder>();
    paint->Material = Look(each.Vehicle).Material();
    gun.AddComponent(paint);
    const std::vector all{each.Vehicle->GetComponentOf<MaterialHolder>().Material, paint->Material};
    auto cycle = each.Vehicle->ShareComponentOf<HueCycleHolder>();
    std::vector<Ref<Material>>& materials = dynamic_cast<HueCycleHolder&>(*cycle).Cycle->Materials;
    EXPECT_EQ(materials, all);
    each.Vehicle->RemoveComponentOf<HueCycleHolder>();
    EXPECT_TRUE(materials.empty());
    each.Vehicle->AddComponent(cycle);
    EXPECT_EQ(materials.size(), 2u) << "either can come first";
  }
}

TEST_F(VehicleLookTest, OnlyTheOwnVehiclesStateIsSeenAndHeard) {
  BattleVehicle own = world.Add({.Position = {0, 0, 0}, .IsOwn = true}), other = world.Add({.Position = {20, 0, 0}});
  auto hurt = [](const BattleVehicle& tank, float health) {
    tank.Vehicle->GetComponentOf<HealthComponent>().Value = health;
    HealthChangedEvent event;
    tank.Vehicle->ScheduleEvent(event);
  };
  DamageScreen& screen = *Camera::Main()->GetComponent<DamageScreen>();
  ReverbBlend& reverb = own.Vehicle->GetComponentOf<ReverbBlend>();
  hurt(other, 100);
  world.Run(1);
  EXPECT_EQ(screen.Value, 0);
  EXPECT_EQ(reverb.Blend(), 0);
  hurt(own, 400);
  world.Run(0.15f);
  EXPECT_NEAR(screen.Value, 0.3f, 0.04f);
  world.Run(0.2f);
  EXPECT_FLOAT_EQ(screen.Material->GetFloat(DamageScreen::PropertyName), 60);
  EXPECT_EQ(reverb.Blend(), 0);
  hurt(own, 300);
  world.Run(0.6f);
  EXPECT_GE(reverb.Blend(), 1) << "exactly at the threshold it is heard";
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  own.Vehicle->AddComponentOf<ControlEnabledComponent>();
  EXPECT_EQ(screen.Value, 0);
  world.Run(0.6f);
  EXPECT_FALSE(reverb.Enabled());
  EXPECT_EQ(other.Vehicle->GetComponentOf<ReverbBlend>().Blend(), 0);
}
