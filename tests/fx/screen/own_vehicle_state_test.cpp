/*
 * Hurts two vehicles by writing their health and sending the change event, then checks that only
 * the player's own one drives the damage value of the screen and the blend of the reverb. The
 * checks build on each other: the same vehicle goes from 400 to 300 and then to 1000, so their
 * order matters.
 */
#include "audio/surroundings/reverb_blend.h"
#include "battle/vehicle/vehicle_state.h"
#include "fx/vehicle_model/vehicle_looks_world.h"
#include "platform/graphics/camera.h"

using namespace test;
using OwnVehicleStateTest = VehicleLooksTest;

TEST_F(OwnVehicleStateTest, OnlyThePlayersOwnVehicleAffectsScreenAndSound) {
  BattleVehicle own = world.Add({.Position = {0, 0, 0}, .IsOwn = true}), other = world.Add({.Position = {20, 0, 0}});
  // The value is written before the event is scheduled, so a handler of the event finds the new
  // health.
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
  // Taking the component away and adding it again clears the screen value before another frame
  // runs. The health stays at 300, so the effect then builds up again.
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  own.Vehicle->AddComponentOf<ControlEnabledComponent>();
  EXPECT_EQ(screen.Value, 0);
  world.Run(0.6f);
  EXPECT_FLOAT_EQ(screen.Value, 0.7f) << "it comes back as it is";
  EXPECT_GE(reverb.Blend(), 1);
  hurt(own, 1000);
  world.Run(0.6f);
  EXPECT_FALSE(reverb.Enabled());
  EXPECT_EQ(other.Vehicle->GetComponentOf<ReverbBlend>().Blend(), 0);
}
