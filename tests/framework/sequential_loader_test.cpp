/*
 * Drives a loader with steps that write to a shared log: their letter on start, and a dot once
 * their completion callback has returned. A step that completes inside Start begins its successor
 * within that callback, so the order of letters and dots shows how the calls are nested.
 */
#include "framework/services/sequential_loader.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct Step final : ILoadStep {
  Step(std::string& log, char name, bool waits = false) : Log(log), Name(name), Waits(waits) {}
  void Start(std::function<void()> done) override {
    Log += Name;
    Done = std::move(done);
    if (!Waits) Finish();
  }
  void Finish() {
    Done();
    Log += '.';  // the step still exists here
  }
  std::string& Log;
  char Name;
  bool Waits;
  std::function<void()> Done;
};

}  // namespace

TEST(SequentialLoader, RunsStepsOneAfterAnother) {
  std::string log;
  std::weak_ptr<Step> last;
  Step* second;
  {
    auto waiting = std::make_shared<Step>(log, 'b', true);
    auto plain = std::make_shared<Step>(log, 'c');
    second = waiting.get();
    last = plain;
    SequentialLoader::Create({std::make_shared<Step>(log, 'a'), waiting, plain})->Run([&] { log += '!'; });
  }
  EXPECT_EQ(log, "ab.");
  // The callback of b runs c and the final callback before it returns: "c", "!", the dot of c,
  // then the dot of b.
  second->Finish();  // now only the step itself refers to the loader
  EXPECT_EQ(log, "ab.c!..");
  EXPECT_FALSE(last.expired());
  // The steps live until the frame ends, so Finish can still write to Log after Done.
  Frame::Ended().Invoke();
  EXPECT_TRUE(last.expired());
}

TEST(SequentialLoader, AStepThatCompletesTwiceStartsOnlyOneStep) {
  std::string log;
  auto first = std::make_shared<Step>(log, 'a');
  auto loader =
      SequentialLoader::Create({first, std::make_shared<Step>(log, 'b', true), std::make_shared<Step>(log, 'c')});
  loader->Run();
  // A repeated completion of a must not start c while b is waiting.
  first->Done();
  EXPECT_EQ(log, "ab.");
  static_cast<Step&>(*loader->Current()).Finish();
  EXPECT_EQ(log, "ab.c..");
}

TEST(SequentialLoader, IsCompleteWithoutSteps) {
  int completed = 0;
  auto loader = SequentialLoader::Create({});
  loader->Run();
  loader->Run([&] { ++completed; });
  EXPECT_EQ(completed, 1);
}
