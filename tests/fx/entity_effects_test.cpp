/*
 * Checks single effects on entities that the tests build themselves, without a server. A test
 * usually prepares a model or a prefab, adds the settings and then the component that sets off the
 * effect. Many checks follow that step without a frame in between, so the reaction to an added or
 * removed component must be immediate. Where time matters, the world runs for a while or its clock
 * is moved, and then alpha, scale or pose is read.
 */
#include "battle/vehicle/vehicle_state.h"
#include "content/sprite_by_key_image.h"
#include "fx/area_zones.h"
#include "fx/badge_effects.h"
#include "fx/effect_world.h"
#include "fx/fading_effects.h"
#include "fx/pose_effects.h"
#include "fx/vehicle_model/effect_hub.h"
#include "menus/panels/number_sprite_view.h"
#include "platform/animation/legacy_animation.h"
#include "platform/audio/testing.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"

using namespace game;
using test::EffectWorld;
using test::Named;

namespace {

// The colour is white and opaque by default, so an alpha below 1 can only come from a fade.
const std::string FadeShader =
    Shader::Define({.Name = "FadeTest", .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1, 1)}}});

// Each call makes a new material, so objects built separately do not fade together.
void AddLook(GameObject& object) {
  object.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(FadeShader)));
}
float AlphaOf(const Ref<GameObject>& object) { return object->GetComponent<Renderer>()->Material()->Color().A; }

IEntity& Shown(EffectWorld& world, const Ref<GameObject>& model) {
  IEntity& entity = world.Engine().CreateEntity("Object");
  entity.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  return entity;
}

}  // namespace

TEST(FadingEffects, WrecksLeaveAnEffectThatFadesAtItsEnd) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetPosition({3, 0, 0});
  model->AddComponent<FadingEffectSource>()->Prefab = GameObject::Prefab("Scorch", AddLook);
  IEntity& vehicle = Shown(world, model);
  auto& fade = world.AddBehaviour<FadingEffectSettings>(vehicle);
  fade.LifeDuration = 10;
  fade.FadeInDuration = 2;
  vehicle.AddComponentOf<DestroyedComponent>();
  Ref<GameObject> scorch = Named("Scorch (copy)").at(0);
  EXPECT_EQ(scorch->GetTransform()->Position(), Vector3(3, 0, 0));
  EXPECT_EQ(AlphaOf(scorch), 0);
  world.Run(0.5f);
  // 0.5 of the 2 seconds of fading in have passed, which gives 0.25.
  EXPECT_NEAR(AlphaOf(scorch), 0.25f, 0.02f);
  world.Run(2);
  EXPECT_EQ(AlphaOf(scorch), 1);
  // The world has run for 2.5 seconds. The clock jumps to 8.9 of the 10 seconds without the frames
  // in between, and the effect must still be opaque.
  Clocks().Real += 8.9 - 2.5;
  world.Frame();
  EXPECT_EQ(AlphaOf(scorch), 1);
  // This leads to 8.9 + 0.6 = 9.5 seconds; the two calls of `Frame` add the 2/60 that are
  // subtracted here. The effect fades during its last second, so half of its alpha is left.
  Clocks().Real += 0.6 - 2 / 60.0;
  world.Frame();
  EXPECT_NEAR(AlphaOf(scorch), 0.5f, 0.01f);
  world.Run(10);
  // There is a map, so the effect goes back to its pool and is switched off instead of destroyed.
  EXPECT_FALSE(scorch->ActiveSelf());
}

