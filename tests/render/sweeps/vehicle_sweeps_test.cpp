/*
 * Adds and removes components on a vehicle or effect entity and checks when a sweep starts and
 * ends. Results are read in three places: the sweep's Enabled flag, the shader on the turret, and
 * the log in heard, where + marks a start and - an end. Each test first adds a kit and a part,
 * since the later changes act on them.
 */
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "render/sweeps/swept_vehicle.h"

using namespace test;
using testing::ElementsAre;

TEST_F(VehicleSweepsTest, MarkedSweepRunsWhileItIsRequested) {
  sweep->DurationOverride = 5;
  AddKit<MarkedSweepKit>();
  AddPart();
  vehicle.AddComponentOf<SweepWantedMarker>();
  EXPECT_FALSE(sweep->Enabled()) << "painting would end it";
  vehicle.AddComponentOf<PartPainted>();
  EXPECT_TRUE(sweep->Enabled());
  EXPECT_EQ(turret->Material()->Shader(), glow);
  vehicle.AddComponentOf<DestroyedComponent>();
  engine.GetEngine().ScheduleEventOfType<MovementSnappedEvent>(vehicle);
  EXPECT_FALSE(sweep->Enabled()) << "a wreck has other materials";
  vehicle.RemoveComponentOf<DestroyedComponent>();
  engine.GetEngine().ScheduleEventOfType<MovementSnappedEvent>(vehicle);
  EXPECT_TRUE(sweep->Enabled());
  vehicle.RemoveComponentOf<SweepWantedMarker>();
  EXPECT_FALSE(sweep->Enabled());
  EXPECT_THAT(*heard, ElementsAre("+SecondSweep", "-SecondSweep", "+SecondSweep", "-SecondSweep"));
}

TEST_F(VehicleSweepsTest, ShaderDependsOnTheSideOfTheVehicle) {
  SweepShaders& shaders = vehicle.GetComponentOf<SweepShaders>();
  shaders.Own = Shader::Find(Shader::Define({.Name = "OwnGlow"}));
  shaders.Ally = Shader::Find(Shader::Define({.Name = "AllyGlow"}));
  AddKit<MarkedSweepKit>();
  AddPart();
  // Sends a new start event for each reading, so the shader reflects the teams and the driver at
  // that moment.
  auto shown = [&] {
    engine.GetEngine().ScheduleEventOfType<SweepStartEvent>(vehicle);
    return turret->Material()->Shader()->Name();
  };
  IEntity& own = Entity();
  own.AddComponentOf<DriveInputComponent>();
  own.JoinGroup<TeamGroupComponent>(1);
  EXPECT_EQ(shown(), "Glow");
  vehicle.JoinGroup<TeamGroupComponent>(1);
  EXPECT_EQ(shown(), "AllyGlow");
  // Moving DriveInputComponent to the vehicle makes it the own one; until then it was an ally by
  // sharing team 1.
  own.RemoveComponentOf<DriveInputComponent>();
  vehicle.AddComponentOf<DriveInputComponent>();
  EXPECT_EQ(shown(), "OwnGlow");
}

TEST_F(VehicleSweepsTest, TimedSweepEndsByItselfOrWithItsCause) {
  AddPart();
  AddKit<TimedSweepKit>();
  IEntity& effect = Entity();
  effect.AddComponent(group);
  effect.AddComponentOf<SweepLengthComponent>([](auto& length) { length.Milliseconds = 1500; });
  EXPECT_EQ(std::pair(sweep->Cycles, sweep->PauseTime), std::pair(1, 0.25f));
  EXPECT_THAT(*heard, ElementsAre("+FirstSweep"));
  // 2 s in steps of 0.05 s is longer than the 1500 ms asked for.
  runtime.Advance(2, 0.05f);
  EXPECT_THAT(*heard, ElementsAre("+FirstSweep", "-FirstSweep"));

  effect.RemoveComponentOf<SweepLengthComponent>();
  effect.AddComponentOf<SweepLengthComponent>([](auto& length) { length.Milliseconds = 9000; });
  effect.RemoveComponentOf<SweepLengthComponent>();
  EXPECT_FALSE(sweep->Enabled());
  // Two entries from the first sweep, plus a start and an end for the one cut short before its
  // 9000 ms.
  EXPECT_EQ(heard->size(), 4u);
}
