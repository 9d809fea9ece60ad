/*
 * Checks that the light of a module is on while the charge is above the cost and the vehicle can
 * be controlled, and that a map without the light's prefab causes no error. The library is on the
 * map before the module gets its cost. After that the test changes one thing at a time and runs a
 * frame before it looks.
 */
#include "battle/world/objects/ready_light.h"

#include <gtest/gtest.h>

#include "audio/sound_slots.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/world/objects/keyed_spawning.h"
#include "model/groups.h"

using namespace game;

namespace {

using ReadyLightTest = SoundSlots;

}  // namespace

TEST_F(ReadyLightTest, ALightShowsThatTheChargeIsEnough) {
  IEntity& map = battle.Engine().CreateEntity("Map");
  auto library = GameObject::Create("Library")->AddComponent<PrefabLibraryComponent>();
  library->Prefabs["ready_light"] = GameObject::Prefab("Light", [](GameObject&) {});
  map.AddComponent(library);
  IEntity& vehicle = battle.Engine().CreateEntity("Vehicle");
  vehicle.AddOwnGroup<VehicleGroupComponent>();
  weapon.JoinGroup<VehicleGroupComponent>(vehicle);
  vehicle.AddComponentOf<ControlEnabledComponent>();
  ChargePool& store = weapon.AddComponentOf<ChargePool>([](auto& pool) { pool.Max = 10; });
  weapon.AddComponentOf<ModuleChargeCost>([](auto& cost) { cost.Cost = 4; });
  // This refers into the component itself, so it must not be used once MountedObjectComponent is
  // removed.
  const Ref<GameObject>& light = weapon.GetComponentOf<MountedObjectComponent>().Instance;
  // The comparison is strict: at a cost of 4, a charge of 4.0 leaves the light off and 4.1 turns
  // it on.
  for (auto [amount, shows] : {std::pair{4.0f, false}, {4.1f, true}, {0.0f, false}, {10.0f, true}}) {
    store.Current = amount;
    battle.Frame();
    EXPECT_EQ(light->ActiveSelf(), shows) << amount;
  }
  // The charge is still 10 here, so the loss of control alone turns the light off.
  vehicle.RemoveComponentOf<ControlEnabledComponent>();
  battle.Frame();
  EXPECT_FALSE(light->ActiveSelf());

  library->Prefabs.clear();
  weapon.RemoveComponentOf<MountedObjectComponent>();
  weapon.RemoveComponentOf<ModuleChargeCost>();
  EXPECT_NO_THROW(weapon.AddComponentOf<ModuleChargeCost>()) << "a map without this prefab is allowed";
}
