/*
 * Starts a looping sweep twice and checks that it ends when the marker is removed, and then when
 * the kit is.
 */
#include "extras/render/sweeps/self_started_sweep.h"

#include "render/sweeps/swept_vehicle.h"

using namespace test;
using testing::ElementsAre;

TEST_F(VehicleSweepsTest, SelfStartedSweepStopsWithItsMarkerOrItsKit) {
  AddKit<SelfStartedSweepKit>();
  AddPart();
  sweep->PlayLooping(glow);
  vehicle.AddComponentOf<SweepWantedMarker>();
  vehicle.RemoveComponentOf<SweepWantedMarker>();
  EXPECT_FALSE(sweep->Enabled());
  sweep->PlayLooping(glow);
  vehicle.RemoveComponentOf<SelfStartedSweepKit>();
  EXPECT_FALSE(sweep->Enabled());
  // Both stops are heard, but there is one start entry.
  EXPECT_THAT(*heard, ElementsAre("+ThirdSweep", "-ThirdSweep", "-ThirdSweep"));
}
