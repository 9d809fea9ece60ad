/*
 * Checks that linking a model entity to an owner again leaves one reference on its game object
 * instead of adding a second.
 */
#include "extras/fx/vehicle_model/owner_links.h"

#include "fx/vehicle_model/model_world.h"
#include "model/vehicle/model_objects.h"

using namespace test;

TEST(OwnerLinks, ModelHasOneReferenceToItsOwner) {
  BattleWorld world([](IEngineService& engine) { InstallChosen(engine, {"OwnerLinkSystem"}); });
  IEntity& owner = world.Engine().CreateEntity("Owner");
  IEntity& model = world.Engine().CreateEntity("Model");
  Ref<GameObject> object = GameObject::Create("Model");
  model.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = object; });
  auto link = [&](IEntity& to) {
    model.RemoveComponentIfPresent<OwnerRefComponent>();
    model.AddComponentOf<OwnerRefComponent>([&](auto& ref) { ref.Owner = to.Share(); });
  };
  link(owner);
  // The model becomes its own owner here, so a reference left over from the first link would fail
  // the last check.
  link(model);
  EXPECT_EQ(object->GetComponents<ModelEntityRef>().size(), 1u);
  EXPECT_EQ(model.GetComponentOf<ModelEntityRef>().Entity.get(), &model);
}
