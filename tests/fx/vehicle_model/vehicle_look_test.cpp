// The look of a vehicle from its appearance to its end.

#include "battle/vehicle/contacts/entity_link.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/effects/appear_effect.h"
#include "fx/vehicle_model/part_effects.h"
#include "fx/vehicle_model/vehicle_looks_world.h"

using namespace test;
using VehicleLookTest = VehicleLooksTest;

// A ghost starts at an effect value of 0.5 without casting shadows; removing GhostComponent starts
// the fade to solid, after which shadows return and the glow is switched off.
TEST_F(VehicleLookTest, AppearsTransparentInItsPaintAndBecomesSolid) {
  BattleVehicle tank = world.Add({.IsGhost = true});
  for (IEntity* part : {tank.Vehicle, tank.Weapon}) {
    EXPECT_TRUE(Look(part).Enabled);
    EXPECT_EQ(Paint(part), Color(Color32(194, 178, 128))) << "the turret takes the hull's paint";
    EXPECT_EQ(Effect(part), 0.5f);
    EXPECT_EQ(Look(part).ShadowCastingMode, ShadowCasting::Off);
  }
  // The reference is kept from the start, so the same object can be checked again once the effect
  // is over.
  Ref<GameObject> glow = tank.Vehicle->GetComponentOf<AppearEffect>().Instance->GetGameObject();
  EXPECT_TRUE(glow->ActiveInHierarchy());
  EXPECT_EQ(glow->GetComponent<EntityLink>()->Entity.get(), tank.Vehicle);
  tank.Vehicle->RemoveComponentOf<GhostComponent>();
  world.Run(0.25f);
  // From 0.5 to 0.75 in 0.25 s is a rate of 1 per second, so the fade needs 0.5 s. The next run
  // brings the total to 0.75 s, well past its end.
  EXPECT_NEAR(Effect(tank.Weapon), 0.75f, 0.03f);
  world.Run(0.5f);
  EXPECT_EQ(Effect(tank.Weapon), 1);
  EXPECT_FALSE(tank.Weapon->HasComponentOf<RendererFadeComponent>());
  EXPECT_FALSE(glow->ActiveSelf());
  EXPECT_EQ(Look(tank.Vehicle).ShadowCastingMode, ShadowCasting::On);
}

TEST_F(VehicleLookTest, GunThatIsAddedLaterLooksLikeTheOthers) {
  BattleVehicle tank = world.Add({});
  IEntity& second = world.AddGun(*tank.Vehicle);
  world.Run(0.1f);
  for (IEntity* part : {tank.Weapon, &second}) {
    EXPECT_TRUE(Look(part).Enabled);
    EXPECT_EQ(Paint(part), Paint(tank.Vehicle));
  }
}

TEST_F(VehicleLookTest, WreckFadesOutAndTheVehicleReappearsLater) {
  BattleVehicle tank = world.Add({});
  // Taken before the wreck fades, to prove that the vehicle returns with these very materials and
  // not with the ones used for fading.
  std::vector<Ref<Material>> own = Look(tank.Vehicle).Materials();
  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  // The wreck is still solid at 4.4 s, about half faded at 4.75 s and hidden by 5.25 s.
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

TEST_F(VehicleLookTest, VehicleCanHaveTwoGuns) {
  IEntity* second = nullptr;
  BattleVehicle tank =
      world.Add({.IsGhost = true, .Extras = [&](IEntity& vehicle) { second = &world.AddGun(vehicle); }});
  tank.Vehicle->RemoveComponentOf<GhostComponent>();
  // The turret effect starts together with the fade to solid, and both must end at 1 on each gun.
  tank.Vehicle->AddComponentOf<TurretEffectOn>();
  world.Run(1);
  for (IEntity* gun : {tank.Weapon, second}) {
    ASSERT_TRUE(gun->HasComponentOf<PartRendererComponent>());
    EXPECT_TRUE(Look(gun).Enabled);
    EXPECT_EQ(Effect(gun), 1);
    EXPECT_EQ(gun->GetComponentOf<MaterialFadeEffect>().Fade->Value, 1);
  }
  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  // Longer than the 5.25 s after which the wreck is hidden in the test above.
  world.Run(5.5f);
  tank.Vehicle->RemoveComponentOf<DestroyedComponent>();
  world.Run(0.1f);
  EXPECT_TRUE(Look(second).Enabled);
}
