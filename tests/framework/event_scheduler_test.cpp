#include <gtest/gtest.h>

#include <ctime>

#include "framework/extras/engine_facade.h"
#include "support/expected_errors.h"

using namespace game;

namespace {

struct Call : EcsEvent {
  explicit Call(std::string name) : Name(std::move(name)) {}
  std::string Name;
  std::function<void()> Then = nullptr;
};

class Listener : public EntityLookup {
 public:
  Listener() {
    On<&Listener::Hear>();
    On<&Listener::Reach>();
  }
  void Hear(Call& call) {
    Heard += (Heard.empty() ? "" : " ") + call.Name;
    if (call.Then) call.Then();
  }
  void Reach(Call&, Each<Node> node) { Reached += node->Entity->Name(); }

  std::string Heard, Reached;
};

class EventSchedulerTest : public testing::Test {
 protected:
  EventSchedulerTest() { engine.Start(); }
  ~EventSchedulerTest() override { Clocks().Now = 0; }

  KeptEventBuilder New(std::string name, std::function<void()> then = nullptr) {
    auto call = std::make_shared<Call>(std::move(name));
    call->Then = std::move(then);
    return world.NewEvent(std::move(call));
  }
  std::string Tick(double now) {
    Clocks().Now = now;
    engine.Scheduler().Tick(now);
    return std::exchange(listener.Heard, {});
  }

  Engine engine{nullptr, std::make_shared<GroupRegistry>()};
  Listener& listener = engine.RegisterSystem<Listener>();
  IEngine& world = engine.GetEngine();
};

}  // namespace

TEST_F(EventSchedulerTest, SendsWhatIsDueInTheOrderOfScheduling) {
  New("two").ScheduleDelayed(2);
  New("one").ScheduleDelayed(1);
  New("three").ScheduleDelayed(3);
  EXPECT_EQ(Tick(0.9), "");
  EXPECT_EQ(Tick(2.5), "two one");
  EXPECT_EQ(Tick(3), "three");
  EXPECT_EQ(Tick(9), "");
}

TEST_F(EventSchedulerTest, RefusesNoEvent) {
  EXPECT_THROW(world.NewEvent(std::shared_ptr<EcsEvent>()), NullReferenceError);
}

TEST_F(EventSchedulerTest, HasFacadesWithSchedulersOfTheirOwn) {
  EventScheduler own(engine);
  auto facade = CreateFacade(engine, own);
  facade->NewEvent(std::make_shared<Call>("own")).ScheduleDelayed(1);
  EXPECT_EQ(Tick(2), "");
  own.Tick(2);
  EXPECT_EQ(listener.Heard, "own");
  EXPECT_EQ(&WithCurrentEngine([](IEngine& current) -> IEngine& { return current; }), &world);
}

TEST_F(EventSchedulerTest, AFailureIsReportedAfterTheOthersWereSentAndNotRepeated) {
  test::ExpectErrors(1);  // the second one; the first one is thrown
  New("a", [] { throw FormatError("first"); }).ScheduleDelayed(1);
  New("b", [] { throw IndexError("second"); }).ScheduleDelayed(1);
  New("c").ScheduleDelayed(1);
  EXPECT_THROW(Tick(1), FormatError);
  EXPECT_EQ(std::exchange(listener.Heard, {}), "a b c");
  EXPECT_EQ(Tick(2), "");
}

TEST_F(EventSchedulerTest, APeriodCountsFromTheSendBeforeIt) {
  Clocks().Now = 10;
  ScheduledEvent scheduled = New("tick").SchedulePeriodic(1);
  EXPECT_EQ(Tick(10.9), "");
  EXPECT_EQ(Tick(13.5), "tick tick tick");
  EXPECT_EQ(Tick(13.9), "");
  EXPECT_EQ(Tick(14), "tick");
  EXPECT_TRUE(scheduled.Task().Cancel());
  EXPECT_FALSE(scheduled.Task().Cancel());
  EXPECT_EQ(Tick(20), "");
  EXPECT_THROW(New("never ends").SchedulePeriodic(0), ArgumentError);
}

