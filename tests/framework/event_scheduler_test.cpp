/*
 * Runs the event scheduler against a clock that the tests set by hand, and checks which events go
 * out, in which order and in which tick. A test schedules named calls through the engine; a
 * listener in that engine appends each name it hears to one string and then runs the callback of
 * the call, which can schedule, cancel or throw in the middle of a tick. The fixture's Tick sets
 * the clock, runs the scheduler and takes the string, so each expectation sees only the names of
 * its own tick. One test replays random courses on a plain list and compares both results.
 */
#include <gtest/gtest.h>

#include <list>
#include <random>

#include "extras/framework/engine_facade.h"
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
  // The name is added before the callback runs, so an event whose callback throws is still seen as
  // sent.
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
  // The clock outlives the fixture, and a time left in it would shift the delays of the next test.
  ~EventSchedulerTest() override { Clocks().Now = 0; }

  KeptEventBuilder New(std::string name, std::function<void()> then = nullptr) {
    auto call = std::make_shared<Call>(std::move(name));
    call->Then = std::move(then);
    return world.NewEvent(std::move(call));
  }
  // The clock must be set before the scheduler runs, because events scheduled by a callback count
  // their delay from it. If the scheduler throws, the text stays in the listener and the test has
  // to take it itself.
  std::string Tick(double now) {
    Clocks().Now = now;
    engine.Scheduler().Tick(now);
    return std::exchange(listener.Heard, {});
  }

  // Must stay above the two references, which are initialised from it in order of declaration.
  Engine engine{nullptr, std::make_shared<GroupRegistry>()};
  Listener& listener = engine.RegisterSystem<Listener>();
  IEngine& world = engine.GetEngine();
};

/// A simple model of the scheduler: iterates over a list of tasks.
class PlainList {
 public:
  struct Task {
    int Number;
    double Due;
    bool IsCancelled = false;
  };

  template <class Handler>
  void Tick(double now, const Handler& handle) {
    // With tasks 1 and 2 in the list, lastBefore is 2. If task 1 adds task 3, end becomes 3 and
    // task 3 is still visited. If task 3 then adds task 4, end stays 3, because 3 > 2, and task 4
    // waits for the next tick.
    const int lastBefore = lastNumber;
    int end = lastBefore;  // new tasks extend the tick, but tasks that they create do not
    for (auto task = tasks.begin(); task != tasks.end() && task->Number <= end;) {
      const auto next = std::next(task);
      // Both values are fixed before the handler runs: a last task that adds others still counts
      // as last, so its additions wait for the next tick.
      const bool isLast = next == tasks.end(), isSent = !task->IsCancelled && task->Due <= now;
      if (isSent) handle(task->Number);
      if (!isLast && task->Number <= lastBefore) end = lastNumber;
      if (isSent || task->IsCancelled) tasks.erase(task);
      if (isLast) break;
      task = next;
    }
  }
  void Schedule(double due) { tasks.push_back({++lastNumber, due}); }
  // Only marks the task, which keeps its place until a tick reaches it, so it can still be the
  // last one. Numbers that are not in the list are ignored.
  void Cancel(int number) {
    for (Task& task : tasks) task.IsCancelled |= task.Number == number;
  }
  int Last() const { return lastNumber; }

 private:
  std::list<Task> tasks;
  int lastNumber = 0;
};

/// Counts how often the scheduler reads the task.
struct WatchedTask : ScheduledTasks::Task {
  explicit WatchedTask(int& looks) : Task(std::make_shared<Call>("far"), {}), Looks(looks) {}
  bool Cancel() override { return true; }
  // Due at 1000, far beyond the ticks 0 to 9 in which no look is allowed.
  double Due() const override { return ++Looks, 1000; }
  bool Update(EventScheduler&, double) override { return ++Looks, true; }
  int& Looks;
};

}  // namespace

TEST_F(EventSchedulerTest, DueEventsAreSentInTheOrderOfScheduling) {
  New("two").ScheduleDelayed(2);
  New("one").ScheduleDelayed(1);
  New("three").ScheduleDelayed(3);
  EXPECT_EQ(Tick(0.9), "");
  // Both are due by 2.5, and "two" goes first because it was scheduled first, although its time is
  // later.
  EXPECT_EQ(Tick(2.5), "two one");
  EXPECT_EQ(Tick(3), "three");
  EXPECT_EQ(Tick(9), "");
}

TEST_F(EventSchedulerTest, RefusesANullEvent) {
  EXPECT_THROW(world.NewEvent(std::shared_ptr<EcsEvent>()), NullReferenceError);
}

