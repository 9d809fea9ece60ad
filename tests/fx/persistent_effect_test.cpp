/*
 * Explodes a vehicle and checks that the effect spawned at its model outlives the map but not its
 * own time limit.
 */
#include "fx/persistent_effect.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "fx/effect_world.h"

using namespace game;
using test::EffectWorld;
using test::Named;

static Ref<GameObject> Spark() {
  return GameObject::Prefab("Spark", [](GameObject&) {});
}

TEST(PersistentEffect, SurvivesItsPoolAndStillEnds) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetPosition({5, 0, 0});
  IEntity& vehicle = world.AddModel(model);
  world.AddBehaviour<PersistentEffectSettings>(vehicle).Prefab = Spark();
  // Without PartsShownMarker the explosion must not spawn anything.
  world.Engine().ScheduleEvent(VehicleExplodedEvent(), vehicle);
  EXPECT_TRUE(Named("Spark (copy)").empty()) << "an old wreck";
  vehicle.AddComponentOf<PartsShownMarker>();
  world.Engine().ScheduleEvent(VehicleExplodedEvent(), vehicle);

  Ref<GameObject> smoke = Named("Spark (copy)").at(0);
  // Removes the map, so an effect parented below it would vanish too.
  Object::Destroy(world.MapRoot());
  world.Run(1);
  ASSERT_TRUE(smoke);
  EXPECT_EQ(smoke->GetTransform()->Position(), Vector3(5, 0, 0));
  // Together with the second above, 7.1 s have passed since the explosion.
  world.Run(6.1f);
  EXPECT_FALSE(smoke);
}
