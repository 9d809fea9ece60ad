/*
 * Enters a practice battle and checks that the hull's renderer is the very one that the vehicle's
 * part component holds.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "battle/camera/modes/camera_modes.h"
#include "model/vehicle/model_parts.h"

using namespace game;

TEST(WatchedVehicleRoad, CameraIgnoresTheSmokeOfTheHull) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const IEntity& vehicle = test::EnterBattle(run);
  EXPECT_EQ(vehicle.GetComponentOf<HullRendererComponent>().Renderer,
            vehicle.GetComponentOf<PartRendererComponent>().Renderer);
}