TEST_F(EventSchedulerTest, AFacadeCanHaveItsOwnScheduler) {
  EventScheduler own(engine);
  auto facade = CreateFacade(engine, own);
  facade->NewEvent(std::make_shared<Call>("own")).ScheduleDelayed(1);
  // This ticks the engine's scheduler, which does not know the event of the other facade.
  EXPECT_EQ(Tick(2), "");
  own.Tick(2);
  EXPECT_EQ(listener.Heard, "own");
  EXPECT_EQ(&WithCurrentEngine([](IEngine& current) -> IEngine& { return current; }), &world);
}

TEST_F(EventSchedulerTest, AFailureIsReportedAfterTheOtherEventsWereSent) {
  test::ExpectErrors(1);  // for the second exception; the first one is thrown
  New("a", [] { throw FormatError("first"); }).ScheduleDelayed(1);
  New("b", [] { throw IndexError("second"); }).ScheduleDelayed(1);
  New("c").ScheduleDelayed(1);
  EXPECT_THROW(Tick(1), FormatError);
  // Tick threw before it could take the text, so it is taken here.
  EXPECT_EQ(std::exchange(listener.Heard, {}), "a b c");
  EXPECT_EQ(Tick(2), "");
}

TEST_F(EventSchedulerTest, PeriodsAreCountedFromTheScheduledTimes) {
  Clocks().Now = 10;
  ScheduledEvent scheduled = New("tick").SchedulePeriodic(1);
  EXPECT_EQ(Tick(10.9), "");
  // Scheduled at 10, so due at 11, 12 and 13: one late tick sends all three. The next time is 14,
  // not 14.5.
  EXPECT_EQ(Tick(13.5), "tick tick tick");
  EXPECT_EQ(Tick(13.9), "");
  EXPECT_EQ(Tick(14), "tick");
  EXPECT_TRUE(scheduled.Task().Cancel());
  EXPECT_FALSE(scheduled.Task().Cancel());
  EXPECT_EQ(Tick(20), "");
  EXPECT_THROW(New("never ends").SchedulePeriodic(0), ArgumentError);
}

TEST_F(EventSchedulerTest, UndelayedEventsAreSentInTheSameTickUnlessTheirSenderIsLast) {
  New("period", [&] { New("from period").ScheduleDelayed(0); }).SchedulePeriodic(5);
  // A periodic sender is exempt from the rule about the last task: it is the only task here, yet
  // its new event is sent in the same tick.
  EXPECT_EQ(Tick(5), "period from period");

  New("a", [&] { New("from a").ScheduleDelayed(0); }).ScheduleDelayed(1);
  New("b").ScheduleDelayed(1);
  EXPECT_EQ(Tick(6), "a b from a");

  New("last", [&] { New("from last").ScheduleDelayed(0); }).ScheduleDelayed(1);
  EXPECT_EQ(Tick(7), "last");
  EXPECT_EQ(Tick(7.1), "from last");

  New("a", [&] { New("from a").ScheduleDelayed(0); }).ScheduleDelayed(1);
  New("cancelled").ScheduleDelayed(100).Task().Cancel();  // counts as the last task until the tick has ended
  EXPECT_EQ(Tick(9), "a from a");
}

TEST_F(EventSchedulerTest, SendsTheSameEventsAsASimpleListInAnyOrder) {
  for (unsigned course = 0; course < 2000; ++course) {
    EventScheduler scheduler(engine);
    auto facade = CreateFacade(engine, scheduler);
    std::vector<ScheduledEvent> scheduled;
    PlainList list;
    std::string sent, expected;
    // Each task does the same in the scheduler and in the model: it can schedule other tasks and cancel one.
    auto act = [&](int number, int last, const auto& schedule, const auto& cancel) {
      // The seed depends only on the course and the task, so the scheduler and the model draw the
      // same numbers although they run one after the other. Task 5 of course 3 has the seed 3005.
      std::minstd_rand random(course * 1000 + static_cast<unsigned>(number));
      random.discard(2);
      // Adds up to two tasks. The limit uses the count from before the loop, so a task that starts
      // at 29 can bring the total to 31, and no task adds more after that.
      for (auto count = random() % 3; count > 0 && last < 30; --count) schedule(static_cast<float>(random() % 3));
      // Picks from 1 to last + 2; with last = 4 that is 1 to 6. It can hit the task itself, one
      // already sent, one just added or a number that does not exist.
      if (random() % 2 == 0) cancel(1 + static_cast<int>(random() % static_cast<unsigned>(last + 2)));
    };
    std::function<void(float)> schedule = [&](float delay) {
      auto call = std::make_shared<Call>("");
      // Equals the position after the push_back below, and also the number that the list gives, as
      // long as both sides schedule in the same order.
      const int number = static_cast<int>(scheduled.size()) + 1;
      // The number is copied because the callback runs after this call has returned; the rest is
      // captured by reference and lives as long as the course.
      call->Then = [&, number] {
        sent += ToText(number) + " ";
        act(number, static_cast<int>(scheduled.size()), schedule, [&](int other) {
          if (other <= static_cast<int>(scheduled.size()))
            scheduled[static_cast<std::size_t>(other - 1)].Task().Cancel();
        });
      };
      scheduled.push_back(facade->NewEvent(std::move(call)).ScheduleDelayed(delay));
    };
    Clocks().Now = 0;
    for (int i = 0; i < 4; ++i) schedule(static_cast<float>(i % 3)), list.Schedule(i % 3);
    for (int now = 0; now < 8; ++now) {
      Clocks().Now = now;
      scheduler.Tick(now);
      list.Tick(now, [&](int number) {
        expected += ToText(number) + " ";
        act(
            number, list.Last(), [&](float delay) { list.Schedule(now + delay); },
            [&](int other) { list.Cancel(other); });
      });
      // Marks the end of the tick, so a task sent in the right order but in the wrong tick fails
      // too.
      sent += "| ", expected += "| ";
    }
    ASSERT_EQ(sent, expected) << "course " << course;
  }
}

