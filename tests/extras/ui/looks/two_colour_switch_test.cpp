/*
 * Sends state events to the switch's entity and checks the colour it shows.
 */
#include "extras/ui/looks/two_colour_switch.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"

using namespace game;
using test::CameraWorld;

TEST(TwoColourSwitch, ShowsTheSecondColourInStateTwo) {
  CameraWorld world;
  Ref<TwoColourSwitch> light = GameObject::Create("Light")->AddComponent<TwoColourSwitch>();
  IEntity& entity = world.Engine().CreateEntity("Light");
  entity.AddComponent(light);
  EXPECT_EQ(light->Current, light->ColourA);
  // State 2 comes first because the switch starts with ColourA: this way both events have to
  // change the colour.
  for (auto [state, colour] : {std::pair(2, light->ColourB), std::pair(1, light->ColourA)}) {
    TwoColourStateEvent event;
    event.State = state;
    world.Engine().ScheduleEvent(event, entity);
    EXPECT_EQ(light->Current, colour);
  }
}
