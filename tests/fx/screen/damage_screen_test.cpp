/*
 * Creates cameras with damage screen settings and checks when the damage display stays empty or is
 * not set up at all.
 */
#include "fx/screen/damage_screen.h"

#include "battle/camera/camera_component.h"
#include "battle/vehicle/vehicle_state.h"
#include "fx/vehicle_model/object_modes.h"

using namespace test;
using DamageScreenTest = ObjectModesTest;

TEST_F(DamageScreenTest, ScreenHidesDamageIfItIsUnknownOrDisabled) {
  IEntity& options = world.Options();
  auto& wish = options.AddComponentOf<ScreenEffectOptions>();
  // The return type is spelled out because a lambda would otherwise return the entity by value.
  auto addCamera = [&]() -> IEntity& {
    IEntity& camera = world.Engine().CreateEntity("Camera");
    camera.AddComponentOf<CameraComponent>([&](auto& view) { view.Camera = MainCamera(); });
    camera.AddComponent(
        Make<DamageScreenSettings>("Damage", [&](auto& look) { look.MaterialTemplate = NewMaterial(); }));
    return camera;
  };
  IEntity& camera = addCamera();
  IEntity& tank = world.Engine().CreateEntity("Tank");
  tank.AddComponentOf<HealthRangeComponent>();
  tank.AddComponentOf<HealthComponent>();
  tank.AddComponentOf<DriveInputComponent>();
  HealthChangedEvent event;
  tank.ScheduleEvent(event);
  // The health components hold only their defaults, so no damage fraction can be derived and the
  // target stays 0.
  EXPECT_EQ(camera.GetComponentOf<DamageScreenComponent>().Target, 0) << "the full health is not known yet";
  wish.ScreenEffectEnabled = false;
  // The option is off before this second camera is added, so it never gets the component that the
  // first one has.
  EXPECT_FALSE(addCamera().HasComponentOf<DamageScreenComponent>());
}