TEST_F(EventSchedulerTest, WithoutDelayAnEventComesInTheSameTickUnlessItsSenderIsTheLast) {
  New("period", [&] { New("from period").ScheduleDelayed(0); }).SchedulePeriodic(5);
  EXPECT_EQ(Tick(5), "period from period");

  New("a", [&] { New("from a").ScheduleDelayed(0); }).ScheduleDelayed(1);
  New("b").ScheduleDelayed(1);
  EXPECT_EQ(Tick(6), "a b from a");

  New("last", [&] { New("from last").ScheduleDelayed(0); }).ScheduleDelayed(1);
  EXPECT_EQ(Tick(7), "last");
  EXPECT_EQ(Tick(7.1), "from last");

  New("a", [&] { New("from a").ScheduleDelayed(0); }).ScheduleDelayed(1);
  New("cancelled").ScheduleDelayed(100).Task().Cancel();  // it is the last one until the tick is over
  EXPECT_EQ(Tick(9), "a from a");
}

TEST_F(EventSchedulerTest, EventsThatRepeatThemselvesWithoutDelayLetTheTickEnd) {
  std::function<void(std::string)> repeat = [&](std::string name) {
    New(name, [&repeat, name] { repeat(name); }).ScheduleDelayed(0);
  };
  repeat("a");
  repeat("b");
  EXPECT_EQ(Tick(0), "a b a b");
  EXPECT_EQ(Tick(1), "a b a b");
}

TEST_F(EventSchedulerTest, CancelledEventsAreForgotten) {
  auto event = std::make_shared<Call>("cancelled");
  std::weak_ptr<Call> watch = event;
  auto scheduled = std::make_unique<ScheduledEvent>(world.NewEvent(std::move(event)).ScheduleDelayed(100));
  EXPECT_FALSE(scheduled->Task().Cancel());
  scheduled.reset();
  EXPECT_FALSE(watch.expired());
  EXPECT_EQ(Tick(1), "");
  EXPECT_TRUE(watch.expired());

  ScheduledEvent sent = New("sent").ScheduleDelayed(0);
  EXPECT_EQ(Tick(2), "sent");
  EXPECT_TRUE(sent.Task().Cancel());

  ScheduledEvent later;  // cancelled on the way, before its turn
  New("first", [&] { later.Task().Cancel(); }).ScheduleDelayed(1);
  later = New("later").ScheduleDelayed(1);
  EXPECT_EQ(Tick(3), "first");
  EXPECT_EQ(Tick(4), "");
  EXPECT_THROW(ScheduledEvent().Task(), NullReferenceError);
}

TEST_F(EventSchedulerTest, KeepsItsTargetsAndLeavesOutThoseThatAreDeleted) {
  IEntity& a = world.CreateEntity("a");
  IEntity& b = world.CreateEntity("b");
  New("both").Attach(a).Attach(b).Attach(a).ScheduleDelayed(1);
  New("gone").Attach(a).ScheduleDelayed(2);
  Tick(1);
  EXPECT_EQ(std::exchange(listener.Reached, {}), "ab");
  world.DeleteEntity(a);
  engine.EndFrame();
  EXPECT_EQ(Tick(2), "gone");  // those who take no node hear it all the same
  EXPECT_EQ(listener.Reached, "");

  std::shared_ptr<IEntity> late = b.Share();
  world.DeleteEntity(b);
  New("late").Attach(*late).ScheduleDelayed(1);
  late.reset();
  engine.EndFrame();
  EXPECT_EQ(Tick(3), "late");
  EXPECT_EQ(listener.Reached, "");
}

TEST_F(EventSchedulerTest, EventsThatWaitCostNothing) {
  std::clock_t start = std::clock();
  for (int i = 0; i < 20'000; ++i) New("far").ScheduleDelayed(1000);
  std::clock_t scheduling = std::clock() - start;
  start = std::clock();
  for (int i = 0; i < 20'000; ++i) engine.Scheduler().Tick(i * 0.01);
  EXPECT_LT(std::clock() - start, scheduling + CLOCKS_PER_SEC / 10);  // a walk over all would take seconds
}