TEST(FadingEffects, DestroyedObjectsShrinkAway) {
  EffectWorld world;
  Ref<GameObject> model = GameObject::Create("Model", AddLook);
  IEntity& object = Shown(world, model);
  auto& settings = world.AddBehaviour<ShrinkFadeSettings>(object);
  settings.Duration = 2;
  settings.TargetScaleXZ = 1;
  object.AddComponentOf<DestroyedComponent>();
  // The entity gives up its model at once, while the model itself stays until it has faded.
  EXPECT_FALSE(object.HasComponentOf<SceneObjectComponent>());
  // 60 frames make 1 of the 2 seconds, so alpha is at half. The height has shrunk by a quarter,
  // while the target of 1 keeps the width.
  for (int i = 0; i < 60; ++i) world.Frame();
  EXPECT_NEAR(AlphaOf(model), 0.5f, 0.02f);
  EXPECT_NEAR(model->GetTransform()->LocalScale().Y, 0.75f, 0.01f);
  EXPECT_EQ(model->GetTransform()->LocalScale().X, 1);
  world.Run(1.1f);
  EXPECT_FALSE(model);
}

TEST(FadingEffects, ObjectsAppearFromNear) {
  EffectWorld world(true);
  world.AddMap();  // with a camera at the origin
  Ref<GameObject> near = GameObject::Create("Near", AddLook);
  near->GetTransform()->SetPosition({0, 0, 20});
  IEntity& object = world.Engine().CreateEntity("Object");
  auto& fade = world.AddBehaviour<DistanceFadeSettings>(object);
  fade.NearDistance = 10;
  fade.FarDistance = 30;
  fade.FadeSpeed = 2;
  // The model is added last, so the settings are already there when the fade has to begin.
  object.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = near; });
  // At 20, the object is halfway between 10 and 30, so its alpha goes to 0.5. A speed of 2 changes
  // it by 0.2 in each of these frames: 1, 0.8, 0.6. The third step would reach 0.4 but stops at
  // 0.5.
  world.Frame(0.1f);
  world.Frame(0.1f);
  EXPECT_NEAR(AlphaOf(near), 0.6f, 0.01f);
  world.Frame(0.1f);
  EXPECT_NEAR(AlphaOf(near), 0.5f, 0.01f);  // and not beyond
}

TEST(PoseEffects, LastAsLongAsTheirComponent) {
  EffectWorld world;
  world.AddMap();
  IEntity& entity = world.Engine().CreateEntity("Marker");
  Ref<GameObject> flag = GameObject::Prefab("Flag", [](GameObject& object) {
    object.AddComponent<ChildPoseSnapshot>();
    object.Child("Cloth");
  });
  // The pose comes before the prefab, because adding the prefab shows the effect immediately, at
  // the pose known by then.
  entity.AddComponentOf<EffectPoseComponent>([](EffectPoseComponent& pose) {
    pose.Position = {1, 2, 3};
    pose.EulerAngles = {0, 90, 0};
  });
  entity.AddComponentOf<PosePrefabComponent>([&](auto& effect) { effect.Prefab = flag; });
  Ref<GameObject> shown = Named("Flag (copy)").at(0);
  EXPECT_EQ(shown->GetTransform()->Forward(), Vector3::Right);
  Ref<Transform> cloth = shown->GetTransform()->GetChild(0);
  // Disturbs the child on purpose, to see whether the next use starts with the pose from the
  // prefab.
  cloth->SetLocalPosition({5, 5, 5});
  entity.RemoveComponentOf<PosePrefabComponent>();
  EXPECT_FALSE(shown->ActiveSelf());
  entity.AddComponentOf<PosePrefabComponent>([&](auto& effect) { effect.Prefab = flag; });
  EXPECT_TRUE(shown->ActiveSelf());
  EXPECT_EQ(cloth->LocalPosition(), Vector3::Zero);  // as the prefab has it

  IEntity& arrow = world.Engine().CreateEntity("Arrow");
  // The reference stays valid for the changes below, which are made in place, without adding the
  // component again.
  EffectAimPoseComponent& pose = arrow.AddComponentOf<EffectAimPoseComponent>();
  pose.Direction = Vector3::Forward;
  arrow.AddComponentOf<OrientedPrefabComponent>(
      [](auto& effect) { effect.Prefab = GameObject::Prefab("Arrow", [](GameObject&) {}); });
  Ref<GameObject> oriented = Named("Arrow (copy)").at(0);
  pose.Position = {4, 0, 0};
  pose.Direction = Vector3::Right;
  // The oriented effect follows its component, but only with the next frame.
  world.Frame();
  EXPECT_EQ(oriented->GetTransform()->Position(), Vector3(4, 0, 0));
  EXPECT_EQ(oriented->GetTransform()->Forward(), Vector3::Right);
  world.Engine().DeleteEntity(arrow);
  EXPECT_FALSE(oriented->ActiveSelf());
}

