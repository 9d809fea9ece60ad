/*
 * A vehicle's parts bring their materials to one shared hue cycle. The test adds one material
 * before the cycle and one after it, then removes the cycle and adds it again.
 */
#include "app/prefabs/vehicle_prefabs.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "fx/vehicle_model/vehicle_looks_world.h"

using namespace test;
using HueCycleHolderTest = VehicleLooksTest;

TEST_F(HueCycleHolderTest, PartsOfAVehicleShareOneCycleInAnyOrderOfCreation) {
  for (float place : {0.0f, 20.0f}) {  // each vehicle has its own cycle
    BattleVehicle tank = world.Add({.Position = {place, 0, 0}});
    Ref<GameObject> hull = Object::Instantiate(VehiclePrefabs::Hull("Prism"));
    Ref<MaterialHolder> light = hull->GetComponent<MaterialHolder>(), paint = hull->AddComponent<MaterialHolder>();
    Ref<HueCycleHolder> cycle = hull->GetComponentInChildren<HueCycleHolder>(true);
    paint->Material = Look(tank.Vehicle).Material();
    tank.Vehicle->AddComponent(light);
    tank.Vehicle->AddComponent(cycle);
    world.AddGun(*tank.Vehicle).AddComponent(paint);
    // A reference, so the checks below see every later change of the cycle's own list.
    const std::vector<Ref<Material>>& materials = cycle->Cycle->Materials;
    EXPECT_EQ(materials, (std::vector{light->Material, paint->Material}));
    // Removal empties the list. On the way back both materials are already there and must be
    // collected again.
    tank.Vehicle->RemoveComponentOf<HueCycleHolder>();
    EXPECT_TRUE(materials.empty());
    tank.Vehicle->AddComponent(cycle);
    EXPECT_EQ(materials.size(), 2u) << "either can come first";
  }
}
