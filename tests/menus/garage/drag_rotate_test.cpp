/*
 * Sends pointer events to a vehicle and records the turns and idle events that come back, to check
 * how it follows a drag, spins on after the release and reports rest. Run counts in frames of a
 * sixtieth of a second, so the pixels moved in one frame give the speed. Most tests clear the
 * recorded turns after the drag and so measure the spin alone.
 */
#include <numeric>

#include "app/app_test.h"
#include "menus/garage/rotation.h"
#include "platform/ui/event_data.h"
#include "ui/input/pointer_events.h"

using namespace game;

namespace {

// Kept outside the fixture because the engine creates the recording system from its type alone.
// The fixture clears both before each test.
std::vector<float> turns;
int idleTimes;

class TurnTable : public EntityLookup {
 public:
  TurnTable() {
    On<&TurnTable::Turn>();
    On<&TurnTable::CountIdle>();
  }
  void Turn(RotateByEvent& event, Node&) { turns.push_back(event.Amount); }
  void CountIdle(RotateIdleEvent&, Node&) { ++idleTimes; }
};

class DragRotate : public AppTest {
 protected:
  DragRotate() {
    turns.clear();
    idleTimes = 0;
    engine.RegisterSystem<TurnTable>();
    StartWith({"DragRotateSystem", "RotateTimerSystem"});
    object = &world.CreateEntity("Vehicle");
    object->AddComponentOf<DragRotateSettings>();
    object->AddComponentOf<DragSpeedComponent>();
  }
  template <class Event>
  void Point(float pixels = 0) {
    // The event merely points to this local. That works because the handlers run inside
    // ScheduleEvent, which is also why tests can read the turns right after a call.
    PointerEventData data;
    data.Delta = {pixels, 0};
    Event event;
    event.Data = &data;
    world.ScheduleEvent(event, *object);
  }
  float Sum() const { return std::accumulate(turns.begin(), turns.end(), 0.0f); }

  IEntity* object;
};

}  // namespace

TEST_F(DragRotate, AnObjectSpinsOnAfterAFastDrag) {
  Run(1);
  Point<PointerBeginDragEvent>();
  Point<PointerDragEvent>(100);  // 6000 degrees/s, limited to 1080
  EXPECT_EQ(std::exchange(turns, {}), std::vector{100.0f});
  Point<PointerEndDragEvent>();
  Run(400);
  // The limit of 1080 is 18 degrees a frame, and the first free frame turns about 3.3% less,
  // 17.41. The spin ends after 155 of the 400 frames.
  ASSERT_EQ(turns.size(), 155u);
  EXPECT_NEAR(turns[0], 17.41f, 0.01f);
  EXPECT_NEAR(Sum(), 528.0f, 0.1f);
}

TEST_F(DragRotate, SpeedDoesNotDependOnTheNumberOfDragEventsInAFrame) {
  const auto spinAfter = [&](int events) {
    Run(5);
    Point<PointerBeginDragEvent>();
    // The same 12 pixels come in one event or in eight of 1.5. That is 720 degrees/s, below the
    // limit, which would otherwise hide a difference.
    for (int i = 0; i < events; ++i) Point<PointerDragEvent>(12.0f / events);
    Point<PointerEndDragEvent>();
    turns.clear();
    Run(400);
    return Sum();
  };
  const float expected = spinAfter(1);
  EXPECT_GT(expected, 100);
  EXPECT_NEAR(spinAfter(8), expected, 0.1f);
}

TEST_F(DragRotate, ReleaseInTheMiddleOfAFrameKeepsTheSpeed) {
  const auto spinAfter = [&](float lastPixels) {
    Run(5);
    Point<PointerBeginDragEvent>();
    Point<PointerDragEvent>(12);
    Run(1);
    // The release cuts this frame short. A single pixel must not count as slow, so the speed of
    // the full frame before it is kept unless the direction has changed.
    Point<PointerDragEvent>(lastPixels);
    Point<PointerEndDragEvent>();
    turns.clear();
    Run(400);
    return Sum();
  };
  const float expected = spinAfter(12);
  EXPECT_GT(expected, 100);
  EXPECT_NEAR(spinAfter(1), expected, 0.1f);
  EXPECT_LT(spinAfter(-1), 1) << "the pointer has turned back";
}

TEST_F(DragRotate, AnObjectStopsIfThePointerRestedBeforeTheRelease) {
  Run(1);
  Point<PointerDragEvent>(100);
  // Two frames without a drag event are enough to forget the speed.
  Run(2);
  turns.clear();
  Point<PointerEndDragEvent>();
  Run(10);
  EXPECT_TRUE(turns.empty());
}

TEST_F(DragRotate, OnlyPositiveSpeedsAreLimitedAndANewDragStopsTheSpin) {
  Run(1);
  Point<PointerDragEvent>(-100);
  Run(1);
  Point<PointerEndDragEvent>();
  turns.clear();
  Run(1);
  // A limited speed would give about 17.4 here. Backwards, the full 100 degrees a frame are kept,
  // less the same 3.3%.
  EXPECT_NEAR(turns.at(0), -96.7f, 0.1f);
  Point<PointerBeginDragEvent>();
  Run(5);
  EXPECT_EQ(turns.size(), 1u);
}

TEST_F(DragRotate, TheIdleEventIsSentSomeTimeAfterTheLastDrag) {
  object->AddComponentOf<RotateTimerSettings>([](auto& settings) { settings.Delay = 0.5f; });
  Run(20);
  Point<PointerDragEvent>(10);  // the delay restarts
  // The delay is 30 frames. By now 40 have passed in all but 20 since the drag, so the event is
  // due in the next 20.
  Run(20);
  EXPECT_EQ(idleTimes, 0);
  Run(20);
  EXPECT_EQ(idleTimes, 1);

  Point<PointerDragEvent>(10);
  // This drag is not ended, and while it is held no idle event may come, even after twice the
  // delay.
  Point<PointerBeginDragEvent>();
  Run(60);
  EXPECT_EQ(idleTimes, 1);

  object->AddComponentOf<RotateInputScale>([](auto& scale) { scale.Factor = 3; });
  turns.clear();
  RotateInputEvent input;
  input.Amount = 2;
  world.ScheduleEvent(input, *object);
  EXPECT_EQ(turns, std::vector{6.0f});
}