TEST(PoseEffects, TheKindChoosesThePrefab) {
  EffectWorld world;
  KindPrefabsComponent& table = world.Engine().CreateEntity("Table").AddComponentOf<KindPrefabsComponent>();
  std::array prefabs{&table.PrefabA, &table.PrefabB, &table.PrefabC, &table.PrefabD,
                     &table.PrefabE, &table.PrefabF, &table.PrefabG};
  // All seven objects have the same name, so only the comparison of references below can tell them
  // apart.
  for (Ref<GameObject>* prefab : prefabs) *prefab = GameObject::Create("Prefab");
  struct Case {
    int Kind, SubKind;
    Ref<GameObject>& Prefab;
  };
  // Kinds 0 to 2 lead to C, B and A, in reverse order. For kind 4, the second number decides
  // between E and F. Kind 5 is left out here, because it has no prefab and is expected to throw
  // below.
  for (const Case& c :
       {Case{0, 0, table.PrefabC}, Case{1, 0, table.PrefabB}, Case{2, 0, table.PrefabA}, Case{3, 0, table.PrefabD},
        Case{4, 1, table.PrefabE}, Case{4, 2, table.PrefabF}, Case{6, 2, table.PrefabG}}) {
    IEntity& entity = world.Engine().CreateEntity("Entity");
    entity.AddComponentOf<EffectKindComponent>([&](EffectKindComponent& kind) {
      kind.Kind = static_cast<std::uint8_t>(c.Kind);
      kind.SubKind = static_cast<std::uint8_t>(c.SubKind);
    });
    EXPECT_EQ(entity.GetComponentOf<SelectedPrefabComponent>().Prefab, c.Prefab) << c.Kind;
  }
  EXPECT_THROW(world.Engine().CreateEntity("Entity").AddComponentOf<EffectKindComponent>(
                   [](EffectKindComponent& kind) { kind.Kind = 5; }),
               ArgumentRangeError);
}

TEST(AreaZones, TellWhetherTheWatchedObjectIsInside) {
  EffectWorld world;
  std::array<IEntity*, 2> zones;
  for (int i = 0; i < 2; ++i) {
    zones[i] = &world.Engine().CreateEntity("Zone");
    Ref<AreaZone> zone = GameObject::Create("Zone")->AddComponent<AreaZone>();
    Ref<SphereCollider> sphere = zone->GetGameObject()->AddComponent<SphereCollider>();
    sphere->Radius = 5;
    // The centres are 100 apart and the radius is 5, so the ball can never be in both zones.
    zone->GetTransform()->SetPosition({static_cast<float>(i) * 100, 0, 0});
    zone->Collider = sphere;
    zones[i]->AddComponent(zone);
  }
  // The first zone refers to the entity of the second, which is deleted further below while this
  // reference still exists.
  zones[0]->AddComponentOf<SecondAreaZone>([&](auto& second) { second.Zone = zones[1]->Share(); });
  Ref<Transform> ball = GameObject::Create("Ball")->GetTransform();
  IEntity& watched = world.Engine().CreateEntity("Ball");
  watched.AddComponentOf<AreaWatched>([&](auto& component) { component.Transform = ball; });

  struct Case {
    Vector3 Place;
    bool First, Second;
  };
  // {4, 4, 4} is within 5 on each axis but about 6.9 from the centre, so it tells a sphere from
  // its bounding box.
  for (const Case& c : {Case{{0, 0, 0}, true, false}, Case{{0, 4.9f, 0}, true, false}, Case{{4, 4, 4}, false, false},
                        Case{{101, 1, 1}, false, true}, Case{{50, 0, 0}, false, false}}) {
    ball->SetPosition(c.Place);
    world.Frame();
    EXPECT_EQ(zones[0]->HasComponentOf<AreaInside>(), c.First) << c.Place.ToText();
    EXPECT_EQ(zones[1]->HasComponentOf<AreaInside>(), c.Second);
    // A zone has exactly one of the two states, so outside must be the opposite of inside.
    EXPECT_NE(zones[1]->HasComponentOf<AreaOutside>(), c.Second);
  }
  ball->SetPosition({});
  // The collider goes first, then the entity. The first zone must keep working although its second
  // zone is gone.
  Object::DestroyImmediate(zones[1]->GetComponentOf<AreaZone>().GetGameObject());
  world.Engine().DeleteEntity(*zones[1]);
  world.Frame();
  EXPECT_TRUE(zones[0]->HasComponentOf<AreaInside>());
  // Without a watched object nothing is inside, and the zone changes without waiting for a frame.
  watched.RemoveComponentOf<AreaWatched>();
  EXPECT_TRUE(zones[0]->HasComponentOf<AreaOutside>());
}

