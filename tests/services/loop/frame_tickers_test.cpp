/*
 * Checks the order and timing of the events that the two tickers send in a frame. Diary is
 * registered as a system of an engine and writes down the events it receives together with the
 * clock's mode, so a whole frame can be compared as one string. The fixture's Frame runs one
 * frame, returns that string and empties it. The global operator new is replaced by one that
 * counts, which lets a test show that a frame allocates nothing once the tickers have warmed up.
 */
#include "services/loop/frame_tickers.h"

#include <gtest/gtest.h>

#include "extras/services/loop/periodic_collector.h"
#include "framework/engine_world.h"
#include "framework/needs/clock.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace game;

static std::size_t allocations = 0;
void* operator new(std::size_t size) {
  ++allocations;
  // malloc may return null for a size of 0, which would look like a failure, so an empty request
  // asks for one byte.
  if (void* memory = std::malloc(size ? size : 1)) return memory;
  throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  ++allocations;
  return std::malloc(size ? size : 1);
}
// The memory comes from malloc above, so it has to go back through free.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace {

struct Part : PlainComponent {};
struct DueEvent : EcsEvent {};
struct BrokenEvent : EcsEvent {};

/// Records the received events, with the mode of the clock.
class Diary : public EntityLookup {
 public:
  struct PartNode : Node {
    Has<Part> Thing;
  };
  Diary() {
    On<&Diary::Early>();
    On<&Diary::Frame>();
    // A handler added with OnLate gets the same FrameEvent after those added with On, which the
    // tests see as "frame0 again0".
    OnLate<&Diary::FrameAgain>();
    On<&Diary::Late>();
    On<&Diary::Fixed>();
    On<&Diary::After>();
    On<&Diary::Focus>();
    On<&Diary::Due>();
    On<&Diary::Break>();
  }
  void Early(EarlyFrameEvent& event, PartNode&) { Write("early", event.DeltaTime); }
  void Frame(FrameEvent& event, PartNode&) { Write("frame", event.DeltaTime); }
  void FrameAgain(FrameEvent& event, PartNode&) { Write("again", event.DeltaTime); }
  void Late(LateFrameEvent& event, PartNode& node) {
    Write("late", event.DeltaTime);
    // The exchange clears the flag, so this happens once per test that sets it. With a delay of 0
    // the event is sent in the same frame, after the late events.
    if (std::exchange(Schedules, false)) NewEventOfType<DueEvent>().AttachNode(node).ScheduleDelayed(0);
  }
  void Fixed(FixedUpdateEvent& event, PartNode&) { Write("fixed", event.DeltaTime); }
  void After(AfterFixedStepEvent&, PartNode&) {
    Write("after", 0);
    if (std::exchange(Fails, false)) throw FormatError("after");
  }
  void Focus(ApplicationFocusEvent& event, PartNode& node) {
    Text += node.Entity->Name() + (event.HasFocus ? "+ " : "- ");
    if (std::exchange(Deletes, false)) DeleteEntity(GetEntityById(Victim));
  }
  void Due(DueEvent&, PartNode&) { Write("due", 0); }
  void Break(BrokenEvent&) { throw FormatError("broken"); }

  std::string Text;
  float Seconds = 0;  // DeltaTime of the last event
  bool Schedules = false, Fails = false, Deletes = false, IsQuiet = false;
  EntityId Victim = 0;

 private:
  void Write(const char* name, float seconds) {
    // Formatting the text would allocate and spoil the count of allocations.
    if (IsQuiet) return;
    Text += FormatText("{0}{1} ", name, FrameClock::Mode());
    Seconds = seconds;
  }
};

class FrameTickersTest : public testing::Test {
 protected:
  FrameTickersTest() {
    ServiceRegistry::Reset();
    ServiceRegistry::Instance().Register<IEngineInternal>(engine);
    engine->Start();
    auto object = GameObject::Create("boot");
    object->AddComponent<FrameTicker>();  // the tickers run by their `Order`, not by the order in which they were added
    object->AddComponent<PhaseTicker>();
  }
  ~FrameTickersTest() override { ServiceRegistry::Reset(); }
  std::string Frame(float seconds) {
    runtime.Frame(seconds);
    return std::exchange(diary.Text, {});
  }

  // The order of these members matters: the diary and the world are taken from the engine, and the
  // diary is registered before the constructor's body starts the engine.
  Runtime runtime;
  std::shared_ptr<Engine> engine = std::make_shared<Engine>(nullptr, std::make_shared<GroupRegistry>());
  Diary& diary = engine->RegisterSystem<Diary>();
  IEngine& world = engine->GetEngine();
};

}  // namespace