TEST_F(EventSchedulerTest, TheTickEndsAlthoughEventsRepeatWithoutDelay) {
  std::function<void(std::string)> repeat = [&](std::string name) {
    New(name, [&repeat, name] { repeat(name); }).ScheduleDelayed(0);
  };
  repeat("a");
  repeat("b");
  // The first a and b each add a copy that still belongs to this tick. The copies add two more,
  // which wait for the next tick and start the same pattern there.
  EXPECT_EQ(Tick(0), "a b a b");
  EXPECT_EQ(Tick(1), "a b a b");
}

TEST_F(EventSchedulerTest, CancelledEventsAreNotSent) {
  auto event = std::make_shared<Call>("cancelled");
  std::weak_ptr<Call> watch = event;
  auto scheduled = std::make_unique<ScheduledEvent>(world.NewEvent(std::move(event)).ScheduleDelayed(100));
  // The result is no sign of success: a waiting delayed event gives false here, and one already
  // sent gives true below.
  EXPECT_FALSE(scheduled->Task().Cancel());
  scheduled.reset();
  // The scheduler holds the event until the next tick, even when it is cancelled and its handle is
  // gone.
  EXPECT_FALSE(watch.expired());
  EXPECT_EQ(Tick(1), "");
  EXPECT_TRUE(watch.expired());

  ScheduledEvent sent = New("sent").ScheduleDelayed(0);
  EXPECT_EQ(Tick(2), "sent");
  EXPECT_TRUE(sent.Task().Cancel());

  ScheduledEvent later;  // cancelled by the first event, before its turn
  New("first", [&] { later.Task().Cancel(); }).ScheduleDelayed(1);
  later = New("later").ScheduleDelayed(1);
  EXPECT_EQ(Tick(3), "first");
  EXPECT_EQ(Tick(4), "");
  EXPECT_THROW(ScheduledEvent().Task(), NullReferenceError);
}

TEST_F(EventSchedulerTest, DeletedTargetsGetNoEvents) {
  IEntity& a = world.CreateEntity("a");
  IEntity& b = world.CreateEntity("b");
  // An entity attached twice is reached once, hence "ab" and not "aba".
  New("both").Attach(a).Attach(b).Attach(a).ScheduleDelayed(1);
  New("gone").Attach(a).ScheduleDelayed(2);
  Tick(1);
  EXPECT_EQ(std::exchange(listener.Reached, {}), "ab");
  world.DeleteEntity(a);
  engine.EndFrame();
  EXPECT_EQ(Tick(2), "gone");  // handlers without a node are still called
  EXPECT_EQ(listener.Reached, "");

  // Keeps the deleted entity usable for Attach. It is released before the tick, so that the test
  // itself does not keep the target alive.
  std::shared_ptr<IEntity> late = b.Share();
  world.DeleteEntity(b);
  New("late").Attach(*late).ScheduleDelayed(1);
  late.reset();
  engine.EndFrame();
  EXPECT_EQ(Tick(3), "late");
  EXPECT_EQ(listener.Reached, "");
}

TEST_F(EventSchedulerTest, WaitingEventsAreNotCheckedInEachTick) {
  int looks = 0;
  ScheduledTasks tasks;
  for (int i = 0; i < 10; ++i) tasks.Add(std::make_shared<WatchedTask>(looks));
  // Adding a task may read it, and only the looks during the ticks count.
  looks = 0;
  for (int i = 0; i < 10; ++i) tasks.Tick(engine.Scheduler(), i);
  EXPECT_EQ(looks, 0);
  tasks.Tick(engine.Scheduler(), 1000);
  EXPECT_GE(looks, 10);
}