TEST(BadgeEffect, GoesBackToItsPoolAlthoughItHidItself) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> prefab = GameObject::Prefab("Badge", [](GameObject& object) {
    object.AddComponent<EffectFadeHub>()->AutoStopMode = 0;
    object.Child("User")->AddComponent<EffectAnchorUser>();
    object.Child("Number", [](GameObject& number) {
      auto view = number.AddComponent<NumberSpriteView>();
      view->Image = number.AddComponent<SpriteByKeyImage>();
      // The only picture belongs to the key "7", the same number as the badge value used below.
      view->Image->Keys = view->Image->Names = {"7"};
      number.AddComponent<BadgeLink>()->Badge = view;
    });
  });
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetRotation(Quaternion::Euler(0, 0, 70));
  IEntity& vehicle = Shown(world, model);
  auto& settings = world.AddBehaviour<AttachedEffectSettings>(vehicle);
  settings.EffectPrefab = prefab;
  settings.FollowUpDelay = 3;
  vehicle.AddComponentOf<BadgeValueComponent>([](auto& value) { value.BadgeValue = 7; });

  Ref<GameObject> badge = Named("Badge (copy)").at(0);
  // The holder stands between model and badge. It balances the tilt of the vehicle, so the badge
  // needs no rotation of its own.
  Ref<Transform> holder = badge->GetTransform()->Parent();
  EXPECT_EQ(holder->Parent(), model->GetTransform());
  EXPECT_EQ(badge->GetComponentInChildren<EffectAnchorUser>()->Anchor, holder);
  EXPECT_EQ(badge->GetComponentInChildren<SpriteByKeyImage>()->Key, "7");
  model->GetTransform()->SetRotation(Quaternion::Euler(30, 0, 10));
  world.Frame();
  EXPECT_LT(Vector3::Distance(holder->Up(), Vector3::Up), 1e-5f) << "it stays upright when the vehicle leans";
  badge->GetComponent<EffectFadeHub>()->Play({});
  world.Run(5);
  EXPECT_FALSE(badge->ActiveSelf());
  EXPECT_FALSE(vehicle.HasComponentOf<BadgeValueComponent>());
  EXPECT_TRUE(holder);
  // The holder outlives the badge by some seconds, but 10.2 seconds after the start it must be
  // gone.
  world.Run(5.2f);
  EXPECT_FALSE(holder);
  vehicle.AddComponentOf<BadgeValueComponent>([](auto& value) { value.BadgeValue = 7; });
  // The badge was a child of the holder, so it must have left it before the holder was destroyed.
  // Otherwise this reference would be empty.
  EXPECT_TRUE(badge->ActiveSelf());  // no further copy
}