TEST_F(FrameTickersTest, EventsOfAFrameWithTwoFixedStepsAreInOrder) {
  world.CreateEntity("a").AddComponentOf<Part>();
  diary.Schedules = true;
  // 0.04 seconds hold two fixed steps, and the 0.01 seconds after them hold none. The mode is 1 in
  // a fixed step, 2 right after it and 0 in the events of the frame.
  EXPECT_EQ(Frame(0.04f), "fixed1 after2 fixed1 after2 early0 frame0 again0 late0 due0 ");
  EXPECT_EQ(Frame(0.01f), "early0 frame0 again0 late0 ");
  EXPECT_EQ(diary.Seconds, 0.01f);
}

TEST_F(FrameTickersTest, AFailingHandlerAfterAFixedStepDoesNotChangeThePhase) {
  test::ExpectErrors(1);
  world.CreateEntity("a").AddComponentOf<Part>();
  diary.Fails = true;
  // The first "after" throws once it has been written. The "fixed1" and "early0" that follow show
  // that the mode was set back all the same.
  EXPECT_EQ(Frame(0.04f), "fixed1 after2 fixed1 after2 early0 frame0 again0 late0 ");
}

TEST_F(FrameTickersTest, PeriodicAndDelayedEventsAreSentWhenDue) {
  IEntity& entity = world.CreateEntity("a");
  entity.AddComponentOf<Part>();
  auto count = [&] {
    std::string text = std::exchange(diary.Text, {});
    int found = 0;
    for (std::size_t at = 0; (at = text.find("due", at)) != std::string::npos; ++at) ++found;
    return found;
  };
  // Moves the clock away from 0, so the period has to count from the moment of scheduling.
  runtime.Frame(10);
  world.NewEventOfType<DueEvent>().Attach(entity).SchedulePeriodic(1);
  count();
  // The event is due at 11, 12, 13 and 14 seconds. The clock reads 10.9, 13.5, 13.99 and 14.01 in
  // turn, which gives 0, 3, 0 and 1 events: a long frame makes up for the missed ones and does not
  // shift the next.
  runtime.Frame(0.9f);
  EXPECT_EQ(count(), 0);
  runtime.Frame(2.6f);
  EXPECT_EQ(count(), 3);
  runtime.Frame(0.49f);
  EXPECT_EQ(count(), 0);
  runtime.Frame(0.02f);
  EXPECT_EQ(count(), 1);
}

TEST_F(FrameTickersTest, AFailingDelayedEventDoesNotStopOtherEvents) {
  test::ExpectErrors(1);
  IEntity& entity = world.CreateEntity("a");
  entity.AddComponentOf<Part>();
  world.NewEventOfType<BrokenEvent>().Attach(entity).ScheduleDelayed(2);
  world.NewEventOfType<DueEvent>().Attach(entity).ScheduleDelayed(1);
  Frame(0.5f);
  // At 2.5 seconds both events are due. The broken one throws without writing, so "due0" is the
  // only trace of the two.
  EXPECT_TRUE(Frame(2).ends_with("late0 due0 "));
  EXPECT_TRUE(Frame(0.01f).ends_with("late0 "));  // the tickers continue, and the failed event is not sent again
}

TEST_F(FrameTickersTest, TheFocusReachesEveryEntity) {
  auto make = [&](const char* name) {
    IEntity& entity = world.CreateEntity(name);
    entity.AddComponentOf<Part>();
    return entity.Id();
  };
  make("a");
  diary.Victim = make("b");
  FrameTicker::BroadcastFocus(false);
  EXPECT_EQ(std::exchange(diary.Text, {}), "a- b- ");
  make("c");
  diary.Deletes = true;
  FrameTicker::BroadcastFocus(true);
  EXPECT_EQ(diary.Text, "a+ c+ ");  // b gets no event, because the handler for a has deleted b
}

TEST_F(FrameTickersTest, WarmFramesAllocateNothing) {
  for (int i = 0; i < 20; ++i) world.CreateEntity("a").AddComponentOf<Part>();
  auto ticker = Object::FindObjectOfType<FrameTicker>();
  auto phases = Object::FindObjectOfType<PhaseTicker>();
  diary.IsQuiet = true;
  auto step = [&] {
    // Calls the tickers directly, so that other work of the runtime's frame is not counted.
    phases->FixedUpdate();
    ticker->FixedUpdate();
    phases->Update();
    ticker->Update();
  };
  step();
  const std::size_t before = allocations;
  for (int i = 0; i < 10; ++i) step();
  EXPECT_EQ(allocations, before);
}

TEST(PeriodicCollector, WaitsForItsInterval) {
  Runtime runtime;
  auto collector = GameObject::Create("collector")->AddComponent<PeriodicCollector>();
  collector->Interval = 10;
  runtime.Frame(1);
  EXPECT_EQ(collector->NextTime, 11);
  runtime.Frame(10);  // at exactly 11 seconds, the interval has not passed yet
  EXPECT_EQ(collector->NextTime, 11);
  // The next time counts from the present, 11.5 + 10, and not from the old limit of 11.
  runtime.Frame(0.5f);
  EXPECT_EQ(collector->NextTime, 21.5f);
}
