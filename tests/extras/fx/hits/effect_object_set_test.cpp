/*
 * Follows one vehicle entity through a hit and a change of model. Its effect settings are in place
 * before the scene object arrives, and the arrival builds a set of four inactive copies. A hit
 * then spawns a star at once and switches the set's objects off after a delay.
 */
#include "extras/fx/hits/effect_object_set.h"

#include "fx/effect_world.h"
#include "fx/hits/hit_sign.h"
#include "fx/hits/hit_test.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

TEST(EffectObjectSet, AHitShowsItsEffectAndHidesTheEffectObjects) {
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
  // With false as second argument, inactive copies are counted too: all four exist, yet none is
  // active.
  EXPECT_EQ(Named("Lamp (copy)", false).size(), 4u);
  EXPECT_TRUE(Named("Lamp (copy)").empty());
  // Switched on by hand, since the copies start inactive and the effect of the hit would not show
  // otherwise.
  set.Third->SetActive(true);

  Hit(world, vehicle);
  Ref<GameObject> star = Named("Star (copy)").at(0);
  EXPECT_EQ(star->GetTransform()->Position(), Vector3(2, 1, 0));
  // The switch-off falls between 0.2 s and 0.4 s after the hit; the star is gone by 2.1 s.
  world.Run(0.2f);
  EXPECT_TRUE(set.Third->ActiveSelf());
  world.Run(0.2f);
  EXPECT_FALSE(set.Third->ActiveSelf());
  world.Run(1.7f);
  EXPECT_FALSE(star);

  vehicle.RemoveComponentOf<SceneObjectComponent>();  // the vehicle gets another model
  // The old set goes with its root object, so the check at the end can pass just with a set built
  // under the new model.
  Object::DestroyImmediate(model->GetTransform()->Find("Effect objects")->GetGameObject());
  Ref<GameObject> next = GameObject::Create("Next model");
  vehicle.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = next; });
  Hit(world, vehicle);
  world.Run(0.4f);
  EXPECT_TRUE(vehicle.GetComponentOf<EffectObjectSet>().Third->GetTransform()->IsChildOf(next->GetTransform()));
}
