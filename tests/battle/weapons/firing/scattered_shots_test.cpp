
/*
 * Checks that a shot is announced as a direction event that carries the frame of its trigger, in a
 * small world that runs one system. The test fires once, lets a frame pass and then finishes two
 * shots, so the stamp must come from the fire event and not from the moment of the announcement.
 */
#include "battle/weapons/firing/scattered_shots.h"

#include <gmock/gmock.h>

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "battle/weapons/targeting/targeting_data.h"
#include "devtools/tools_world.h"
#include "model/vehicle/model_objects.h"
#include "support/menu_world.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

TEST(ScatteredShots, ShotsAreAnnouncedWithTheFrameOfTheTrigger) {
  test::ToolsWorld world{"FrameStampSystem"};
  const auto& shots = world.Watch("StampedDirectionEvent");
  IEntity& weapon = world.Entity();
  weapon.AddComponentOf<FrameStampComponent>();
  const SpreadPattern& pattern = weapon.AddComponentOf<SpreadPattern>();
  weapon.AddComponentOf<SceneObjectComponent>([](auto& turret) { turret.GameObject = GameObject::Create("Turret"); });
  RayTargetingResult best{.Direction = Vector3::Up};
  TargetingData pass;
  pass.Best = &best;
  // Both events go out without a frame between them, and the finished event carries the same pass,
  // whose best hit points up.
  const auto finishShot = [&] {
    world.Engine().ScheduleEventOfType<FireFollowEvent>(weapon);
    world.Engine().ScheduleEvent(ShotFinishedEvent(pass), weapon);
  };
  world.Run(0.1f);
  world.Engine().ScheduleEventOfType<FireEvent>(weapon);
  // Taken before the next frame raises the count.
  const std::string frame = FormatText(", Frame={0})", Time::FrameCount());
  EXPECT_EQ(pattern.Seed, Time::FrameCount()) << "the hits are calculated before the shot is drawn";
  world.Frame();
  finishShot();
  // With the marker, the second shot ignores the upward hit (Y=1) and is announced along Z.
  weapon.AddComponentOf<StraightShotMarker>();
  finishShot();
  EXPECT_THAT(shots, ElementsAre(EndsWith("Y=1, Z=0)" + frame), EndsWith("Y=0, Z=1)" + frame)));
}

}  // namespace
}  // namespace game
