/*
 * Hull and weapon take their colour from the vehicle's relation to the player, and a vehicle that
 * the player drives has a colour of its own.
 */
#include "battle/teams/relation_marker.h"
#include "battle/vehicle/vehicle_state.h"
#include "fx/vehicle_model/vehicle_looks_world.h"
#include "ui/looks/ui_surface.h"

using namespace test;
using SideColoursTest = VehicleLooksTest;

TEST_F(SideColoursTest, ObjectHasTheColourOfItsSide) {
  BattleVehicle tank = world.Add({});
  auto expectOnAllParts = [&](const Color& color) {
    for (IEntity* part : {tank.Vehicle, tank.Weapon}) {
      EXPECT_EQ(VehiclePaintUtil::FindSideMaterial(Ref<Renderer>(&Look(part)))->GetColor(PaintShaderIds::PaintColor),
                color);
    }
  };
  for (auto [kind, color] : {std::pair{1, UiSurface::Foe}, {2, UiSurface::Friend}}) {
    // Nothing is there in the first pass; in the second the old relation must go before the new
    // one is added.
    tank.Vehicle->RemoveComponentIfPresent<RelationMarkerComponent>();
    tank.Vehicle->AddComponentOf<RelationMarkerComponent>([&](auto& relation) { relation.Kind = kind; });
    expectOnAllParts(color);
  }
  // The friend relation is still present, so driving takes precedence over it.
  tank.Vehicle->AddComponentOf<DriveInputComponent>();
  expectOnAllParts(UiSurface::Own);
}
