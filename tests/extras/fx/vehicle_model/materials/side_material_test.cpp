/*
 * Checks which of three materials a vehicle's model shows as its team and ghost components come
 * and go. The ghost material wins over the team's, and teams 1 and 2 get different ones. The
 * choice is made again when these components change and when the vehicle gets another model
 * object.
 */
#include "extras/fx/vehicle_model/materials/side_material.h"

#include "battle/vehicle/vehicle_state.h"
#include "fx/effect_world.h"
#include "fx/hits/hit_test.h"
#include "model/battle/team.h"
#include "platform/graphics/renderer.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

TEST(SideMaterial, MaterialDependsOnTheSide) {
  EffectWorld world;
  Ref<GameObject> model = GameObject::Create("Model");
  Ref<MeshRenderer> renderer = model->Child("Look")->AddComponent<MeshRenderer>();
  renderer->SetMaterial(Plain("Own"));
  IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
  auto& settings = world.AddBehaviour<TemporaryMaterialSettings>(vehicle);
  settings.MaterialA = Plain("A");
  settings.MaterialB = Plain("B");
  settings.MaterialC = Plain("C");
  for (auto [material, value] : {std::pair(settings.MaterialA, 1), {settings.MaterialB, 2}, {settings.MaterialC, 3}}) {
    // The renderer ends up with a copy, so materials can't be compared by identity. The number
    // survives the copying and tells them apart; the model's own material has none and reads as 0.
    material->SetInt("Number", value);
  }
  auto shown = [&] { return renderer->Material()->GetInt("Number"); };
  vehicle.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  EXPECT_EQ(shown(), 0);
  vehicle.AddComponentOf<TeamComponent>([](TeamComponent& side) { side.Team = 2; });
  EXPECT_EQ(shown(), 2);
  vehicle.AddComponentOf<GhostComponent>();
  EXPECT_EQ(shown(), 3);
  // The team is replaced while the ghost component stays, so a team that arrives later must not
  // override the ghost material.
  vehicle.RemoveComponentOf<TeamComponent>();
  vehicle.AddComponentOf<TeamComponent>([](TeamComponent& side) { side.Team = 2; });
  EXPECT_EQ(shown(), 3) << "a ghost from the start";
  vehicle.RemoveComponentOf<GhostComponent>();
  EXPECT_EQ(shown(), 2);
  vehicle.RemoveComponentOf<TeamComponent>();
  vehicle.AddComponentOf<TeamComponent>([](TeamComponent& side) { side.Team = 1; });
  EXPECT_EQ(shown(), 1);
  EXPECT_NE(renderer->Material(), settings.MaterialA);  // a copy

  vehicle.RemoveComponentOf<SceneObjectComponent>();  // the vehicle gets another model
  Object::DestroyImmediate(model);
  Ref<GameObject> next = GameObject::Create("Next model");
  // The lambda shown captures renderer by reference, so after this assignment it reads the new
  // model.
  renderer = next->AddComponent<MeshRenderer>();
  renderer->SetMaterial(Plain("Own"));
  vehicle.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = next; });
  EXPECT_EQ(shown(), 1);
}
