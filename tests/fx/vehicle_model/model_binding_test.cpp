/*
 * Checks that the sources on a model's object, one for a slot and one for a lamp prefab, become a
 * slot component and a lamp instance below the model, and that deleting the entity takes the slot
 * away.
 */
#include "fx/vehicle_model/model_parts_world.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/light.h"

using namespace test;
using ModelBindingTest = SceneEffectsTest;

TEST_F(ModelBindingTest, ObjectsOfAModelArePlacedBelowItAndDestroyedWithIt) {
  struct PlaceNode : Node {
    Has<ModelSlotComponent> Place;
  };
  Ref<GameObject> model = GameObject::Create("Model");
  IEntity& entity = world.Engine().CreateEntity("Model");
  Ref<ModelSlotSource> source = model->AddComponent<ModelSlotSource>();
  source->Slot = model->Child("Slot")->GetTransform();
  Ref<AttachedObjectPrefab> extra = model->AddComponent<AttachedObjectPrefab>();
  extra->Prefab =
      GameObject::Prefab("Lamp", [](GameObject& lamp) { lamp.AddComponent<Light>(); })->GetComponent<Light>();
  entity.AddComponent(source);
  entity.AddComponent(extra);
  // The object itself is added last, so both sources are already on the entity when the systems
  // hear of it.
  entity.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  auto places = IEngine::NodesOfType<PlaceNode>();
  // Stops here on failure, since places[0] is read next.
  ASSERT_EQ(places.size(), 1u);
  EXPECT_EQ(places[0].Place->Slot, source->Slot);
  Ref<Component> lamp = entity.GetComponentOf<AttachedObjectComponent>().Instance;
  EXPECT_TRUE(lamp->GetComponent<Light>());
  EXPECT_EQ(lamp->GetTransform()->Parent(), model->GetTransform());
  world.Engine().DeleteEntity(entity);
  EXPECT_TRUE(IEngine::NodesOfType<PlaceNode>().empty());
}
